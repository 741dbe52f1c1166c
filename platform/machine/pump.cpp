/*
 * Drives the machine while something waits. await() is the outer loop: it runs messages, idle
 * handlers and painting, then fetches one step of the user and hands it to use(), which offers it
 * to the wait first and then to input, windows and the application. What a step has set off is
 * handled in the next round, by way of runMessages() and take(). When no step is left,
 * goesOnWithout() decides whether workers may still end the wait. Failures stop the script or drop
 * what was typed ahead.
 */
#include "platform/machine/pump.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <utility>

#include "platform/afx/pre_translate.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/clock.h"
#include "platform/machine/faults.h"
#include "platform/machine/machine.h"
#include "platform/machine/timers.h"
#include "platform/machine/transcript.h"
#include "platform/machine/windows.h"
#include "platform/machine/workers.h"
#include "platform/spreadsheets/copied_cells.h"
#include "platform/user/input.h"
#include "platform/user/input_method.h"
#include "platform/user/open_windows.h"
#include "platform/user/user.h"
#include "strings/format.h"
#include "win/painting.h"

namespace {

constexpr int kMostWaitsAfterTheEnd = 10;  // of the user's input
constexpr int kMostMessages = 100'000;     // between two events of the user

}  // namespace

void Pump::giveUp(const char* why) {
  std::fprintf(stderr, "%s\n", why);
  // Taken out before it is called, so that a giveUp() from inside it doesn't call it again. _Exit
  // then ends the process without destructors or exit handlers.
  if (const auto last = std::exchange(beforeGivingUp, nullptr)) last();
  std::_Exit(3);
}

bool MessageFilter::accepts(HWND to, UINT message) const {
  const bool isInRange = (first == 0 && last == 0) || (message >= first && message <= last);
  return isInRange && (!window || window == to || IsChild(window, to));
}

std::optional<MSG> Pump::take(const MessageFilter& filter, bool remove, bool withInput) {
  messages.answerSent();
  auto posted = messages.take([&](const MSG& m) { return filter.accepts(m.hwnd, m.message); }, remove);
  if (posted) {
    posted->time = GetTickCount();
    posted->pt = machine_.input.cursor();
    return posted;
  }
  const auto isWanted = [&](const MSG& message) { return filter.accepts(message.hwnd, message.message); };
  const std::optional<MSG> input = withInput ? machine_.input.first() : std::nullopt;
  // Only the first event of the user can be removed. One that the filter doesn't accept stays in
  // front, so no later input overtakes it, and the timers get their turn.
  if (input && isWanted(*input)) {
    if (remove) machine_.input.removeFirst();
    return input;
  }
  // Who only looks sees what comes behind it, too.
  if (input && !remove)
    if (const std::optional<MSG> later = machine_.input.look(isWanted)) return later;
  if (auto timer = takeDueTimer(filter, remove)) return timer;
  auto rest = machine_.input.rest();
  if (!rest || !filter.accepts(rest->hwnd, rest->message)) return std::nullopt;
  if (remove) machine_.input.forgetRest();
  return rest;
}

// Of the accepted timers that are due, the earliest wins, and with equal times the one that is
// listed first. Timers with an event are left to runEvents() in runMessages().
std::optional<MSG> Pump::takeDueTimer(const MessageFilter& filter, bool remove) {
  const std::int64_t now = machine_.clock.now();
  const Timers::Timer* first = nullptr;
  for (const Timers::Timer& timer : machine_.timers.all())
    if (!timer.event && timer.due <= now && filter.accepts(timer.window, WM_TIMER) &&
        (!first || timer.due < first->due))
      first = &timer;
  if (!first) return std::nullopt;
  const MSG message{first->window,  WM_TIMER,
                    first->id,      reinterpret_cast<LPARAM>(first->callback),
                    GetTickCount(), machine_.input.cursor()};
  // Only a message that is really taken restarts its timer; after a mere look it is still due.
  if (remove) machine_.timers.restart(first->window, first->id, now);
  return message;
}

bool Pump::isConsumed(MSG& message) const {
  return hooks.walkUntil([&](Hook hook) { return hook(&message); });
}

LRESULT Pump::notify(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  // Hooks see a copy here. What they write into it doesn't reach the window, which gets the
  // original arguments.
  MSG notice{window, message, wParam, lParam, GetTickCount(), machine_.input.cursor()};
  return isConsumed(notice) ? 0 : SendMessageW(window, message, wParam, lParam);
}

namespace {

// Whether the mouse is over some window, and none has taken it.
bool isFreeMouse(const MSG& message) {
  return message.message >= WM_MOUSEMOVE && message.message <= WM_MBUTTONDBLCLK && !GetCapture();
}

}  // namespace

// A window may choose the cursor above it, and whether a click brings it to the front.
void Pump::announceMouse(const MSG& message) {
  if (!isFreeMouse(message)) return;
  const LPARAM what = MAKELPARAM(HTCLIENT, static_cast<int>(message.message));
  notify(message.hwnd, WM_SETCURSOR, reinterpret_cast<WPARAM>(message.hwnd), what);
  const bool isPress = message.message == WM_LBUTTONDOWN || message.message == WM_RBUTTONDOWN ||
                       message.message == WM_MBUTTONDOWN;
  const HWND top = topLevelOf(message.hwnd);
  if (!isPress || top == GetActiveWindow()) return;
  const LRESULT answer = notify(message.hwnd, WM_MOUSEACTIVATE, reinterpret_cast<WPARAM>(top), what);
  // A consumed notice has answered 0, which isn't MA_NOACTIVATE, so the focus moves then, too.
  if (answer != MA_NOACTIVATE) SetFocus(top);
}

void Pump::runMessages(const IsOver& isOver) {
  int handled = 0;
  std::size_t fewest = machine_.input.waiting();  // events of the user, who may write a long line
  const auto next = [&] {
    machine_.timers.runEvents(machine_.clock.now());
    // Once the wait is over, input stays in its queue, while posted messages and timers are still
    // handled.
    return take({}, true, !isOver || !isOver());
  };
  while (const std::optional<MSG> waiting = next()) {
    // The count starts again only when fewer events are left than ever before in this run. Going
    // from 3 to 2 does it. An event that a handler adds and that is then taken, from 2 to 3 and
    // back, doesn't, so a window that feeds itself still reaches the limit.
    if (machine_.input.waiting() < fewest) {
      fewest = machine_.input.waiting();
      handled = 0;
    }
    if (++handled > kMostMessages) giveUp("the messages never end");
    MSG message = *waiting;
    // A dialog keeps the mouse from the windows behind it.
    if (isFreeMouse(message) && !IsWindowEnabled(topLevelOf(message.hwnd))) continue;
    announceMouse(message);
    // Hooks get the message itself, so what they change in it holds for all the stages after them.
    // The first stage that takes the message ends its way.
    if (isConsumed(message)) continue;
    if (accelerators && accelerators(message)) continue;
    if (preTranslateMessage(&message)) continue;
    TranslateMessage(&message);
    DispatchMessageW(&message);
  }
}

void Pump::run(const IsOver& isOver) {
  runMessages(isOver);
  idleHandlers.walk([](IdleHandler handler) { handler(); });
  // Idle handlers may have posted messages, which are handled before the windows are painted.
  runMessages(isOver);
  paint();
}

// Each window at most once, for one may always find something to change about another.
void Pump::paint() {
  // A copy, because painting may change the set during the walk.
  const std::set<HWND> windows = machine_.windows.unpainted;
  for (const HWND window : windows) UpdateWindow(window);
}

void Pump::sleep(std::int64_t milliseconds) {
  Clock& clock = machine_.clock;
  const std::int64_t end = clock.now() + milliseconds;
  runWithWorkers();
  while (clock.now() < end) {
    // Time moves only as far as the next timer or waking, so that each is handled at its own
    // moment. At 100, with 50 to sleep and a single timer due at 120, the clock moves by 20,
    // everything runs, and then it moves by the other 30. A time that has already passed is
    // clamped to now.
    const std::int64_t next =
        std::min(machine_.timers.next().value_or(end), clock.nextWaking().value_or(end));
    clock.advance(std::clamp(next, clock.now(), end) - clock.now());
    runWithWorkers();
  }
}

void Pump::runWithWorkers() {
  do run();
  while (messages.await([&] { return machine_.workers.areBusy(); }));
}

bool Pump::await(Wait& wait) {
  for (;;) {
    if (wait.letsTimePass()) machine_.clock.follow();
    run([&] { return wait.isOver(); });
    if (wait.isOver()) return true;
    showOpenedWindows(wait.wanted().isText);
    showBeside();
    wait.show();
    machine_.user.wanted = wait.wanted();
    const std::optional<Step> step = machine_.user.next(machine_.user.wanted);
    wakeUp();
    if (step ? !use(*step, wait) : !goesOnWithout(wait)) return false;
    // Asked before the next run, so that messages the step has left behind remain for whatever
    // comes next.
    if (wait.isOver()) return true;
  }
}

// An empty line that was written for a command presses no button of a dialog that has refused the command.
bool Pump::isEndOfRefused(const Step& step, const Wait& wait) const {
  if (step.verb != L"enter" || !wait.hasRefused || wait.endsByEnter() || !machine_.user.isUnseen())
    return false;
  const Wanted wanted = wait.wanted();
  return wanted.takes == Wanted::Takes::OwnSteps && !wanted.isText;
}

// The order in which steps are taken: by what waits, and then by what stands beside it.
bool Pump::use(const Step& step, Wait& wait) {
  waitsAfterTheEnd_ = 0;
  // hasRefused stays set here, so further empty lines are passed over as well until another step
  // is tried.
  if (isEndOfRefused(step, wait)) return true;
  wait.hasRefused = false;
  machine_.clipboard.hadRefused = machine_.clipboard.hasRefused;
  const Wait::Taken taken = wait.take(step);
  if (taken == Wait::Taken::Yes) return true;
  // Only No offers the step to others, and the first that takes it ends the search. An answer that
  // is neither Yes nor No goes straight to the checks below.
  if (taken == Wait::Taken::No) {
    if (step.verb == L"wait") {
      sleep(std::wcstol(step.argument.c_str(), nullptr, 10));
      return true;
    }
    if (machine_.input.take(step) || machine_.inputMethod.take(step) || useOpenWindow(step) ||
        copyCells(step) || takeBeside(step))
      return true;
  }
  if (wait.wanted().isCommand() && machine_.user.isSpareAnswer(step.line())) {
    passOver(step.line());
    return true;
  }
  machine_.user.hasFailed = true;
  wait.hasRefused = true;
  const Typist typist = machine_.user.typist;
  if (mayTryAgain(typist))
    machine_.transcript.show(Channel::Alert, text::format(L"\"%s\" can't be done here.\n", step.line()));
  // What a script leaves open is for the person who sees it. Other lines weren't written for it.
  const bool isLeftOpen = typist == Typist::Person || (typist == Typist::Pipe && !step.byScript);
  // With a person, the script's step is given back and the wait stays open. With a file or a pipe,
  // the script goes back to its command and the wait is cancelled.
  if (step.byScript) stopScript(isLeftOpen ? GoesOn::WithTheAnswer : GoesOn::WithTheCommand);
  if (isLeftOpen) return true;
  unanswered(wait, text::format(L"was given the step \"%s\"", step.line()));
  stopTyping(Failure::OfCommand);
  return false;
}

// At the end of the input, what waits may still be ended by a worker.
bool Pump::goesOnWithout(const Wait& wait) {
  tellDropped();
  if (wait.mayEnd()) return false;
  if (messages.await([&] { return machine_.workers.areBusy(); })) return true;
  unanswered(wait, L"has no answer");
  // use() sets the count back to 0 with each step, so the tenth unanswered wait in a row ends the
  // process.
  if (++waitsAfterTheEnd_ == kMostWaitsAfterTheEnd) giveUp("what waits for an answer never ends");
  return false;
}

void Pump::stopScript(GoesOn where) {
  User& user = machine_.user;
  // The failure counts even when there is no script to stop.
  user.hasFailed = true;
  if (!user.script) return;
  if (where == GoesOn::WithTheCommand) user.script->goBackToCommand();
  if (where == GoesOn::WithTheAnswer) user.script->giveBack();
  if (where == GoesOn::BehindTheLine) user.script->rest.reset();
  user.script->hasFailed = true;
  machine_.transcript.show(Channel::Print, L"The script has stopped here. RESUME goes on with it.\n");
  user.pauseScript();
}

void Pump::stopTyping(Failure failure) {
  machine_.user.stop(failure);
  tellDropped();
}

void Pump::passOver(std::wstring_view answer) {
  machine_.transcript.show(Channel::Print, text::format(L"Nothing asks for \"%s\" here.\n", answer));
}

void Pump::leave() {
  // Asked before the user leaves, so that the message can still name the script.
  const bool hasScript = machine_.user.script.has_value();
  machine_.user.leave();
  tellDropped(hasScript);
}

void Pump::tellDropped(bool isOfScript) {
  if (!machine_.user.takeDropped()) return;
  machine_.user.hasFailed = true;
  const Typist typist = machine_.user.typist;
  const wchar_t* what = typist == Typist::File   ? L"the file"
                        : typist == Typist::Pipe ? L"the input"
                        : isOfScript             ? L"the script"
                                                 : L"what was pasted";
  machine_.transcript.show(Channel::Alert, text::format(L"The rest of %s was not done.\n", what));
}

void Pump::unanswered(const Wait& wait, const std::wstring& why) {
  machine_.faults.add(text::format(L"%s %s", wait.name(), why));
}
