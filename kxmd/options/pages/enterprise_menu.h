#pragma once

#include "kxbase/string.h"

// The menus that a whole office has, by the file that the profile names.
KxString enterpriseMenuFile();
// Loads them when the profile names another file than before.
void followEnterpriseMenu(const KxString& before);
