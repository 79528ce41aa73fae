#include "network_detection.h"
#include "app_state.h"
#include "records/app_settings.h"

#include <QTest>

#include "shared_result.h"
#include "window_activity.h"

// Answers the lookups when the test says so.
struct Lookups {
  std::vector<SharedResult<std::optional<IpInfo>>> running;

  NetworkDetection::Lookup lookup() {
    return [this](QObject *) { return running.emplace_back().join(); };
  }
  void answer(const QString &ip) const { running.back().succeed(IpInfo{.ip = ip}); }
};

class NetworkDetectionTest : public QObject {
  Q_OBJECT

  static QString shown(const AppState &state) {
    const NetworkDetectionState &known = state.networkDetectionProvider.read();
    const auto text = [](const std::optional<IpInfo> &info) { return info ? info->ip : "-"; };
    return text(known.ipInfo) + ' ' + text(known.originIpInfo) + (known.isLoading ? " loading" : "");
  }

 private slots:
  void bothAddressesAreKept() {
    AppState state;
    state.appSettingProvider.update(
        [](AppSettingProps &settings) { settings.dashboardWidgets = {DashboardWidget::networkDetection}; });
    const WindowActivity window;
    Lookups lookups;
    const NetworkDetection detection(state, window, lookups.lookup());
    const auto ask = [&] { state.checkIpNumProvider.update([](int &number) { ++number; }); };

    state.initProvider.set(true);
    for (int i = 0; i < 3; ++i) ask();
    QTRY_COMPARE(lookups.running.size(), 1u);
    lookups.answer("home");
    QTRY_COMPARE(shown(state), "home home");

    state.runTimeProvider.set(0);
    ask();
    QTRY_COMPARE(lookups.running.size(), 2u);
    QCOMPARE(shown(state), "- home loading");
    ask();
    QTRY_COMPARE(lookups.running.size(), 3u);
    lookups.running[1].succeed(IpInfo{.ip = "late"});
    lookups.answer("exit");
    QTRY_COMPARE(shown(state), "exit home");

    // Nobody answers: it is told after a while.
    ask();
    QTRY_COMPARE(lookups.running.size(), 4u);
    lookups.running.back().succeed({});
    QTRY_COMPARE(shown(state), "- home");
  }
};
QTEST_GUILESS_MAIN(NetworkDetectionTest)
#include "network_detection_test.moc"
