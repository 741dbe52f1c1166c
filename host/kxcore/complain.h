/*
 * Formats the message before it is shown; a null format counts as empty.
 */
#pragma once

#include "kxcore/extras.h"
#include "strings/format.h"

template <typename... Args>
int kxutComplain(const wchar_t* format, const Args&... arguments) {
  return kxedComplain(text::format(format ? format : L"", arguments...).c_str());
}
