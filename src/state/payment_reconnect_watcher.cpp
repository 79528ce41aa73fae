#include "payment_reconnect_watcher.h"

#include "app_state.h"
#include "window_activity.h"

PaymentReconnectWatcher::PaymentReconnectWatcher(const AppState &state, const WindowActivity &window)
    : accountKey(state.ruleAccountKeyProvider.read().value_or(QString())),
      // A new session of the same account changes nothing.
      sameAccountProvider([key = accountKey, &state] {
        return !key.isEmpty() && state.ruleAccountKeyProvider.read() == key && state.sessionProvider.read() != nullptr;
      }),
      mayActProvider([this, &state, &window] {
        return sameAccountProvider.read() && window.activeProvider.read() && !state.offlineModeProvider.read();
      }) {}
