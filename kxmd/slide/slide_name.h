#pragma once

#include "kxbase/string.h"

// Asks for the file of a slide to create or to show, by a dialog or on the command line. False without a
// name.
bool getSlideFileName(bool create, KxString& name, bool forceDialog);

void showSlideOpenError(const KxString& name);
