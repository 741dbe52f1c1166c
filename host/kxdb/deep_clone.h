#pragma once

#include <vector>

#include "host/kxdb/file/object_record.h"
#include "kxdb/clone.h"
#include "kxdb/open.h"

// Which contents count where both drawings have an object of one name.
enum class SameNames { Kept, Replaced };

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

  Kstx::ErrorStatus copyInto(KxDbObjectId owner, KxDbObjectId id, bool primary);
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
    ObjectRecord members;
    KxString connection;  // of a data link, as it stays in any folder
  };

  const KxDbObjectPointer<KxDbObject>& openOwner(KxDbObjectId id);
  Kstx::ErrorStatus addNamed(KxDbObject& owner, const KxDbObject& source, KxDbObject* clone,
                             KxDbObjectId& holder);
  KxDbObjectId counterpart(KxDbObjectId owner);
  void bring(const StoredId& reference, KxDbObjectId owner);
  bool canReplace(KxDbObjectId holder, const KxDbObject& source) const;
  void keep(const KxDbObject& source, KxDbObjectPointer<KxDbObject> clone, bool primary);
  KxDbObjectId translated(const StoredId& reference) const;
  void dropOtherReactors();
  void followKeptParts(const ObjectRecord& members);

  bool sameDrawing_;
  KxDbDatabase* destination_;
  KxDbIdMapping& mapping_;
  SameNames sameNames_;
  std::vector<Copy> copies_;
  std::map<KxDbObjectId, KxString> newNames_;  // of copies whose own ones were taken
  std::map<KxDbObjectId, KxDbObjectPointer<KxDbObject>> owners_;
};

// An object of the same class without contents; none for a class that can't be made by name.
KxDbObjectPointer<KxDbObject> newObjectLike(const KxDbObject& object);
