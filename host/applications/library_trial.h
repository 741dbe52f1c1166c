#pragma once

#include <filesystem>
#include <string>

// Why a file can't be loaded as a library without harm to the session; empty when it can. It may have been
// copied only in part, and what it does while it is loaded may throw or crash.
std::string whyNotLoaded(const std::filesystem::path& file);
