#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "platform/machine/user.h"
#include "platform/machine/walk_list.h"
#include "win/messages.h"

class Machine;

// What waits for the user, as the pump needs to know it.
struct Waiting {
  std::wstring name;                         // for a person who reads why a step was refused
  std::function<bool(const Step&)> accepts;  // whether a step answers this wait
  std::function<bool()> over;                // whether something other than a step has ended it; may be empty
};

// Moves everything on while something waits: posted messages first, then due timers, then idle handlers, then
// the user's next step.
class Pump {
 public:
  using Hook = bool (*)(MSG*);
  using IdleHandler = void (*)();

  explicit Pump(Machine& machine) : machine_(machine) {}

  void post(const MSG& message) { queue_.push_back(message); }
  // Handles all posted messages, due timers and, once nothing else is left, the idle handlers.
  void run();
  // Lets time pass, with every timer that falls due on the way.
  void sleep(std::int64_t milliseconds);

  // The step that answers the wait; none when the wait was ended otherwise or is cancelled.
  std::optional<Step> next(const Waiting& waiting);

  std::deque<MSG>& queue() { return queue_; }

  WalkList<Hook> hooks;  // see each message before its window; the first that answers true has consumed it
  WalkList<IdleHandler> idleHandlers;

 private:
  void runMessages();
  void unanswered(const Waiting& waiting, const std::wstring& why);

  Machine& machine_;
  std::deque<MSG> queue_;
  int unansweredWaits_ = 0;
};
