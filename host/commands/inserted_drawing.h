#pragma once

#include "kxdb/database.h"

// The name of the block that a drawing file becomes in others.
KxString blockNameOf(const std::wstring& file);

// A drawing that was read from its file becomes a block of another one. What the user names is the file: a
// block that has its name and shows something else keeps what it shows, and a name of its own.

// The block that shows the same already; null when there is none.
KxDbObjectId blockLike(const KxDbDatabase& source, const KxDbDatabase& drawing);
// A new one.
KxDbObjectId insertDrawing(KxDbDatabase& source, KxDbDatabase& drawing);
