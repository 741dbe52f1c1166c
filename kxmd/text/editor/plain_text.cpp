/*
 * Turns a plain string into the runs that pasting works with. plainText gives each character the
 * look used for typing at the caret, or a variant with another font where that is needed;
 * insertPlainText makes pasted text of it and inserts that in the mode that suits the kind of
 * editor.
 */
#include "text/editor/plain_text.h"

#include <unordered_map>

#include "text/model/fonts.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/text_editor.h"

ForeignText plainText(TextEditor& model, std::wstring_view text) {
  ForeignText result;
  const TextEditorCharAttributes& typed = model.cursor().insertionAttributes;
  const auto add = [&](const TextEditorCharAttributes& look) {
    return result.attributes.append(std::make_unique<TextEditorCharAttributes>(look));
  };
  const TextEditorCharAttributes* const usual = add(typed);
  std::unordered_map<wchar_t, const TextEditorCharAttributes*> looks;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // Each distinct character is checked once, and repeats reuse its look. The entry starts with
    // the usual look and is replaced if the substitution has changed the font.
    const auto [known, isNew] = looks.try_emplace(text[i], usual);
    if (isNew) {
      TextEditorCharAttributes look = typed;
      substituteMissingFont(look, text[i]);
      if (!(look.font() == typed.font())) known->second = add(look);
    }
    result.append(text.substr(i, 1), known->second);
  }
  return result;
}

void insertPlainText(TextEditor& model, std::wstring_view text) {
  const bool isOneLine = model.editorCallback && model.editorCallback->isSingleLineKind();
  const PasteMode mode = isOneLine ? PasteMode::SingleLine : PasteMode::WithoutParagraphFormat;
  PastedText pasted = toPastedText(model, plainText(model, text), {.mode = mode});
  model.insertPastedText(pasted, mode);
}
