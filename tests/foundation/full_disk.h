#pragma once

#include <signal.h>
#include <sys/resource.h>

// As long as this lives no file grows beyond the size, as on a disk without more room; 0 changes nothing.
class FullDisk {
 public:
  explicit FullDisk(rlim_t bytes = 100) {
    signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &m_former);
    const rlimit limit{bytes ? bytes : m_former.rlim_cur, m_former.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &m_former); }
  FullDisk(const FullDisk &) = delete;

 private:
  rlimit m_former{};
};
