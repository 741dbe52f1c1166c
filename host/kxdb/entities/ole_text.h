#pragma once

#include <string>
#include <vector>

class COleClientItem;

// The lines of text that an inserted object shows.
std::vector<std::wstring> textsShownBy(COleClientItem& item);
