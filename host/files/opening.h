#pragma once

#include <string>

#include "kxbase/status.h"
#include "kxdb/database.h"

// Tells the user why a drawing can't be read. What was typed ahead for it isn't done.
void refuseToOpen(const std::wstring& path, Kstx::ErrorStatus status);
// Names the objects whose numbers were none in its file.
void tellOfReset(const KxDbDatabase& drawing);
