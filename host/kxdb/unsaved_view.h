#pragma once

class KxDbDatabase;

// Whether the drawing's file lacks nothing but where the user is: the layout, his place in it, and how he
// sees the model or the paper. What a viewport of a sheet shows belongs to that.
bool lacksOnlyView(const KxDbDatabase& drawing);
