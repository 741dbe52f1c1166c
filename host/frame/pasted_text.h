#pragma once

#include <optional>
#include <string_view>

// What a person pastes at a terminal while a text is edited. In a cell, tabs and line breaks lead to the
// others.
void pasteIntoEdit(std::wstring_view text);

// The last step of a row that a job types, with its first column.
constexpr const wchar_t* kRowEnd = L"rowend";
// Types a line of a job into cells, with tabs between them: from the edited one on, or below a row that has
// ended there, and began in the column above. False when the table has no room, which the user is told.
bool typeRow(std::wstring_view line, std::optional<int> above = {});
// Goes from the end of such a row below its first cell; out of the table behind the last row.
void leaveRow(int first);
