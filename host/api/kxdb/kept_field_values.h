#pragma once

#include "kxdb/object_id.h"

class KxDbDatabase;

// For a drawing that was made of another one: fields that would say something else there become the text that
// they show.
void kxdbKeepFieldValues(KxDbDatabase& made, KxDbDatabase& source);

// For objects that were drawn at another scale: lengths and areas that fields tell of them are those of what
// they stand for, which is a factor times as long.
void kxdbKeepMeasuredValues(const KxArray<KxDbObjectId>& scaled, double factor);
