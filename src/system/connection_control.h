#pragma once

#include "waiting.h"

// What the system's side asks of the connection.
struct ConnectionControl {
  // Connects or disconnects, as if the user had asked for it.
  std::function<QCoro::Task<>(bool running)> request = [](bool) -> QCoro::Task<> { co_return; };
  // Gives what is true until somebody asks anew.
  std::function<Wanted()> presentRequest = [] { return Wanted([] { return true; }); };
};
