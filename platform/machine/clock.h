#pragma once

#include <cstdint>
#include <functional>

// Time of the machine in milliseconds. It moves only when something waits.
class Clock {
 public:
  std::int64_t now() const { return now_; }
  void advance(std::int64_t milliseconds) { now_ += milliseconds; }
  // Lets the time pass for somebody who sees it.
  void sleep(std::int64_t milliseconds) {
    if (realSleep) realSleep(milliseconds);
    advance(milliseconds);
  }

  // Seconds since 1970 in the machine's own time zone.
  std::int64_t date() const { return realDate ? realDate() : startDate + now_ / 1000; }

  std::int64_t startDate = 0;
  std::int64_t secondsEast = 0;  // that the time zone is ahead of universal time
  // For a person, who lives in real time.
  std::function<std::int64_t()> realDate;
  std::function<void(std::int64_t milliseconds)> realSleep;

 private:
  std::int64_t now_ = 0;
};
