#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/user/step.h"

class KxDbTable;

// What a person pastes at a terminal while a text is edited. In a cell, tabs and line breaks lead to the
// others.
void pasteIntoEdit(std::wstring_view text);

struct CellInTable {
  int row = 0, column = 0;

  bool operator==(const CellInTable&) const = default;
  // As steps name it.
  std::wstring asArgument() const;
  static CellInTable of(const Step& step);
};

// The step that goes to a cell of the edited table, whichever lie between, and selects its text.
constexpr const wchar_t* kCellStep = L"cell";
// The last step of a row that a job types, with its first cell.
constexpr const wchar_t* kRowEnd = L"rowend";
// Types a line of a job into cells, with tabs between them: from the edited one on, or below a row that has
// ended, and began in the cell above. False when the table has no room, which the user is told.
bool typeRow(std::wstring_view line, const std::optional<CellInTable>& above = {});
// Whether a row that began in this cell isn't the last one there.
bool hasRowBelow(const KxDbTable& table, const CellInTable& first);
// Goes from the end of such a row below its first cell; out of the table behind the last row.
void leaveRow(const CellInTable& first);
