/*
 * Uppercases a word with ICU's full mapping in the root locale, so the result can grow and doesn't
 * depend on the user's language.
 */
#include "platform/strings/capitals.h"

#include <unicode/locid.h>
#include <unicode/unistr.h>

#include "strings/utf16.h"

std::wstring text::capitals(std::wstring_view word) {
  const std::u16string units = toUtf16(word);
  icu::UnicodeString whole(units.data(), static_cast<std::int32_t>(units.size()));
  whole.toUpper(icu::Locale::getRoot());
  return fromUtf16({whole.getBuffer(), static_cast<std::size_t>(whole.length())});
}
