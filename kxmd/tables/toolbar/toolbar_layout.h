#pragma once

#include "dialogs/toolbar_buttons.h"

// The buttons of the table toolbar by their commands, and the boxes among them.
namespace TableTool {
enum Id : int {
  RowsAbove = 64695,
  RowsBelow = 64696,
  DeleteRows = 64697,
  ColumnsLeft = 64698,
  ColumnsRight = 64699,
  DeleteColumns = 65000,
  Merge = 65001,
  Unmerge = 65002,
  Background = 65003,
  Borders = 65004,
  Alignment = 65005,
  Locking = 65006,
  DataFormat = 65007,
  Block = 65008,
  Field = 65009,
  Formula = 65010,
  Contents = 65011,
  MatchCell = 65012,
  Style = 65013,
  LinkCell = 65014,
  UpdateLink = 65015,
  Gap = 999,
  Bar = 0xE800
};
}

void addTableButtons(CToolBar& bar);
void loadTablePictures(CImageList& pictures, SIZE size);
// Of the button that aligns cells; -1 for an alignment that doesn't exist.
int alignmentPicture(int alignment);
