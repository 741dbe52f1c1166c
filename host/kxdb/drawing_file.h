#pragma once

#include "host/kxdb/drawing_text.h"
#include "kxdb/database.h"

// What a file would hold of the drawing as it is now.
StoredDrawing storedDrawing(const KxDbDatabase& database);
// Replaces the drawing's contents. On any failure they stay.
Kstx::ErrorStatus loadDrawing(KxDbDatabase& database, std::string_view text);
