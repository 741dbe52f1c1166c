/*
 * Finds the half-width forms of characters through Unicode's decompositions. Wide forms decompose
 * straight to their ordinary character, while katakana and other letters go through narrowForms, a
 * table of narrow decompositions turned round. inPlainWidth uses halfWidth too, but accepts only
 * results in ASCII.
 */
#include "strings/width.h"

#include <unicode/normalizer2.h>
#include <unicode/uchar.h>

#include <map>

namespace text {

namespace {

const icu::Normalizer2* normalizer() {
  UErrorCode status = U_ZERO_ERROR;
  return icu::Normalizer2::getNFKCInstance(status);
}

// A character without a decomposition stands for itself.
icu::UnicodeString decomposed(wchar_t c) {
  icu::UnicodeString parts;
  if (!normalizer()->getRawDecomposition(c, parts)) parts = static_cast<UChar32>(c);
  return parts;
}

int decompositionType(wchar_t c) { return u_getIntPropertyValue(c, UCHAR_DECOMPOSITION_TYPE); }

// The narrow forms of letters that are wide by themselves.
const std::map<wchar_t, wchar_t>& narrowForms() {
  // Built once, at the first call: U+FF71 decomposes to U+30A2, so U+30A2 leads to U+FF71.
  static const std::map<wchar_t, wchar_t> forms = [] {
    std::map<wchar_t, wchar_t> result;
    for (wchar_t c = 0xFF61; c <= 0xFFEE; ++c)
      if (decompositionType(c) == U_DT_NARROW) result[static_cast<wchar_t>(decomposed(c).char32At(0))] = c;
    return result;
  }();
  return forms;
}

wchar_t narrowForm(wchar_t c) {
  const auto found = narrowForms().find(c);
  return found == narrowForms().end() ? c : found->second;
}

}  // namespace

std::wstring halfWidth(wchar_t c) {
  constexpr wchar_t kFirstKatakana = 0x30A1, kLastKatakana = 0x30FE;
  if (c < 0x2000) return std::wstring(1, c);
  if (decompositionType(c) == U_DT_WIDE)
    return std::wstring(1, static_cast<wchar_t>(decomposed(c).char32At(0)));
  if (c < kFirstKatakana || c > kLastKatakana) return std::wstring(1, narrowForm(c));
  std::wstring result;
  // A voiced letter falls into letter and mark: U+30AC gives U+30AB and U+3099, and these become
  // U+FF76 and U+FF9E.
  const icu::UnicodeString parts = decomposed(c);
  for (int i = 0; i < parts.length(); ++i) result += narrowForm(parts[i]);
  // Without a narrow letter the mark has nothing to stand on.
  return result.size() > 1 && narrowForm(parts[0]) == parts[0] ? std::wstring(1, c) : result;
}

std::wstring inPlainWidth(std::wstring_view text) {
  std::wstring plain;
  for (const wchar_t c : text) {
    const std::wstring half = halfWidth(c);
    // U+FF21 becomes "A", but katakana keep their width.
    plain += half.size() == 1 && half.front() < 0x80 ? half.front() : c;
  }
  return plain;
}

}  // namespace text
