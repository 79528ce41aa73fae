#pragma once

#include <cstdint>

// As much of the system as memory_poller.cpp calls.

struct mach_task_basic_info {
  std::uint64_t virtual_size, resident_size, resident_size_max;
};
using mach_msg_type_number_t = unsigned;
using task_info_t = int *;

constexpr int MACH_TASK_BASIC_INFO = 20;
constexpr mach_msg_type_number_t MACH_TASK_BASIC_INFO_COUNT = 12;

unsigned mach_task_self();
int task_info(unsigned task, int flavor, task_info_t info, mach_msg_type_number_t *count);
