#pragma once

#include "text/model/char_attributes.h"
#include "text/model/paragraph_format.h"

// Format codes of multiline-text contents.

// At most six decimals, without zeros at the end.
KxString formatNumber(double value);
// For the texts of a stack, where a plain separator would end the text.
KxString escapeStackText(const KxString& text);
// The codes that change one look into the other.
KxString characterCodes(const TextEditorCharAttributes& attributes, const TextEditorCharAttributes& base);
// What a height reads as that those codes write for a base height.
double heightAsRead(double height, double base);
// The code that changes the previous paragraph's format into this one; the first paragraph has no previous
// one. Lengths are written in text heights.
KxString paragraphCodes(const TextEditorParagraphFormat& format, const TextEditorParagraphFormat* previous,
                        double textHeight, bool isFirstCode);
