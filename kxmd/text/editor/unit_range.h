#pragma once

#include "text/editor/word_range.h"

// What a click at a point selects: nothing on a character, the whole of a field, and of a stack unless the
// click goes to one of its sides. The place is the one that the text has for the point.
WordRange unitRangeAt(double x, const TextEditorLocation& place);
