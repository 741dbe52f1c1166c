#pragma once

#include "kxbase/geometry.h"
#include "kxbase/resbuf.h"

// Lets the user choose objects of the current drawing. The modes "X:C" and "ALL:C:P" take all of the current
// space, "_W" what the current view shows between two corners. There is no set without an object that passes
// the filter; one that is given must be freed.
int kxedSSGet(const wchar_t* mode, const KxGePoint3d* corner, const KxGePoint3d* opposite,
              const KxResBuf* filter, KxGdsName& set);
int kxedSSLength(const KxGdsName& set, int& length);
int kxedSSName(const KxGdsName& set, int index, KxGdsName& object);
int kxedSSMemb(const KxGdsName& object, const KxGdsName& set);
int kxedSSFree(const KxGdsName& set);

// What the user has chosen before any command asks, and what of it shows its grips. The sets come in buffers
// of the type RTPICKS; those that aren't wanted are null.
int kxedSSGetFirst(KxResBuf** gripped, KxResBuf** pickFirst);
// Null for nothing.
int kxedSSSetFirst(const KxGdsName* pickFirst, const KxGdsName* gripped);
