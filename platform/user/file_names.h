#pragma once

#include <string>
#include <string_view>
#include <vector>

class Files;

// The files and folders that a name typed so far may lead to, as whole names; a folder ends with "\".
std::vector<std::wstring> filesBeginning(Files& files, std::wstring_view typed);
