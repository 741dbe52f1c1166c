/*
 * Answers what the selected text has in common, for the getters of TextEditorSelection. The
 * selectedText functions collect the fragments that matter for a property, and commonValue or
 * commonStyle compares their attributes. Alignment and line spacing belong to paragraphs, so
 * commonFormat goes through those instead. Height and colour are taken from a single fragment and
 * never count as mixed.
 */
#include <functional>

#include "text/model/codes.h"
#include "text/model/fonts.h"
#include "text/model/selection_walk.h"
#include "text/model/tolerance.h"

// What the selected text has in common.

namespace {

using Attributes = TextEditorCharAttributes;

// Fragments without attributes are dropped here, so that callers can use attributes() unchecked.
// The pointers lead into the model and are good until it changes.
std::vector<const TextEditorFragment*> selectedText(const TextEditor& editor, ListLabels labels) {
  std::vector<const TextEditorFragment*> result;
  for (const TextEditorLocation& at : selectedPlaces(editor, labels))
    if (at.getFragment()->attributes()) result.push_back(at.getFragment());
  return result;
}

// Paragraph ends show no lines.
std::vector<const TextEditorFragment*> selectedTextWithLines(const TextEditor& editor) {
  std::vector<const TextEditorFragment*> result = selectedText(editor, ListLabels::Skip);
  std::erase_if(result,
                [](const TextEditorFragment* fragment) { return fragment->isCharacter(kParagraphBreak); });
  return result;
}

// Tabs and breaks keep whatever font they had.
std::vector<const TextEditorFragment*> selectedTextWithFont(const TextEditor& editor,
                                                            ListLabels labels = ListLabels::Skip) {
  std::vector<const TextEditorFragment*> result = selectedText(editor, labels);
  // A character fragment that draws nothing is treated like a tab, and both go. Fragments of other
  // kinds stay.
  std::erase_if(result, [](const TextEditorFragment* fragment) {
    return fragment->kind() == TextEditorFragment::kCharacter &&
           drawnCharacter(fragment->text()).value_or(L'\t') == L'\t';
  });
  return result;
}

// None has two meanings: there is no fragment, or the values differ. Width factors 1 and 0.8 give
// none, 1 and 1 give 1.
template <typename Get>
auto commonValue(const std::vector<const TextEditorFragment*>& fragments, Get get) {
  using Value = std::decay_t<std::invoke_result_t<Get, const Attributes&>>;
  std::optional<Value> common;
  for (const TextEditorFragment* fragment : fragments) {
    const Value value = std::invoke(get, *fragment->attributes());
    if (common && !isSame(value, *common)) return std::optional<Value>();
    // Keeps the first value, so that each later one is compared with that and small differences
    // can't add up.
    common = common.value_or(value);
  }
  return common;
}

// SHX text is left out before the comparison, so it makes neither the font nor the style mixed.
// With nothing left, the font counts as uniform and there is no value.
template <typename Get>
TextEditorStyleState commonStyle(const TextEditor& editor, Get get) {
  std::vector<const TextEditorFragment*> fragments = selectedTextWithFont(editor);
  std::erase_if(fragments,
                [](const TextEditorFragment* fragment) { return fragment->attributes()->isShxFont(); });
  const auto font = [](const TextEditorFragment* fragment) { return fragment->attributes()->font(); };
  TextEditorStyleState state;
  for (const TextEditorFragment* fragment : fragments) {
    if (font(fragment) != font(fragments.front())) return {.fontUniform = false, .value = {}};
    const bool value = std::invoke(get, *fragment->attributes());
    // Ends at the first difference: if bold and plain text of one font come before text of
    // another, the result is a uniform font without a value.
    if (state.value && *state.value != value) return {};
    state.value = value;
  }
  return state;
}

// A paragraph counts as a whole even if just a part of it is selected. Values are compared
// exactly, unlike in commonValue, which asks isSame.
template <typename Get>
auto commonFormat(const TextEditor& editor, const TextEditorSelection& selection, Get get) {
  auto common = std::optional(std::invoke(get, editor.paragraphAt(selection.start().paragraph)->format));
  for (int i = selection.start().paragraph; common && i <= selection.end().paragraph; ++i)
    if (std::invoke(get, editor.paragraphAt(i)->format) != *common) common.reset();
  return common;
}

}  // namespace

bool TextEditorSelection::isShxFont() const {
  // Also true when no text with a font is selected, for example just a tab; hasShxFont is false
  // then. Both include list labels, which getFont leaves out.
  return std::ranges::all_of(selectedTextWithFont(owner_, ListLabels::Include),
                             [](const auto* fragment) { return fragment->attributes()->isShxFont(); });
}

bool TextEditorSelection::hasShxFont() const {
  return std::ranges::any_of(selectedTextWithFont(owner_, ListLabels::Include),
                             [](const auto* fragment) { return fragment->attributes()->isShxFont(); });
}

std::optional<KxString> TextEditorSelection::getFont() const {
  return commonValue(selectedTextWithFont(owner_), &fontDisplayName);
}

std::optional<int> TextEditorSelection::getCharset() const {
  return commonValue(selectedTextWithFont(owner_), &Attributes::charset);
}

std::optional<int> TextEditorSelection::getPitchAndFamily() const {
  return commonValue(selectedTextWithFont(owner_), &Attributes::pitchAndFamily);
}

std::optional<KxString> TextEditorSelection::getBigFont() const {
  return commonValue(selectedTextWithFont(owner_), &Attributes::bigFont);
}

std::optional<double> TextEditorSelection::getHeight() const {
  std::optional<double> height;
  int leftmost = 0;
  for (const TextEditorLocation& at : selectedPlaces(owner_, ListLabels::Skip)) {
    // A later fragment counts only if it stands further left in its line than the one taken so
    // far. For places 5, 6, 0, 1, 0 the height is first that of 5, then that of the first 0, and
    // the last 0 changes nothing.
    if (!at.getFragment()->attributes() || (height && at.fragment >= leftmost)) continue;
    height = at.getFragment()->attributes()->height();
    leftmost = at.fragment;
  }
  return height;
}

TextEditorStyleState TextEditorSelection::getBold() const { return commonStyle(owner_, &Attributes::isBold); }

TextEditorStyleState TextEditorSelection::getItalic() const {
  return commonStyle(owner_, &Attributes::isItalic);
}

std::optional<bool> TextEditorSelection::getStrikethrough() const {
  return commonValue(selectedTextWithLines(owner_), &Attributes::isStrikethrough);
}

std::optional<bool> TextEditorSelection::getUnderline() const {
  return commonValue(selectedTextWithLines(owner_), &Attributes::isUnderline);
}

std::optional<bool> TextEditorSelection::getOverline() const {
  return commonValue(selectedTextWithLines(owner_), &Attributes::isOverline);
}

std::optional<KxCmEntityColor> TextEditorSelection::getColor() const {
  const std::vector<const TextEditorFragment*> text = selectedText(owner_, ListLabels::Skip);
  // Differing colours don't lead to none; that is the answer just when no selected fragment has
  // attributes.
  return text.empty() ? std::nullopt : std::optional(text.front()->attributes()->color());
}

// Slant, tracking and width factor are compared over tabs and paragraph ends too, as long as these
// have attributes.
std::optional<double> TextEditorSelection::getOblique() const {
  return commonValue(selectedText(owner_, ListLabels::Skip), &Attributes::oblique);
}

std::optional<double> TextEditorSelection::getTracking() const {
  return commonValue(selectedText(owner_, ListLabels::Skip), &Attributes::tracking);
}

std::optional<double> TextEditorSelection::getWidthFactor() const {
  return commonValue(selectedText(owner_, ListLabels::Skip), &Attributes::widthFactor);
}

// Reads the paragraphs and not the fragments, so there is an answer even when the selection is
// empty.
std::optional<int> TextEditorSelection::getAlignment() const {
  return commonFormat(owner_, *this, &TextEditorParagraphFormat::alignment);
}

std::optional<TextEditorLineSpacing> TextEditorSelection::getLineSpacing() const {
  return commonFormat(owner_, *this, &TextEditorParagraphFormat::lineSpacing);
}
