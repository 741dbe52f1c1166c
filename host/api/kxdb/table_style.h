#pragma once

#include "kxbase/array.h"
#include "kxdb/color.h"
#include "kxdb/object.h"

// How the cells of one kind look; the kinds that every style has are _TITLE, _HEADER and _DATA.
struct KxDbTableCellStyle {
  KxString name;
  KxDbHardPointerId textStyle;
  double textHeight = 4.5;
  int alignment = 5;  // as a multiline text is attached: 5 is the middle
  double margin = 1.5;
  bool hasBackground = false;
  KxCmColor background = {};
};

#define KXDB_TABLE_STYLE_MEMBERS(F, OWN)       \
  F(KxString, description, setDescription, {}) \
  OWN(KxArray<KxDbTableCellStyle>, cellStyles, KxArray<KxDbTableCellStyle>())

class KxDbTableStyle : public KxDbObject {
  KXRX_DECLARE(KxDbTableStyle)
  KXDB_MEMBERS(KXDB_TABLE_STYLE_MEMBERS)

 public:
  const KxArray<KxDbTableCellStyle>& cellStyles() const { return cellStyles_; }
  Kstx::ErrorStatus setCellStyles(const KxArray<KxDbTableCellStyle>& styles) {
    return change(cellStyles_, styles);
  }
};
