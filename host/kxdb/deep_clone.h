#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "host/kxdb/copied_members.h"
#include "host/kxdb/id_set.h"
#include "kxdb/clone.h"
#include "kxdb/open.h"

// Which contents count where both drawings have an object of one name.
enum class SameNames {
  Kept,
  KeptWhereAlike,  // a block that shows something else comes along under a name of its own
  Replaced
};

// One run of copying objects together with what they own and need.
class DeepClone {
 public:
  DeepClone(KxDbDatabase* origin, KxDbDatabase* destination, KxDbIdMapping& mapping,
            SameNames sameNames = SameNames::Kept)
      : sameDrawing_(origin == destination),
        destination_(destination),
        mapping_(mapping),
        sameNames_(sameNames) {
    mapping.setDatabases(origin, destination);
  }

  // Called between any two objects. What it throws leaves copies behind.
  std::function<void()> betweenTwo = [] {};

  // Copies of the first ones are no new objects: the second ones change into them, even if they are erased.
  // They stay what they are for all others, which go on following them.
  void changeInstead(const std::map<KxDbObjectId, KxDbObjectId>& originals) { originals_ = originals; }

  Kstx::ErrorStatus copyInto(KxDbObjectId owner, KxDbObjectId id, bool primary);
  // All of them with what they need, or none.
  Kstx::ErrorStatus copyAll(const std::vector<KxDbObjectId>& ids, KxDbObjectId owner);
  // Layers, styles and the like give their contents to those of their names.
  void changeNamesakes(const std::vector<KxDbObjectId>& ids);
  // Copies what these members lead to; the owner takes what they own.
  void bringUsed(const ObjectRecord& members, KxDbObjectId owner);
  // Copies what the copies need, then gives them their members.
  void finish();
  // Lets members lead to the copies, and nowhere where there is none.
  void translate(ObjectRecord& members) const;
  void eraseCopies();

 private:
  struct Copy {
    KxDbObjectPointer<KxDbObject> object;
    KxDbObjectId source;
    CopiedMembers members;
  };
  // What has changed instead, as it was.
  struct Original {
    bool wasErased;
    ObjectRecord members;
    KxArray<KxDbObjectId> followers;
  };

  const KxDbObjectPointer<KxDbObject>& openOwner(KxDbObjectId id);
  Kstx::ErrorStatus addNamed(KxDbObject& owner, const KxDbObject& source, KxDbObject* clone,
                             KxDbObjectId& holder);
  KxDbObjectId counterpart(KxDbObjectId owner);
  bool comesAlong(const StoredId& reference, const KxDbObject& source) const;
  void bring(const StoredId& reference, KxDbObjectId owner);
  bool canReplace(KxDbObjectId holder, const KxDbObject& source) const;
  KxDbObjectPointer<KxDbObject> originalOf(const KxDbObject& source, KxDbObjectId owner);
  void keep(const KxDbObject& source, KxDbObjectPointer<KxDbObject> clone, bool primary);
  KxDbObjectId translated(const StoredId& reference) const;
  IdSet copiedIds() const;
  void dropOtherReactors();
  void restoreFollowers();
  void followPartsOfCopiedBlocks();
  void freeFromOutlinesLeftBehind(const Copy& copy);
  void freeFromTextLeftBehind(const Copy& copy);
  KxDbObjectId originalPart(const Copy& follower, KxDbObjectId id) const;
  void rememberParts(const Copy& copy);
  void followKeptParts(const Copy& copy);

  bool sameDrawing_;
  KxDbDatabase* destination_;
  KxDbIdMapping& mapping_;
  SameNames sameNames_;
  std::deque<Copy> copies_;  // which stay in their places while others come
  std::map<KxDbObjectId, KxDbObjectId> originals_;
  IdSet replacing_;  // those whose namesakes change
  std::map<KxDbObjectId, Original> changed_;
  std::map<KxDbObjectId, KxString> newNames_;  // of copies whose own ones were taken
  std::map<KxDbObjectId, KxDbObjectPointer<KxDbObject>> owners_;
};

// As kxdbDeepCloneObjects does it.
Kstx::ErrorStatus deepCloneObjects(const KxArray<KxDbObjectId>& ids, KxDbObjectId owner,
                                   KxDbIdMapping& mapping, const std::function<void()>& betweenTwo);

// An object of the same class without contents; none for a class that can't be made by name.
KxDbObjectPointer<KxDbObject> newObjectLike(const KxDbObject& object);
