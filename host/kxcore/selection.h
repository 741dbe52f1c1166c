#pragma once

#include <map>
#include <vector>

#include "host/kxcore/object_set.h"
#include "kxbase/geometry.h"

class KxDbDatabase;

// Lets the user choose objects of the current drawing.
class Selection {
 public:
  // Asks until the user is done, or has chosen once when only a single choice is wanted. Empty when nothing
  // was chosen or the user cancelled.
  std::vector<KxDbObjectId> ask(bool single = false, const wchar_t* prompt = L"Select objects: ");

  // What is chosen while no command asks.
  std::vector<KxDbObjectId> pickFirst;
  std::vector<KxDbObjectId> gripped;

  // Sets that are handed out, by the first word of their names.
  std::map<long long, ObjectSet> sets;

  std::vector<KxDbObjectId> previous;  // what was chosen last
};

// The entity nearest to the point, when it lies close enough to be meant.
KxDbObjectId entityAt(const KxDbDatabase& database, const KxGePoint3d& point);
