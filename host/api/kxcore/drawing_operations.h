#pragma once

#include "kxbase/array.h"
#include "kxbase/status.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxDbBlockReference;
class KxDbDatabase;

// Operations of the host's service 3 on whole drawings.

// Writes the drawing to a file that doesn't become its own. On any failure the file stays as it was.
Kstx::ErrorStatus kxedWriteDrawing(const KxDbDatabase& drawing, const KxString& path);

// Puts copies of what the reference shows into the owner, where it shows them, and leaves the reference
// itself. When one of them can't take its scale, there are none.
Kstx::ErrorStatus kxedExplode(const KxDbBlockReference& reference, KxDbObjectId owner,
                              KxArray<KxDbObjectId>& parts);

// What the last command that erased something has erased, as far as it is erased still.
KxArray<KxDbObjectId> vrdbGetCommandEraseEntity(const KxDbDatabase* drawing);
