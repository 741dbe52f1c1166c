#pragma once

#include "text/model/char_attributes.h"
#include "win/rich_edit.h"

// How characters look in rich text. Sizes count in those of a format that stands for a text of the reference
// height.

// Leaves what the attributes don't say, as that of the drawing's own fonts.
void attributesToCharFormat(const TextEditorCharAttributes& attributes, double referenceHeight,
                            int defaultSize, CHARFORMAT2W& format);
// The attributes are those of the text's default, and lose what the format says otherwise.
void charFormatToAttributes(const CHARFORMAT2W& format, int defaultSize,
                            TextEditorCharAttributes& attributes);
