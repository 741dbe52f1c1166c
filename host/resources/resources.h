#pragma once

#include "platform/machine/modules.h"

// What the host's resource library holds for each of its users: a file each, as tables.
using DialogTable = std::map<UINT, DialogTemplate>;

extern const DialogTable sessionDialogs;

void addResources(Modules::Module& library);
