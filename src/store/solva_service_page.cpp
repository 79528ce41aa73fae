#include "solva_service_page.h"

SolvaServicePage::SolvaServicePage(const AppState &state, const WindowActivity &window) : m_watcher(state, window) {
  m_watcher.mayActProvider.listen(this, [this](bool, bool) { beginVisit(); });
}

void SolvaServicePage::beginVisit() {
  m_visit = m_visits.begin();
  emit changed();
}
