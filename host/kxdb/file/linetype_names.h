#pragma once

#include "host/kxdb/file/drawing_text.h"
#include "kxdb/database.h"

// Earlier drawings don't refer to the linetypes of their entities, but name them.
using LinetypeNames = std::vector<std::pair<KxDbHandle, KxString>>;
void noteLinetypeName(LinetypeNames& names, KxDbHandle entity, const ObjectRecord& members);

// Gives the entities those linetypes, which the drawing gets where it hasn't any of the name.
void setLinetypes(KxDbDatabase& drawing, const LinetypeNames& names);
