#pragma once

#include "kxbase/string.h"

// Loads the group of a menu file in the place of another one, which may have the same name. Where that fails,
// the user is told why, and the old one is there as before. Either may be empty.
bool exchangeMenuGroup(const KxString& oldGroup, const KxString& oldFile, const KxString& file);
