#pragma once

#include <sys/resource.h>

#include <fstream>
#include <string>

// What is made of damaged input may take so much more memory, and ends the test beyond that: a single loop
// could take the whole machine.
class MemoryLimit {
 public:
  explicit MemoryLimit(rlim_t megabytes) {
    getrlimit(RLIMIT_DATA, &before_);
    rlimit limited = before_;
    limited.rlim_cur = taken() + megabytes * 1024 * 1024;
    setrlimit(RLIMIT_DATA, &limited);
  }
  ~MemoryLimit() { setrlimit(RLIMIT_DATA, &before_); }
  MemoryLimit(const MemoryLimit&) = delete;
  MemoryLimit& operator=(const MemoryLimit&) = delete;

 private:
  static rlim_t taken() {
    std::ifstream status("/proc/self/status");
    rlim_t kilobytes = 0;
    for (std::string word; status >> word;)
      if (word == "VmData:") status >> kilobytes;
    return kilobytes * 1024;
  }

  rlimit before_{};
};
