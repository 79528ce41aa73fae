#include "color_scheme.h"

#include <QFile>
#include <QTest>
#include <bit>

#include "enum_text.h"

class ColorSchemeTest : public QObject {
  Q_OBJECT

 private slots:
  void matchesTheReference_data() {
    QTest::addColumn<QStringList>("roles");
    QTest::addColumn<QStringList>("row");
    QFile file(QFINDTESTDATA("model/color_schemes.txt"));
    QVERIFY(file.open(QFile::ReadOnly));
    const QStringList roles = QString::fromLatin1(file.readLine()).simplified().split(u' ');
    while (!file.atEnd()) {
      const QString line = QString::fromLatin1(file.readLine()).simplified();
      QTest::newRow(qPrintable(line.section(u' ', 0, 2))) << roles << line.split(u' ');
    }
  }
  void matchesTheReference() {
    QFETCH(QStringList, roles);
    QFETCH(QStringList, row);
    const auto color = [](const QString &text) { return QRgb(0xff000000 | text.toUInt(nullptr, 16)); };
    using Colors = std::array<QRgb, sizeof(ColorScheme) / sizeof(QRgb)>;  // the roles in their order
    const auto found =
        std::bit_cast<Colors>(colorSchemeOf(color(row[2]), enumFromText<SchemeVariant>(row[0]), row[1] == "dark"));
    QCOMPARE(std::size(found), size_t(roles.size() - 3));
    QStringList wrong;
    for (size_t i = 0; i < std::size(found); ++i) {
      const QRgb expected = color(row[i + 3]);
      const int distance = std::max({qAbs(qRed(expected) - qRed(found[i])), qAbs(qGreen(expected) - qGreen(found[i])),
                                     qAbs(qBlue(expected) - qBlue(found[i]))});
      if (distance > 1)
        wrong.append(QStringLiteral("%1 is %2, not %3").arg(roles[i + 3], QString::number(found[i], 16), row[i + 3]));
    }
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join(", ")));
  }
};
QTEST_GUILESS_MAIN(ColorSchemeTest)
#include "color_scheme_test.moc"
