#pragma once

#include "kxdb/table.h"

// How the cells of a style look.
struct CellLook {
  double textHeight = 4.5;
  int alignment = 5;
  double margin = 1.5;
  KxDbObjectId textStyle;
  bool hasBackground = false;
  KxCmColor background;
};

// Of a style that the table's own one has; the first of them when there is none of that name.
CellLook lookOf(const KxDbTable& table, const KxString& style);
bool hasCellStyle(const KxDbTable& table, const KxString& style);
