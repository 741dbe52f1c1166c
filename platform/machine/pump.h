#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "platform/machine/message_queue.h"
#include "platform/machine/walk_list.h"
#include "platform/user/wait.h"
#include "win/messages.h"

class Machine;

struct MessageFilter {
  HWND window = nullptr;  // with its children; all when none is given
  UINT first = 0;
  UINT last = 0;  // all when both are 0

  bool accepts(HWND to, UINT message) const;
};

// Moves everything on while something waits: posted messages first, then keyboard and mouse, due timers, idle
// handlers and the user's next step.
class Pump {
 public:
  using Hook = bool (*)(MSG*);
  using IdleHandler = void (*)();

  explicit Pump(Machine& machine) : machine_(machine) {}

  // Sends what the system itself has to say, unless a hook consumes it.
  LRESULT notify(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
  // The next message that waits, of keyboard and mouse only when these are wanted.
  std::optional<MSG> take(const MessageFilter& filter, bool remove, bool withInput = true);
  // Handles all messages and, once nothing else is left, the idle handlers. What the user did after the end
  // of a wait is left for whatever comes next.
  using IsOver = std::function<bool()>;
  void run(const IsOver& isOver = {});
  // Lets time pass, with every timer that falls due on the way and all that workers do then.
  void sleep(std::int64_t milliseconds);

  // Hands the user's steps to what waits until that is over. Answers false when it isn't, and is cancelled.
  bool await(Wait& wait);

  // After a failure. The first stop says where the script goes on.
  void stopScript(GoesOn where);
  // After a failure, what was written ahead in vain isn't done, which the user is told.
  void stopTyping(Failure failure);
  // Says that nothing has asked for an answer.
  void passOver(std::wstring_view answer);
  // The user ends the session, and hears when he had written more for it.
  void leave();

  MessageQueue messages;
  std::function<void()> beforeGivingUp;  // saves what can be saved when the process is going to end
  // What the application shows and takes beside its windows. The second answers whether the step was for it.
  std::function<void()> showBeside = [] {};
  std::function<bool(const Step&)> takeBeside = [](const Step&) { return false; };
  // When the user has done something, for what others may have changed while he was waited for.
  std::function<void()> wakeUp = [] {};
  std::optional<int> quit;  // the exit code, once the application was asked to end
  WalkList<Hook> hooks;     // see each message before its window; the first that answers true has consumed it
  // Asked for what the hooks leave over; answers whether it was a key that stands for a command.
  std::function<bool(const MSG&)> accelerators;
  WalkList<IdleHandler> idleHandlers;

 private:
  void runMessages(const IsOver& isOver);
  // Runs until every worker sleeps or has ended, but doesn't wait for ever for one.
  void runWithWorkers();
  bool isConsumed(MSG& message) const;
  void announceMouse(const MSG& message);
  void paint();
  std::optional<MSG> takeDueTimer(const MessageFilter& filter, bool remove);
  // Ends the process where it would never end by itself.
  [[noreturn]] void giveUp(const char* why);
  // Answers false when the wait is cancelled.
  bool use(const Step& step, Wait& wait);
  bool isEndOfRefused(const Step& step, const Wait& wait) const;
  bool goesOnWithout(const Wait& wait);
  void tellDropped(bool isOfScript = false);
  void unanswered(const Wait& wait, const std::wstring& why);

  Machine& machine_;
  int waitsAfterTheEnd_ = 0;
};
