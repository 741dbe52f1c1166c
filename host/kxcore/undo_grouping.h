#pragma once

#include <string_view>

// Steps of one kind that follow each other can go back together. These bits of UNDOCTL say for which kinds
// the user wants it, in all drawings.
constexpr int kGroupsZooms = 16, kGroupsLayers = 32;

int undoGrouping();
void setUndoGrouping(int undoControl);

// The bit for the steps of a command; 0 where each goes back by itself.
int groupingOf(std::wstring_view command);
