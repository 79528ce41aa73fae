#pragma once

#include "live_state.h"

// The page that the operator's link names, such as "tarsil://page/orders" or "/app/orders"; none if it names none.
std::optional<PageLabel> pageLabelForLink(const QString &link);
