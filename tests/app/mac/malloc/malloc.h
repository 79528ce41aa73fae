#pragma once

#include <cstddef>

// As much of the system as freed_memory.cpp calls.

std::size_t malloc_zone_pressure_relief(struct Zone *zone, std::size_t goal);
