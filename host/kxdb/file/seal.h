#pragma once

#include <string>
#include <string_view>

// Puts the line that proves the text whole behind it.
std::string sealed(std::string text);
bool isSealed(std::string_view text);
// Where a single letter is another one than was sealed, the seal tells which and what it was: it is put
// right. Answers whether the text is whole then.
bool mendBySeal(std::string& text);
