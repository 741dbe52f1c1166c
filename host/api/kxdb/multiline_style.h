/*
 * Keeps a multiline's look as a description and an array of offset, coloured lines.
 */
#pragma once

#include "kxbase/array.h"
#include "kxdb/color.h"
#include "kxdb/object.h"

struct KxDbMlineElement {
  double offset = 0;
  KxCmColor color = KxCmColor(KxCmEntityColor::kByLayer);
  KxDbHardPointerId linetype;
};

// The getter returns a copy, so changing one element means giving the whole array back to
// setElements().
#define KXDB_MULTILINE_STYLE_MEMBERS(F, OWN)   \
  F(KxString, description, setDescription, {}) \
  F(KxArray<KxDbMlineElement>, elements, setElements, KxArray<KxDbMlineElement>())

// The parallel lines that are drawn as one.
class KxDbMlineStyle : public KxDbObject {
  KXRX_DECLARE(KxDbMlineStyle)
  KXDB_MEMBERS(KXDB_MULTILINE_STYLE_MEMBERS)
};
