#pragma once

#include "kxbase/geometry.h"
#include "kxbase/resbuf.h"

// Lets the user choose objects of the current drawing. A set that is given must be freed.
int kxedSSGet(const wchar_t* mode, const KxGePoint3d* corner, const KxGePoint3d* opposite,
              const KxResBuf* filter, KxGdsName& set);
int kxedSSLength(const KxGdsName& set, int& length);
int kxedSSName(const KxGdsName& set, int index, KxGdsName& object);
int kxedSSFree(const KxGdsName& set);
