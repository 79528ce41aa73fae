#pragma once

#include <optional>

#include "text_check.h"
#include "view_requests.h"

// What askText asks. The check tells what is wrong with a text, or nothing.
struct TextQuestion {
  QString title;
  QString value;
  // A text that isn't the default can be reset to it.
  QString defaultValue;
  TextCheck::ErrorOf check;
  int maximumLength = 2048;
  bool digitsOnly = false;
};

// What askEntry asks: the entry's name stands above the field.
struct EntryQuestion {
  QString title;
  QString label;
  QString value;
  TextCheck::ErrorOf check;
  int maximumLength = 2048;
};

// Dialogs above all pages. The answer is empty when the user closed one without a choice:
//
//   const auto sure = co_await m_dialogs.confirm(question, qtTrId("delete"));
//   if (sure != true) co_return;
class Dialogs : public ViewRequests {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")

 public:
  using ViewRequests::ViewRequests;

  QCoro::Task<std::optional<bool>> confirm(QString question, QString title = {}, QString confirmLabel = {});

  // A message with one button. One that isn't dismissible closes by its button alone.
  QCoro::Task<> tell(QString message, QString title = {}, bool dismissible = true);

  // The text as it was typed.
  QCoro::Task<std::optional<QString>> askText(TextQuestion question);
  // The same for an entry of a list, which can't be empty.
  QCoro::Task<std::optional<QString>> askEntry(EntryQuestion question);

  // The place of the chosen option.
  QCoro::Task<std::optional<int>> pick(QString title, QStringList options, int selected);
};
