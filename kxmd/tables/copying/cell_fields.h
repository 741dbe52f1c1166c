#pragma once

#include "tables/cells/cell_ranges.h"

class KxDbField;
class KxDbMText;

// Makes the field that a cell holds, in the current drawing, and closes the given one, which becomes its only
// child. The code is the text around it. Null without a child.
constexpr const wchar_t* kNothingAroundField = L"%<\\_FldIdx 0>%";
KxDbObjectId makeCellFieldParent(KxDbField* child, const KxString& code = kNothingAroundField);

// Puts the field into the first content of the cell that isn't a block, or into a new one.
void setCellField(KxDbObjectId field, KxDbTable& table, const TableCellRange& cell);

// Puts a text into the place of the cell's first content, with copies of its fields.
void setCellText(KxDbTable& table, int row, int column, const KxDbMText& text);

// To be called when cells have changed. Sums that stand elsewhere follow by themselves.
void updateFields(KxDbTable& table);
