#include "file_dialogs.h"

#include <QFileDialog>

#include "shared_result.h"

static QCoro::Task<QStringList> filesChosenIn(std::unique_ptr<QFileDialog> dialog) {
  const SharedResult<int> closed;
  QObject::connect(dialog.get(), &QDialog::finished, [=](int result) { closed.succeed(result); });
  dialog->open();
  if (co_await closed.join() != QDialog::Accepted) co_return QStringList();
  co_return dialog->selectedFiles();
}

QCoro::Task<std::optional<QString>> chooseSavePath(QString suggestedName, QString directory) {
  auto dialog = std::make_unique<QFileDialog>(nullptr, QString(), directory);
  dialog->setAcceptMode(QFileDialog::AcceptSave);
  dialog->selectFile(suggestedName);
  const QStringList chosen = co_await filesChosenIn(std::move(dialog));
  co_return chosen.isEmpty() ? std::nullopt : std::optional(chosen.first());
}

QCoro::Task<QStringList> chooseFiles(bool several) {
  auto dialog = std::make_unique<QFileDialog>();
  dialog->setFileMode(several ? QFileDialog::ExistingFiles : QFileDialog::ExistingFile);
  return filesChosenIn(std::move(dialog));
}
