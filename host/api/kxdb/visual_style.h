#pragma once

#include "kxdb/object.h"

#define KXDB_VISUAL_STYLE_FIELDS(F, OWN) F(int, type, setType, 4)

// How a view shows solid objects. The types that every drawing has: 0 flat faces, 1 those with their edges,
// 4 plane wires, 6 wires without the hidden ones.
class KxDbVisualStyle : public KxDbObject {
  KXRX_DECLARE(KxDbVisualStyle)
  KXDB_FIELDS(KXDB_VISUAL_STYLE_FIELDS)
};

// Of the view in which the user works.
Kstx::ErrorStatus kxdbSetViewportVisualStyle(KxDbObjectId style);
