#pragma once

#include "selection_paths.h"
#include "switch_attempt.h"

// Lets the running core use other members and another mode without a new document, in its turn. It gets the former ones
// back if it refuses one, or if the attempt is overtaken, and its document anew if that fails too. Gives the settings
// that the core has now; nobody has written the mode into the program's own yet.
QCoro::Task<UpdateParams> switchInPlace(ProxyController::Tools tools, const SwitchAttempt &attempt,
                                        SelectedMap selections, Mode mode);
