#pragma once

#include <QTimer>

#include "provider.h"

// Tells that something loads, and stays on for at least a second, so that it doesn't flicker.
class LoadingMark : public Provider<bool> {
 public:
  LoadingMark();

  void start();
  void stop();

 private:
  QTimer m_shortest;
  bool m_stopped = true;
};
