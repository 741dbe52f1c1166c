#pragma once

#include <string>

// What is wrong with a file that the user names, for reading or for writing; empty when nothing is.
std::wstring fileComplaint(const std::wstring& path, bool writes);
