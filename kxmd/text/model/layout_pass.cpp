/*
 * Turns what the layout engine left in the model into an editable text. completeLayout() escapes
 * stack texts, hands the text's fields to their placeholders, adds missing end marks, trims
 * overlapping lines and then repairs the selection. Escaping and attaching work on one list of
 * fragments in reading order, which the matching of fields depends on. Without paragraphs nothing
 * happens, and the callback comes last, when the model is complete.
 */
#include "text/model/codes.h"
#include "text/model/contents_text.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/text_editor.h"
#include "text/model/tolerance.h"

// What the model adds once the text engine has filled it.

namespace {

std::vector<TextEditorFragment*> allFragments(const TextEditor& editor) {
  std::vector<TextEditorFragment*> result;
  for (const auto& paragraph : editor.paragraphs())
    for (const auto& line : paragraph->lines)
      for (const auto& fragment : line->fragments) result.push_back(fragment.get());
  return result;
}

// The engine gives the texts as they read; in the model they stand as in contents.
void escapeStacks(const std::vector<TextEditorFragment*>& fragments) {
  for (TextEditorFragment* fragment : fragments)
    if (TextEditorStack* stack = fragment->stack())
      for (StackText* text : stack->texts())
        text->replaceParts(
            [](const KxString& part, const StackText::Value*) { return escapedStackText(part.view()); });
}

// The fields of the text, open for writing, in the order of their placeholders. One that doesn't open is
// null.
std::vector<KxDbObjectPointer<KxDbField>> openFields(const KxDbMText& mtext) {
  std::vector<KxDbObjectPointer<KxDbField>> fields;
  KxDbObjectId id;
  mtext.getField(L"TEXT", id);
  const KxDbObjectPointer<KxDbField> text(id);
  for (int i = 0; text && i < text->childCount(); ++i) {
    KxDbField* child = nullptr;
    text->getChild(i, child, KxDb::kForWrite);
    fields.emplace_back(child);
  }
  return fields;
}

void makePlainText(const std::vector<TextEditorFragment*>& fragments, std::size_t field) {
  // A placeholder can span several fragments; the continuations behind it must change too, or they
  // would belong to no field.
  do fragments[field]->setKind(TextEditorFragment::kCharacter);
  while (++field < fragments.size() && fragments[field]->kind() == TextEditorFragment::kFieldContinuation);
}

// Placeholders and fields match by order alone, so a null field uses up its turn too: if the first
// of two is null, the first placeholder becomes plain text and the second still gets its field.
// Once the fields run out, the remaining placeholders outside stacks become plain text as well.
void attachFields(const KxDbMText& mtext, const std::vector<TextEditorFragment*>& fragments) {
  std::vector<KxDbObjectPointer<KxDbField>> fields = openFields(mtext);
  std::size_t next = 0;
  const auto takeNext = [&] {
    return next < fields.size() ? std::move(fields[next++]) : KxDbObjectPointer<KxDbField>();
  };
  for (std::size_t i = 0; i < fragments.size(); ++i) {
    if (TextEditorStack* stack = fragments[i]->stack())
      for (StackText* text : stack->texts()) {
        for (StackText::Value& value : text->values()) value.field = takeNext();
        // Erased after the values have had their turns; skipping one earlier would shift the later
        // fields.
        std::erase_if(text->values(), [](const StackText::Value& value) { return !value.field; });
      }
    if (!fragments[i]->isField()) continue;
    if (KxDbObjectPointer<KxDbField> field = takeNext())
      fragments[i]->setField(field.release());
    else
      makePlainText(fragments, i);
  }
}

// A bullet without text ends in the text's own font.
const TextEditorCharAttributes* endMarkAttributes(TextEditor& editor, const TextEditorLine& line) {
  const TextEditorFragment* last = line.fragments.last();
  if (!last) return editor.firstInternedAttributes();
  const bool isLoneBullet = line.fragmentCount() == 2 && last->isCharacter(L"\t") &&
                            line.fragmentAt(0)->text() == std::wstring(1, kMiddleDot).c_str();
  if (!isLoneBullet || !last->attributes()) return last->attributes();
  TextEditorCharAttributes attributes = *last->attributes();
  // The bullet's font is replaced, but its other attributes stay with the mark.
  attributes.setFontOf(*editor.firstInternedAttributes());
  return editor.addAttributes(attributes);
}

void markParagraphEnds(TextEditor& editor) {
  for (const auto& paragraph : editor.paragraphs()) {
    TextEditorLine& line = *paragraph->lastLine();
    const TextEditorFragment* last = line.fragments.last();
    // A paragraph that has its mark is skipped, so another pass adds no second one.
    if (last && last->endsParagraph()) continue;
    const TextEditorCharAttributes* attributes = endMarkAttributes(editor, line);
    if (!attributes) continue;
    const double x = last ? last->x() + last->advance() : line.left();
    auto mark = std::make_unique<TextEditorFragment>(kParagraphBreak, attributes);
    mark->setCaretStop(true);
    // No width, at the right edge of the last fragment.
    mark->setExtents(x, 0, line.height());
    line.insertFragment(-1, std::move(mark));
  }
}

// Bands that overlap end where the next line begins.
void separateLines(const TextEditor& editor) {
  TextEditorLine* upper = nullptr;
  for (const auto& paragraph : editor.paragraphs())
    for (const auto& lower : paragraph->lines) {
      // Tops decrease downwards. With upper from 10 to 6 and lower starting at 7, upper keeps a
      // height of 3. A line that starts level with the previous one or above it changes nothing.
      if (upper && upper->top() > lower->top() + kTolerance && lower->top() - kTolerance > upper->bottom())
        upper->setBounds(upper->left(), upper->top(), upper->width(), upper->top() - lower->top());
      upper = lower.get();
    }
}

// A place that no longer exists, as near as possible to where it was.
TextEditorLocation repaired(const TextEditor& editor, TextEditorLocation at, int charOffset) {
  // Needs at least one paragraph, or the upper bound would lie below the lower.
  at.paragraph = std::clamp(at.paragraph, 0, editor.paragraphCount() - 1);
  at.line = std::max(at.line, 0);
  if (!at.getLine() && !at.setCharOffset(charOffset, TextSide::Start))
    at.line = editor.paragraphAt(0)->lines.count() - 1;
  at.fragment = std::max(at.fragment, 0);

  // What lies beyond a line's end goes on in the next ones.
  TextEditorLocation carried = at;
  // Fragment 7 of a line with 5 becomes fragment 2 of the next.
  while (const TextEditorLine* line = carried.getLine()) {
    if (carried.fragment < line->fragmentCount()) return carried;
    carried.fragment -= line->fragmentCount();
    ++carried.line;
  }
  // The lines ran out, so the last fragment of the starting line has to do.
  at.fragment = at.getLine()->fragmentCount() - 1;
  return at;
}

KxGeMatrix3d layoutToWorldOf(const KxDbMText& mtext) {
  const KxGeVector3d x = mtext.direction().normal();
  const KxGeVector3d z = mtext.normal();
  const KxGeVector3d toText = mtext.location().asVector();
  // Applied from right to left: the location moves to the origin, the axes turn there and the
  // result moves back, so the location itself stays fixed.
  return KxGeMatrix3d::translation(toText) *
         KxGeMatrix3d::alignment(KxGePoint3d::kOrigin, x, z.crossProduct(x).normal(), z) *
         KxGeMatrix3d::translation(-toText);
}

}  // namespace

void TextEditor::repairSelection() {
  if (anchor_.isInsideText() && active_.isInsideText()) return;
  setSelectionRange(repaired(*this, anchor_, anchorOffset_), repaired(*this, active_, activeOffset_));
}

void TextEditor::completeLayout() {
  if (paragraphs_.isEmpty()) return;
  const std::vector<TextEditorFragment*> fragments = allFragments(*this);
  escapeStacks(fragments);
  attachFields(*mtext_, fragments);
  markParagraphEnds(*this);
  separateLines(*this);
  // After the end marks, since a place can be on one of them.
  repairSelection();
  columns_.layoutFromMText();
  layoutToWorld_ = layoutToWorldOf(*mtext_);
  if (editorCallback) editorCallback->afterLayoutPass();
}
