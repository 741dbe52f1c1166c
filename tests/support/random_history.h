#pragma once

#include <algorithm>
#include <iostream>
#include <string>
#include <vector>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

// A user who does whatever comes to mind, beside a model of what the drawing should be like after each step
// that can be taken back.
template <class State>
class RandomHistory : public CommandTest {
 protected:
  int below(std::size_t limit) { return static_cast<int>(random() % limit); }
  State& now() { return states[at]; }
  KxDbDatabase& open() { return *host.documents.current()->database; }

  void run(const std::vector<std::wstring>& steps) {
    for (const std::wstring& step : steps) {
      log += step + L"|";
      host.machine.user.does(step);
    }
    log += L"\n";
    host.commandLine.run();
  }
  void change(const State& next) {
    states.resize(++at);
    states.push_back(next);
  }
  void undo() {
    run({L"u"});
    if (at > 0) --at;
  }
  void redo() {
    run({L"redo"});
    if (at + 1 < states.size()) ++at;
  }

  void tellFailure() {
    constexpr std::size_t kEnd = 3000;
    const std::wstring all = shown();
    if (HasFailure()) std::cerr << text::toUtf8(all.substr(all.size() - std::min(all.size(), kEnd)));
  }

  RandomNumbers random;
  std::vector<State> states{1};
  std::size_t at = 0;
  std::wstring log;
};
