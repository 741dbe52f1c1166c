/*
 * Replaces %USERPROFILE% in a text, in any case of letters, and leaves other names between percent
 * signs as they are.
 */
#include "win/environment.h"

#include <cwchar>
#include <string>

#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

constexpr const wchar_t* kUserFolder = L"C:\\User";

// The user's own folders are made when somebody first asks for them.
std::wstring userFolder() {
  Machine::current().files.makeFolder(std::wstring(kUserFolder) + L"\\Favorites");
  return kUserFolder;
}

std::wstring expanded(std::wstring text) {
  constexpr std::wstring_view kName = L"%USERPROFILE%";
  // The search goes on inside the inserted folder, which does no harm as that holds no percent
  // sign.
  for (std::size_t at = 0; (at = text.find(L'%', at)) != text.npos; ++at)
    if (text::equalNoCase(std::wstring_view(text).substr(at, kName.size()), kName))
      text.replace(at, kName.size(), userFolder());
  return text;
}

}  // namespace

DWORD ExpandEnvironmentStringsW(LPCWSTR text, LPWSTR buffer, DWORD size) {
  const std::wstring whole = expanded(text);
  // The buffer is written only when the text and its 0 fit, but the answer counts both in any
  // case. For "C:\User" it is 8, and a size of 7 leaves the buffer alone.
  if (whole.size() < size) std::wmemcpy(buffer, whole.c_str(), whole.size() + 1);
  return static_cast<DWORD>(whole.size() + 1);
}
