/*
 * Answers the Windows calls that look up a setting in an INI file. Both go through find(), which
 * reads and decodes the whole file anew for each lookup, so nothing is remembered between calls.
 * They differ in what they make of a key that is missing or holds no number.
 */
#include "win/profile.h"

#include <cwchar>
#include <optional>
#include <sstream>

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/copy_text.h"
#include "platform/strings/text_encoding.h"
#include "strings/characters.h"

namespace {

std::wstring_view withoutQuotes(std::wstring_view value) {
  // The length test keeps a lone quote from counting as both ends. A quoted a b has 5 characters,
  // and substr(1, 3) leaves a b.
  const bool quoted =
      value.size() >= 2 && (value.front() == L'"' || value.front() == L'\'') && value.back() == value.front();
  return quoted ? value.substr(1, value.size() - 2) : value;
}

std::optional<std::wstring> find(LPCWSTR section, LPCWSTR key, LPCWSTR file) {
  std::string bytes;
  if (!section || !key || !file || Machine::current().files.read(file, bytes) != FileStatus::Ok)
    return std::nullopt;
  std::wistringstream lines(decodeText(bytes).text);
  bool inside = false;
  for (std::wstring line; std::getline(lines, line);) {
    const std::wstring_view entry = text::trim(line);
    if (entry.starts_with(L'[')) {
      // Without a closing bracket, find() gives npos and the rest of the line is the name.
      inside = text::equalNoCase(entry.substr(1, entry.find(L']') - 1), section);
      continue;
    }
    const std::size_t sign = entry.find(L'=');
    if (inside && sign != entry.npos && text::equalNoCase(text::trim(entry.substr(0, sign)), key))
      return std::wstring(withoutQuotes(text::trim(entry.substr(sign + 1))));
  }
  return std::nullopt;
}

}  // namespace

DWORD GetPrivateProfileStringW(LPCWSTR section, LPCWSTR key, LPCWSTR otherwise, LPWSTR buffer, DWORD size,
                               LPCWSTR file) {
  if (!buffer || size == 0) return 0;
  const std::wstring value = find(section, key, file).value_or(otherwise ? otherwise : L"");
  return static_cast<DWORD>(text::copyTo(buffer, size, value));
}

UINT GetPrivateProfileIntW(LPCWSTR section, LPCWSTR key, int otherwise, LPCWSTR file) {
  // The default is only for a missing key; one that is there without a number gives 0.
  const std::optional<std::wstring> value = find(section, key, file);
  return static_cast<UINT>(value ? std::wcstol(value->c_str(), nullptr, 10) : otherwise);
}
