#pragma once

#include "win/types.h"

// Shows a message in the application's own box and answers the button's id.
int KxUiMessageBox(const wchar_t* text, const wchar_t* caption, UINT style);

// The same with a line that says it all and the details below it.
int KxUiMessageBox2(const wchar_t* caption, const wchar_t* mainText, const wchar_t* details, UINT style);
