#include "kxdb/symbol_names.h"

#include <algorithm>

#include "host/kxdb/settings.h"
#include "kxbase/status.h"

namespace {

bool isShortNameCharacter(wchar_t c) {
  return (c >= L'A' && c <= L'Z') || (c >= L'a' && c <= L'z') || (c >= L'0' && c <= L'9') || c == L'$' ||
         c == L'-' || c == L'_';
}

}  // namespace

int kxdbSNValid(const wchar_t* name, int mayHaveVerticalBar) {
  constexpr std::size_t kLongest = 255, kLongestShort = 31;
  const std::wstring_view given = name ? name : L"";
  const bool isExtended = integerSetting(L"EXTNAMES") != 0;
  std::wstring_view refused = L"\\<>/?\":;*|,=`";
  const auto isBar = [&](wchar_t c) { return mayHaveVerticalBar && c == L'|'; };
  const auto fits = [&](wchar_t c) {
    return isBar(c) || (isExtended ? refused.find(c) == refused.npos && c >= L' ' : isShortNameCharacter(c));
  };
  const bool isValid = !given.empty() && given.size() <= (isExtended ? kLongest : kLongestShort) &&
                       std::all_of(given.begin(), given.end(), fits);
  return isValid ? RTNORM : RTERROR;
}
