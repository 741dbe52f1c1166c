#pragma once

struct StoredDrawing;

// How many stand inside each other at most.
inline constexpr int kMostFieldsDeep = 100;

// Fields inside each other are worked out one inside the other: takes out of a file's contents those that
// stand deeper than anybody puts them, and those that stand in two places.
void keepFieldsShallow(StoredDrawing& drawing);
