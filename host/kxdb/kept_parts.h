#pragma once

#include "kxdb/object_id.h"

class KxDbBlockTableRecord;
class KxDbDatabase;

// Where two drawings have a block of one name, a copy between them leaves each its own. This finds what
// stands in the other one for a part of such a block: the part in its place, when it looks the same or the
// blocks are two states of one; otherwise null.
KxDbObjectId samePartIn(const KxDbDatabase& other, KxDbObjectId part);

// Whether blocks of two drawings show the same, with all that they lead to.
bool showTheSame(const KxDbBlockTableRecord& one, const KxDbBlockTableRecord& other);
