/*
 * Answers a copy of the program names in the machine's settings.
 */
#include "win/running_programs.h"

#include "platform/machine/machine.h"
#include "platform/machine/user_settings.h"

std::vector<std::wstring> GetRunningPrograms() { return Machine::current().settings.runningPrograms; }
