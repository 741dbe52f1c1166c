#include "online/trace.h"

#include <string>

#include "strings/characters.h"
#include "win/debug.h"

std::atomic<bool> traceSwitch = false;

void writeTrace(std::wstring_view line) { OutputDebugStringW(std::wstring(line).c_str()); }

bool traced(bool result, const std::source_location& at) {
  if (!traceSwitch) return result;
  // Of "bool Class::function(int)" the name.
  std::string_view name = at.function_name();
  name = name.substr(0, name.find('('));
  name.remove_prefix(name.rfind(' ') + 1);
  trace(L"%s: line:%d return %s\n", text::fromUtf8(name), at.line(), result ? L"true" : L"false");
  return result;
}
