#pragma once

#include "win/window.h"

// Moves the focus as Tab does, with an edit's text selected.
void focusNextControl(HWND dialog, bool previous);
