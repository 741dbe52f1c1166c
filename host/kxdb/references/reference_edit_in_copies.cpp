/*
 * Puts a drawing, for the length of a scope, into the state it would have if its reference edit
 * had ended, or had been carried back to the drawing it came from. Both scopes really make the
 * change, inside a transaction that is aborted when they go, so what a caller reads in between
 * doesn't last. A scope that finds nothing to show makes no change at all.
 */
#include <optional>

#include "host/kxcore/typed_text.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/references/working_set_return.h"
#include "kxdb/database.h"

namespace {

// What changes in a drawing meanwhile is taken back at the end, and nobody hears of it.
class PassingChange {
 public:
  // The reactors are taken out before the transaction starts and put back after it is aborted, so
  // they hear neither the change nor its end. unnoticed_ is a member and therefore outlasts the
  // destructor's body, the abort included.
  explicit PassingChange(KxDbDatabase& drawing) : drawing_(drawing), unnoticed_(drawing) {
    std::swap(reactors_, drawing_.state().reactors);
    drawing_.transactionManager()->startTransaction();
  }
  ~PassingChange() {
    drawing_.transactionManager()->abortTransaction();
    std::swap(reactors_, drawing_.state().reactors);
  }
  PassingChange(const PassingChange&) = delete;
  PassingChange& operator=(const PassingChange&) = delete;

 private:
  KxDbDatabase& drawing_;
  const UnnoticedChange unnoticed_;
  WalkList<KxDbDatabaseReactor*> reactors_;
};

void showForCopy(KxDbDatabase& drawing) {
  drawing.state().journal.takeBackWork();
  writeTypedText(drawing);
}

}  // namespace

class WithoutReferenceEdit::Change {
 public:
  Change(KxDbDatabase& drawing, bool isBeforeStep) : passing_(drawing) {
    if (isBeforeStep) showForCopy(drawing);
    endReferenceEdit(drawing, ReferenceEditEnd::SaveHere);
  }

 private:
  const PassingChange passing_;
};

WithoutReferenceEdit::WithoutReferenceEdit(const KxDbDatabase& drawing, bool isBeforeStep)
    : change_(referenceEditOf(drawing) || (isBeforeStep && hasTypedText(drawing))
                  ? std::make_unique<Change>(const_cast<KxDbDatabase&>(drawing), isBeforeStep)
                  : nullptr) {}
WithoutReferenceEdit::~WithoutReferenceEdit() = default;

class WithReferenceEdit::Change {
 public:
  explicit Change(KxDbDatabase& drawing) : passing_(drawing) {
    showForCopy(drawing);
    const KxDbReferenceEdit* edit = referenceEditOf(drawing);
    if (!edit || !edit->isOfOtherDrawing()) return;
    const LockedLayersOpen all;
    other = edit->block().database();
    // Declared after passing_, this one is destroyed first, so the other drawing is restored
    // before this one.
    passingThere_.emplace(*other);
    std::vector<KxDbObjectId> objects = edit->workingSet();
    std::erase_if(objects, [&](KxDbObjectId id) { return closesCircle(*edit, id); });
    WorkingSetReturn way(*edit);
    // A failed return leaves other null for the caller, while passingThere_ still takes back what
    // had been done by then.
    if (way.run(objects) != Kstx::eOk) other = nullptr;
  }

  KxDbDatabase* other = nullptr;

 private:
  const PassingChange passing_;
  std::optional<PassingChange> passingThere_;
};

WithReferenceEdit::WithReferenceEdit(KxDbDatabase& drawing)
    : change_(referenceEditOf(drawing) ? std::make_unique<Change>(drawing) : nullptr) {}
WithReferenceEdit::~WithReferenceEdit() = default;

const KxDbDatabase* WithReferenceEdit::other() const { return change_ ? change_->other : nullptr; }
