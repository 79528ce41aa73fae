#include "ip_lookup_dialog_controller.h"

#include "dialogs.h"
#include "http_request_service.h"

using namespace std::chrono_literals;

IpLookupDialogController::IpLookupDialogController(HttpRequestService &http,
                                                   const QList<Deployment::IpService> &services, Dialogs &dialogs)
    : m_http(http), m_service(services.value(0).address), m_dialogs(dialogs) {}

void IpLookupDialogController::open() {
  fetchPublicIpInfo();
  m_dialogs.open("Tarsil/Tools/IpLookupDialog.qml", {{"lookup", QVariant::fromValue(this)}});
}

void IpLookupDialogController::fetchPublicIpInfo() { detach(load()); }

QCoro::Task<> IpLookupDialogController::load() {
  m_data = Json();
  const auto answer = co_await m_loading.during(m_lookups.begin(), ask());
  m_data = answer.value.value_or(Json());
  emit changed();
}

QCoro::Task<Json> IpLookupDialogController::ask() const {
  const HttpRequest request{.url = m_service, .limits = {.whole = 10s, .body = 1 << 20}, .followsRedirects = true};
  const Json answer = parseJson(expectSuccess(co_await m_http.sendProxied(request)).body);
  if (!answer.is_object() || answer.value("success", Json()) == false) throw FormatError("invalid IP response");
  co_return answer;
}

QString IpLookupDialogController::text(const char *key, const char *part) const {
  Json value = m_data.is_object() ? m_data.value(key, Json()) : Json();
  if (part) value = value.is_object() ? value.value(part, Json()) : Json();
  const QString text = value.is_string() ? jsonToText(value).trimmed()
                       : value.is_null() ? QString()
                                         : QString::fromUtf8(dumpJson(value));
  return text.isEmpty() ? "--" : text;
}
