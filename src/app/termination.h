#pragma once

// When the system ends the program, as it may at log-out, or a terminal does, that is a request to quit from here on.
void quitWhenTerminated();
