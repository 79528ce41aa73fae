/*
 * Has the core measure how fast nodes answer, and keeps the results in the delay table. A name is
 * first followed to the node it leads to, and the result is filed under that node and the address
 * used. A single test shows that it is under way, a check does so only if its quiet try brings
 * nothing, and a group is tested in batches.
 */
#include "app_state.h"
#include "backend_nodes.h"
#include "connection.h"
#include "core_api.h"
#include "failure_type.h"
#include "foreground_action_queue.h"
#include "latency_table.h"
#include "proxy_controller.h"
#include "proxy_groups.h"
#include "records/app_settings.h"

constexpr qsizetype batchSize = 16;

bool ProxyController::isNodeUnavailable(const QString &name) const {
  const QString leaf = leafOf(name).proxyName;
  const auto isOffline = [this](const QString &node) {
    return m_tools.nodes.statusOf(node) == XboardNodeDisplayStatus::offline;
  };
  // An empty leaf means that the name leads to no node, so there is nothing to test.
  return leaf.isEmpty() || isOffline(name) || isOffline(leaf);
}

Delay ProxyController::testOf(const QString &name, const QString &testUrl) const {
  const SelectedProxyState leaf = leafOf(name);
  // The leaf's own address goes first, then the caller's, then the one in the settings.
  const QString url =
      firstNonBlankText({leaf.testUrl.value_or(QString()), testUrl, m_state.appSettingProvider.read().testUrl});
  return {.name = leaf.proxyName, .url = url};
}

QVariant ProxyController::latencyOf(const QString &name, const QString &testUrl) const {
  const std::optional<int> delay = m_state.delayOf(name, testUrl);
  // Without a network a good delay, such as 80, is held back as outdated, while 0 and negative
  // values are still given.
  return !delay || (*delay > 0 && !m_tools.foreground.isNetworkAvailable()) ? QVariant() : QVariant(*delay);
}

QCoro::Task<> ProxyController::testProxyDelay(QString name, QString testUrl) {
  if (isNodeUnavailable(name)) co_return;
  Delay test = testOf(name, testUrl);
  beginProxyTest(m_state.delayDataSourceProvider, test);
  const auto tested = co_await whileWanted(m_exists, outcomeOf(m_tools.api.asyncTestDelay(test.url, test.name)));
  if (tested.failure) {
    const LogLevel level = coreErrorLogLevel(tested.failure);
    appLog("Delay test failed for " + test.name + ": " + failureText(tested.failure), level);
    giveUpProxyTest(m_state.delayDataSourceProvider, test);
    co_return;
  }
  test.value = tested.value->value;
  test.successful = tested.value->successful;
  recordProxyDelay(m_state.delayDataSourceProvider, test);
}

QCoro::Task<> ProxyController::checkProxyDelay(QString name, QString testUrl) {
  if (isNodeUnavailable(name)) co_return;
  Delay test = testOf(name, testUrl);
  const auto tested = co_await whileWanted(m_exists, outcomeOf(m_tools.api.asyncTestDelay(test.url, test.name)));
  test.value = tested.value ? tested.value->value : std::nullopt;
  // A good delay is recorded at once. Otherwise the full test follows if the table has none or,
  // say, 80; one that is negative already stays.
  if (test.value.value_or(0) > 0)
    recordProxyDelay(m_state.delayDataSourceProvider, test);
  else if (m_state.delayOf(name, testUrl).value_or(0) >= 0)
    co_await whileWanted(m_exists, testProxyDelay(name, testUrl));
}

QCoro::Task<> ProxyController::runGroupDelayTest(QStringList names, QString testUrl) {
  // After a crash there is none, and every node would seem to be dead.
  if (!m_tools.connection.isCoreConnected())
    co_await whileWanted(m_exists, outcomeOf(m_tools.connection.bringCoreInStep()));
  // 40 names make batches of 16, 16 and 8. Each batch waits for the one before, which limits the
  // tests that run at once.
  for (qsizetype first = 0; first < names.size(); first += batchSize) {
    std::vector<QCoro::Task<>> tests;
    // A task runs up to its first wait as soon as it is made, so the marks of a whole batch are
    // set in one change.
    changeTogether([&] {
      for (const QString &name : names.mid(first, batchSize)) tests.push_back(testProxyDelay(name, testUrl));
    });
    for (QCoro::Task<> &test : tests) co_await whileWanted(m_exists, std::move(test));
  }
  m_state.sortNumProvider.update([](int &number) { ++number; });
}
