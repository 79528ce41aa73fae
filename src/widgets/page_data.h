#pragma once

#include "app_log.h"
#include "auto_refresh_page_state.h"
#include "busy_mark.h"
#include "failure_type.h"
#include "shared_result.h"

// What a page shows of the account. It is loaded each time somebody comes to the page, and stays while a later load
// fails.
//
//   PageData<Invitations> m_invitations{services, PageLabel::invite, "invitations",
//                                       [this](Wanted wanted) { return fetchInvitations(m_api, session(), wanted); },
//                                       [this] { emit changed(); }};
template <class T>
class PageData {
 public:
  using Load = std::function<QCoro::Task<T>(Wanted stillWanted)>;

  // The name is for the log.
  PageData(const Services &services, PageLabel page, QString name, Load fetch, std::function<void()> changed)
      : m_name(std::move(name)),
        m_fetch(std::move(fetch)),
        m_changed(std::move(changed)),
        m_page(services, page,
               {.load = [this](Wanted isLookedAt) { return load(isLookedAt); }, .reset = [this] { forget(); }}) {}

  const std::optional<T> &read() const { return m_value; }
  bool isLoading() const { return m_page.isLoading(m_loading, m_value || m_failed); }
  bool hasFailed() const { return m_failed; }  // the latest load

  // For who has asked for it, or has changed something: ends once the page shows what holds from now on, or that this
  // can't be learned.
  QCoro::Task<> reload() {
    m_loads.begin();  // a load under way may tell what held before
    m_page.requestReload();
    return m_next.join();
  }

 private:
  QCoro::Task<> load(Wanted isLookedAt) {
    const Wanted wanted = [isLookedAt, isLatest = m_loads.begin()] { return isLatest() && isLookedAt(); };
    const Outcome<T> loaded = co_await m_loading.during(wanted, m_fetch(wanted));
    m_failed = !loaded.value;
    if (m_failed) appLog("load " + m_name + " failed: " + failureText(loaded.failure), LogLevel::warning);
    if (loaded.value) m_value = loaded.value;
    std::exchange(m_next, {}).succeed();
    m_changed();
    if (loaded.failure) std::rethrow_exception(loaded.failure);
  }

  void forget() {
    m_loads.begin();
    m_value.reset();
    m_failed = false;
    std::exchange(m_next, {}).fail(SupersededRequest());
    m_changed();
  }

  const QString m_name;
  const Load m_fetch;
  const std::function<void()> m_changed;
  std::optional<T> m_value;
  bool m_failed = false;
  StillWanted m_loads;
  SharedResult<> m_next;
  BusyMark m_loading{m_changed};
  AutoRefreshPageState m_page;
};
