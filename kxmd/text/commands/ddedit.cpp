#include "text/commands/ddedit.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/missed_pick.h"
#include "access/working_drawing.h"
#include "kxbase/status.h"
#include "kxcore/entity_picking.h"
#include "kxcore/general_services.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/selection_sets.h"
#include "kxdb/entity_name.h"
#include "text/commands/annotation_edit.h"
#include "text/commands/only_object.h"

namespace {

KxDbObjectId idOf(const KxGdsName& name) {
  KxDbObjectId id;
  kxdbGetObjectId(id, name);
  return id;
}

KxDbObjectId takePreselected() {
  const KxDbObjectId id = onlyObject(L"_I");
  kxedSSSetFirst(nullptr, nullptr);
  return id;
}

// All that the command does is one step of the drawing's history.
class UndoGroup {
 public:
  explicit UndoGroup(KxDbDatabase* drawing)
      : drawing_(drawing), undo_(hostGeneralServices()->undoController()) {
    undo_->labelNextEntry(drawing, L"DDEDIT");
    undo_->setGroup(drawing, true);
  }
  ~UndoGroup() {
    if (undo_->isGroupOpen(drawing_)) undo_->setGroup(drawing_, false);
  }
  UndoGroup(const UndoGroup&) = delete;
  UndoGroup& operator=(const UndoGroup&) = delete;

  void stepBack() {
    if (undo_->canStepBack(drawing_)) undo_->stepBack(drawing_);
  }

 private:
  KxDbDatabase* drawing_;
  KxEdUndoController* undo_;
};

void takeBack(AnnotationEdits& edits, UndoGroup& group) {
  if (edits.started > 0) {
    --edits.started;
    group.stepBack();
  }
  if (edits.started == 0) kxutPrintf(messageText(31362, L"命令已完全放弃。\n"));
}

// The other keyword is Undo.
bool isLastWanted(int status) {
  KxString keyword;
  return status == RTKWORD && kxedGetInput(keyword) == RTNORM && keyword == L"Last";
}

void runAnnotationEditLoop(KxDbDatabase* drawing) {
  UndoGroup group(drawing);
  AnnotationEdits edits{drawing};
  if (const KxDbObjectId chosen = takePreselected(); !chosen.isNull()) editAnnotationObject(chosen, edits);
  for (;;) {
    kxedInitGet(0, keywordText(10214, L"Last Undo _ Last Undo"));
    KxGdsName name;
    KxGePoint3d at;
    const int status = kxedEntSel(messageText(31361, L"\n选择注释对象或 [放弃(U)]:"), name, at);
    if (status == RTNORM) {
      editAnnotationObject(idOf(name), edits);
    } else if (isLastWanted(status)) {
      if (const KxDbObjectId last = onlyObject(L"_L"); !last.isNull()) editAnnotationObject(last, edits);
    } else if (status == RTKWORD) {
      takeBack(edits, group);
    } else if (status != RTERROR || !hasMissed()) {
      return;
    }
  }
}

}  // namespace

void cmdDdedit() {
  if (KxDbDatabase* drawing = workingDrawing()) runAnnotationEditLoop(drawing);
}

void cmdTextedit() {
  AnnotationEdits chosenFirst{workingDrawing()};
  if (const KxDbObjectId chosen = takePreselected();
      !chosen.isNull() && editAnnotationObject(chosen, chosenFirst))
    return;
  AnnotationEdits edits;
  for (;;) {
    kxedInitGet(0, keywordText(10214, L"Last Undo _ Last Undo"));
    KxGdsName name;
    KxGePoint3d at;
    const int status = kxedEntSel(messageText(31363, L"\n选择注释对象:"), name, at);
    const KxDbObjectId picked = status == RTNORM       ? idOf(name)
                                : isLastWanted(status) ? onlyObject(L"_L")
                                                       : KxDbObjectId();
    if (picked.isNull() ? status != RTKWORD && (status != RTERROR || !hasMissed())
                        : editAnnotationObject(picked, edits))
      return;
  }
}
