#pragma once

// A Mac that restarts or shuts down asks each program to quit, and takes anything but a yes for a no, which stops it.
// From here on it is told to wait until the program has ended,
void letMacWaitForExit();
// or that the exit was called off.
void tellMacThatWeStay();
