/*
 * Cuts a text into runs of one script and marks where its characters and lines may be parted,
 * using ICU's data. The script codes of ICU serve as eScript throughout: ScriptItemize stores
 * them, and ScriptBreak looks them up in the same table that ScriptGetProperties hands out.
 * ScriptItemize and ScriptBreak first ask the machine's call log, and an answer other than 0 is
 * returned as the error before any work is done.
 */
#include "win/script_analysis.h"

#include <unicode/brkiter.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include <algorithm>
#include <array>
#include <memory>
#include <string_view>

#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

namespace {

constexpr int kOutOfMemory = static_cast<int>(0x8007000E);
constexpr int kFailed = static_cast<int>(0x80004005);

std::array<SCRIPT_PROPERTIES, USCRIPT_CODE_LIMIT> allProperties() {
  std::array<SCRIPT_PROPERTIES, USCRIPT_CODE_LIMIT> properties{};
  // These are written without blanks between words, so the places for line breaks have to be
  // searched for.
  for (const int script : {USCRIPT_THAI, USCRIPT_LAO, USCRIPT_KHMER, USCRIPT_MYANMAR})
    properties[static_cast<std::size_t>(script)].fNeedsWordBreaking = true;
  return properties;
}
const std::array<SCRIPT_PROPERTIES, USCRIPT_CODE_LIMIT> kProperties = allProperties();

// The script of a letter; none for signs, blanks and marks, which take that of the letters beside them.
int ownScript(wchar_t c) {
  UErrorCode status = U_ZERO_ERROR;
  const int script = uscript_getScript(c, &status);
  return U_FAILURE(status) || script == USCRIPT_INHERITED ? USCRIPT_COMMON : script;
}

// Straight quotes look the same at both ends, so they count as opening ones too.
bool opens(wchar_t c) {
  return c == L'"' || c == L'\'' || (U_GET_GC_MASK(c) & (U_GC_PS_MASK | U_GC_PI_MASK));
}

// Other and control characters never join each other, so a text of nothing else needs no iterator.
bool joinsCharacterBefore(wchar_t c) {
  const int kind = u_getIntPropertyValue(c, UCHAR_GRAPHEME_CLUSTER_BREAK);
  return kind != U_GCB_OTHER && kind != U_GCB_CONTROL;
}

using Kind = icu::BreakIterator* (*)(const icu::Locale&, UErrorCode&);

// Marks the characters before which the iterator finds a boundary.
bool markBoundaries(std::wstring_view text, Kind kind, SCRIPT_LOGATTR* attributes,
                    bool SCRIPT_LOGATTR::*mark) {
  UErrorCode status = U_ZERO_ERROR;
  const std::unique_ptr<icu::BreakIterator> iterator(kind(icu::Locale::getRoot(), status));
  if (U_FAILURE(status)) return false;
  icu::UnicodeString units;
  // Each wchar_t must become exactly one code point, or the two counters below would drift apart;
  // what is not valid is therefore replaced, not left out.
  for (const wchar_t c : text)
    units.append(static_cast<UChar32>(c >= 0 && c <= 0x10FFFF && !U_IS_SURROGATE(c) ? c : 0xFFFD));
  iterator->setText(units);
  // Boundaries are counted in UTF-16 units but attributes in characters: after U+1F600 at 0, the
  // next character has index 1 and unit 2.
  int unit = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    attributes[i].*mark = iterator->isBoundary(unit);
    unit += U16_LENGTH(units.char32At(unit));
  }
  return true;
}

}  // namespace

int ScriptGetProperties(const SCRIPT_PROPERTIES** properties, int* count) {
  *properties = kProperties.data();
  *count = static_cast<int>(kProperties.size());
  return 0;
}

int ScriptItemize(const WCHAR* text, int length, int maxItems, SCRIPT_ITEM* items, int* itemCount) {
  if (const auto error = Machine::current().calls.answer(L"ScriptItemize", 0)) return static_cast<int>(error);
  *itemCount = 0;
  for (int i = 0; i < length; ++i) {
    const int script = ownScript(text[i]);
    SCRIPT_ITEM* last = *itemCount > 0 ? &items[*itemCount - 1] : nullptr;
    // Signs and blanks stay in the item that is open, whatever its script.
    if (last && (script == USCRIPT_COMMON || script == last->a.eScript)) continue;
    // An item that began with signs only takes the script of the first letter after them.
    if (last && last->a.eScript == USCRIPT_COMMON) {
      last->a.eScript = script;
      continue;
    }
    // Opening signs go with the letters they enclose. In "ab (Жд" the second item begins at 3,
    // with the bracket, not at 4. The item before keeps at least one character.
    int begin = i;
    while (last && begin > last->iCharPos + 1 && opens(text[begin - 1])) --begin;
    // One place is kept for the closing entry.
    if (*itemCount + 1 >= maxItems) return kOutOfMemory;
    items[(*itemCount)++] = {begin, {script}};
  }
  // The closing entry is not counted in itemCount; with it, the length of every item is the next
  // iCharPos less its own.
  items[*itemCount] = {length, {USCRIPT_COMMON}};
  return 0;
}

int ScriptBreak(const WCHAR* text, int length, const SCRIPT_ANALYSIS* analysis, SCRIPT_LOGATTR* attributes) {
  if (const auto error = Machine::current().calls.answer(L"ScriptBreak", 0)) return static_cast<int>(error);
  const std::wstring_view item(text, static_cast<std::size_t>(length));
  std::fill_n(attributes, length, SCRIPT_LOGATTR{false, true});
  if (std::any_of(item.begin(), item.end(), joinsCharacterBefore) &&
      !markBoundaries(item, icu::BreakIterator::createCharacterInstance, attributes,
                      &SCRIPT_LOGATTR::fCharStop))
    return kFailed;
  // For other scripts no soft breaks are looked for here. The script indexes the table directly,
  // so it has to be one that ScriptItemize gave.
  if (kProperties[static_cast<std::size_t>(analysis->eScript)].fNeedsWordBreaking &&
      !markBoundaries(item, icu::BreakIterator::createLineInstance, attributes, &SCRIPT_LOGATTR::fSoftBreak))
    return kFailed;
  return 0;
}
