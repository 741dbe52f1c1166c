/*
 * Runs the clipboard commands on the working drawing, and does nothing when none is open. The two
 * that only copy give the user his earlier choice back afterwards; cutting doesn't, since it
 * erases what was chosen. The last command brings erased objects back.
 */
#include "clipboard/copy/copy_commands.h"

#include "access/locked_layer.h"
#include "access/owned.h"
#include "access/preselection.h"
#include "access/selected_objects.h"
#include "access/working_drawing.h"
#include "clipboard/copy/copy_clipboard_command.h"
#include "kxbase/status.h"
#include "kxcore/drawing_operations.h"
#include "kxdb/entity.h"

namespace {

// What the user had chosen before the command is chosen again after it, but for what lies on locked layers.
class KeptPreselection {
 public:
  KeptPreselection() = default;
  ~KeptPreselection() {
    if (before_.name.isNull()) return;
    SelectionSet unlocked;
    for (const KxDbObjectId& id : objectsOf(before_.name)) {
      KxGdsName name;
      if (isOnLockedLayer(id) || kxdbGetGdsName(name, id) != Kstx::eOk) continue;
      // The first object starts a new set, and the later ones join it.
      kxedSSAdd(&name, unlocked.name.isNull() ? nullptr : &unlocked.name, unlocked.name);
    }
    // When all objects are left out, no choice is made.
    if (!unlocked.name.isNull()) kxedSSSetFirst(&unlocked.name, &unlocked.name);
  }
  KeptPreselection(const KeptPreselection&) = delete;
  KeptPreselection& operator=(const KeptPreselection&) = delete;

 private:
  const SelectionSet before_ = takePreselection();
};

void copyKeepingChoice(CopyKind kind) {
  KxDbDatabase* drawing = workingDrawing();
  if (!drawing) return;
  // Has to be made before the command, which asks for objects itself, and lives until that is
  // done.
  const KeptPreselection chosen;
  CCopyClipboardCommand(*drawing).copySelection(kind);
}

}  // namespace

void cmdCopyclip() { copyKeepingChoice(CopyKind::Copy); }
void cmdCopybase() { copyKeepingChoice(CopyKind::WithBasePoint); }

void cmdCutclip() {
  if (KxDbDatabase* drawing = workingDrawing()) CCopyClipboardCommand(*drawing).copySelection(CopyKind::Cut);
}

void cmdCopylink() {
  if (KxDbDatabase* drawing = workingDrawing()) CCopyClipboardCommand(*drawing).copyCurrentSpace();
}

void cmdOops() {
  bool isAnyLocked = false;
  for (const KxDbObjectId& id : vrdbGetCommandEraseEntity(workingDrawing())) {
    // Erased objects are opened only because the last argument allows it.
    const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite, true);
    isAnyLocked |= entity.status() == Kstx::eOnLockedLayer;
    if (entity) entity->erase(false);
  }
  // Told once after the loop, however many objects were locked; the others are back by then.
  if (isAnyLocked) tellOfLockedLayer();
}
