#include "announcement_center.h"

#include <QDateTime>
#include <QTextDocumentFragment>

#include "app_log.h"
#include "failure_as.h"
#include "failure_type.h"
#include "html_blocks.h"
#include "toast_host.h"
#include "web_links.h"

AnnouncementCenter::AnnouncementCenter(const QList<Announcement> &announcements, const QUrl &base,
                                       const Services &services, bool silent, Silence silence)
    : m_announcements(announcements),
      m_base(base),
      m_services(services),
      m_silence(std::move(silence)),
      m_isSilent(silent) {}

QString AnnouncementCenter::time() const {
  const auto created = shown().createdAt;
  return created ? QDateTime::fromSecsSinceEpoch(*created).toString("yyyy-MM-dd HH:mm") : "--";
}

QString AnnouncementCenter::beginning() const {
  QString words;
  for (const HtmlBlock &block : htmlBlocks(content(), m_base)) {
    if (words.size() > 300) break;
    words += QTextDocumentFragment::fromHtml(block.text).toPlainText() + u'\n';
  }
  return words;
}

void AnnouncementCenter::step(int by) {
  const int next = std::clamp(m_index + by, 0, count() - 1);
  if (std::exchange(m_index, next) != next) emit changed();
}

void AnnouncementCenter::openLink(const QUrl &address) { detach(openInBrowser(address.toString(QUrl::FullyEncoded))); }

QCoro::Task<> AnnouncementCenter::openInBrowser(QString address) {
  ToastHost &toasts = m_services.toasts;
  if (!co_await m_services.links.open(address)) toasts.show(qtTrId("supportOpenBrowserFailed"));
}

void AnnouncementCenter::setSilent(bool silent) { detach(keepSilent(silent)); }

void AnnouncementCenter::showSilent(bool silent) {
  m_isSilent = silent;
  emit silentChanged();
}

QCoro::Task<> AnnouncementCenter::keepSilent(bool silent) {
  showSilent(silent);
  const auto kept = co_await whileWanted(m_exists, outcomeOf(m_silence(silent)));
  if (!kept.failure) co_return;
  appLog("save announcement reminder preference failed: " + failureText(kept.failure), LogLevel::warning);
  showSilent(!silent);
}
