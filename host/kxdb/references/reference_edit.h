#pragma once

#include <memory>
#include <string>
#include <vector>

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/string.h"
#include "kxdb/object.h"

class KxDbEntity;

// An object of a block, and the copy that is edited in its place.
struct EditedCopy {
  KxDbSoftPointerId original;
  KxDbSoftPointerId copy;

  friend bool operator==(const EditedCopy&, const EditedCopy&) = default;
};

// The parts are what the copies own, the blocks what they show of another drawing; the brought ones are these
// and all else with a name that came along. What was there before the first handle of its own lies outside,
// but for what was taken in; what came later belongs to it, but for what was put outside. Both lists are
// sorted.
#define KXDB_REFERENCE_EDIT_MEMBERS(F, OWN)                                        \
  F(KxArray<KxDbSoftPointerId>, path, setPath, KxArray<KxDbSoftPointerId>())       \
  F(KxDbSoftPointerId, space, setSpace, {})                                        \
  F(KxDbSoftPointerId, block, setBlock, {})                                        \
  F(bool, locksOthers, setLocksOthers, true)                                       \
  F(KxArray<EditedCopy>, copies, setCopies, KxArray<EditedCopy>())                 \
  F(KxArray<EditedCopy>, parts, setParts, KxArray<EditedCopy>())                   \
  F(KxArray<EditedCopy>, blocks, setBlocks, KxArray<EditedCopy>())                 \
  F(KxArray<KxDbSoftPointerId>, brought, setBrought, KxArray<KxDbSoftPointerId>()) \
  F(std::int64_t, firstOwn, setFirstOwn, 0)                                        \
  F(KxArray<KxDbSoftPointerId>, outside, setOutside, KxArray<KxDbSoftPointerId>()) \
  F(KxArray<KxDbSoftPointerId>, takenIn, setTakenIn, KxArray<KxDbSoftPointerId>()) \
  F(KxGePoint3d, origin, setOrigin, {})                                            \
  F(KxGeVector3d, xAxis, setXAxis, KxGeVector3d::kXAxis)                           \
  F(KxGeVector3d, yAxis, setYAxis, KxGeVector3d::kYAxis)                           \
  F(KxGeVector3d, zAxis, setZAxis, KxGeVector3d::kZAxis)

// A block that is edited in the place where a reference shows it. It is an object of the drawing, so that
// undo takes it along, but one that belongs to nothing and comes into no file. What lies in its space and
// isn't outside is the working set.
class KxDbReferenceEdit : public KxDbObject {
  KXRX_DECLARE(KxDbReferenceEdit)
  KXDB_MEMBERS(KXDB_REFERENCE_EDIT_MEMBERS)

 public:
  bool isOutside(KxDbObjectId id) const;
  // In drawing order.
  std::vector<KxDbObjectId> workingSet() const;
  // From the block to where its objects are edited. That stays when the reference is moved or erased
  // meanwhile.
  KxGeMatrix3d toWorld() const { return KxGeMatrix3d::alignment(origin(), xAxis(), yAxis(), zAxis()); }
  // Whether the block belongs to another drawing's file.
  bool isOfOtherDrawing() const;
};

// The one that is open in a drawing; null when there is none.
const KxDbReferenceEdit* referenceEditOf(const KxDbDatabase& drawing);
// Whether an object lies outside of the working set of an edit that locks such objects.
bool isLockedByReferenceEdit(const KxDbObject& object);
// The objects of the block that are edited elsewhere, and what an end that was undone has left in a file.
std::vector<KxDbObjectId> editedElsewhere(const KxDbReferenceEdit& edit);
// Whether another drawing's file holds what the edit was saved with. Undo leaves that alone, and so does
// discarding the edit when somebody else has changed the file since.
bool isSavedInFile(KxDbObjectId edit);
// The files that keep what edits have saved there, though undo has taken these back whole.
std::vector<std::wstring> filesAheadOf(const KxDbDatabase& drawing);
// Whether an edit of this session has left the file with these contents.
bool isWrittenByReferenceEdit(std::wstring_view file, std::size_t contents);
// The innermost reference of the last chain shows entities of which some are being edited.
void leaveOutEdited(const std::vector<KxDbObjectId>& references, std::vector<KxDbObjectId>& entities);

// The block whose objects a reference shows: its own, or the model space of the drawing that it stands for.
KxDbObjectId blockShownBy(KxDbObjectId reference);

// Whether a reference shows the block, or something that does.
bool leadsTo(KxDbObjectId reference, KxDbObjectId block);

// Whether the block would show itself with this object, and didn't do so before the edit.
bool closesCircle(const KxDbReferenceEdit& edit, KxDbObjectId id);

struct ReferenceEditWish {
  KxArray<KxDbObjectId> path;  // from the inside out
  KxArray<KxDbObjectId> objects;
  bool locksOthers = true;
};
Kstx::ErrorStatus beginReferenceEdit(KxDbDatabase& drawing, const ReferenceEditWish& wish);

enum class ReferenceEditEnd {
  Save,
  Discard,
  SaveHere  // what belongs to this drawing, and leaves other files alone
};
struct ReferenceEditLosses {
  std::size_t leftOver = 0;  // objects that can't be part of the block
  int freed = 0;  // dimensions of another drawing that no longer follow what wasn't edited with them
  std::vector<KxString> changedHere;  // layers and the like of this drawing, which the other one has too
};
// eFileAccess when somebody else has changed the other drawing's file, and what writing it answered. The edit
// then stays open, and no drawing has changed.
Kstx::ErrorStatus endReferenceEdit(KxDbDatabase& drawing, ReferenceEditEnd end,
                                   ReferenceEditLosses* losses = nullptr);

// Both answer how many objects changed sides.
int addToReferenceEdit(KxDbDatabase& drawing, const KxArray<KxDbObjectId>& ids);
int removeFromReferenceEdit(KxDbDatabase& drawing, const KxArray<KxDbObjectId>& ids);

// Shows a drawing as it would be without its open edit, for as long as it is written to a file. For a copy of
// it, also without what a command at work has changed, and with the text that is being typed.
class WithoutReferenceEdit {
 public:
  explicit WithoutReferenceEdit(const KxDbDatabase& drawing, bool isBeforeStep = false);
  ~WithoutReferenceEdit();
  WithoutReferenceEdit(const WithoutReferenceEdit&) = delete;
  WithoutReferenceEdit& operator=(const WithoutReferenceEdit&) = delete;

  bool isNeeded() const { return change_ != nullptr; }

 private:
  class Change;
  std::unique_ptr<Change> change_;
};

// Shows the other drawing whose block is being edited as saving the edit would leave it, for as long as a
// copy of it is written; without what a command at work has changed, and with the text that is being typed.
class WithReferenceEdit {
 public:
  explicit WithReferenceEdit(KxDbDatabase& drawing);
  ~WithReferenceEdit();
  WithReferenceEdit(const WithReferenceEdit&) = delete;
  WithReferenceEdit& operator=(const WithReferenceEdit&) = delete;

  // Null when no block of another drawing is being edited.
  const KxDbDatabase* other() const;

 private:
  class Change;
  std::unique_ptr<Change> change_;
};
