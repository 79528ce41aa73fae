#include "provider.h"

#include <QPointer>
#include <QScopedValueRollback>

static int openChanges = 0;
static QList<QPointer<AnyProvider>> changedProviders;

// A listener that ran while the change still spreads would see old computed values, and what it sets would get lost.
void AnyProvider::tellSoon() { changedProviders.append(this); }

void changeTogether(const std::function<void()> &change) {
  {
    const QScopedValueRollback open(openChanges, openChanges + 1);
    change();
  }
  while (openChanges == 0 && !changedProviders.isEmpty())
    if (const QPointer<AnyProvider> provider = changedProviders.takeFirst()) emit provider->changed();
}
