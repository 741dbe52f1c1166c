#pragma once

#include <string_view>

// Zooms and pans that follow each other can go back together. These bits of UNDOCTL say whether the user
// wants that, in all drawings, and the same for what is done in a dialog of layers. There is no such dialog
// here.
constexpr int kGroupsZooms = 16, kGroupsLayers = 32;

int undoGrouping();
void setUndoGrouping(int undoControl);

// Whether a command only moves the view, or makes it larger or smaller.
bool isZoom(std::wstring_view command);
