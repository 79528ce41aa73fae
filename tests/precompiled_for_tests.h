#pragma once

// What nearly every test reads, compiled once.
#include <QTest>

#include "precompiled.h"
