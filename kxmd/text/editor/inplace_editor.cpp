/*
 * Holds the program's own in-place editor and answers what the host asks of it. instance() makes
 * it on first use and offers it to the system, and withdraw() takes it back and destroys it. Calls
 * that concern typing go to session_ and do nothing while there is none. Others make text models
 * or temporary texts for the host and need no session.
 */
#include "text/editor/inplace_editor.h"

#include <algorithm>

#include "access/extras.h"
#include "access/variables.h"
#include "kxcore/system.h"
#include "text/commands/mtext_jigs.h"
#include "text/editor/session.h"
#include "text/editor/temporary_mtext.h"
#include "text/model/codes.h"
#include "text/view/input_session.h"

namespace {

std::unique_ptr<KxEdInplaceTextEditor> ownEditor;

}  // namespace

KxEdInplaceTextEditor& KxEdInplaceTextEditor::instance() {
  if (!ownEditor) ownEditor = newTextEditor();
  CVrSystem* system = CVrSystem::instance();
  // Takes the place only if it is free; an editor that is already set there stays.
  if (system && !system->textEditor()) system->setTextEditor(ownEditor.get());
  return *ownEditor;
}

KxEdInplaceTextEditor* KxEdInplaceTextEditor::existing() { return ownEditor.get(); }

void KxEdInplaceTextEditor::withdraw() {
  CVrSystem* system = CVrSystem::instance();
  // Has to come before the reset, or the system would keep a pointer to a destroyed editor. An
  // editor other than this one is left in place.
  if (system && ownEditor && system->textEditor() == ownEditor.get()) system->setTextEditor(nullptr);
  ownEditor.reset();
}

KxEdInplaceTextEditor::KxEdInplaceTextEditor() { options.loadEditorOptions(); }
// Runs in withdraw() too, so the options are saved before instance() can make the next editor and
// load them.
KxEdInplaceTextEditor::~KxEdInplaceTextEditor() { options.saveEditorOptions(); }

void KxEdInplaceTextEditor::addEditHandler(TextEditHandler* handler) {
  // Null is ignored, and a handler that is already listed isn't added twice.
  if (handler && std::find(editHandlers_.begin(), editHandlers_.end(), handler) == editHandlers_.end())
    editHandlers_.push_back(handler);
}

void KxEdInplaceTextEditor::removeEditHandler(TextEditHandler* handler) {
  std::erase(editHandlers_, handler);
}

void KxEdInplaceTextEditor::insertTextAtCaret(const KxString& text, bool isSymbol) {
  if (session_) session_->keyboard.insertTextAtCaret(text, isSymbol);
}

bool KxEdInplaceTextEditor::forwardChar(const MSG* message) {
  // The tests run from left to right, so a message reaches handleInplaceChar() only while a table
  // cell is being edited and TEXTEDITOR is 1.
  return message && session_ && session_->isTableCell && integerVariable(L"TEXTEDITOR") == 1 &&
         handleInplaceChar(*message);
}

TextEditorInternal* KxEdInplaceTextEditor::createTextModel(const KxDbMText& text) {
  TextEditorInternal* model = nullptr;
  loadTextModel(model, text);
  return model;
}

void KxEdInplaceTextEditor::loadTextModel(TextEditorInternal*& model, const KxDbMText& text) {
  // A null pointer fails the cast too and so gets a new model, which createTextModel() relies on.
  auto* own = dynamic_cast<HostTextModel*>(model);
  if (!own) model = own = new HostTextModel;
  loadWithLists(own->model, text);
}

TextEditorInternal* KxEdInplaceTextEditor::createTextModelFromContents(const KxDbMText* text) {
  // Owned here until the end, so that an exception on the way doesn't leave the model behind. The
  // caller then has to release() it.
  auto model = std::make_unique<HostTextModel>();
  if (!text) return model.release();
  copyMTextProperties(*text, *model->mtext(), false, false);
  copyMTextContentsWithFields(*text, *model->mtext(), PercentSigns::Keep);
  KxString plain;
  if (model->mtext()->text(plain) == Kstx::eOk && plain.isEmpty())
    model->mtext()->setContents(kParagraphBreak);
  return model.release();
}

bool KxEdInplaceTextEditor::setScreenOffset(int x, int y) {
  screenOffset_ = {x, y};
  return true;
}

std::unique_ptr<KxDbMText> KxEdInplaceTextEditor::textToTemporaryMText(const KxDbText& text,
                                                                       KxDbObjectId& madeStyle,
                                                                       double& belowBaseline) {
  TemporaryTextStyle style;
  TemporaryMText made = ::textToTemporaryMText(text, style);
  // The id goes to the caller, and style is left with a null one when it ends here.
  madeStyle = std::exchange(style.id, KxDbObjectId());
  belowBaseline = made.belowBaseline;
  return std::move(made.text);
}

void KxEdInplaceTextEditor::setHostValues(double atEdge, double atSides) {
  hostValue1_ = atEdge;
  hostValue2_ = atSides;
}

bool KxEdInplaceTextEditor::hasTypedText() const {
  return session_ && session_->writeTyped && session_->hasChanges();
}

void KxEdInplaceTextEditor::writeTypedText(KxArray<KxDbEntity*>& newTexts) {
  if (!session_ || !session_->writeTyped) return;
  // Comes before the writing, so that what it still brings into the text is written too.
  session_->keyboard.catchUp();
  session_->writeTyped(newTexts);
}

int KxEdInplaceTextEditor::placeMText(const wchar_t* prompt, const KxGeVector3d& normal,
                                      KxGePoint3d& corner) {
  return CMtextJig().dragCorner(prompt, normal, corner) ? 0 : kTextNotEdited;
}
