#pragma once

#include <string>

// Writes every drawing with unsaved changes into a folder of its own, and says where. For a session that ends
// without asking.
void keepUnsavedDrawings();
// A kept drawing that was saved under another name needs no keeping any more.
void forgetKeptDrawing(const std::wstring& path);
// Tells a user who may not have seen it that there are some.
void mentionKeptDrawings();
// Tells the user which drawings are kept there.
void showKeptDrawings();
