/*
 * Gives the colour list its stored layerColor and notes in colorChosen whether the dialog for
 * other colours ended with result 1 and an index that the list has.
 */
#include "text/view/panel_colors.h"

#include "text/editor/session.h"

BOOL CInplaceColorComboBox::GetCurrentLayerColor(KxCmColor& color) {
  color = layerColor;
  return TRUE;
}

int CInplaceColorComboBox::OnSelectOther(int current, int& chosen) {
  constexpr int kFixedColors = 25;
  const InplaceDialogScope input(session_);
  const int result = CKxUiTrueColorComboBoxExtend::OnSelectOther(current, chosen);
  colorChosen = result == 1 && chosen >= 0 && chosen < GetCount();
  if (colorChosen && GetItemCargo(chosen) < kFixedColors)
    kxuiAddColor(colors_[static_cast<std::size_t>(GetItemCargo(chosen))]);
  return result;
}
