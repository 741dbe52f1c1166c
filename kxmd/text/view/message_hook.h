#pragma once

#include "win/messages.h"

// Gives the running edit the messages that are its own, from whatever window they are for.
bool inplaceMessageHook(MSG* message);
// The same for the editor's keys with Ctrl and their like.
bool inplaceAcceleratorCommand(unsigned id);
