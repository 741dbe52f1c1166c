/*
 * Converts between a location and a character number that counts from 1, from the start or the end
 * of the text. Continuations of fields are left out, so that a field counts by its head.
 * charOffset sums the fragments before the location, and setCharOffset counts down through the
 * paragraphs until it reaches the number.
 */
#include "text/model/text_editor.h"

namespace {

bool isCounted(const TextEditorFragment& fragment) {
  return fragment.kind() != TextEditorFragment::kFieldContinuation;
}

int countIn(const TextEditorLine& line, int end) {
  int count = 0;
  for (int i = 0; i < end; ++i) count += isCounted(*line.fragmentAt(i));
  return count;
}

int countBefore(const TextEditorLocation& location) {
  int count = 0;
  for (int p = 0; p <= location.paragraph; ++p) {
    const TextEditorParagraph& paragraph = *location.owner->paragraphAt(p);
    const int end = p < location.paragraph ? paragraph.lines.count() : location.line;
    for (int l = 0; l < end; ++l)
      count += countIn(*paragraph.lineAt(l), paragraph.lineAt(l)->fragmentCount());
  }
  return count +
         countIn(*location.getLine(), std::min(location.fragment, location.getLine()->fragmentCount()));
}

int countAll(const TextEditor& editor) {
  int count = 0;
  for (const auto& paragraph : editor.paragraphs())
    for (const auto& line : paragraph->lines) count += countIn(*line, line->fragmentCount());
  return count;
}

}  // namespace

int TextEditorLocation::charOffset(TextSide from) const {
  const int before = countBefore(*this);
  // With 10 counted fragments and 3 of them before, this gives 7, and from the start the result is
  // 4; setCharOffset turns 7 back into 10 - 7 + 1 = 4.
  if (from == TextSide::End) return countAll(*owner) - before;
  const TextEditorFragment* at = getFragment();
  return at && !isCounted(*at) ? before : before + 1;
}

bool TextEditorLocation::setCharOffset(int offset, TextSide from) {
  int left = from == TextSide::Start ? offset : countAll(*owner) - offset + 1;
  // The loops run on the location's own fields, so a return from within leaves it at the fragment
  // found. An offset below 1 or above the count finds nothing.
  for (paragraph = 0; left > 0 && offset > 0 && paragraph < owner->paragraphCount(); ++paragraph) {
    const TextEditorParagraph& searched = *getParagraph();
    for (line = 0; line < searched.lines.count(); ++line) {
      const TextEditorLine& in = *searched.lineAt(line);
      for (fragment = 0; fragment < in.fragmentCount(); ++fragment)
        if (isCounted(*in.fragmentAt(fragment)) && --left == 0) return true;
    }
  }
  *this = TextEditorLocation(*owner);
  return false;
}
