/*
 * Maps an optional colour index to the selection of a colour list and back, with an empty value
 * for no colour.
 */
#include "options/pages/chosen_color.h"

#include "kstx/color_boxes.h"

void chooseColor(CKxUiColorComboBox& list, std::optional<int> index) {
  list.SetCurSel(index ? list.AddColorToMRU(*index) : -1);
}

std::optional<int> chosenColor(const CKxUiColorComboBox& list) {
  constexpr int kNoColor = -2;
  const int index = list.GetCurrentItemColorIndex();
  return index == kNoColor ? std::nullopt : std::optional(index);
}
