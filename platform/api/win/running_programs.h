#pragma once

#include <string>
#include <vector>

// The file names of all programs that run now.
std::vector<std::wstring> GetRunningPrograms();
