#pragma once

#include <optional>

class CKxUiColorComboBox;

// Without a colour nothing is chosen. One that the list doesn't have is added.
void chooseColor(CKxUiColorComboBox& list, std::optional<int> index);
std::optional<int> chosenColor(const CKxUiColorComboBox& list);
