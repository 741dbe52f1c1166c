#pragma once

#include <string_view>

#include "kxbase/string.h"

class KxDbDataLink;

// How much of a link's connection is the file's name. Each part of the file has an exclamation mark before
// it, and names may have some too: only one behind the name's ending ends it.
std::size_t lengthOfFile(std::wstring_view connection);
// What a data link is connected with, its file named whole where that tells the way from the drawing.
KxString wholeConnection(const KxDbDataLink& link);
// What the link names, and the file that was read in its place.
KxString sourceText(const KxDbDataLink& link);
