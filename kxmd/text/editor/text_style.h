#pragma once

#include "kxbase/string.h"

class InplaceSession;

// Gives the whole text another style, and all characters its look. False for a style that doesn't exist, and
// when the user would rather keep the present one.
bool setTextStyle(InplaceSession& session, const KxString& name);
