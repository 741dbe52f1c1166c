#pragma once

#include "kxbase/string.h"
#include "kxdb/object.h"

#define KXDB_VISUAL_STYLE_MEMBERS(F, OWN) \
  F(int, type, setType, 4)                \
  F(bool, isInternal, setIsInternal, false)

// How a view shows solid objects. The types that every drawing has: 0 flat faces, 1 those with their edges,
// 4 plane wires, 5 wires in space, 6 wires without the hidden ones. Users don't see the internal ones.
class KxDbVisualStyle : public KxDbObject {
  KXRX_DECLARE(KxDbVisualStyle)
  KXDB_MEMBERS(KXDB_VISUAL_STYLE_MEMBERS)
};

// Of the view in which the user works.
KxDbObjectId kxdbGetViewportVisualStyle();
Kstx::ErrorStatus kxdbSetViewportVisualStyle(KxDbObjectId style);

// By its name in the drawing; null when there is none.
KxDbObjectId kxgiVisualStyleId(const KxDbDatabase* database, const wchar_t* name);

// A name that the application gives by itself, in the user's language when localized; empty when the number
// stands for none.
KxString kxdbGetReservedString(int number, bool localized);
bool kxdbIsReservedString(const KxString& name, int number);
