#include "web_links.h"

#include <QUrl>

#include "command_runner.h"
#include "dialogs.h"

namespace {

// Empty if it isn't one.
QString webAddress(const QString &text) {
  const QUrl url(text.trimmed());
  const bool isWeb = (url.scheme() == "http" || url.scheme() == "https") && !url.host().isEmpty();
  return isWeb ? QString::fromLatin1(url.toEncoded()) : QString();
}

QCoro::Task<bool> runOpen(CommandRunner system, QString address) {
  const CommandOutcome outcome = co_await system.runAll({{"/usr/bin/open", address}});
  co_return outcome.ok;
}

}  // namespace

QCoro::Task<bool> WebLinks::open(QString text) const {
  const QString address = webAddress(text);
  co_return !address.isEmpty() && co_await m_open(address);
}

QCoro::Task<bool> WebLinks::confirmAndOpen(QString address) const {
  if (webAddress(address).isEmpty()) co_return false;
  const Question question{
      .text = address, .title = qtTrId("externalLink"), .confirm = {qtTrId("go")}, .name = "external-link-dialog"};
  const auto sure = co_await m_dialogs.confirm(question);
  co_return sure == true && co_await open(address);
}

WebLinks::Open openBySystem(const CommandRunner &system) {
  return [system](const QString &address) { return runOpen(system, address); };
}
