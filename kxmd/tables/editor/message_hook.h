#pragma once

#include "win/messages.h"

// Gives the table editor what the user does in the drawing view, and the commands of its menus.
bool tableMessageHook(MSG* message);
void tableOnIdle();
