#pragma once

#include "host/kxcore/commands.h"

// NAMED makes an object of any kind that has a name.
void addNamedObjectCommand(Commands& commands);
