#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "win/time.h"

class Timers {
 public:
  struct Timer {
    HWND window;
    std::uintptr_t id;
    std::int64_t period;
    TIMERPROC callback;
    std::int64_t due;
    std::function<void()> event = {};  // what a timer does that sends no message
    const void* code = nullptr;        // of a program that it calls
  };

  // Replaces the window's timer of the same number.
  std::uintptr_t set(const Timer& timer);
  bool kill(HWND window, std::uintptr_t id);
  void forget(HWND window);

  const std::vector<Timer>& all() const { return timers_; }
  // When the first timer falls due.
  std::optional<std::int64_t> next() const;
  // Does what is due of the timers that send no messages.
  void runEvents(std::int64_t now);
  // Lets the timer run again from now on.
  void restart(HWND window, std::uintptr_t id, std::int64_t now);

 private:
  std::vector<Timer> timers_;
  std::uintptr_t lastNumber_ = 0;
};
