/*
 * Recognizes list labels among the ordinary characters at the start of a paragraph. First the end
 * of a possible label is looked for, by its separator alone. Then the characters before it go one
 * by one through a reader that builds up a numbering state level by level, or refuses them. The
 * label that results can be asked whether it is rather part of the sentence, and whether a list
 * would write it the same way.
 */
#include "text/model/lists/typed_label.h"

#include "text/model/codes.h"
#include "text/model/text_editor.h"

namespace {

constexpr std::wstring_view kBlanks = L"\t \u3000";
constexpr std::wstring_view kTerminators = L").:>]}\uFF09\uFF0E\uFF1A\uFF1E\uFF3D\uFF5D";

// Takes a label's characters one by one, as long as they can belong to one.
class LabelReader {
 public:
  explicit LabelReader(const TextEditorCharAttributes* text) : text_(text) {}

  // A digit or letter goes on with the open number, a terminator closes it as a level, and a
  // bullet is a level by itself, but not within an open number. "2.a)" gives a level with counter
  // 2 and separator ".", then one with counter 1 and separator ")". False means that the
  // characters can't be a label.
  bool read(wchar_t c, const TextEditorCharAttributes& attributes) {
    if (const unsigned type = numberTypeOf(c)) return readDigit(type, c);
    if (kTerminators.find(c) != std::wstring_view::npos) {
      if (length_ == 0) return false;
      addLevel(type_, value_, attributes).separator = c;
      length_ = 0;
      value_ = 0;
      return true;
    }
    if (length_ > 0 || !isBulletCharacter(c)) return false;
    addLevel(kBullet, 1, attributes).bullet = c;
    return true;
  }

  bool hasBegun() const { return length_ > 0 || state.isInList(); }
  // A number without its terminator, as in "12" and a blank, is not complete.
  bool isComplete() const { return length_ == 0 && state.isInList(); }
  bool isFull() const { return state.depth == ListNumberingState::kMaxDepth; }

  ListNumberingState state;

 private:
  // The limits keep the value within 32 bits: nine digits give at most 999999999, and six letters
  // of an alphabet of 26 at most 321272406.
  static constexpr int kMostDigits = 9;
  static constexpr int kMostLetters = 6;

  static unsigned numberTypeOf(wchar_t c) {
    for (unsigned type = kDecimal; type <= kWideUpperLetters; ++type) {
      const auto [base, first] = listDigitsOf(type);
      if (c >= first && c < first + static_cast<wchar_t>(base)) return type;
    }
    return kNotNumbered;
  }

  bool readDigit(unsigned type, wchar_t c) {
    const auto [base, first] = listDigitsOf(type);
    const bool isDecimal = base == 10;
    // One number can't mix kinds of digits, so "1a." is refused.
    if (length_ > 0 && type != type_) return false;
    if (length_ == (isDecimal ? kMostDigits : kMostLetters)) return false;
    // A list would write "01." as "1.".
    if (isDecimal && length_ > 0 && value_ == 0) return false;
    type_ = type;
    // Letters have no zero: with 26 of them "z" is 26, "aa" is 27 and "ab" is 1 * 26 + 2 = 28.
    // Decimal digits count as usual.
    value_ = value_ * base + (c - first) + (isDecimal ? 0 : 1);
    ++length_;
    return true;
  }

  // There must be a level left, as the depth is used as an index unchecked. detectAutoList stops
  // reading once the reader is full.
  ListLevelFormat& addLevel(unsigned type, unsigned counter, const TextEditorCharAttributes& attributes) {
    ListLevelFormat& level = state.levels[state.depth];
    level.setNumberingType(type);
    // Without text behind the label it is compared with itself, so that it has nothing of its own.
    level.attributes.initFromText(attributes, text_ ? *text_ : attributes);
    state.counters[state.depth++] = counter;
    return level;
  }

  const TextEditorCharAttributes* text_;
  unsigned type_ = kNotNumbered;  // of the number that is being read
  unsigned value_ = 0;
  int length_ = 0;
};

}  // namespace

bool isLabelSeparator(const TextEditorFragment& fragment) {
  const KxString text = fragment.text();
  return text.length() == 1 && kBlanks.find(text.view().front()) != std::wstring_view::npos;
}

std::vector<TextEditorLocation> placesBefore(const TextEditorLocation& end) {
  std::vector<TextEditorLocation> places;
  for (TextEditorLocation at(*end.owner, end.paragraph); at < end && at.getFragment();
       at = at.next(LineEnds::Skip))
    places.push_back(at);
  return places;
}

std::optional<TextEditorLocation> findListLabelEnd(const TextEditor& editor, int paragraph,
                                                   LabelSeparator separator) {
  // With AnyBlank the first blank ends the label, even at the very start. With Tab the blanks in
  // front are passed over first, and later ones don't end it: only a tab does. What stands before
  // the separator may be anything; detectAutoList judges it.
  bool isInLabel = separator == LabelSeparator::AnyBlank;
  for (TextEditorLocation at(editor, paragraph);; at = at.next(LineEnds::Skip)) {
    const TextEditorFragment* fragment = at.getFragment();
    if (!fragment || fragment->kind() != TextEditorFragment::kCharacter || fragment->endsParagraph())
      return {};
    const bool ends =
        separator == LabelSeparator::Tab ? fragment->isCharacter(L"\t") : isLabelSeparator(*fragment);
    if (isInLabel && ends) return at.next(LineEnds::Skip);
    isInLabel = isInLabel || !isLabelSeparator(*fragment);
  }
}

std::optional<TypedLabel> detectAutoList(const TextEditorLocation& labelEnd) {
  std::vector<TextEditorLocation> places = placesBefore(labelEnd);
  // Takes away the places of the item's existing mark, at most as many as there are.
  if (const ListNumberingState& item = labelEnd.getParagraph()->listState; item.isInList())
    places.erase(places.begin(),
                 places.begin() + std::min<std::ptrdiff_t>(item.labelLength, std::ssize(places)));
  if (places.empty() || !isLabelSeparator(*places.back().getFragment())) return {};
  const TextEditorLocation separator = places.back();
  places.pop_back();

  const TextEditorFragment* text = separator.next(LineEnds::Skip).getFragment();
  LabelReader reader(text ? text->attributes() : nullptr);
  for (const TextEditorLocation& place : places) {
    const TextEditorFragment& fragment = *place.getFragment();
    if (fragment.kind() != TextEditorFragment::kCharacter || !fragment.attributes()) return {};
    // Blanks are skipped only in front of the label. Once it has begun, they go to the reader like
    // other characters.
    if (reader.hasBegun() || !isLabelSeparator(fragment)) {
      const std::optional<wchar_t> character = drawnCharacter(fragment.text());
      if (!character || !reader.read(*character, *fragment.attributes())) return {};
    }
    // No level is left, so the label ends here. The separator belongs to it only if it comes next;
    // otherwise the other characters and the separator stay in the text.
    if (!reader.isFull()) continue;
    const TextEditorLocation behind = place.next(LineEnds::Skip);
    return TypedLabel{reader.state, behind == separator ? separator.next(LineEnds::Skip) : behind};
  }
  if (!reader.isComplete()) return {};
  return TypedLabel{reader.state, separator.next(LineEnds::Skip)};
}

// A single numbered level makes it a label. Bullets alone belong to the text when there are
// several, as in "--", or when the only one is a text sign.
bool TypedLabel::belongsToText() const {
  for (int i = 0; i < state.depth; ++i)
    if (state.levels[i].numberingType != kBullet) return false;
  return state.depth > 1 || isTextSign(state.levels[0].bullet);
}

// The typed characters include the separator, and a list writes a tab there. So "1." and a tab can
// match, while "1." and a space, or blanks in front, can't.
bool TypedLabel::readsLikeItsList() const {
  std::wstring typed;
  for (const TextEditorLocation& place : placesBefore(end)) {
    const TextEditorFragment& fragment = *place.getFragment();
    const TextEditorCharAttributes& attributes = *fragment.attributes();
    if (attributes.isUnderline() || attributes.isOverline() || attributes.isStrikethrough()) return false;
    typed += drawnCharacter(fragment.text()).value_or(0);
  }
  std::wstring written;
  for (int i = 0; i < state.depth; ++i) written += state.labelText(i).view();
  return typed == written + L'\t';
}
