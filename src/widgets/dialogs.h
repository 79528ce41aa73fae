#pragma once

#include <optional>

#include "text_check.h"
#include "view_requests.h"

struct LiveState;

// A button of a dialog: what it says, in place of the usual word, and its name.
struct DialogButton {
  QString label;
  QString name;
};

// What confirm asks.
struct Question {
  QString text;
  QString title;
  DialogButton confirm;
  DialogButton cancel;
  // One that weighs more has an icon, in the colour that bears this name in Theme.
  QString icon;
  QString accent;
  QString name;
};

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

// Dialogs above all pages. They close when the user is signed out, or they would stand above the login page. The answer
// is empty when he closed one without a choice:
//
//   const auto sure = co_await m_dialogs.confirm({.text = qtTrId("deleteTip"), .title = qtTrId("delete")});
//   if (sure != true) co_return;
class Dialogs : public ViewRequests {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")
  // A dialog or a sheet stands above the page, also one that the page opened by itself. What comes without being asked
  // for waits until it is gone.
  Q_PROPERTY(bool isOpen READ isOpen WRITE setOpen NOTIFY isOpenChanged FINAL)

 public:
  explicit Dialogs(const LiveState &state);

  bool isOpen() const { return m_isOpen; }
  void setOpen(bool open);

  QCoro::Task<std::optional<bool>> confirm(Question question);
  using ViewRequests::open;
  QPointer<ViewRequest> open(const Question &question);

  // A message with one button. One that isn't dismissible closes by its button alone.
  QCoro::Task<> tell(QString message, QString title = {}, bool dismissible = true);

  // The text as it was typed.
  QCoro::Task<std::optional<QString>> askText(TextQuestion question);
  // The same for an entry of a list, which can't be empty.
  QCoro::Task<std::optional<QString>> askEntry(EntryQuestion question);

  // The place of the chosen option.
  QCoro::Task<std::optional<int>> pick(QString title, QStringList options, int selected);

  // "Please wait", above a page that must stand still as long as the caller keeps the result. Mostly it is over before
  // anybody could read why, so it comes after 300 ms. The user may close it if the page needn't stand still.
  //
  //   const auto waiting = m_dialogs.pleaseWait(qtTrId("loading"));
  //   co_await whileWanted(m_exists, change());
  [[nodiscard]] std::shared_ptr<void> pleaseWait(const QString &message, const QString &name = {},
                                                 bool dismissible = false);

 signals:
  void isOpenChanged();

 private:
  bool m_isOpen = false;
};
