#pragma once

#include <vector>

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"
#include "strings/characters.h"

// A blank at the end of a typed line is easily overlooked, and so is one at the end of a name.
inline KxString withoutOuterBlanks(const KxString& typed) {
  return KxString(std::wstring(text::trim(typed.view(), L" \t\r\n\u3000")));
}

// What the user means by a name, or by several names and patterns with commas between them. He is told of
// each that finds nothing, as in "No layer is named ...".
std::vector<KxDbObjectId> findListed(const KxString& typed, const KxArray<KxDbObjectId>& all,
                                     const wchar_t* kind);
