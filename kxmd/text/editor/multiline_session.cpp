#include "kxcore/frame_services.h"
#include "kxcore/system.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/view/inplace_transient.h"
#include "text/view/input_session.h"
#include "win/window.h"

int KxEdInplaceTextEditor::editObject(KxDbObjectId id, KxDbEntity* entity, bool flag) {
  if (!entity || !id.isValid()) return kTextNotEdited;
  for (TextEditHandler* handler : editHandlers_)
    if (const int result = handler->editObject(*this, id, *entity, flag);
        result != TextEditHandler::kNotTaken)
      return result;
  return kTextNotEdited;
}

namespace {

// Hides an object while it is edited, and closes it. At its end the object is open for writing again, and
// visible.
class EditedObject {
 public:
  explicit EditedObject(KxDbEntity& entity) : entity_(entity), id_(entity.objectId()) {
    if (id_.isNull()) return;
    entity.setVisibility(KxDb::kInvisible);
    entity.close();
  }
  ~EditedObject() { reopen(); }
  EditedObject(const EditedObject&) = delete;
  EditedObject& operator=(const EditedObject&) = delete;

  // False when it is gone or can't be written any more.
  bool reopen() {
    if (id_.isNull() || isOpen_) return true;
    KxDbObject* object = nullptr;
    if (kxdbOpenObject(object, id_, KxDb::kForWrite) != Kstx::eOk) return false;
    isOpen_ = true;
    entity_.setVisibility(KxDb::kVisible);
    return true;
  }

 private:
  KxDbEntity& entity_;
  const KxDbObjectId id_;
  bool isOpen_ = false;
};

}  // namespace

int KxEdInplaceTextEditor::editTableCell(KxDbMText* text, bool commitEmpty, bool tableCellMode,
                                         const KxDbObjectId& table, int, int, int, bool caretAtEnd) {
  if (session_) return kTextNotEdited;
  editedTable_ = table;
  const int result = editMText(text, commitEmpty, tableCellMode, caretAtEnd);
  editedTable_.setNull();
  return result;
}

int KxEdInplaceTextEditor::editMText(KxDbMText* text, bool, bool tableCellMode, bool) {
  exitKey_ = -1;
  endsCellEditing_ = true;
  if (!text || session_) return kTextNotEdited;

  InplaceSession session(*this, InplaceSession::Multiline);
  session.isTableCell = tableCellMode;
  session.model = std::make_unique<TextEditor>();
  session.model->editorCallback = &session;
  session.model->loadFromMText(*text, PercentSigns::Escape, tableCellMode);
  if (!session.model->isLoaded()) return kTextNotEdited;

  EditedObject edited(*text);
  session.display.placeInitialCaret(false);
  session.transient = std::make_unique<InplaceTransient>(session);
  session.transient->updateAll();
  session.undoStack = std::make_unique<InplaceUndoStack>(session);
  session.updateSuspended = false;
  SetFocus(session.drawingView);
  session.inputSession = std::make_unique<InplaceInputSession>(session);
  CVrSystem::instance()->vrFrameServices()->runModalInput();

  if (!session.modified || !edited.reopen()) return kTextNotEdited;
  session.model->foldUnicodeEscapes();
  copyMTextProperties(*session.model->mtext(), *text, false, text->normal().z < 0);
  copyMTextContentsWithFields(*session.model->mtext(), *text, PercentSigns::Unescape, session.model.get());
  return kTextEdited;
}

int KxEdInplaceTextEditor::pasteIntoMText(KxDbMText*) { return kTextNotEdited; }
void KxEdInplaceTextEditor::editorBackgroundColor(KxCmEntityColor&) {}
bool KxEdInplaceTextEditor::forwardChar(const MSG*) { return false; }
