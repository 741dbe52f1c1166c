#include "console/signals.h"

#include <poll.h>

#include <cerrno>
#include <csignal>
#include <ctime>
#include <initializer_list>

#include "console/terminal_mode.h"

namespace {

volatile std::sig_atomic_t hasEnded = 0, isInterrupted = 0, hasReturned = 0;

// A waiting read ends with each.
void handle(std::initializer_list<int> all, void (*handler)(int)) {
  struct sigaction action {};
  action.sa_handler = handler;
  for (const int signal : all) sigaction(signal, &action, nullptr);
}

// Stops as the system does it, which also knows when nobody could wake the process.
void stop(int signal) {
  const int error = errno;
  terminalMode::end();
  handle({signal}, SIG_DFL);
  sigset_t self, masked;
  sigemptyset(&self);
  sigaddset(&self, signal);
  raise(signal);
  sigprocmask(SIG_UNBLOCK, &self, &masked);
  sigprocmask(SIG_SETMASK, &masked, nullptr);
  handle({signal}, stop);
  terminalMode::begin();
  errno = error;
}

void goOn(int) {
  const int error = errno;
  terminalMode::begin();
  hasReturned = 1;
  errno = error;
}

bool take(volatile std::sig_atomic_t& flag) {
  const bool was = flag != 0;
  flag = 0;
  return was;
}

}  // namespace

void signals::watch(bool atTerminal) {
  handle({SIGHUP, SIGTERM, SIGQUIT}, [](int) { hasEnded = 1; });
  if (atTerminal) {
    handle({SIGINT}, [](int) { isInterrupted = 1; });
    handle({SIGTSTP}, stop);
    handle({SIGCONT}, goOn);
  } else {
    handle({SIGINT}, [](int) { hasEnded = 1; });
  }
  handle({SIGWINCH}, [](int) {});
  std::signal(SIGPIPE, SIG_IGN);  // nobody reads what is shown any more
  std::signal(SIGXFSZ, SIG_IGN);  // a file that gets too large can't be written, as on a full disk
}

bool signals::haveEnded() { return hasEnded != 0; }
bool signals::takeInterrupt() { return take(isInterrupted); }
bool signals::takeReturn() { return take(hasReturned); }

std::function<void()> signals::whileWaiting;

// No signal gets lost between looking for one and waiting.
bool signals::waitForInput(int file) {
  constexpr timespec kMost{.tv_sec = 5, .tv_nsec = 0};
  for (;;) {
    sigset_t all, before;
    sigfillset(&all);
    sigprocmask(SIG_BLOCK, &all, &before);
    pollfd waits{file, POLLIN, 0};
    const bool hasSignal = hasEnded != 0 || isInterrupted != 0 || hasReturned != 0;
    const int found = hasSignal ? -1 : ppoll(&waits, 1, &kMost, &before);
    sigprocmask(SIG_SETMASK, &before, nullptr);
    if (found != 0) return found > 0;
    if (whileWaiting) whileWaiting();
  }
}
