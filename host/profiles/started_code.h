#pragma once

#include <string>

struct RegistryKey;

// What a profile would load or start, or lead to along the support path: a line for each; empty when there is
// nothing.
std::wstring startedCode(const RegistryKey& profile);
void removeStartedCode(RegistryKey& profile);
