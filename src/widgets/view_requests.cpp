#include "view_requests.h"

#include <QMetaMethod>

void ViewRequest::answer(const QVariant &value) {
  m_answer.succeed(value);
  deleteLater();
}

QPointer<ViewRequest> ViewRequests::open(const QString &view, const QVariantMap &properties) {
  auto *request = new ViewRequest(view, properties, this);
  if (isSignalConnected(QMetaMethod::fromSignal(&ViewRequests::requested)))
    emit requested(request);
  else
    request->answer({});
  return request;
}

QCoro::Task<QVariant> ViewRequests::show(const QString &view, const QVariantMap &properties) {
  return open(view, properties)->answered();
}
