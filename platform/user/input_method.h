#pragma once

#include <string>

#include "platform/user/user.h"
#include "win/input_method.h"

// A user who writes with an input method: "!compose ni" shows what he has typed so far, "!accept 你" puts
// text in its place, and "!compose" alone gives it up.
class InputMethod {
 public:
  bool take(const Step& step);

  std::wstring composition;
  std::wstring result;
  bool isMissing = false;
  HKL layout = reinterpret_cast<HKL>(std::uintptr_t{0x409});

 private:
  void begin();
  void end();

  bool isOpen_ = false;
};
