#pragma once

#include "kxdb/database.h"

// Gives a drawing those tables, records and named objects of every drawing that it hasn't got: all of them to
// a new one, and the later ones to one that an earlier program saved.
void addMissingContents(KxDbDatabase& drawing);

constexpr const wchar_t* kKxDbVisualStyles = L"VISUALSTYLES";
