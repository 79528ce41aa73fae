#include "mac_announcement.h"

#ifdef Q_OS_MACOS
#include "objective_c.h"

// As AppKit declares them, for Objective-C alone.
extern "C" {
extern const id NSAccessibilityAnnouncementRequestedNotification, NSAccessibilityAnnouncementKey,
    NSAccessibilityPriorityKey;
void NSAccessibilityPostNotificationWithUserInfo(id element, id notification, id userInfo);
}

void announceOnMac(const QString &text) {
  constexpr long high = 90;  // else the control that gets the focus meanwhile would silence it

  const id window = send<id>(send<id>("NSApplication", "sharedApplication"), "mainWindow");
  if (!window) return;
  const id words = send<id>("NSString", "stringWithUTF8String:", text.toUtf8().constData());
  const id priority = send<id>("NSNumber", "numberWithLong:", high);
  const id info = send<id>("NSMutableDictionary", "dictionary");
  send<void>(info, "setObject:forKey:", words, NSAccessibilityAnnouncementKey);
  send<void>(info, "setObject:forKey:", priority, NSAccessibilityPriorityKey);
  NSAccessibilityPostNotificationWithUserInfo(window, NSAccessibilityAnnouncementRequestedNotification, info);
}
#else
void announceOnMac(const QString &) {}
#endif
