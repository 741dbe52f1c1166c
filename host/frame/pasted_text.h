#pragma once

#include <string_view>

// What a person pastes at a terminal while a text is edited. In a cell, tabs and line breaks lead to the
// others.
void pasteIntoEdit(std::wstring_view text);
