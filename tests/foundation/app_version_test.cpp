#include "app_version.h"

#include <QTest>

class AppVersionTest : public QObject {
  Q_OBJECT
 private slots:
  void tellsWhichIsNewer() {
    const QStringList same[] = {{"1.2.3", "v1.2.3", " V1.2.3 ", "1.2.3.0", "1.2.3-beta", "1.2.3+abc"},
                                {"1.2.3+45", "1.2.3.45", "1.2.3-beta+45.1"},
                                {"1.2.10"},
                                {"1.2.11+202701010659"}};
    for (const QStringList &older : same)
      for (const QStringList &newer : same)
        for (const QString &a : older)
          for (const QString &b : newer)
            QCOMPARE(compareAppVersions(a, b), &older < &newer ? -1 : &older == &newer ? 0 : 1);
  }

  void refusesWhatIsNone() {
    for (const char *text : {"", "v", "1..2", "1.x", "beta"}) QVERIFY2(!isValidAppVersion(text), text);
  }

  void isShownWithoutItsBuild() {
    QCOMPARE(shownVersion("V2.4.0+51"), "2.4.0");
    QCOMPARE(shownVersion("2.4.0-beta.1"), "2.4.0-beta.1");
  }
};

QTEST_APPLESS_MAIN(AppVersionTest)
#include "app_version_test.moc"
