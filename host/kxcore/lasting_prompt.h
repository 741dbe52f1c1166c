#pragma once

#include <string>
#include <utility>

#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"

// The answer doesn't stand against the colon, though not all prompts end with a blank.
inline std::wstring spacedPrompt(std::wstring text) {
  if (text.ends_with(L':')) text += L' ';
  return text;
}

// A prompt that comes again for a person at a terminal when something else has been shown below it.
class LastingPrompt {
 public:
  explicit LastingPrompt(std::wstring text) : text_(spacedPrompt(std::move(text))) { show(); }

  void show() {
    Machine& machine = Machine::current();
    const bool isCovered = machine.user.typist == Typist::Person && machine.transcript.count() != shown_;
    if (shown_ && !isCovered) return;
    machine.transcript.show(Channel::Prompt, text_);
    shown_ = machine.transcript.count();
  }

 private:
  const std::wstring text_;
  std::size_t shown_ = 0;  // entries, when it was shown last
};
