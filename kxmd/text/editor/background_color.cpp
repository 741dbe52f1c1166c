#include "access/variables.h"
#include "kxcore/environment_colors.h"
#include "kxcore/system.h"
#include "text/editor/inplace_editor.h"

// The view's own background, a little darker where it is light and lighter where it is dark.
void KxEdInplaceTextEditor::editorBackgroundColor(KxCmEntityColor& color) {
  const CVrEnvironmentColors* colors = CVrSystem::instance()->vrEnvironmentColors();
  const COLORREF shown = colors->backgroundColor(colors->currentContext());
  int parts[] = {GetRValue(shown), GetGValue(shown), GetBValue(shown)};
  const int lightest = *std::max_element(std::begin(parts), std::end(parts));
  const bool isBlack = std::find(std::begin(parts), std::end(parts), 0) != std::end(parts);
  for (int& part : parts)
    part = lightest >= 128 ? static_cast<int>(part * ((lightest - 128) / 1280.0 + 0.8))
           : isBlack       ? 26
                           : part + 26;
  color.setRGB(static_cast<std::uint8_t>(parts[0]), static_cast<std::uint8_t>(parts[1]),
               static_cast<std::uint8_t>(parts[2]));
}
