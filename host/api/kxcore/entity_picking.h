#pragma once

#include "kxbase/geometry.h"
#include "kxbase/resbuf.h"
#include "kxbase/rx_class.h"

// Lets the user pick one object, also inside of blocks. With a pick flag the given point is taken instead of
// a question. The chain names the references that contain the object, from the inside out, and belongs to the
// caller; the matrix leads from the object's own coordinates to those of the drawing. Without an object the
// answer is -5001, and ERRNO tells a miss (7) from Enter (52). Of several objects at the point he means one
// of the wanted kind, or one that is part of such.
int kxedNEntSelP(const wchar_t* prompt, KxGdsName& object, KxGePoint3d& point, bool pointGiven,
                 KxGeMatrix3d& toWorld, KxResBuf*& containers, const KxRxClass* wanted = nullptr);

// The same for a whole object of the drawing, as which a reference counts with all that it contains.
int kxedEntSel(const wchar_t* prompt, KxGdsName& object, KxGePoint3d& point,
               const KxRxClass* wanted = nullptr);
