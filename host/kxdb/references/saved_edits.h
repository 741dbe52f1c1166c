#pragma once

#include <functional>
#include <map>

#include "kxbase/status.h"
#include "kxdb/object_id.h"

class KxDbDatabase;
class KxDbReferenceEdit;

// Undo brings an edit back that was saved, but not the earlier contents of another drawing's file: only
// discarding the edit does.

// What the objects of an edit have become in the other drawing.
std::map<KxDbObjectId, KxDbObjectId>& savedOf(const KxDbReferenceEdit& edit);

// The file may be written for an edit as long as it holds what it does now.
void noteKnownFile(const KxDbDatabase& other);

// Saves what an edit changes in the other drawing. The file is written whole, or nothing has happened.
Kstx::ErrorStatus saveIntoFile(const KxDbReferenceEdit& edit, KxDbDatabase& other,
                               const std::function<Kstx::ErrorStatus()>& change);

// The other drawing's file gets back what it held before the edit was saved, and before the later ones that
// undo has taken back too. Nothing happens when somebody else has changed it since.
void takeBackFromFile(const KxDbReferenceEdit& edit);
