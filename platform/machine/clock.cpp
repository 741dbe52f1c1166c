/*
 * Moves the machine's time on and wakes the workers that wait for a moment in it. The time changes
 * in advance alone, which adds under the lock and notifies afterwards, so that no worker misses a
 * change between its test and its wait. The moments awaited stand sorted in a multiset, from which
 * sleeping and nextWaking read what is still to come.
 */
#include "platform/machine/clock.h"

#include <iterator>

void Clock::advance(std::int64_t milliseconds) {
  {
    const std::lock_guard lock(lock_);
    now_ += milliseconds;
  }
  changed_.notify_all();
}

void Clock::sleep(std::int64_t milliseconds) {
  if (realSleep) realSleep(milliseconds);
  // The advance below already counts this sleep; without a new starting moment follow would add
  // the same real time again.
  if (followed_) followed_ = realTime();
  advance(milliseconds);
}

bool Clock::sleepAside(const std::stop_token& stop, std::int64_t milliseconds,
                       const std::function<void()>& isAsleep) {
  std::unique_lock lock(lock_);
  const auto waking = wakings_.insert(now_ + milliseconds);
  // The callback runs without the lock, so it may call sleeping or advance, which take it
  // themselves.
  lock.unlock();
  isAsleep();
  lock.lock();
  changed_.wait(lock, stop, [&] { return now_ >= *waking; });
  wakings_.erase(waking);
  return stop.stop_requested();
}

int Clock::sleeping() const {
  const std::lock_guard lock(lock_);
  // A worker whose moment has come may not have erased its entry yet; upper_bound leaves it out.
  return static_cast<int>(std::distance(wakings_.upper_bound(now_), wakings_.end()));
}

std::optional<std::int64_t> Clock::nextWaking() const {
  const std::lock_guard lock(lock_);
  const auto next = wakings_.upper_bound(now_);
  return next == wakings_.end() ? std::nullopt : std::optional(*next);
}

void Clock::follow() {
  if (!followed_) return;
  // What is cut off below a millisecond stays in the difference for the next call, as followed_
  // moves by whole milliseconds.
  const auto passed = std::chrono::duration_cast<std::chrono::milliseconds>(realTime() - *followed_);
  *followed_ += passed;
  advance(passed.count());
}
