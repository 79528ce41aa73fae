#pragma once

#include "record.h"
#include "waiting.h"

struct SignedInSession;
class XboardApiClient;

// A short message of the operator for one account.
struct SiteMessage {
  qint64 id = 0;
  QString marqueeText;  // runs along the dashboard
  QString title;        // perhaps empty
  QString detailText;
  QString actionUrl;  // where it leads; perhaps empty
  qint64 priority = 0;
  std::optional<qint64> publishedAt;
  std::optional<qint64> expiresAt;
  static PlainFields fields();
  bool operator==(const SiteMessage &) const;
};

// Those of a list that can be read, from the operator or as they were kept; each once.
QList<SiteMessage> readSiteMessages(const Json &list);

// The operator's answer isn't what it should be.
class SiteMessageException : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

// What is new, at most ten. Throws SiteMessageException.
QList<SiteMessage> parseUnreadSiteMessages(const Json &reply);

using SessionPointer = std::shared_ptr<const SignedInSession>;
QCoro::Task<QList<SiteMessage>> fetchUnreadSiteMessages(XboardApiClient &api, SessionPointer session,
                                                        Wanted stillWanted);
QCoro::Task<> markSiteMessageRead(XboardApiClient &api, SessionPointer session, qint64 id);

// How long a text takes from edge to edge: seven letters a second, and neither a rush nor for ever.
std::chrono::milliseconds marqueeTime(const QString &text);
