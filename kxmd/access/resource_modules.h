#pragma once

#include "win/modules.h"

// Local command names and keyword lists.
extern const HMODULE keywordResourceModule;
// Messages, dialog templates and bitmaps.
extern const HMODULE messageResourceModule;
