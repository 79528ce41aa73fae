#include "page_links.h"

#include <QUrl>

static std::optional<PageLabel> pageNamed(const QString &name) {
  static const QHash<QString, PageLabel> pages = {
      {"home", PageLabel::dashboard},          {"dashboard", PageLabel::dashboard},
      {"purchase", PageLabel::profiles},       {"plans", PageLabel::profiles},
      {"nodes", PageLabel::proxies},           {"connections", PageLabel::connections},
      {"traffic", PageLabel::traffic},         {"orders", PageLabel::orders},
      {"invite", PageLabel::invite},           {"profile", PageLabel::tools},
      {"account", PageLabel::tools},           {"settings", PageLabel::resources},
      {"utilities", PageLabel::practicalTools}};
  const auto page = pages.find(name);
  return page == pages.end() ? std::nullopt : std::optional(*page);
}

std::optional<PageLabel> pageLabelForLink(const QString &link) {
  const QUrl url(link);
  const QStringList path = url.path(QUrl::FullyEncoded).split('/', Qt::SkipEmptyParts);
  if (url.scheme() == "tarsil" && url.host() == "page") return pageNamed(path.value(0));
  // Almost any text is a relative address, so the number of its pieces decides.
  const bool isInApp = url.isRelative() && url.host().isEmpty() && path.size() == 2 && path[0] == "app";
  return isInApp ? pageNamed(path[1]) : std::nullopt;
}
