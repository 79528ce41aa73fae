#include "termination.h"

#include <QCoreApplication>
#include <QTest>
#include <csignal>

class TerminationTest : public QObject {
  Q_OBJECT
 private slots:
  void everySignalThatEndsAProgramAsksItToQuit() {
    quitWhenTerminated();
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
      QTimer patience;
      patience.callOnTimeout([] { QCoreApplication::exit(1); });
      patience.start(5000);
      QTimer::singleShot(0, [=] { std::raise(signal); });
      QCOMPARE(QCoreApplication::exec(), 0);
    }
  }

  void whatIsIgnoredStaysSo() {
    std::signal(SIGHUP, SIG_IGN);  // nohup
    quitWhenTerminated();
    QVERIFY(std::signal(SIGHUP, SIG_DFL) == SIG_IGN);
  }
};
QTEST_GUILESS_MAIN(TerminationTest)
#include "termination_test.moc"
