#pragma once

struct StoredDrawing;

// Fields inside each other are worked out one inside the other: takes out of a file's contents those that
// stand deeper than anybody puts them, and those that stand in two places.
void keepFieldsShallow(StoredDrawing& drawing);
