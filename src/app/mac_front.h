#pragma once

// Undoes "Hide Tarsil", which leaves all windows visible for Qt, and puts the program before all others.
void bringMacToFront();
