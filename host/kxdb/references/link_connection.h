#pragma once

#include "kxbase/string.h"

class KxDbDataLink;

// What a data link is connected with, its file named whole where that tells the way from the drawing.
KxString wholeConnection(const KxDbDataLink& link);
// What the link names, and the file that was read in its place.
KxString sourceText(const KxDbDataLink& link);
