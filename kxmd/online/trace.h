#pragma once

#include <atomic>
#include <source_location>
#include <string_view>

#include "strings/format.h"

// Tells a developer what the promotion's requests do. Nothing secret may be said here.
extern std::atomic<bool> traceSwitch;

void writeTrace(std::wstring_view line);

template <typename... Args>
void trace(std::wstring_view format, const Args&... arguments) {
  if (traceSwitch) writeTrace(text::format(format, arguments...));
}

// Answers the result after telling of it.
bool traced(bool result, const std::source_location& at = std::source_location::current());
