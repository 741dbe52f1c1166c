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
  bool isComplete() const { return length_ == 0 && state.isInList(); }
  bool isFull() const { return state.depth == ListNumberingState::kMaxDepth; }

  ListNumberingState state;

 private:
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
    if (length_ > 0 && type != type_) return false;
    if (length_ == (isDecimal ? kMostDigits : kMostLetters)) return false;
    // A list would write "01." as "1.".
    if (isDecimal && length_ > 0 && value_ == 0) return false;
    type_ = type;
    value_ = value_ * base + (c - first) + (isDecimal ? 0 : 1);
    ++length_;
    return true;
  }

  ListLevelFormat& addLevel(unsigned type, unsigned counter, const TextEditorCharAttributes& attributes) {
    ListLevelFormat& level = state.levels[state.depth];
    level.setNumberingType(type);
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

namespace {

std::optional<TextEditorLocation> findNumberEnd(const TextEditor& editor, int paragraph,
                                                const KxString& number) {
  TextEditorLocation at = editor.paragraphStartLocation(paragraph);
  for (const wchar_t character : number.view()) {
    const TextEditorFragment* fragment = at.getFragment();
    if (!fragment || fragment->kind() != TextEditorFragment::kCharacter ||
        drawnCharacter(fragment->text()) != character)
      return {};
    at = at.next(LineEnds::Skip);
  }
  const TextEditorFragment* blank = at.getFragment();
  return blank && isLabelSeparator(*blank) ? std::optional(at.next(LineEnds::Skip)) : std::nullopt;
}

// Further down in a clause only one that goes on: the first may be a value, as in "1.1 m".
KxString nextSubNumber(const TextEditor& editor, int paragraph) {
  int clause = paragraph - 1;
  while (clause >= 0 && editor.paragraphAt(clause)->listState.plainSubNumber().isEmpty()) --clause;
  if (clause < 0) return {};
  const ListNumberingState& state = editor.paragraphAt(clause)->listState;
  const KxString first = state.plainSubNumber();
  const std::wstring_view above = first.view().substr(0, first.view().size() - 1);
  KxString next = first;
  unsigned last = 0;
  for (int i = clause + 1; i < paragraph; ++i) {
    if (editor.paragraphAt(i)->listState.isInList() || !findNumberEnd(editor, i, next)) continue;
    next = std::wstring(above) + std::wstring(formatListNumber(++last + 1, state.type()).view());
  }
  return last > 0 || clause == paragraph - 1 ? next : KxString();
}

}  // namespace

std::optional<TextEditorLocation> findSubNumberEnd(const TextEditor& editor, int paragraph) {
  const KxString number = nextSubNumber(editor, paragraph);
  return number.isEmpty() ? std::nullopt : findNumberEnd(editor, paragraph, number);
}

std::optional<TypedLabel> detectAutoList(const TextEditorLocation& labelEnd) {
  std::vector<TextEditorLocation> places = placesBefore(labelEnd);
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
    if (reader.hasBegun() || !isLabelSeparator(fragment)) {
      const std::optional<wchar_t> character = drawnCharacter(fragment.text());
      if (!character || !reader.read(*character, *fragment.attributes())) return {};
    }
    if (!reader.isFull()) continue;
    const TextEditorLocation behind = place.next(LineEnds::Skip);
    return TypedLabel{reader.state, behind == separator ? separator.next(LineEnds::Skip) : behind};
  }
  if (!reader.isComplete()) return {};
  return TypedLabel{reader.state, separator.next(LineEnds::Skip)};
}

bool TypedLabel::isSignOfValue() const {
  bool hasSign = false;
  for (int i = 0; i < state.depth; ++i) {
    if (state.levels[i].numberingType != kBullet) return false;
    hasSign = hasSign || isValueSign(state.levels[i].bullet);
  }
  return hasSign;
}

bool TypedLabel::surelyBeginsList() const {
  const ListLevelFormat& label = state.levels[state.depth - 1];
  if (label.numberingType == kBullet) return state.depth == 1 && isListMark(label.bullet);
  const bool isOneNumber = state.depth == 1 || (state.depth == 2 && state.levels[0].isOpeningBracket());
  const bool endsWithBracket = label.separator == L')' || label.separator == L'\uFF09';
  return isOneNumber && endsWithBracket && state.counters[state.depth - 1] == 1;
}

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
