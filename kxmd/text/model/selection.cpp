/*
 * Changes the selected text as a whole: resets its character or paragraph format and converts its
 * case. Character changes visit the places that selectedPlaces gives and alter the fragments
 * there; the paragraph reset goes by paragraph and then sets the selection anew, because removed
 * labels shift the places. The ends come from the owner's anchor and active place, whichever is
 * first.
 */
#include "text/model/codes.h"
#include "text/model/fonts.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/selection_walk.h"

// Changes of the selected text as a whole.

const TextEditorLocation& TextEditorSelection::start() const {
  // A reference to the owner's own place, which follows when the selection changes; copy it before
  // that.
  return owner_.active() < owner_.anchor() ? owner_.active() : owner_.anchor();
}

const TextEditorLocation& TextEditorSelection::end() const {
  return owner_.anchor() > owner_.active() ? owner_.anchor() : owner_.active();
}

void TextEditorSelection::resetCharFormat() {
  const TextEditorCharAttributes* defaults = owner_.firstInternedAttributes();
  if (!defaults) return;
  for (const TextEditorLocation& at : selectedPlaces(owner_, ListLabels::Include)) {
    TextEditorFragment& fragment = *at.getFragment();
    const bool isCharacter = fragment.kind() == TextEditorFragment::kCharacter;
    const std::optional<wchar_t> character = isCharacter ? drawnCharacter(fragment.text()) : std::nullopt;
    TextEditorCharAttributes changed = *defaults;
    // Asked before the font test, so that a bullet in a label gets the symbol font even if the
    // default font has the character.
    if (character == kMiddleDot && owner_.isInListLabel(at)) {
      changed.setSymbolFont();
    } else if (character && *character >= L' ' && !fontHasCharacter(*defaults, *character)) {
      changed.setTechnicalFont();
    } else {
      fragment.setAttributes(defaults);
      continue;
    }
    fragment.setAttributes(owner_.addAttributes(changed));
  }
}

namespace {

// Where a place comes when the label at the start of its paragraph is removed.
TextEditorLocation withoutLabel(TextEditorLocation at) {
  const ListNumberingState& state = at.getParagraph()->listState;
  // The label stands on the first line, so places on later lines stay. With a label of 3, fragment
  // 5 becomes 2 and fragment 1, inside the label, becomes 0.
  if (state.isInList() && at.line == 0) at.fragment = std::max(0, at.fragment - state.labelLength);
  return at;
}

}  // namespace

void TextEditorSelection::resetParagraphFormat() {
  // Worked out before the labels go, while the list state still tells their length.
  TextEditorLocation from = withoutLabel(start());
  TextEditorLocation to = withoutLabel(end());
  if (owner_.editorCallback) owner_.editorCallback->unlinkParagraphs(from.paragraph, to.paragraph);
  for (int i = from.paragraph; i <= to.paragraph; ++i) {
    TextEditorParagraph& paragraph = *owner_.paragraphAt(i);
    if (!owner_.editorCallback) paragraph.removeListLabelFragments();
    paragraph.resetFormat();
  }
  // A place that is no longer in the text goes back to its paragraph's start.
  if (!from.isInsideText()) from = TextEditorLocation(owner_, from.paragraph);
  if (!to.isInsideText()) to = TextEditorLocation(owner_, to.paragraph);
  owner_.setSelectionRange(from, to);
}

namespace {

void changeCase(const TextEditor& editor, std::wstring (*convert)(std::wstring_view)) {
  for (const TextEditorLocation& at : selectedPlaces(editor, ListLabels::Skip)) {
    TextEditorFragment& fragment = *at.getFragment();
    if (TextEditorStack* stack = fragment.stack()) {
      for (StackText* text : stack->texts())
        text->replaceParts([&](const KxString& part, const StackText::Value* value) {
          // Parts with a value keep their text; the others are converted.
          return value ? part : KxString(convert(part.view()));
        });
    } else if (fragment.kind() == TextEditorFragment::kCharacter && !fragment.endsParagraph() &&
               !fragment.isCharacter(kMaskBreak)) {
      fragment.setText(convert(fragment.text().view()));
    }
  }
}

}  // namespace

void TextEditorSelection::toUpper() { changeCase(owner_, text::upper); }

void TextEditorSelection::toLower() { changeCase(owner_, text::lower); }
