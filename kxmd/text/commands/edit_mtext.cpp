/*
 * Edits an existing multiline text in place. The text comes from the preselection or, without one,
 * from a pick; it is then tested against the working set and the locked layers before it is opened
 * for writing and handed to the editor. A text that fails one of these steps ends the command with
 * a message.
 */
#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/locked_layer.h"
#include "access/owned.h"
#include "access/selected_objects.h"
#include "kxbase/status.h"
#include "kxcore/documents.h"
#include "kxcore/entity_picking.h"
#include "kxcore/print.h"
#include "kxdb/entity_name.h"
#include "kxdb/mtext.h"
#include "kxdb/open.h"
#include "text/commands/caret_at_pick.h"
#include "text/commands/mtext_command.h"
#include "text/editor/inplace_editor.h"
#include "text/model/text_use.h"

namespace {

KxDbObjectId preselectedMText() {
  const ResultBuffers onlyMText(kxutBuildList(0, L"MTEXT"));
  SelectionSet chosen;
  // The filter drops other kinds of objects, so a mixed preselection still yields its multiline
  // text.
  if (kxedSSGet(L"_I", nullptr, nullptr, onlyMText.get(), chosen.name) != RTNORM) return {};
  const KxArray<KxDbObjectId> objects = objectsOf(chosen.name);
  if (objects.length() > 1) kxutPrintf(messageText(31341, L"有多个对象被选择，使用第一个选定的对象。"));
  return objects.isEmpty() ? KxDbObjectId() : objects[0];
}

KxDbObjectId pickedObject() {
  KxGdsName name;
  KxGePoint3d at;
  KxDbObjectId id;
  // After a cancelled or failed pick the id stays null, which ends the command without a message.
  if (kxedEntSel(messageText(31342, L"选择多行文字对象:"), name, at, KxDbMText::desc()) == RTNORM)
    kxdbGetObjectId(id, name);
  return id;
}

// Answers false when it is no multiline text that can be written.
bool edit(KxDbObjectId id) {
  // The pointer holds the text open for writing and closes it at the end of this scope, so the
  // editor has to be called within it.
  const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
  if (!text) return false;
  KxEdInplaceTextEditor& editor = KxEdInplaceTextEditor::instance();
  placeCaretAtPick(editor);
  // Marks the text as an existing one; the command for new texts sets kNewText at this point.
  editor.setUserData(kExistingText);
  editor.editMText(text.get(), false, false, false);
  return true;
}

void selectAndEditMText() {
  KxDbObjectId id = preselectedMText();
  if (id.isNull()) id = pickedObject();
  // Comes before the null test, so the preselection is cleared after a cancelled pick as well.
  kxedSSSetFirst(nullptr, nullptr);
  if (id.isNull()) return;
  // Without a context there is no working set to test against. The two tests precede edit because
  // its failure has only a general message.
  const CVrDocContext* context = documentViewContext();
  if (context && !context->isInWorkingSet(id))
    complain(messageText(31345, L"\nThe MTEXT object is not in the working set."));
  else if (isOnLockedLayer(id))
    complain(messageText(31343, L"多行文字对象在锁定图层上。"));
  else if (!edit(id))
    complain(messageText(31344, L"无法编辑此对象。此对象可能不是多行文字对象，或者位于锁定图层上。"));
}

}  // namespace

void cmdMtedit() { selectAndEditMText(); }
