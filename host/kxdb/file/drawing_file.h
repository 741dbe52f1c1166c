#pragma once

#include "host/kxdb/file/drawing_text.h"
#include "kxdb/database.h"

// What a file would hold of the drawing as it is now.
StoredDrawing storedDrawing(const KxDbDatabase& database);
// Writes it to a file without making that the drawing's own. On any failure the file stays as it was. Where a
// command is at work, it can be left out what that has changed.
Kstx::ErrorStatus writeDrawing(const KxDbDatabase& database, std::wstring_view path,
                               bool isBeforeStep = false);
// The macros that are stored with a drawing, as text; empty when it has none.
const std::wstring& storedMacros(const KxDbDatabase& database);
void setStoredMacros(KxDbDatabase& database, const std::wstring& macros);
// Whether somebody else has changed the drawing's own file since it was read or written here.
bool isFileChanged(const KxDbDatabase& database);
// Replaces the drawing's contents. On any failure they stay.
Kstx::ErrorStatus loadDrawing(KxDbDatabase& database, std::string_view text);
Kstx::ErrorStatus loadDrawing(KxDbDatabase& database, StoredDrawing drawing);
