/*
 * Finds out whether a font can show a character and changes attributes when it can't. A check
 * loads a style from the attributes against the working drawing; ideographs then get a substitute
 * font, while signs set in a fragment get the technical font.
 */
#include "text/model/fonts.h"

#include "access/working_drawing.h"
#include "kxdb/text_style.h"
#include "kxgi/text_style.h"
#include "text/model/codes.h"
#include "text/model/text_editor.h"

namespace {

KxGiTextStyle styleWith(const TextEditorCharAttributes& attributes) {
  KxGiTextStyle style;
  style.setFileName(attributes.font());
  style.setBigFontFileName(attributes.bigFont());
  style.loadStyleRec(workingDrawing());
  return style;
}

// Signs of drawings that the host draws with other fonts, so that it would find them in every one.
bool isDrawingSign(wchar_t character) {
  return std::wstring_view(L"\u2082\u2104\u214A\uE100\uE101\uE102\uE200").find(character) !=
         std::wstring_view::npos;
}

// One block only; ideographs in the extension blocks don't count.
bool isIdeograph(wchar_t character) { return character >= 0x4E00 && character <= 0x9FFF; }

}  // namespace

bool fontHasCharacter(const TextEditorCharAttributes& attributes, wchar_t character) {
  const KxGiTextStyle style = styleWith(attributes);
  if (!isDrawingSign(character)) return kxdbHasCharacter(workingDrawing(), style, character);
  // Asks the loaded font itself; a style without a font counts as lacking the sign.
  return style.getFont() && style.getFont()->hasCharacter(character);
}

void substituteMissingFont(TextEditorCharAttributes& attributes, wchar_t character) {
  // Other characters leave here before a style is loaded.
  if (!isIdeograph(character) || fontHasCharacter(attributes, character)) return;
  const KxGiFont* font = styleWith(attributes).getFont();
  if (font) attributes.setFont(kxgiSubstituteFont(*font, character), false);
}

KxString fontDisplayName(const TextEditorCharAttributes& attributes) {
  if (!attributes.isShxFont()) return attributes.font();
  const auto withoutEnding = [](std::wstring_view name) {
    constexpr std::wstring_view kEnding = L".shx";
    const bool hasEnding = name.size() >= kEnding.size() &&
                           text::equalNoCase(name.substr(name.size() - kEnding.size()), kEnding);
    return name.substr(0, name.size() - (hasEnding ? kEnding.size() : 0));
  };
  // "romans.shx" with the big font "BIG.SHX" reads as "romans,BIG".
  KxString name = withoutEnding(attributes.font().view());
  if (attributes.hasBigFont()) name += L"," + std::wstring(withoutEnding(attributes.bigFont().view()));
  return name;
}

void setSign(TextEditor& editor, TextEditorFragment& fragment, const KxString& text) {
  fragment.setText(text);
  const std::optional<wchar_t> character = drawnCharacter(text);
  // Text that gives no drawn character keeps its font.
  if (!character || !fragment.attributes() || fontHasCharacter(*fragment.attributes(), *character)) return;
  // Fragments can share interned attributes, so a copy is changed and interned in turn.
  TextEditorCharAttributes changed = *fragment.attributes();
  changed.setTechnicalFont();
  fragment.setAttributes(editor.addAttributes(changed));
}
