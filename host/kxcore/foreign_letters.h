#pragma once

#include <string>

enum class Letters;

// Tells the user of a file that was read, where its letters may be others than its writer saw.
void tellOfForeign(Letters letters, const std::wstring& path);
