#pragma once

// Runs a command of the host's stack inside the present one; nothing happens when there is no such command.
void runHostCommand(const wchar_t* globalName);
