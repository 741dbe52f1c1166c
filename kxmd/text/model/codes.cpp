/*
 * Looks up what is drawn for a fragment's text; the letters of percent codes match in either case,
 * so %%D gives the degree sign too.
 */
#include "text/model/codes.h"

std::optional<wchar_t> drawnCharacter(const KxString& text) {
  if (text.length() == 1) return text.view().front();
  if (text == kPercentSign) return L'%';
  if (text.compareNoCase(L"%%d") == 0) return L'\u00B0';
  if (text.compareNoCase(L"%%p") == 0) return L'\u00B1';
  if (text.compareNoCase(L"%%c") == 0) return L'\u2205';
  return {};
}
