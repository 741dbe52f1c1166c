#include "kxbase/compare.h"

#include "strings/characters.h"

int kxutCompareString(const wchar_t* first, const wchar_t* second) {
  const int order = text::compareNoCase(first ? first : L"", second ? second : L"");
  return order < 0 ? 1 : order > 0 ? -1 : 0;
}
