#pragma once

#include <cstdint>

// Time of the machine in milliseconds. It moves only when something waits.
class Clock {
 public:
  std::int64_t now() const { return now_; }
  void advance(std::int64_t milliseconds) { now_ += milliseconds; }

  // Seconds since 1970 at the machine's start, for dates.
  std::int64_t startDate = 0;

 private:
  std::int64_t now_ = 0;
};
