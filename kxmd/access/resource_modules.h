#pragma once

#include "win/modules.h"

// Local command names and keyword lists.
extern const HMODULE keywordResourceModule;
// Messages, dialog templates and bitmaps.
extern const HMODULE messageResourceModule;
// The same as the class library knows it, and as code hands it to the host for the current source of
// resources; null while the module isn't attached.
extern HMODULE resourceModuleInstance;
