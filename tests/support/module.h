#pragma once

#include <filesystem>

#include "host/loaded_module.h"

// The module lies beside the test program.
extern const char* const kModulePath;

// With the English texts.
std::filesystem::path englishFolder();

// The contents of a file that is kept among the tests, and lies beside the program too.
std::string keptFile(const char* name);
