/*
 * Finds the paragraph, line and fragment that a place stands for, and moves the place through the
 * text one step at a time. A place holds only indexes, which are looked up again at each call, so
 * after an edit it may mean something else or nothing. On a wrapped line the index may be one past
 * the last fragment, an extra stop that the steps make or leave out as asked.
 */
#include "text/model/location.h"

#include "text/model/codes.h"
#include "text/model/text_editor.h"

TextEditorParagraph* TextEditorLocation::getParagraph() const {
  return owner ? owner->paragraphAt(paragraph) : nullptr;
}

TextEditorLine* TextEditorLocation::getLine() const {
  const TextEditorParagraph* found = getParagraph();
  return found ? found->lineAt(line) : nullptr;
}

TextEditorFragment* TextEditorLocation::getFragment() const {
  const TextEditorLine* found = getLine();
  return found ? found->fragmentAt(fragment) : nullptr;
}

bool TextEditorLocation::isOnLastLine() const { return line >= getParagraph()->lines.count() - 1; }

// One past the last fragment is a place only on a wrapped line, not on the last line of a
// paragraph.
bool TextEditorLocation::isInsideText() const {
  const TextEditorLine* found = getLine();
  if (!found || fragment < 0) return false;
  return fragment < found->fragmentCount() || (fragment == found->fragmentCount() && !isOnLastLine());
}

bool TextEditorLocation::hasNext() const {
  return paragraph < owner->paragraphCount() - 1 || !isOnLastLine() ||
         fragment < getLine()->fragmentCount() - 1;
}

// On a wrapped line of three fragments, Stop goes from 2 to 3 and then to the next line's start,
// while Skip goes there straight from 2. Behind a column break there is no extra stop.
TextEditorLocation TextEditorLocation::next(LineEnds lineEnds) const {
  TextEditorLocation result = *this;
  const int last = getLine()->fragmentCount() - 1;
  if (fragment < last) {
    ++result.fragment;
    return result;
  }
  if (isOnLastLine())
    return paragraph < owner->paragraphCount() - 1 ? TextEditorLocation(*owner, paragraph + 1) : *this;
  if (fragment == last && lineEnds == LineEnds::Stop && !getFragment()->isCharacter(kColumnBreak)) {
    ++result.fragment;
    return result;
  }
  return TextEditorLocation(*owner, paragraph, line + 1);
}

TextEditorLocation TextEditorLocation::previous(LineEnds lineEnds) const {
  TextEditorLocation result = *this;
  if (fragment > 0) {
    --result.fragment;
    return result;
  }
  if (!isNotAtStart()) return *this;
  const bool wrapped = line > 0;
  if (wrapped) {
    --result.line;
  } else {
    --result.paragraph;
    result.line = result.getParagraph()->lines.count() - 1;
  }
  // An empty line has no last fragment, so the index stays at 0.
  result.fragment = std::max(result.getLine()->fragmentCount() - 1, 0);
  const TextEditorFragment* last = result.getFragment();
  // The extra stop exists only when going back within a paragraph. From the start of a paragraph
  // the step leads to the last fragment of the one before.
  if (wrapped && lineEnds == LineEnds::Stop && last && !last->isCharacter(kColumnBreak)) ++result.fragment;
  return result;
}

TextEditorLocation TextEditorLocation::atFragment() const {
  return getFragment() ? *this : next(LineEnds::Skip);
}

TextEditorLocation TextEditorLocation::fieldStart() const {
  TextEditorLocation result = *this;
  while (result.getFragment() && result.getFragment()->kind() == TextEditorFragment::kFieldContinuation &&
         result.isNotAtStart())
    result = result.previous(LineEnds::Skip);
  return result;
}

// Moves only from a continuation fragment; on any other kind it stays. hasNext is needed because
// next answers the same place at the end of the text, where the loop would never finish.
TextEditorLocation TextEditorLocation::fieldEnd() const {
  TextEditorLocation result = *this;
  while (result.getFragment() && result.getFragment()->kind() == TextEditorFragment::kFieldContinuation &&
         result.hasNext())
    result = result.next(LineEnds::Skip);
  return result;
}
