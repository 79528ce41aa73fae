#include "announcement.h"

#include "account_keys.h"
#include "api_replies.h"
#include "failures.h"
#include "html_blocks.h"

// The operator's tag for what is to pop up.
constexpr auto popupTag = u"弹窗";
constexpr qint64 mostAnnouncements = 1'000'000;
// More than its lines hold; it would only hold the window up.
constexpr qsizetype longestTitle = 500;

static std::optional<Announcement> readAnnouncement(const QUrl &address, const Json &entry) {
  if (!entry.is_object()) return {};
  const auto member = [&](const char *key) { return entry.value(key, Json()); };
  const auto id = readJsonIntLenient(member("id"));
  const QString title = readLooseText(member("title")).left(longestTitle), content = readLooseText(member("content"));
  if (!id || title.isEmpty()) return {};

  const Json image = member("img_url").is_null() ? member("image_url") : member("img_url");
  const QStringList tags = parseDistinctStringList(member("tags"));
  const QUrl imageUrl = admittedAddress(readLooseText(image), address);
  const Json all{
      *id,     parseEpochSeconds(member("updated_at")), member("version"), member("revision"), title, content, tags,
      imageUrl};
  return Announcement{.id = *id,
                      .title = title,
                      .content = content,
                      .imageUrl = imageUrl,
                      .createdAt = parseEpochSeconds(member("created_at")),
                      .popsUp = tags.contains(popupTag),
                      .version = sha256Hex(QString::fromUtf8(dumpJson(all)))};
}

AnnouncementPage parseAnnouncementPage(const QUrl &address, const Json &reply) {
  const Json data = reply.value("data", Json());
  if (!data.is_array())
    throw XboardAuthException(XboardAuthFailure::invalidResponse, qtTrId("公告列表响应缺少 data 数组"),
                              {.endpoint = address});
  AnnouncementPage page;
  for (const Json &entry : data)
    if (const auto announcement = readAnnouncement(address, entry)) page.announcements << *announcement;
  const qint64 here = page.announcements.size();
  page.total = std::clamp(readJsonIntLenient(reply.value("total", Json())).value_or(here), here, mostAnnouncements);
  return page;
}
