#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <mutex>
#include <optional>
#include <set>
#include <stop_token>

// Time of the machine in milliseconds. It moves only when something waits, and for a person who types also
// with the real one. Every thread may use it.
class Clock {
 public:
  std::int64_t now() const { return now_; }
  void advance(std::int64_t milliseconds);
  // Lets the time pass for somebody who sees it.
  void sleep(std::int64_t milliseconds);

  // Has a worker sleep until so much time has passed or it is asked to stop; answers whether it was. Calls
  // back once it counts as asleep.
  bool sleepAside(const std::stop_token& stop, std::int64_t milliseconds,
                  const std::function<void()>& isAsleep);
  // How many workers sleep whose moment has not come yet, and when the first of them wakes.
  int sleeping() const;
  std::optional<std::int64_t> nextWaking() const;

  // Catches up with the real time that has passed, once it was asked to follow it.
  void follow();
  void followRealTime() { followed_ = realTime(); }

  // Seconds since 1970 in the machine's own time zone, and everywhere.
  std::int64_t date() const {
    const std::int64_t universal = universalDate();
    return universal + secondsEastAt(universal);
  }
  std::int64_t universalDate() const { return realDate ? realDate() : startDate - secondsEast + now_ / 1000; }

  std::int64_t startDate = 0;    // in the machine's own time zone
  std::int64_t secondsEast = 0;  // that the time zone is ahead of universal time then
  // The same at another moment, for a time zone with summer time.
  std::int64_t secondsEastAt(std::int64_t universalDate) const {
    return zoneAt ? zoneAt(universalDate) : secondsEast;
  }
  std::function<std::int64_t(std::int64_t universalDate)> zoneAt;
  // For a person, who lives in real time; everywhere the same.
  std::function<std::int64_t()> realDate;
  std::function<void(std::int64_t milliseconds)> realSleep;
  std::function<std::chrono::steady_clock::time_point()> realTime = std::chrono::steady_clock::now;

 private:
  std::atomic<std::int64_t> now_ = 0;
  std::optional<std::chrono::steady_clock::time_point> followed_;  // up to this moment
  mutable std::mutex lock_;
  std::condition_variable_any changed_;
  std::multiset<std::int64_t> wakings_;
};
