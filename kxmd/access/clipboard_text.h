#pragma once

#include "kxbase/string.h"

// The clipboard's plain text as contents with format codes. False when there is none.
bool getClipboardText(KxString& text);
