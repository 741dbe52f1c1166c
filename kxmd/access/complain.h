#pragma once

#include "access/extras.h"
#include "strings/format.h"

// Says why a command hasn't done what it was told.
template <typename... Args>
void complain(const wchar_t* format, const Args&... arguments) {
  tellFailure(text::format(format ? format : L"", arguments...).c_str());
}
