#pragma once

#include <string>
#include <vector>

struct RegistryKey;

// The files that are loaded at each start with a profile.
std::vector<std::wstring> startupSuite(const RegistryKey& profile);

// What a profile would load or start, or lead to along the support path: a line for each; empty when there is
// nothing.
std::wstring startedCode(const RegistryKey& profile);
void removeStartedCode(RegistryKey& profile);
