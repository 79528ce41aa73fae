#pragma once

#include <QString>
#include <chrono>
#include <functional>

// The time of day, handed in so that a test can set it. Unlike QDateTime it knows microseconds.
using Clock = std::function<std::chrono::system_clock::time_point()>;

// "2026-03-05T08:09:10.123Z"; six digits stand behind the point unless it's a whole millisecond.
QString utcText(std::chrono::system_clock::time_point time);
