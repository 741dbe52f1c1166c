#pragma once

#include "win/types.h"

// Registers the module's commands, services and classes with the host, and takes them back.
void initModule();
void unloadModule();

// The library of messages and dialogs, as code hands it to the host as the current source of resources.
extern HMODULE resourceModuleInstance;
