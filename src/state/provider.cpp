#include "provider.h"

#include <QPointer>
#include <QScopedValueRollback>

#include "app_log.h"

static int openChanges = 0;
static QList<QPointer<AnyProvider>> changedProviders;

// A listener that ran while the change still spreads would see old computed values, and what it sets would get lost.
void AnyProvider::tellSoon() { changedProviders.append(this); }

void AnyProvider::tell(const std::function<void()> &listener) {
  try {
    listener();
  } catch (const std::exception &failure) {
    appLog(QStringLiteral("a listener failed: ") + failure.what(), LogLevel::error);
  }
}

void changeTogether(const std::function<void()> &change) {
  {
    const QScopedValueRollback open(openChanges, openChanges + 1);
    change();
  }
  while (openChanges == 0 && !changedProviders.isEmpty())
    if (const QPointer<AnyProvider> provider = changedProviders.takeFirst()) emit provider->changed();
}
