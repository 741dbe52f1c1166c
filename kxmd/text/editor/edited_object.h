#pragma once

#include "kxbase/array.h"
#include "kxdb/entity.h"
#include "kxdb/open.h"

// Hides an object of a drawing while it is edited, and closes it. At its end the object is visible, and open
// for writing as it was before. An object in no drawing stays as it is, and one of which only a part is
// edited stays visible.
class EditedObject {
 public:
  explicit EditedObject(KxDbEntity& entity, bool staysVisible = false);
  ~EditedObject() { reopen(); }
  EditedObject(const EditedObject&) = delete;
  EditedObject& operator=(const EditedObject&) = delete;

  bool isInDrawing() const { return !id_.isNull(); }
  // False when the object is gone, or someone else has it open.
  bool reopen();

 private:
  KxDbEntity& entity_;
  const KxDbObjectId id_;
  bool isOpen_;
};

// Writes what was typed into a closed object, or into a copy where no drawing has it.
template <typename Class, typename Write>
void writeForCopy(const Class& edited, KxArray<KxDbEntity*>& newTexts, const Write& write) {
  if (const KxDbObjectPointer<Class> object(edited.objectId(), KxDb::kForWrite); object) {
    write(*object);
    return;
  }
  auto* copy = static_cast<Class*>(edited.clone());
  newTexts.append(copy);
  write(*copy);
}

// An object whose whole text the user has deleted would be lost to sight: it keeps its words.
void tellOfKeptWords();
