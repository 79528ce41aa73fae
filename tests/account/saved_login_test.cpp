#include "saved_login.h"

#include <QTest>

class SavedLoginTest : public QObject {
  Q_OBJECT

  // With a fault of the storage, and what it could still read.
  static SavedLoginSnapshot login(const QString &email, const QString &password, bool storageError = true) {
    return {.prefill = {email, password}, .choices = {.rememberMe = !email.isEmpty()}, .storageError = storageError};
  }

 private slots:
  void keepsWhatTheUserChoseWhenTheStorageFails() {
    const auto merged = &mergeAfterStorageError;
    const SavedLoginSnapshot typed = login("Anna@example.com", "typed", false),
                             unsaved = login("anna@example.com", "typed");
    QCOMPARE(merged(login("", ""), typed), login("Anna@example.com", "typed"));
    QCOMPARE(merged(login("anna@example.com", "stored"), typed), login("anna@example.com", "stored"));
    QCOMPARE(merged(login("anna@example.com", "stored"), unsaved), login("anna@example.com", "typed"));
    QCOMPARE(merged(login("ben@example.com", ""), typed), login("ben@example.com", ""));
    QCOMPARE(merged(login("ben@example.com", "stored"), login("", "")), login("ben@example.com", "stored"));
  }
};
QTEST_APPLESS_MAIN(SavedLoginTest)
#include "saved_login_test.moc"
