#pragma once

#include "app_state.h"
#include "dialogs.h"
#include "services.h"

// Like Dialogs::show, for what only somebody who is signed in can do: it would stand above the login page. When he is
// signed out, it closes as if he had closed it.
inline QCoro::Task<QVariant> showWhileSignedIn(const Services &services, const QString &view,
                                               const QVariantMap &properties) {
  const QPointer<ViewRequest> shown = services.dialogs.open(view, properties);
  services.state.sessionProvider.listen(shown, [shown](const auto &, const auto &session) {
    if (!session) emit shown->withdrawn();
  });
  return shown->answered();
}
