#pragma once

#include "kxbase/string.h"

// Text on the command line. All answer 5100.
int kxedPrompt(const wchar_t* text);
// A text that the user should not miss.
int kxedAlert(const wchar_t* text);

template <typename... Args>
int kxutPrintf(const wchar_t* format, const Args&... arguments) {
  return kxedPrompt(text::format(format ? format : L"", arguments...).c_str());
}
