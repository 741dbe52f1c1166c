/*
 * Searches a text for a regular expression with ICU and gives the places of matches in the text as
 * it was given. The engine searches a composed and perhaps case-folded copy in UTF-16, so a place
 * goes through two tables on its way back: from unit to searched character, then to given
 * character. Both tables have an entry for the end. Groups can be asked for after a match and
 * refer to the latest one.
 */
#include "strings/expression.h"

#include <unicode/regex.h>

#include <algorithm>
#include <vector>

#include "strings/characters.h"
#include "strings/composed.h"

namespace text {

namespace {

constexpr int kStackBytes = 8'000'000;
// For all finds of a search together; a second or less.
constexpr int kSteps = 5'000;

// Makes exactly one code point of each character, even of an invalid one. The table of starts
// relies on that to stay in step with the origins.
icu::UnicodeString toUnits(std::wstring_view text) {
  icu::UnicodeString units;
  for (const wchar_t c : text)
    units.append(static_cast<UChar32>(c >= 0 && c <= 0x10FFFF && !U_IS_SURROGATE(c) ? c : 0xFFFD));
  return units;
}

// Engines take "ß" for "ss" when they are to ignore the case. What stands behind a backslash has a meaning of
// its own.
std::wstring foldedExpression(std::wstring_view expression) {
  std::wstring result;
  while (!expression.empty()) {
    std::size_t length = 1;
    if (expression.front() == L'\\') {
      constexpr std::size_t kName = 2;  // of a kind of letters, as in \p{L}
      // For "\p{L}" the third character is a brace, so the length is 4 and "\p{L" is copied
      // unfolded; the closing brace then passes as an ordinary character. "\D" is copied whole, as
      // folding would turn it into its opposite. Without a closing brace the rest is copied.
      const bool isNamed = expression.substr(std::min(kName, expression.size())).starts_with(L'{');
      length = std::min(isNamed ? expression.find(L'}') : kName, expression.size());
      result += expression.substr(0, length);
    } else {
      result += folded(expression.substr(0, length));
    }
    expression.remove_prefix(length);
  }
  return result;
}

}  // namespace

// The order of the fields matters, since they are initialized in it: the matcher writes to status
// and keeps a reference to units, so both must come before it. The callback holds this address as
// well, so an engine must stay where it was made.
struct ExpressionSearch::Engine {
  Engine(std::wstring_view expression, Case letterCase, std::wstring_view text)
      : given(text),
        searched(text),
        units(toUnits(letterCase == Case::Match ? searched.text : folded(searched.text))),
        matcher(toUnits(letterCase == Case::Match ? composed(expression)
                                                  : foldedExpression(composed(expression))),
                units, 0, status) {
    matcher.setStackLimit(kStackBytes, status);
    matcher.setMatchCallback(countStep, this, status);
    starts.reserve(searched.text.size() + 1);
    // A character beyond U+FFFF takes two units: with one of them before an "a", the starts are 0
    // and 2, and the end is 3.
    for (int unit = 0; unit < units.length(); unit = units.moveIndex32(unit, 1)) starts.push_back(unit);
    starts.push_back(units.length());
  }

  static UBool U_CALLCONV countStep(const void* engine, std::int32_t) {
    // ICU gives up the match with an error when this answers false. The count isn't refilled
    // between finds, so many small ones use it up as one large one does.
    return --static_cast<Engine*>(const_cast<void*>(engine))->stepsLeft > 0;
  }

  // In the text that was given.
  int characterAt(int unit) const {
    const auto place = std::lower_bound(starts.begin(), starts.end(), unit) - starts.begin();
    return searched.origins[static_cast<std::size_t>(place)];
  }
  int unitFrom(int character) const {
    // A place inside a composed letter moves on to the next one. With origins 0, 2 and 3, a search
    // from 1 begins at the character that came from 2.
    const auto place = std::lower_bound(searched.origins.begin(), searched.origins.end(), character);
    return starts[static_cast<std::size_t>(place - searched.origins.begin())];
  }

  UErrorCode status = U_ZERO_ERROR;
  int stepsLeft = kSteps;
  std::wstring given;
  ComposedText searched;
  icu::UnicodeString units;
  std::vector<int> starts;  // of the characters searched among the units
  icu::RegexMatcher matcher;
};

ExpressionSearch::ExpressionSearch(std::wstring_view expression, Case letterCase, std::wstring_view searched)
    : engine_(std::make_unique<Engine>(expression, letterCase, searched)) {}

ExpressionSearch::~ExpressionSearch() = default;

std::optional<ExpressionSearch::Match> ExpressionSearch::next(int from) {
  Engine& engine = *engine_;
  // The status keeps its failure, so after a bad expression or an exhausted count every later call
  // gives nothing. The range check ensures that the lookup finds an entry.
  if (U_FAILURE(engine.status) || from < 0 || from > static_cast<int>(engine.given.size())) return {};
  if (!engine.matcher.find(engine.unitFrom(from), engine.status) || U_FAILURE(engine.status)) return {};
  return Match{engine.characterAt(engine.matcher.start(engine.status)),
               engine.characterAt(engine.matcher.end(engine.status))};
}

std::vector<std::wstring> ExpressionSearch::groups() const {
  std::vector<std::wstring> all;
  for (int group = 1; group <= engine_->matcher.groupCount(); ++group) {
    // A status of its own keeps a failure here, as when there is no match, from ending later
    // searches.
    UErrorCode status = U_ZERO_ERROR;
    const int begin = engine_->matcher.start(group, status), end = engine_->matcher.end(group, status);
    // A group that took no part in the match begins at -1. It yields an empty text, so the groups
    // keep their numbers.
    const bool hasPart = U_SUCCESS(status) && begin >= 0;
    const int first = hasPart ? engine_->characterAt(begin) : 0,
              next = hasPart ? engine_->characterAt(end) : 0;
    all.push_back(
        engine_->given.substr(static_cast<std::size_t>(first), static_cast<std::size_t>(next - first)));
  }
  return all;
}

}  // namespace text
