#include "ip_address.h"

#include <QTest>

class IpAddressTest : public QObject {
  Q_OBJECT
 private slots:
  void readsOnlyTheUsualForms() {
    QCOMPARE(ipv4FromText("203.0.113.7"), 0xCB007107u);
    for (const char *text : {"0.0.0.0", "255.255.255.255", "::1", "2001:DB8::7", "::ffff:1.2.3.4"})
      QVERIFY2(isIpAddress(text), text);
    for (const char *text : {"", "127.1", "010.1.1.1", "1.2.3.256", "1.2.3.4 ", "1.2.3.4\n", "1.2.3.4.5", "1.2.3.٤",
                             ":", "fe80::1%en0", "[::1]", " ::1", "::1/128", "1::2::3"})
      QVERIFY2(!isIpAddress(text), text);
  }
};
QTEST_GUILESS_MAIN(IpAddressTest)
#include "ip_address_test.moc"
