/*
 * Keeps the timers of windows and of the multimedia calls in one list, with due times on the
 * machine's clock. SetTimer and timeSetEvent both add through set, which first removes a timer of
 * the same window and number. Timers with an event are run by runEvents; the others are left for
 * whoever reads the list. What is taken from the ledger in set is given back in kill, so removal
 * has to go through kill.
 */
#include "platform/machine/timers.h"

#include <algorithm>
#include <memory>

#include "platform/machine/clock.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {

constexpr const wchar_t* kTimer = L"timer";
constexpr const wchar_t* kResolution = L"timer resolution";
constexpr UINT kShortestPeriod = 10;

auto is(HWND window, std::uintptr_t id) {
  return [=](const Timers::Timer& timer) { return timer.window == window && timer.id == id; };
}

}  // namespace

std::uintptr_t Timers::set(const Timer& timer) {
  kill(timer.window, timer.id);
  timers_.push_back(timer);
  // Timers without a window get the next number, counted from 1, whatever number was asked for.
  // SetTimer and timeSetEvent share the count, so their numbers don't collide.
  if (!timer.window) timers_.back().id = ++lastNumber_;
  Machine::current().ledger.take(kTimer, {timer.code, timer.code});
  return timers_.back().id;
}

bool Timers::kill(HWND window, std::uintptr_t id) {
  const auto found = std::find_if(timers_.begin(), timers_.end(), is(window, id));
  if (found == timers_.end()) return false;
  Machine::current().ledger.give(kTimer, {found->code, found->code});
  timers_.erase(found);
  return true;
}

void Timers::forget(HWND window) {
  // The search starts afresh each time, because kill erases from the list and makes iterators into
  // it invalid.
  while (true) {
    const auto found =
        std::find_if(timers_.begin(), timers_.end(), [&](const Timer& t) { return t.window == window; });
    if (found == timers_.end()) return;
    kill(window, found->id);
  }
}

std::optional<std::int64_t> Timers::next() const {
  std::optional<std::int64_t> first;
  // With no first yet, the timer is compared with itself, so an empty list answers none.
  for (const Timer& timer : timers_) first = std::min(first.value_or(timer.due), timer.due);
  return first;
}

void Timers::restart(HWND window, std::uintptr_t id, std::int64_t now) {
  const auto found = std::find_if(timers_.begin(), timers_.end(), is(window, id));
  if (found != timers_.end()) found->due = now + found->period;
}

void Timers::runEvents(std::int64_t now) {
  const auto isDue = [&](const Timer& timer) { return timer.event && timer.due <= now; };
  for (auto due = std::find_if(timers_.begin(), timers_.end(), isDue); due != timers_.end();
       due = std::find_if(timers_.begin(), timers_.end(), isDue)) {
    // The next time is reckoned from now, so missed runs aren't made up: with a period of 50, due
    // at 100 and run at 130, it is due again at 180. It is set before the event runs, or the
    // search would find the same timer again.
    due->due = now + due->period;
    // A copy is run because the event may kill its own timer or add others, which would destroy or
    // move the function in the list. For the same reason the loop searches from the start
    // afterwards.
    const std::function<void()> event = due->event;
    event();
  }
}

std::uintptr_t SetTimer(HWND window, std::uintptr_t id, UINT milliseconds, TIMERPROC callback) {
  Machine& machine = Machine::current();
  // Shorter periods are lengthened: 0 and 1 both become 10.
  const std::int64_t period = std::max(milliseconds, kShortestPeriod);
  return machine.timers.set({.window = window,
                             .id = id,
                             .period = period,
                             .callback = callback,
                             .due = machine.clock.now() + period,
                             .code = reinterpret_cast<const void*>(callback)});
}

BOOL KillTimer(HWND window, std::uintptr_t id) { return Machine::current().timers.kill(window, id); }

UINT timeSetEvent(UINT milliseconds, UINT, LPTIMECALLBACK callback, std::uintptr_t user, UINT options) {
  Machine& machine = Machine::current();
  // A period of 0 would stay due for good and keep runEvents from ending. The answer 0 means
  // failure.
  if (!callback || milliseconds == 0 || !(options & TIME_PERIODIC)) return 0;
  // The callback is to be told its number, which is known only after set. The event therefore
  // holds a shared place that is filled in afterwards.
  const auto id = std::make_shared<UINT>();
  *id = static_cast<UINT>(machine.timers.set({.window = nullptr,
                                              .id = 0,
                                              .period = milliseconds,
                                              .callback = nullptr,
                                              .due = machine.clock.now() + milliseconds,
                                              .event = [=] { callback(*id, 0, user, 0, 0); },
                                              .code = reinterpret_cast<const void*>(callback)}));
  return *id;
}

UINT timeKillEvent(UINT id) { return Machine::current().timers.kill(nullptr, id) ? 0 : 1; }

UINT timeBeginPeriod(UINT) {
  Machine::current().ledger.take(kResolution);
  return 0;
}
UINT timeEndPeriod(UINT) {
  Machine::current().ledger.give(kResolution);
  return 0;
}

void Sleep(DWORD milliseconds) { Machine::current().clock.sleep(milliseconds); }

// The cast keeps the low 32 bits, so the count starts again from 0 after about 49.7 days.
DWORD GetTickCount() { return static_cast<DWORD>(Machine::current().clock.now()); }
