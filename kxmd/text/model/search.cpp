/*
 * Finds a pattern in plain text or in the editor's model. SearchedRange turns fragments into a
 * string with one character each and keeps their locations. Search makes an expression of the
 * pattern, runs it over a copy that may be folded to half width, and maps matches back to
 * positions in the string. A match then has to pass the whole-word test and the caller's own
 * check. While findAll goes on, SearchedText::replace changes the neighbours that the whole-word
 * test sees, but not the copy that the engine reads.
 */
#include <algorithm>
#include <functional>
#include <vector>

#include "strings/composed.h"
#include "strings/expression.h"
#include "strings/width.h"
#include "text/model/search_pattern.h"
#include "text/model/text_editor.h"
#include "text/model/word_classes.h"

namespace {

using Hit = text::ExpressionSearch::Match;

// A text to search, with the characters beside it that tell where words end.
struct SearchedText {
  std::wstring_view text() const { return std::wstring_view(all).substr(begin, end - begin); }
  // What follows the hit is behind the replacement now.
  void replace(const Hit& hit, std::wstring_view replacement);

  std::wstring all;
  std::size_t begin = 0;
  std::size_t end = 0;
  std::size_t start = 0;  // of all that is left: what stood before it was replaced
};

// The hit counts from begin, start from the front of all. If, with begin 0, a hit from 2 to 5
// gives way to "x", the x is put at 4 and start becomes 4, so the next word test sees it as the
// neighbour. For an empty replacement the character before the hit is put there; if none is left
// before it, start becomes 5. The hit mustn't be empty.
void SearchedText::replace(const Hit& hit, std::wstring_view replacement) {
  const std::size_t from = begin + static_cast<std::size_t>(hit.begin),
                    next = begin + static_cast<std::size_t>(hit.end);
  const bool isBehindText = !replacement.empty() || from > start;
  if (isBehindText) all[next - 1] = replacement.empty() ? all[from - 1] : replacement.back();
  start = isBehindText ? next - 1 : next;
}

// For each half-width character the one that it comes from, and the text's end.
std::vector<int> buildWidthPositionMap(const text::ComposedText& unfolded) {
  std::vector<int> origins;
  // A character at 3 that folds into two puts 3, 3 into the map. foldedPlace relies on the
  // ascending order.
  for (std::size_t i = 0; i < unfolded.text.size(); ++i)
    origins.insert(origins.end(), text::halfWidth(unfolded.text[i]).size(), unfolded.origins[i]);
  // A match can end behind the last character, so that place needs an entry too.
  origins.push_back(unfolded.origins.back());
  return origins;
}

// Holds the searched text by reference, so that must live longer. Changes to it reach the
// whole-word test of later finds.
class Search {
 public:
  Search(const SearchedText& searched, const KxString& pattern, unsigned options)
      : searched_(searched), options_(options), ignoresWidth_(options & kSearchIgnoreWidth) {
    // Without an expression, find answers none.
    if (pattern.isEmpty() || searched.text().empty()) return;
    const std::wstring typed =
        ignoresWidth_ ? foldToHalfWidth(text::composed(pattern.view())) : std::wstring(pattern.view());
    expression_ = searchExpression(typed, options & kSearchWildcards);
    // A run goes on to where a word ends.
    const bool isRunForWords = (options & kSearchWholeWord) && (options & kSearchWildcards);
    // The condition keeps the end from falling between two word characters. With a*b in "abxb" the
    // run would stop at "ab", which fits() refuses; now it goes on to "abxb".
    if (expression_ && !expression_->isExcluded && isRunForWords)
      expression_->expression += L"(?:(?<!\\w)|(?!\\w))";
    // Marks behind a letter belong to it, and so does what chooses one of its forms.
    if (expression_)
      expression_->expression =
          L"(?:" + expression_->expression + L")\\p{Variation_Selector}*(?!\\p{Grapheme_Extend})";
    const text::ComposedText letters(ignoresWidth_ ? searched.text() : std::wstring_view());
    origins_ = buildWidthPositionMap(letters);
    folded_ = ignoresWidth_ ? foldToHalfWidth(letters.text) : std::wstring(searched.text());
  }

  using Accepts = std::function<bool(const Hit&)>;

  // The first hit from a character on that is accepted too.
  std::optional<Hit> find(const Accepts& accepts, int from = 0) {
    if (!expression_) return {};
    // A second try makes sense just for an engine that has searched before; on the first call it
    // was started a moment ago.
    const bool isUsed = engine_.has_value();
    if (!isUsed) startEngine();
    std::optional<Hit> hit = findOn(accepts, from);
    // It gives up when all that it finds takes too long, though no single hit does.
    if (!hit && isUsed) {
      startEngine();
      hit = findOn(accepts, from);
    }
    return hit;
  }

 private:
  void startEngine() {
    engine_.emplace(expression_->expression,
                    options_ & kSearchMatchCase ? text::Case::Match : text::Case::Ignore, folded_);
  }

  std::optional<Hit> findOn(const Accepts& accepts, int from) {
    if (expression_->isExcluded) {
      // The hit is the whole rest of the text, provided that the pattern occurs nowhere, not even
      // before from. When from reaches the end the range is empty, which ends a caller's loop.
      const Hit whole{from, static_cast<int>(searched_.text().size())};
      const bool isHit = whole.begin < whole.end && !engine_->next(0) && fits(whole) && accepts(whole);
      return isHit ? std::optional(whole) : std::nullopt;
    }
    // After a refused match the search goes on one character behind its beginning, not at its end,
    // so that overlapping matches get their turn.
    for (auto match = engine_->next(foldedPlace(from)); match; match = engine_->next(match->begin + 1)) {
      const std::optional<Hit> hit = ignoresWidth_ ? unfolded(*match) : match;
      if (hit && fits(*hit) && accepts(*hit)) return hit;
    }
    return {};
  }

  int foldedPlace(int character) const {
    if (!ignoresWidth_) return character;
    // With origins 0, 1, 1, 2 the character 2 is at folded place 3.
    return static_cast<int>(std::lower_bound(origins_.begin(), origins_.end(), character) - origins_.begin());
  }

  // None when it begins inside the forms of one character.
  std::optional<Hit> unfolded(const Hit& match) const {
    const auto at = [&](int i) { return origins_[static_cast<std::size_t>(i)]; };
    const auto isInside = [&](int i) { return i > 0 && at(i) == at(i - 1); };
    if (isInside(match.begin)) return {};
    // An end inside a character falls back to where that character begins: with origins 0, 1, 1, 2
    // a match from 0 to 2 becomes 0 to 1.
    return Hit{at(match.begin), at(match.end)};
  }

  bool fits(const Hit& hit) const {
    const std::wstring_view text = std::wstring_view(searched_.all).substr(searched_.start);
    // Negative once replacements have moved start past begin: with begin 0 and start 4, a hit at 6
    // is at 2 in what is left.
    const int before = static_cast<int>(searched_.begin) - static_cast<int>(searched_.start);
    return !(options_ & kSearchWholeWord) ||
           (isWordStart(text, before + hit.begin) && isWordBoundary(text, before + hit.end));
  }

  const SearchedText& searched_;
  unsigned options_;
  bool ignoresWidth_;
  std::optional<SearchExpression> expression_;
  std::vector<int> origins_;
  std::wstring folded_;
  std::optional<text::ExpressionSearch> engine_;
};

// Fields, stacks and codes without a character of their own read as U+FFFF, which nobody types.
wchar_t codeToSearchChar(const TextEditorFragment& fragment) {
  constexpr wchar_t kNoCharacter = 0xFFFF;
  const KxString text = fragmentPlainText(&fragment, true);
  return text.length() == 1 ? text.view().front() : signOfCode(text.view()).value_or(kNoCharacter);
}

// The characters between two places of the model, each with its own place.
class SearchedRange {
 public:
  SearchedRange(const TextEditorLocation& start, const TextEditorLocation& end) {
    TextEditorLocation at = start.atFragment();
    const TextEditorLocation last = end.atFragment();
    // The neighbour goes in before begin is set, so it serves the word test but can't be part of a
    // hit.
    if (at.isNotAtStart()) append(at.previous(LineEnds::Skip).fieldStart());
    text.begin = text.all.size();
    while (at < last) {
      append(at);
      at = at.next(LineEnds::Skip);
    }
    text.end = text.all.size();
    // This neighbour's location also serves as the end of a hit that reaches the end of the range.
    append(last.fieldEnd());
  }

  const TextEditorLocation& placeOf(int character) const {
    return places_[text.begin + static_cast<std::size_t>(character)];
  }

  SearchedText text;

 private:
  void append(const TextEditorLocation& location) {
    const TextEditorFragment* fragment = location.getFragment();
    // Further fragments of a field are left out, so that it counts as one character. Text and
    // places must grow together, as placeOf uses the same index for both.
    if (!fragment || fragment->kind() == TextEditorFragment::kFieldContinuation) return;
    text.all += codeToSearchChar(*fragment);
    places_.push_back(location);
  }

  std::vector<TextEditorLocation> places_;
};

}  // namespace

bool TextEditor::findText(KxString& text, const KxString& pattern, unsigned options) {
  const int length = text.length();
  const SearchedText searched{std::wstring(text.view()), 0, text.view().size()};
  const std::optional<Hit> hit = Search(searched, pattern, options).find([](const Hit&) { return true; });
  // The text's last character never belongs to a hit.
  if (!hit || hit->begin >= length - 1) return false;
  // What is left begins at least one character behind the hit's beginning, so repeated calls move
  // on. In a text of 5, a hit from 2 to 5 leaves the character at 4.
  const int end = std::max(std::min(hit->end, length - 1), hit->begin + 1);
  text = text.view().substr(static_cast<std::size_t>(end));
  return true;
}

// The two locations change on success alone.
bool TextEditor::findInRange(const KxString& pattern, unsigned options, TextEditorLocation& start,
                             TextEditorLocation& end) const {
  if (!start.isInsideText() || !end.isInsideText()) return false;
  const SearchedRange range(start, end);
  const std::optional<Hit> hit = Search(range.text, pattern, options).find([&](const Hit& found) {
    return found.end > found.begin && !isInListLabel(range.placeOf(found.begin));
  });
  if (!hit) return false;
  start = range.placeOf(hit->begin);
  end = range.placeOf(hit->end);
  return true;
}

std::vector<TextEditorRange> TextEditor::findAll(const KxString& pattern, unsigned options,
                                                 std::wstring_view replacement) const {
  SearchedRange range(paragraphStartLocation(0), lastParagraphEnd());
  Search search(range.text, pattern, options);
  const auto accepts = [&](const Hit& found) {
    return found.end > found.begin && !isInListLabel(range.placeOf(found.begin));
  };
  std::vector<TextEditorRange> hits;
  for (auto hit = search.find(accepts); hit; hit = search.find(accepts, hit->end)) {
    hits.push_back({range.placeOf(hit->begin), range.placeOf(hit->end)});
    // The model stays as it is; the replacement just decides what later hits have beside them.
    // Here the word test of the next find learns of it.
    range.text.replace(*hit, replacement);
  }
  return hits;
}
