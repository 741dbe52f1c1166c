#pragma once

#include <initializer_list>

#include "kxbase/string.h"

bool hasExtension(const KxString& path, std::initializer_list<const wchar_t*> extensions);
// Files of the lisp interpreter, which keeps them for good.
bool isLispFile(const KxString& path);
