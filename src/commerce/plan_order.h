#pragma once

#include <QCoroTask>
#include <functional>

struct Plan;

// Opens the checkout for a plan and one of its periods, as "year_price", in the name of who is signed in. Tells once it
// is closed whether the purchase was completed.
using OpenPlanOrder = std::function<QCoro::Task<bool>(Plan plan, QString period)>;
