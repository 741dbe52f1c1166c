#pragma once

#include <cstdint>

// Loads a project that the user names, in a dialog unless that is forbidden.
void loadVbaProjectCommand(bool onCommandLine);

// The host loads and unloads project files through these. Both answer 1 when it is done, else 0.
std::int32_t vbaLoadProjectHook(const wchar_t* path);
std::int32_t vbaUnloadProjectHook(const wchar_t* path);
void installVbaHooks();
void withdrawVbaHooks();
