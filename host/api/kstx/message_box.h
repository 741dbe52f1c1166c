#pragma once

#include "win/types.h"

// Shows a message in the application's own box and answers the button's id.
int KxUiMessageBox(const wchar_t* text, const wchar_t* caption, UINT style);
