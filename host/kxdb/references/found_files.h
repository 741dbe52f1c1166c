#pragma once

#include <string_view>

#include "kxbase/string.h"
#include "kxdb/stand_in.h"

class KxDbDatabase;

bool isFile(std::wstring_view path);

// Where a drawing stood before, and where it came from when some files were missing on the way.
struct FormerFolders {
  KxString last, origin;
};

// Which file a drawing that stands in a folder now uses in place of one that it used before, and how sure
// that is: a file that has kept its place to the drawing is meant. Where it is missing, the earlier one
// stands in for it until it comes.
KxDbStandIn findUsed(const KxDbStandIn& used, const FormerFolders& from, const KxString& now);

// Where the file that is used isn't there, another one of its name stands in for it: beside the drawing, or
// along the support path.
KxDbStandIn orNamesake(const KxDbStandIn& used, const KxDbDatabase& drawing);

// Whether it is there, and is the one that is meant.
bool isCertain(const KxDbStandIn& used);
