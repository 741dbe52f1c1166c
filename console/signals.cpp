#include "console/signals.h"

#include <poll.h>

#include <csignal>
#include <ctime>
#include <initializer_list>

namespace {

volatile std::sig_atomic_t hasEnded = 0, isInterrupted = 0;

// A waiting read ends with each.
void handle(std::initializer_list<int> all, void (*handler)(int)) {
  struct sigaction action {};
  action.sa_handler = handler;
  for (const int signal : all) sigaction(signal, &action, nullptr);
}

}  // namespace

void signals::watch(bool atTerminal) {
  handle({SIGHUP, SIGTERM, SIGQUIT}, [](int) { hasEnded = 1; });
  if (atTerminal)
    handle({SIGINT}, [](int) { isInterrupted = 1; });
  else
    handle({SIGINT}, [](int) { hasEnded = 1; });
  handle({SIGWINCH}, [](int) {});
  std::signal(SIGPIPE, SIG_IGN);  // nobody reads what is shown any more
}

bool signals::haveEnded() { return hasEnded != 0; }

bool signals::takeInterrupt() {
  const bool was = isInterrupted != 0;
  isInterrupted = 0;
  return was;
}

std::function<void()> signals::whileWaiting;

// No signal gets lost between looking for one and waiting.
bool signals::waitForInput(int file) {
  constexpr timespec kMost{.tv_sec = 5, .tv_nsec = 0};
  for (;;) {
    sigset_t all, before;
    sigfillset(&all);
    sigprocmask(SIG_BLOCK, &all, &before);
    pollfd waits{file, POLLIN, 0};
    const int found = hasEnded == 0 && isInterrupted == 0 ? ppoll(&waits, 1, &kMost, &before) : -1;
    sigprocmask(SIG_SETMASK, &before, nullptr);
    if (found != 0) return found > 0;
    if (whileWaiting) whileWaiting();
  }
}
