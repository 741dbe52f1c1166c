#include "platform/machine/pump.h"

#include <cstdio>
#include <cstdlib>

#include "platform/machine/machine.h"
#include "text/format.h"

namespace {
constexpr int kMostUnansweredWaits = 10;
}

void Pump::runMessages() {
  while (!queue_.empty()) {
    MSG message = queue_.front();
    queue_.pop_front();
    hooks.walkUntil([&](Hook hook) { return hook(&message); });
  }
}

void Pump::run() {
  runMessages();
  idleHandlers.walk([](IdleHandler handler) { handler(); });
  runMessages();
}

void Pump::sleep(std::int64_t milliseconds) { machine_.clock.advance(milliseconds); }

std::optional<Step> Pump::next(const Waiting& waiting) {
  for (;;) {
    run();
    if (waiting.over && waiting.over()) return std::nullopt;
    const std::optional<Step> step = machine_.user.next();
    if (!step) {
      unanswered(waiting, L"has no answer");
      return std::nullopt;
    }
    if (waiting.accepts(*step)) return step;
    if (step->verb == L"wait") {
      sleep(std::wcstol(step->argument.c_str(), nullptr, 10));
      continue;
    }
    unanswered(waiting, text::format(L"was given the step \"%s\"", step->line()));
    return std::nullopt;
  }
}

void Pump::unanswered(const Waiting& waiting, const std::wstring& why) {
  machine_.faults.add(text::format(L"%s %s", waiting.name, why));
  if (++unansweredWaits_ < kMostUnansweredWaits) return;
  std::fputs("ten waits were not answered\n", stderr);
  std::_Exit(3);
}
