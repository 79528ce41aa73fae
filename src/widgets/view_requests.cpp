#include "view_requests.h"

#include <QMetaMethod>

void ViewRequest::answer(const QVariant &value) {
  m_answer.succeed(value);
  deleteLater();
}

void ViewRequest::withdraw() {
  m_answer.succeed();
  emit withdrawn();
}

ViewRequests::~ViewRequests() {
  for (const auto &request : std::exchange(m_open, {}))
    if (request) request->withdraw();
}

QPointer<ViewRequest> ViewRequests::open(const QString &view, const QVariantMap &properties) {
  auto *request = new ViewRequest(view, properties);
  m_open.removeAll(nullptr);
  m_open.append(request);
  if (isSignalConnected(QMetaMethod::fromSignal(&ViewRequests::requested)))
    emit requested(request);
  else
    request->answer({});
  return request;
}

QCoro::Task<QVariant> ViewRequests::show(const QString &view, const QVariantMap &properties) {
  return open(view, properties)->answered();
}
