#pragma once

#include "solva_service_page.h"

// The partner's IP services, put together from choices.
class SolvaProxyIpController : public SolvaServicePage {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made in C++")

 public:
  SolvaProxyIpController(const AppState &state, const WindowActivity &window) : SolvaServicePage(state, window) {}

  QCoro::Task<> load(Wanted wanted) override;
};
