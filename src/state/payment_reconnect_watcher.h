#pragma once

#include "provider.h"

struct AppState;
class WindowActivity;

// Tells a page that moves money when it may act: only while the user looks at it, online and still signed in to the
// account for which it was opened.
class PaymentReconnectWatcher {
 public:
  PaymentReconnectWatcher(const AppState &state, const WindowActivity &window);

  const QString accountKey;  // empty if nobody was signed in; then it never may

  Computed<bool> sameAccountProvider;
  Computed<bool> mayActProvider;
};
