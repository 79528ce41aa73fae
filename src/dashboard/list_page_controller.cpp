#include "list_page_controller.h"

using namespace std::chrono_literals;

ListPageController::ListPageController(const AnyProvider &source) {
  const auto updateIfShown = [this] {
    if (m_shown) update();
  };
  connect(&source, &AnyProvider::changed, this, [=, this] {
    if (m_shown) m_updates.call({}, updateIfShown, 300ms);
  });
}

void ListPageController::setShown(bool shown) {
  if (shown == m_shown) return;
  m_shown = shown;
  if (shown) update();
  emit changed();
}

void ListPageController::setQuery(const QString &query) {
  if (query == m_query) return;
  m_query = query;
  search();
  emit changed();
}

void ListPageController::setKeywords(const QStringList &keywords) {
  if (keywords == m_keywords) return;
  m_keywords = keywords;
  search();
  emit changed();
}
