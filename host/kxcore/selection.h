#pragma once

#include <functional>
#include <map>
#include <vector>

#include "host/kxcore/object_set.h"
#include "kxbase/geometry.h"
#include "kxbase/resbuf.h"
#include "kxdb/entity.h"

class Choice;
class KxDbDatabase;

// Lets the user choose objects of the current drawing.
class Selection {
 public:
  // Whether a command can do something with an object.
  using Wanted = std::function<bool(const KxDbEntity& entity)>;
  template <typename Kind>
  static bool isOfKind(const KxDbEntity& entity) {
    return entity.isKindOf(Kind::desc());
  }

  // Asks until the user is done, or has chosen once when only a single choice is wanted. Of several objects
  // at one point he means one that is wanted. Empty when nothing was chosen or he cancelled.
  std::vector<KxDbObjectId> ask(bool single = false, const wchar_t* prompt = L"Select objects: ",
                                const Wanted& wanted = {});
  // What he has chosen for the command's first question already; nothing for any other.
  std::vector<KxDbObjectId> takeOffered(bool single);

  // The user points at an object while no command runs, or beside all of them to leave the cells of a table.
  void chooseAt(const KxGePoint3d& point, bool hasLeftTable);
  // What is chosen in the current document while no command asks.
  Choice& choice() const;
  std::vector<KxDbObjectId> offered;  // of it, for the next question

  // Sets that are handed out, by the first word of their names.
  std::map<long long, ObjectSet> sets;
  KxGdsName nextName() const { return {{sets.empty() ? 1 : sets.rbegin()->first + 1, 0}}; }

  std::vector<KxDbObjectId> previous;  // what was chosen last
};

// What the user picks is chosen with the other members of its groups, unless he has turned that off.
std::vector<KxDbObjectId> withTheirGroups(const std::vector<KxDbObjectId>& picked);
// A viewport is chosen together with the object along which it is cut.
std::vector<KxDbObjectId> withCutViewports(const std::vector<KxDbObjectId>& chosen);
// What was drawn last in the current space, of all that the user sees and may choose, wherever it lies before
// or behind others.
KxDbObjectId newestEntity(const KxDbDatabase& database);
// Whether the user can choose it: what lies on a frozen layer isn't there for him.
bool isThere(const KxDbEntity& entity);
