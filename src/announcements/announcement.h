#pragma once

#include <QUrl>
#include <optional>

#include "json.h"

// A notice of the operator for all his customers.
struct Announcement {
  qint64 id = 0;
  QString title;
  QString content;                  // HTML from outside
  QUrl imageUrl;                    // empty if it has none
  std::optional<qint64> createdAt;  // Unix seconds
  bool popsUp = false;              // it is to be seen without being asked for
  QString version;                  // another one once anything in it has changed
  bool operator==(const Announcement &) const = default;
};

// Some of them, and how many there are on all pages.
struct AnnouncementPage {
  QList<Announcement> announcements;
  qint64 total = 0;
};

// The address is that of the answer. Throws XboardAuthException if it has no list.
AnnouncementPage parseAnnouncementPage(const QUrl &address, const Json &reply);
