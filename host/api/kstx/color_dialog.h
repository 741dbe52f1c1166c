#pragma once

#include "kxbase/string.h"
#include "kxdb/color.h"

// Has the user choose a colour; false when he gives up. Only with meta colours it may be by layer, which
// looks like the given colour, or by block. Each tab of the dialog has a bit.
bool kxedSetColorDialogTrueColor(KxCmColor& color, bool allowMetaColor, const KxCmColor& layerColor,
                                 int tabs);

// Of the boxes with row numbers and column letters.
void kxdbSetTableIndicatorColor(std::uint32_t color);

// A colour as the user reads it.
KxString kxutColorToStr(const KxCmColor& color);
