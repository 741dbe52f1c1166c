#pragma once

#include "kxbase/string.h"

KxString replaceAllText(const KxString& text, const KxString& find, const KxString& replacement);
