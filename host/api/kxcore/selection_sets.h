#pragma once

#include "kxbase/geometry.h"
#include "kxbase/resbuf.h"

// Chooses objects of the current drawing that fit the filter. Without a method the user is asked, or a point
// is given. Methods: "I" what was chosen before the command, "P" what was chosen last, "L" the newest object,
// "X" or "ALL" the whole of the current space, "W" what the current view shows between two corners. Of the
// options behind colons, "S" wants a single choice and "L" leaves out what lies on locked layers. A set has
// at least one object, and must be freed.
int kxedSSGet(const wchar_t* mode, const KxGePoint3d* corner, const KxGePoint3d* opposite,
              const KxResBuf* filter, KxGdsName& set);
// Takes what the current view shows inside or across a polygon, with the method "CP" and the corners as
// points of the user's coordinate system.
int kxedSSGet(const wchar_t* mode, const KxResBuf* corners, KxGdsName& set);
// Lets the user choose, with a prompt of the caller's own.
int kxedSSGet(const wchar_t* mode, const wchar_t* prompt, KxGdsName& set, const KxResBuf* filter = nullptr);
// Adds an object to a set, or to a new one when none is given.
int kxedSSAdd(const KxGdsName* object, const KxGdsName* set, KxGdsName& result);
// Takes an object out of a set.
int kxedSSDel(const KxGdsName& object, const KxGdsName& set);
int kxedSSLength(const KxGdsName& set, int& length);
int kxedSSName(const KxGdsName& set, int index, KxGdsName& object);
int kxedSSMemb(const KxGdsName& object, const KxGdsName& set);
int kxedSSFree(const KxGdsName& set);

// What the user has chosen before any command asks, and what of it shows its grips. The sets come in buffers
// of the type RTPICKS; those that aren't wanted are null.
int kxedSSGetFirst(KxResBuf** gripped, KxResBuf** pickFirst);
// Null for nothing.
int kxedSSSetFirst(const KxGdsName* pickFirst, const KxGdsName* gripped);
