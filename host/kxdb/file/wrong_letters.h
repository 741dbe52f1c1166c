#pragma once

#include <string>
#include <vector>

#include "host/kxdb/file/drawing_text.h"

// Puts letters right that keep single objects of a drawing's text from being read. Answers the objects whose
// members had them, for a letter of a value may become another one than it was.
std::vector<StoredPiece> mendLetters(std::string& text);
