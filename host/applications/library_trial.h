#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct LibraryTrial {
  std::string refusal;  // why the library can't be loaded without harm to the session; empty when it can
  // Itself and what it uses, as far as that lies in the folder.
  std::vector<std::filesystem::path> libraries;
};

// Loads a file as a library in a process of its own. It may have been copied only in part, and what it does
// while it is loaded may throw or crash.
LibraryTrial tryLibrary(const std::filesystem::path& file, const std::filesystem::path& folder);
