#pragma once

#include <string>
#include <string_view>

// What is wrong with a file that the user names, for reading or for writing; empty when nothing is.
std::wstring fileComplaint(const std::wstring& path, bool writes);

// Whether files with this extension hold drawings.
bool isOfDrawings(std::wstring_view extension);
