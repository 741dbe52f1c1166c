#pragma once

#include "kxdb/object_id.h"
#include "text/editor/cell_search.h"

class InplaceSession;

// The cell whose text is edited; the table is null for any other text.
struct EditedCell {
  KxDbObjectId table;
  CellPlace place;
};

// Tab, Enter and the arrow keys, as virtual keys: they lead to another cell, or end the edit below the last
// one. Tab adds a row behind the last cell.
void moveToOtherCell(InplaceSession& session, int key);
