#include "support_scripts.h"

#include "json.h"
#include "read_file.h"
#include "support_profile.h"

// The file holds a function.
static QString callOf(const QString &file, const Json &argument, const QUrl &embedAddress,
                      const QString &sessionToken) {
  const QUrl::FormattingOptions originOnly =
      QUrl::RemoveUserInfo | QUrl::RemovePath | QUrl::RemoveQuery | QUrl::RemoveFragment;
  const Json page{{"origin", embedAddress.adjusted(originOnly).toString(QUrl::FullyEncoded)},
                  {"path", embedAddress.path()},
                  {"token", sessionToken}};
  const QString frame = R"((page => {
    try {
      const token = new URLSearchParams(location.search).get("token_id");
      if (location.origin === page.origin && location.pathname === page.path && token === page.token)
        (%1)(%2);
      return "%3";
    } catch (failure) {
      return String(failure);
    }
  })(%4))";
  const QString function = QString::fromUtf8(readFile(":/Tarsil/Support/" + file).value());
  // All at once, or a text with "%4" in it would be replaced too.
  return frame.arg(function, QString::fromUtf8(dumpJson(argument)), scriptSuccess, QString::fromUtf8(dumpJson(page)));
}

QString buildSupportBootstrapScript(const QUrl &embedAddress, const QString &sessionToken) {
  return callOf("support_bootstrap.js", Json(), embedAddress, sessionToken);
}

QString buildSupportProfileScript(const QUrl &embedAddress, const QString &sessionToken,
                                  const SupportProfile &profile) {
  const Json handed{{"email", profile.email ? Json(*profile.email) : Json()},
                    {"data", profile.data},
                    {"summary", profile.summary ? Json(*profile.summary) : Json()}};
  return callOf("support_profile.js", handed, embedAddress, sessionToken);
}

// A page may replace its console's functions later.
QString supportReadyChannelScript() {
  return QString(R"({
    const log = console.log.bind(console);
    window.TarsilSupportReady = Object.freeze({ postMessage: text => log("%1" + text) });
  })")
      .arg(readyChannelName);
}
