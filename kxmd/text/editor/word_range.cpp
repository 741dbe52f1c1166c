/*
 * Finds the run of characters of one class around a place. findWordRange settles places without a
 * word itself; for the others startOfWord walks back and endOfWord forward. Both change the
 * fragment index alone, so the range stays on the line of the place. Classes come from a table of
 * code ranges, looked up with the first character of a fragment's text.
 */
#include "text/editor/word_range.h"

#include "text/model/codes.h"
#include "text/model/text_editor.h"

namespace {

struct Range {
  wchar_t first;
  wchar_t last;
  CharClass kind;
};

// Both ends belong to a range, and the ranges don't overlap, so their order has no effect.
constexpr Range kRanges[] = {
    {0x0030, 0x0039, CharClass::Digit},  {0x2E80, 0x2FDF, CharClass::Cjk},
    {0x2FF0, 0x2FFF, CharClass::Cjk},    {0x3040, 0x312F, CharClass::Cjk},
    {0x31C0, 0x9FFF, CharClass::Cjk},    {0xF900, 0xFAFF, CharClass::Cjk},
    {0x0041, 0x005A, CharClass::Latin},  {0x0061, 0x007A, CharClass::Latin},
    {0x00C0, 0x00D6, CharClass::Latin},  {0x00D8, 0x00F6, CharClass::Latin},
    {0x00F8, 0x02AF, CharClass::Latin},  {0x1E00, 0x1EFF, CharClass::Latin},
    {0x2C60, 0x2C7F, CharClass::Latin},  {0xA720, 0xA7FF, CharClass::Latin},
    {0x0600, 0x06FF, CharClass::Arabic}, {0x0750, 0x077F, CharClass::Arabic},
    {0xFB50, 0xFDFF, CharClass::Arabic}, {0xFE70, 0xFEFF, CharClass::Arabic},
};

bool isBlank(const TextEditorFragment& fragment) { return fragment.isCharacter(L" "); }

bool endsWord(const TextEditorFragment& fragment) {
  return fragment.endsParagraph() || fragment.isCharacter(kHardSpace) || fragment.isCharacter(kMaskBreak);
}

CharClass classOf(const TextEditorFragment& fragment) {
  const KxString text = fragment.text();
  // A code counts by its first sign: %%d starts with % and so has no class.
  return text.isEmpty() ? CharClass::None : charClass(text.view().front());
}

}  // namespace

CharClass charClass(wchar_t character) {
  for (const Range& range : kRanges)
    if (character >= range.first && character <= range.last) return range.kind;
  // Signs outside the table share None, which equals itself, so ?! counts as one word.
  return CharClass::None;
}

namespace {

bool isCharacter(const TextEditorFragment* fragment) {
  return fragment && fragment->kind() == TextEditorFragment::kCharacter && !fragment->text().isEmpty();
}

// Back over blanks and then over the word itself, whose kind is learnt on the way.
TextEditorLocation startOfWord(const TextEditorLocation& at, CharClass& kind) {
  const TextEditorLocation textStart = at.owner->paragraphStartLocation(at.paragraph);
  TextEditorLocation start = at;
  // In "ab  cd" with the place on the second blank, the walk passes the blanks, learns Latin from
  // b and ends at a; endOfWord then stops before c.
  bool isInWord = !isBlank(*at.getFragment());
  while (start > textStart && start.fragment > 0) {
    TextEditorLocation before = start;
    --before.fragment;
    const TextEditorFragment* previous = before.getFragment();
    if (!isCharacter(previous)) break;
    if (isInWord && classOf(*previous) != kind) break;
    start = before;
    if (isInWord && isBlank(*previous)) break;  // before a sign, which belongs to no class either
    if (!isInWord && !isBlank(*previous)) {
      isInWord = true;
      kind = classOf(*previous);
    }
  }
  return start;
}

// On over the word and, where they count, over the blanks behind it.
TextEditorLocation endOfWord(const TextEditorLocation& at, CharClass kind, bool withBlanks) {
  TextEditorLocation end = at;
  // On a blank the word already lies behind, so the next one stays out even where its class is the
  // same.
  bool isBehindWord = isBlank(*at.getFragment());
  while (const TextEditorFragment* next = end.getFragment()) {
    if (!isCharacter(next) || endsWord(*next)) break;
    if (isBlank(*next)) {
      if (!withBlanks) break;
      isBehindWord = true;
    } else if (isBehindWord || classOf(*next) != kind) {
      break;
    }
    ++end.fragment;
  }
  return end;
}

}  // namespace

std::optional<WordRange> findWordRange(const TextEditorLocation& at, WordSpaces spaces) {
  const TextEditorFragment* fragment = at.getFragment();
  if (!fragment || fragment->text().isEmpty()) return std::nullopt;
  const bool withBlanks = spaces == WordSpaces::Include;
  // Also a blank, where blanks don't count, gives an empty range rather than none.
  if (!isCharacter(fragment) || (isBlank(*fragment) && !withBlanks)) return WordRange{at, at};
  CharClass kind = classOf(*fragment);
  const TextEditorLocation start = startOfWord(at, kind);
  return WordRange{start, endOfWord(at, kind, withBlanks)};
}
