#pragma once

#include "text/editor/commands/menu_state.h"

// The menu for what is at a point of the screen. Opened with the right button over the text, it begins with
// what the user does to selected text.
void showContextMenu(InplaceSession& session, const POINT& at, bool fromRightButton);
// One of the others.
void showMenu(InplaceSession& session, InplaceMenu rows, const POINT& at);
