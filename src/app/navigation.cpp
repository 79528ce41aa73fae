#include "navigation.h"

#include "app_state.h"
#include "records/app_settings.h"
#include "toast_host.h"
#include "view_requests.h"

namespace {

struct Entry {
  PageLabel label;
  const char *icon;
  const char *text;
  const char *description = "";
  const char *news = "";
};

constexpr Entry allEntries[] = {
    {PageLabel::dashboard, "home", "acceleratorHome"},
    {PageLabel::profiles, "shopping_cart", "solvaMall"},
    {PageLabel::proxies, "tune", "nodeStatus"},
    {PageLabel::connections, "show_chart", "realTimeConnections"},
    {PageLabel::traffic, "pie_chart", "trafficDetails"},
    {PageLabel::orders, "receipt_long", "myOrders"},
    {PageLabel::invite, "card_giftcard", "invitePromotion"},
    {PageLabel::tools, "person", "personalCenter", "", "ticketUnread"},
    {PageLabel::resources, "settings", "advancedSettings", "", "discoverNewVersion"},
    {PageLabel::practicalTools, "business_center", "practicalTools"},
    {PageLabel::requests, "view_timeline", "requests", "requestsDesc"},
    {PageLabel::logs, "adb", "logs", "logsDesc"},
};

}  // namespace

Navigation::Navigation(AppState &state, ToastHost &toasts, const QList<Page> &pages)
    : m_state(state), m_toasts(toasts), m_pages(pages) {
  state.currentPageLabelProvider.listen(this, [this](PageLabel previous, PageLabel next) {
    stayOnAPage(previous, next);
    emit currentChanged();
  });
  state.appSettingProvider.listen(&AppSettingProps::openLogs, this, [this](bool, bool) {
    emit entriesChanged();
    if (!offers(m_state.currentPageLabelProvider.read())) m_state.currentPageLabelProvider.set(PageLabel::dashboard);
  });
  state.appSettingProvider.listen(&AppSettingProps::isAnimateToPage, this,
                                  [this](bool, bool) { emit animatedChanged(); });
  state.offlineModeProvider.listen(this, [this](bool, bool) { emit outdated(); });
}

QVariantList Navigation::pages() const {
  QVariantList pages;
  for (const Page &page : m_pages)
    pages.append(QVariantMap{{"name", nameOf(page.label)},
                             {"view", QUrl("qrc:/").resolved(page.view)},
                             {"properties", page.properties},
                             {"requests", QVariant::fromValue(page.requests)},
                             {"kept", page.label != PageLabel::dashboard}});
  return pages;
}

QVariantList Navigation::entries() const {
  QVariantList entries;
  for (const Entry &entry : allEntries)
    if (offers(entry.label))
      entries.append(QVariantMap{{"name", nameOf(entry.label)},
                                 {"icon", entry.icon},
                                 {"text", entry.text},
                                 {"description", entry.description},
                                 {"news", entry.news}});
  return entries;
}

QString Navigation::current() const { return nameOf(m_state.currentPageLabelProvider.read()); }

bool Navigation::isAnimated() const { return m_state.appSettingProvider.read().isAnimateToPage; }

void Navigation::open(const QString &name) { m_state.currentPageLabelProvider.set(enumFromText<PageLabel>(name)); }

void Navigation::setMarked(PageLabel label, bool marked) {
  const QString name = nameOf(label);
  if (marked == m_marked.contains(name)) return;
  if (marked)
    m_marked.append(name);
  else
    m_marked.removeOne(name);
  emit markedChanged();
}

bool Navigation::offers(PageLabel label) const {
  if (label == PageLabel::logs && !m_state.appSettingProvider.read().openLogs) return false;
  return std::ranges::any_of(m_pages, [label](const Page &page) { return page.label == label; });
}

void Navigation::stayOnAPage(PageLabel previous, PageLabel next) {
  if (offers(next)) return;
  m_state.currentPageLabelProvider.set(offers(previous) ? previous : PageLabel::dashboard);
  m_toasts.show(qtTrId("featureComingSoon"));
}
