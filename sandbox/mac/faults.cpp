/*
 * Passes a call on to its tool, unless its place is the one given in the file "fault", where it
 * goes wrong in the way named there.
 */
#include "faults.h"

#include <fcntl.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <fstream>
#include <thread>

namespace {

// Calls run side by side: where each has written tells its place.
int countCall() {
  const int file = open((macDirectory() / "calls").c_str(), O_WRONLY | O_APPEND);
  if (file < 0 || write(file, ".", 1) != 1) throw std::runtime_error("can't count the calls");
  // After an appending write the offset is the end of its own byte: with two bytes there before,
  // it is 3.
  const int count = int(lseek(file, 0, SEEK_CUR));
  close(file);
  return count;
}

}  // namespace

Answer runWithFault(const Call &call, Answer (*run)(const Call &call)) {
  int place = 0;
  std::string how;
  std::getline(std::ifstream(macDirectory() / "fault") >> place >> std::ws, how);
  const bool isChange = !call.arguments.empty() && call.arguments[0].starts_with("-set");
  // Calls that can't be hit are let through before countCall(), so they leave no byte and don't
  // shift the places of the others.
  if ((how != "fail" && !isChange) || countCall() != place) return run(call);
  if (how == "fail") return {1};
  if (how == "refuse") return {14, "** Error: Command requires admin privileges.\n"};
  if (how == "hang") {
    std::this_thread::sleep_for(std::chrono::minutes(1));
    return {};
  }
  if (how == "kill after") run(call);
  kill(getppid(), SIGKILL);
  return {};
}
