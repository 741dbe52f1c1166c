#pragma once

#include "kxdb/object_id.h"

// The single object that a way to select gives, such as "_I"; null when it gives none or several.
KxDbObjectId onlyObject(const wchar_t* method);
