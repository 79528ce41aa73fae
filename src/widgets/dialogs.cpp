#include "dialogs.h"

namespace {

const QString confirmationDialog = "Tarsil/Widgets/ConfirmationDialog.qml";

template <class T>
std::optional<T> chosen(const QVariant &answer) {
  return answer.isValid() ? std::optional(answer.value<T>()) : std::nullopt;
}

}  // namespace

QCoro::Task<std::optional<bool>> Dialogs::confirm(QString question, QString title, QString confirmLabel) {
  QVariantMap properties{{"message", question}, {"confirmLabel", confirmLabel}};
  if (!title.isEmpty()) properties.insert("title", title);
  co_return chosen<bool>(co_await show(confirmationDialog, properties));
}

QCoro::Task<> Dialogs::tell(QString message, QString title, bool dismissible) {
  QVariantMap properties{{"message", message}, {"cancellable", false}, {"dismissible", dismissible}};
  if (!title.isEmpty()) properties.insert("title", title);
  co_await show(confirmationDialog, properties);
}

QCoro::Task<std::optional<QString>> Dialogs::askText(TextQuestion question) {
  TextCheck check(question.check);
  const QVariantMap properties{{"title", question.title},
                               {"value", question.value},
                               {"defaultValue", question.defaultValue},
                               {"check", QVariant::fromValue(&check)},
                               {"maximumLength", question.maximumLength},
                               {"digitsOnly", question.digitsOnly}};
  co_return chosen<QString>(co_await show("Tarsil/Widgets/TextInputDialog.qml", properties));
}

QCoro::Task<std::optional<QString>> Dialogs::askEntry(EntryQuestion question) {
  TextCheck check([given = question.check](const QString &text) {
    const QString error = given ? given(text) : QString();
    return error.isEmpty() && text.isEmpty() ? qtTrId("emptyTip").arg(qtTrId("value")) : error;
  });
  const QVariantMap properties{{"title", question.title},
                               {"label", question.label},
                               {"value", question.value},
                               {"check", QVariant::fromValue(&check)},
                               {"maximumLength", question.maximumLength}};
  co_return chosen<QString>(co_await show("Tarsil/Widgets/ValueInputDialog.qml", properties));
}

QCoro::Task<std::optional<int>> Dialogs::pick(QString title, QStringList options, int selected) {
  QVariantList choices;
  for (const QString &text : options) choices.append(QVariantMap{{"value", choices.size()}, {"text", text}});
  const QVariantMap properties{{"title", title}, {"options", choices}, {"value", selected}};
  co_return chosen<int>(co_await show("Tarsil/Widgets/OptionsPickerDialog.qml", properties));
}
