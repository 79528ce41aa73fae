#include "list_editor.h"

void editList(ViewRequests &pages, Dialogs &dialogs, EditedList list) {
  auto *editor = new ListEditor(dialogs, std::move(list));
  // The page is still seen for a moment when it has been left.
  QQmlEngine::setObjectOwnership(editor, QQmlEngine::JavaScriptOwnership);
  pages.open("Tarsil/Widgets/ListEditorPage.qml", {{"editor", QVariant::fromValue(editor)}});
}

ListEditor::ListEditor(Dialogs &dialogs, EditedList list)
    : m_dialogs(dialogs), m_list(std::move(list)), m_stored(m_list.items), m_rows(m_list.items) {
  connect(this, &ListEditor::changed, this, &ListEditor::storeChange);
}

void ListEditor::storeChange() {
  if (items() == m_stored) return;
  m_stored = items();
  m_list.store(m_stored);
}

QCoro::Task<std::optional<QString>> ListEditor::ask(QString title, QString value) {
  const auto errorOf = [others = items(), value, check = m_list.check](const QString &text) {
    if (text != value && others.contains(text)) return qtTrId("existsTip").arg(qtTrId("value").toLower());
    return check ? check(text) : QString();
  };
  co_return co_await m_dialogs.askEntry({.title = title,
                                         .label = qtTrId("value"),
                                         .value = value,
                                         .check = errorOf,
                                         .maximumLength = m_list.maximumLength});
}

QCoro::Task<> ListEditor::askForNew() {
  const Wanted wanted = m_work.begin();
  const auto value = co_await whileWanted(wanted, ask(qtTrId("add"), {}));
  if (!value) co_return;
  const int end = m_rows.rowCount();
  m_rows.insertRow(end);
  m_rows.setData(m_rows.index(end), *value);
  emit changed();
}

QCoro::Task<> ListEditor::askForOther(QString item) {
  const Wanted wanted = m_work.begin();
  const auto value = co_await whileWanted(wanted, ask(qtTrId("edit"), item));
  if (!value) co_return;
  m_rows.setData(m_rows.index(int(items().indexOf(item))), *value);
  emit changed();
}

QCoro::Task<> ListEditor::askForReset() {
  const Wanted wanted = m_work.begin();
  const auto sure = co_await whileWanted(wanted, m_dialogs.confirm({.text = qtTrId("resetPageChangesTip")}));
  if (sure != true) co_return;
  m_rows.setStringList(m_list.items);
  emit changed();
}

void ListEditor::move(int from, int to) {
  // Qt counts the place before the row is taken out.
  m_rows.moveRow({}, from, {}, to > from ? to + 1 : to);
  emit changed();
}

void ListEditor::toggle(const QString &item) {
  if (!m_selection.removeOne(item)) m_selection.append(item);
  emit changed();
}

void ListEditor::toggleAll() {
  m_selection = m_selection.size() == m_rows.rowCount() ? QStringList() : items();
  emit changed();
}

void ListEditor::clearSelection() {
  m_selection.clear();
  emit changed();
}

void ListEditor::deleteSelected() {
  const QStringList before = items();
  const QSet<QString> selected(m_selection.begin(), m_selection.end());
  for (qsizetype i = before.size() - 1; i >= 0; --i)
    if (selected.contains(before[i])) m_rows.removeRow(int(i));
  clearSelection();
}
