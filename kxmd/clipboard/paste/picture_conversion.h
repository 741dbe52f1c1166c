#pragma once

#include <vector>

#include "kxdb/database.h"
#include "win/types.h"

// Makes a block of the lines and texts of a picture in the older format. Answers a null id after telling why
// there is none.
KxDbObjectId convertPicture(KxDbDatabase& drawing, const std::vector<BYTE>& oldPicture);
