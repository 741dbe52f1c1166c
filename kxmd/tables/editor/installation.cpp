/*
 * Connects the table editor to the host and takes it out again: the editor itself, a message
 * filter, an idle handler and a reactor that passes selection changes to the filter. Installing
 * does nothing if the host already has an editor, and withdrawing does nothing if there is no
 * current one.
 */
#include "tables/editor/installation.h"

#include <utility>

#include "access/editor.h"
#include "kxcore/idle.h"
#include "kxcore/main_window.h"
#include "kxcore/system.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/message_hook.h"
#include "tables/editor/table_editor.h"

namespace {

class CTableMsgEditorReactor : public KxEditorReactor {
 public:
  void selectionChanged() override {
    if (CKxTableMsgFilter* filter = CKxTableMsgFilter::current()) filter->watchSelectedTables();
  }
};

CTableMsgEditorReactor* editorReactor = nullptr;

}  // namespace

void installTableEditor() {
  CVrSystem* system = CVrSystem::instance();
  if (system->tableEditor()) return;
  system->setTableEditor(new KxEdTableInplaceEditor);
  system->vrMessageFilters()->add(tableMessageHook);
  kxedRegisterOnIdleWinMsg(tableOnIdle);
  KxEditor* editor = hostEditor();
  // A single reactor is kept, so one that already exists is not registered twice.
  if (!editor || editorReactor) return;
  editorReactor = new CTableMsgEditorReactor;
  editor->addReactor(editorReactor);
}

void withdrawTableEditor() {
  CVrSystem* system = CVrSystem::instance();
  KxEdTableInplaceEditor* own = KxEdTableInplaceEditor::current();
  if (!own) return;
  // Editing ends while the host still knows the editor, and the object is deleted after that link
  // is cut.
  own->endEdit();
  system->setTableEditor(nullptr);
  delete own;
  system->vrMessageFilters()->remove(tableMessageHook);
  kxedRemoveOnIdleWinMsg(tableOnIdle);
  // The host must let go of the reactor before it is deleted, or it would call a freed object.
  if (KxEditor* editor = hostEditor(); editor && editorReactor) editor->removeReactor(editorReactor);
  delete std::exchange(editorReactor, nullptr);
}
