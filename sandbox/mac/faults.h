#pragma once

#include "tools.h"

// For a test of what becomes of a program when one call of a tool goes wrong. The file "fault" tells which, counted
// from 1, and how: "fail", or among those that change something "refuse", "hang", and "kill before" and "kill after" it
// ran, which ends the program that called. Tools that are linked in the directory "faulty" count, each with a byte in
// the file "calls".
Answer runWithFault(const Call &call, Answer (*run)(const Call &call));
