#include "save_dialog.h"

#include <QFileDialog>

#include "shared_result.h"

QCoro::Task<std::optional<QString>> chooseSavePath(QString suggestedName, QString directory) {
  QFileDialog dialog(nullptr, {}, directory);
  dialog.setAcceptMode(QFileDialog::AcceptSave);
  dialog.selectFile(suggestedName);
  const SharedResult<int> closed;
  QObject::connect(&dialog, &QDialog::finished, [=](int result) { closed.succeed(result); });
  dialog.open();
  if (co_await closed.join() != QDialog::Accepted) co_return std::nullopt;
  co_return dialog.selectedFiles().value(0);
}
