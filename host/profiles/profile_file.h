#pragma once

#include <optional>
#include <string_view>

struct RegistryKey;

// A profile that goes to other users. On a failure the file is as it was.
bool writeProfileFile(std::wstring_view path, const RegistryKey& profile);
// Nothing unless all of the file can be read and is a profile.
std::optional<RegistryKey> readProfileFile(std::wstring_view path);
