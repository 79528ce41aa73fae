#include "solva_proxy_ip_controller.h"

QCoro::Task<> SolvaProxyIpController::load(Wanted) { co_return; }
