/*
 * Derives the colour behind the edited text from the paper grey or the view's own background,
 * shifted enough to stand out from it. The greatest of the three colour parts decides between
 * darkening and lightening.
 */
#include <algorithm>

#include "access/variables.h"
#include "access/view_background.h"
#include "kxcore/display_settings.h"
#include "text/editor/inplace_editor.h"

namespace {

constexpr KxCmEntityColor kPaperGrey{KxCmEntityColor::kByColor, 0xACAEAD};

bool isOnShownPaper() {
  // CVPORT is 1 when the paper itself is current, and not a viewport on it.
  constexpr int kPaperNumber = 1;  // of CVPORT
  constexpr int kShowsPaper = 3;
  return integerVariable(L"TILEMODE") == 0 && integerVariable(L"CVPORT") == kPaperNumber &&
         kxedLayoutDisplay()->option(kShowsPaper);
}

}  // namespace

// What lies behind the text, a little darker where it is light and lighter where it is dark.
void KxEdInplaceTextEditor::editorBackgroundColor(KxCmEntityColor& color) {
  const KxCmEntityColor shown = isOnShownPaper() ? kPaperGrey : viewBackgroundColor();
  int parts[] = {shown.red(), shown.green(), shown.blue()};
  const int lightest = *std::max_element(std::begin(parts), std::end(parts));
  const bool isBlack = std::find(std::begin(parts), std::end(parts), 0) != std::end(parts);
  // White, 255, is scaled by about 0.899 to 229, and the paper's 174 by about 0.836 to 145. A dark
  // colour with a part of 0 becomes 26 throughout; otherwise 40 becomes 66. The sum can't pass 127
  // + 26 = 153, so it fits a byte.
  for (int& part : parts)
    part = lightest >= 128 ? static_cast<int>(part * ((lightest - 128) / 1280.0 + 0.8))
           : isBlack       ? 26
                           : part + 26;
  color.setRGB(static_cast<std::uint8_t>(parts[0]), static_cast<std::uint8_t>(parts[1]),
               static_cast<std::uint8_t>(parts[2]));
}
