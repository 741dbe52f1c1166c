#pragma once

#include <string_view>

// To be called when a drawing's file is read for another one. While the drawing is open here as well, the
// file may lack what the user sees there, which he is told.
void tellOfUnsavedChanges(std::wstring_view file);
