#include "solva_service_page.h"

#include "failure_as.h"

SolvaServicePage::SolvaServicePage(const AppState &state, const WindowActivity &window) : m_watcher(state, window) {
  m_watcher.mayActProvider.listen(this, [this](bool, bool) { beginVisit(); });
}

void SolvaServicePage::beginVisit() {
  m_visit = m_visits.begin();
  emit changed();
}

QCoro::Task<> SolvaServicePage::loadApart(QCoro::Task<> part) {
  const auto loaded = co_await whileWanted(m_exists, outcomeOf(std::move(part)));
  if (loaded.failure && !failureAs<SupersededRequest>(loaded.failure)) emit outdated();
}
