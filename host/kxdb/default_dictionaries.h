#pragma once

#include "kxdb/database.h"

// The same as addMissingContents for the dictionaries of the named objects.
void addMissingDictionaries(KxDbDatabase& drawing);
