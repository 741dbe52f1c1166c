/*
 * Holds the rules for how a list label is written, counted and compared. A state has a counter and
 * a format for each level up to its depth, and its text is those levels written one after another.
 * Formats are shared between copies until one is written to, so reading through const access
 * matters. Following and comparing build on setDepth and labelText, which keep the counters and
 * formats in step with the depth.
 */
#include "text/model/lists/list_numbering_state.h"

#include <algorithm>
#include <utility>

void ListLevelFormat::reset() {
  setNumberingType(kNotNumbered);
  bullet = kMiddleDot;
  separator = L'.';
}

void ListLevelFormat::setNumberingType(unsigned type) {
  // Checks the old type, so this must come before the new one is stored.
  if (numberingType == kBullet && type != kBullet)
    attributes.follows[TextEditorNumberingAttributes::kFont] = true;
  numberingType = type;
}

void ListLevelFormat::takeCharacters(const ListLevelFormat& other) {
  setNumberingType(other.numberingType);
  bullet = other.bullet;
  separator = other.separator;
}

// Only the character that gets written counts: two bullets may differ in separator, and two
// numbers in bullet.
bool ListLevelFormat::hasSameCharacters(const ListLevelFormat& other) const {
  if (numberingType != other.numberingType) return false;
  return numberingType == kBullet ? bullet == other.bullet : separator == other.separator;
}

bool ListLevelFormat::isOpeningBracket() const {
  constexpr std::wstring_view kOpening = L"([{<\uFF08\uFF3B\uFF5B\uFF1C";
  return numberingType == kBullet && kOpening.find(bullet) != std::wstring_view::npos;
}

TextEditorCharAttributes ListLevelFormat::labelAttributes(const TextEditorCharAttributes& text) const {
  TextEditorCharAttributes result = attributes.applyTo(text);
  if (numberingType == kBullet && bullet == kMiddleDot) result.setSymbolFont();
  return result;
}

// Reading never creates formats: a state without any answers with the shared initial one. The
// level isn't checked and must be below kMostListLevels.
const ListLevelFormat& ListLevels::operator[](int level) const {
  static const ListLevelFormat initial;
  return formats_ ? (*formats_)[static_cast<std::size_t>(level)] : initial;
}

// The use count is 0 without formats and above 1 when they are shared, and both cases get a block
// of their own. A reference taken from it mustn't be kept while the levels are copied, since a
// write through it would then show in the copy as well.
ListLevels::Formats& ListLevels::own() {
  if (formats_.use_count() != 1)
    formats_ = formats_ ? std::make_shared<Formats>(*formats_) : std::make_shared<Formats>();
  return *formats_;
}

void ListLevels::reset() {
  if (!formats_) return;
  for (ListLevelFormat& level : *this) level.reset();
}

void ListNumberingState::reset() {
  depth = 0;
  counters.fill(0);
  levels.reset();
  labelLength = 0;
  list = kNoList;
}

KxString ListNumberingState::labelText() const {
  KxString text;
  for (int i = 0; i < depth; ++i) text += labelText(i).view();
  return text;
}

// With counters 2 and 3, decimal types and full stops, the levels give "2." and "3.", so the whole
// label is "2.3.". A level that isn't numbered adds nothing.
KxString ListNumberingState::labelText(int level) const {
  const ListLevelFormat& format = levels[level];
  if (format.numberingType == kNotNumbered) return {};
  if (format.numberingType == kBullet) return std::wstring(1, format.bullet);
  return formatListNumber(counters[level], format.numberingType) + std::wstring(1, format.separator);
}

// Also true at depth 0, where there is no counter to fail the test.
bool ListNumberingState::isFirst() const {
  return std::all_of(counters.begin(), counters.begin() + depth, [](unsigned number) { return number == 1; });
}

void ListNumberingState::restart() { std::fill_n(counters.begin(), depth, 1); }

// Out of range depths are clamped. Going from "4." to depth 3 gives "4.1.1.", as both new levels
// copy the format of the old deepest one. Dropped levels go back to 0 and their initial
// characters, so no old number returns later.
void ListNumberingState::setDepth(int newDepth) {
  newDepth = std::clamp(newDepth, 0, kMaxDepth);
  for (int i = newDepth; i < depth; ++i) {
    counters[i] = 0;
    levels[i].reset();
  }
  for (int i = depth; i < newDepth; ++i) {
    counters[i] = 1;
    if (depth > 0) levels[i] = levels[depth - 1];
  }
  depth = newDepth;
}

// Needs a depth of at least 1. "2.1.3." becomes "1.3.": the levels are copied forward by one, and
// setDepth clears the last, which would otherwise be there twice.
void ListNumberingState::removeOutermostLevel() {
  std::copy(counters.begin() + 1, counters.begin() + depth, counters.begin());
  std::copy(levels.begin() + 1, levels.begin() + depth, levels.begin());
  setDepth(depth - 1);
}

bool ListNumberingState::hasSameFormat(const ListNumberingState& other) const {
  if (depth != other.depth) return false;
  for (int i = 0; i < depth; ++i)
    if (!levels[i].hasSameCharacters(other.levels[i])) return false;
  return true;
}

// Compares only the levels both have, and lets different separators or bullets pass. An opening
// bracket and another bullet don't fit, though both are of type kBullet.
bool ListNumberingState::fitsInListOf(const ListNumberingState& other) const {
  for (int i = 0; i < std::min(depth, other.depth); ++i)
    if (levels[i].numberingType != other.levels[i].numberingType ||
        levels[i].isOpeningBracket() != other.levels[i].isOpeningBracket())
      return false;
  return isInList() && other.isInList();
}

bool ListNumberingState::isWrittenLike(const ListNumberingState& other) const {
  for (int i = 0; i < std::min(depth, other.depth); ++i)
    if (!levels[i].hasSameCharacters(other.levels[i])) return false;
  return isInList() && other.isInList();
}

// The state must be in a list. After "2.3.", an item of depth 1 becomes "3.", one of depth 2
// "2.4." and one of depth 3 "2.3.1.": the number goes up only when the item is no deeper than the
// one before.
void ListNumberingState::follow(const ListNumberingState& before) {
  const int common = std::min(depth, before.depth);
  std::copy_n(before.counters.begin(), common, counters.begin());
  std::fill_n(counters.begin() + common, depth - common, 1);
  // The comparison reads through const, because the other operator would copy shared formats even
  // when nothing differs.
  for (int i = 0; i < common; ++i)
    if (!std::as_const(levels)[i].hasSameCharacters(before.levels[i]))
      levels[i].takeCharacters(before.levels[i]);
  if (common == depth) ++deepestCounter();
}

bool ListNumberingState::follows(const ListNumberingState& before) const {
  if (!isWrittenLike(before)) return false;
  // Numbers a copy, so the state itself stays as it was.
  ListNumberingState numbered = *this;
  numbered.follow(before);
  return numbered.labelText() == labelText();
}

// "2.3.7." is below "2.3.", because cutting it to that depth leaves the same format and text.
bool ListNumberingState::isBelow(const ListNumberingState& item) const {
  ListNumberingState above = *this;
  above.setDepth(item.depth);
  return depth == item.depth + 1 && above.hasSameFormat(item) && above.labelText() == item.labelText();
}

void ListNumberingState::refreshFollowFlags(const TextEditorCharAttributes& text) {
  for (int i = 0; i < depth; ++i) {
    TextEditorNumberingAttributes& label = levels[i].attributes;
    // Label attributes without a height aren't filled in yet, so there is nothing to compare with
    // the text.
    const bool isFilled = label.height() > 0;
    if (!isFilled) continue;
    label.stopFollowing(text);
    if (label.charset() != text.charset() || label.pitchAndFamily() != text.pitchAndFamily())
      label.follows[TextEditorNumberingAttributes::kFont] = false;
  }
}

ListDigits listDigitsOf(unsigned type) {
  switch (type) {
    case kDecimal:
      return {10, L'0'};
    case kLowerLetters:
      return {26, L'a'};
    case kUpperLetters:
      return {26, L'A'};
    case kWideDecimal:
      return {10, 0xFF10};
    case kWideLowerLetters:
      return {26, 0xFF41};
    case kWideUpperLetters:
      return {26, 0xFF21};
    default:
      return {0, 0};
  }
}

// Types without digits give an empty text. The number 0 is "0" in decimals but empty in letters.
// For letters, 28 gives b from 27 % 26 and then a from 27 / 26, which reads "ab" once reversed.
KxString formatListNumber(unsigned value, unsigned type) {
  const auto [base, first] = listDigitsOf(type);
  std::wstring digits;  // from the last to the first
  if (base == 10) {
    do digits += static_cast<wchar_t>(first + value % 10);
    while (value /= 10);
  } else if (base == 26) {
    // Letters count from 1: after z comes aa.
    for (; value > 0; value = (value - 1) / 26) digits += static_cast<wchar_t>(first + (value - 1) % 26);
  }
  std::reverse(digits.begin(), digits.end());
  return digits;
}
