#pragma once

#include <optional>
#include <utility>

// The data and unit types that the user chooses by their places in a menu.
constexpr int kCustomFormat = 9;  // has its own dialog
std::optional<std::pair<int, int>> typeOfMenuIndex(int index);
std::optional<int> menuIndexOfType(int dataType, int unitType);
