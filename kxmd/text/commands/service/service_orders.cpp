#include "access/working_drawing.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "text/commands/service/editor_service.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/stacks.h"
#include "text/model/tolerance.h"
#include "win/window.h"

// What the host's ribbon and menus have done. Most of it are commands of the editor.

namespace {

struct Order {
  int code;
  unsigned command;
};

constexpr Order kOrders[] = {{4, 64482},  {15, 64550}, {16, 64515}, {17, 64516}, {18, 64517},
                             {20, 64615}, {21, 64520}, {26, 64548}, {27, 64549}, {29, 65050}};

constexpr Order kListKinds[] = {{1, 64555}, {2, 64554}, {3, 64552}, {4, 64553},
                                {6, 64556}, {7, 64557}, {8, 64558}, {10, 64559}};
constexpr unsigned kNoList = 64551;

// 0 for an order that isn't among them.
template <std::size_t count>
unsigned commandOf(const Order (&orders)[count], int code) {
  for (const Order& order : orders)
    if (order.code == code) return order.command;
  return 0;
}

KxDbObjectId layerNamed(const KxString& name) {
  const KxDbDatabase* drawing = workingDrawing();
  const KxDbObjectPointer<KxDbLayerTable> layers(drawing->symbolTableId(KxDbLayerTable::desc()));
  KxDbObjectId id;
  if (layers) layers->getIdAt(name, id);
  return id;
}

}  // namespace

void KxTextEditorService::toggleStack() { command(64652); }
void KxTextEditorService::toggleSuperscript() {
  if (InplaceSession* edit = formattedSession()) ::toggleSuperscript(*edit);
}
void KxTextEditorService::toggleSubscript() {
  if (InplaceSession* edit = formattedSession()) ::toggleSubscript(*edit);
}

void KxTextEditorService::setLayer(const KxString& name) {
  InplaceSession* edit = session();
  if (!edit) return;
  if (!edit->hasParagraphFormats()) return setChanged(true);
  const KxDbObjectId layer = layerNamed(name);
  if (layer.isNull()) return;
  endFormatCopy(*edit);
  edit->undoStack->push(InplaceUndo::TextStyle);
  edit->model->mtext()->setLayer(layer);
  edit->model->commitContents();
  edit->notifyObservers(kEverythingChanged);
}

void KxTextEditorService::setParagraphAlignment(int alignment) {
  if (alignment >= 1 && alignment <= 5) command(64522 + static_cast<unsigned>(alignment));
}

void KxTextEditorService::toggleSpellCheck() { command(64547); }
void KxTextEditorService::toggleAutoCaps() { command(64500); }
void KxTextEditorService::toggleRuler() {
  if (session()) return command(64522);
  if (KxEdInplaceTextEditor* editor = KxEdInplaceTextEditor::existing())
    editor->options.hideRuler = !editor->options.hideRuler;
}

void KxTextEditorService::runCommand(int code) {
  if (const unsigned id = commandOf(kOrders, code)) command(id);
}
void KxTextEditorService::undo() { command(60110); }
void KxTextEditorService::redo() { command(60109); }

void KxTextEditorService::closeEditor() {
  InplaceSession* edit = session();
  if (!edit) return;
  SetFocus(edit->drawingView);
  edit->finishEdit(InplaceSession::kDone, true, true);
}

void KxTextEditorService::editBackgroundMask() {
  if (canFormatParagraphs()) command(64518);
}

void KxTextEditorService::setAttachment(int attachment) {
  if (attachment >= 1 && attachment <= 9) command(64527 + static_cast<unsigned>(attachment));
}

void KxTextEditorService::setListKind(int kind) {
  const unsigned id = commandOf(kListKinds, kind);
  if (canFormatParagraphs()) command(id ? id : kNoList);
}

void KxTextEditorService::setLineSpacingPreset(int preset) {
  if (preset >= 0 && preset <= 5) command(64537 + static_cast<unsigned>(preset));
}
void KxTextEditorService::showParagraphDialog() { command(64541); }
void KxTextEditorService::clearLineSpacing() { command(64542); }

void KxTextEditorService::setColumns(int kind, int value) {
  enum { None, Static, Dynamic, MoreStatic, Break, Settings };
  if (!session()) return;
  if (!canFormatParagraphs() || isZero(session()->model->mtext()->width())) return setChanged(true);
  if (kind == None) command(64441);
  if (kind == Static && value >= 2 && value <= 6) command(64442 + static_cast<unsigned>(value));
  if (kind == Dynamic && (value == 0 || value == 1)) command(64442 + static_cast<unsigned>(value));
  if (kind == MoreStatic) command(64449);
  if (kind == Break) command(64450);
  if (kind == Settings) command(64451);
}

void KxTextEditorService::insertSymbol(int code) {
  constexpr int kHardSpace = 23, kCharacterMap = 25;
  const bool isSign = code >= 0 && code <= 2, isOfTable = code >= 4 && code <= 20;
  if (isSign || isOfTable) command(64457 + static_cast<unsigned>(code));
  if (code == kHardSpace) command(64478);
  if (code == kCharacterMap) command(64489);
}

void KxTextEditorService::insertField() { command(64590); }
void KxTextEditorService::showParagraphDialogDirect() {
  if (canFormatParagraphs()) command(64488);
}
void KxTextEditorService::showFindReplace() { command(64496); }
void KxTextEditorService::toUpperCase() { command(64498); }
void KxTextEditorService::toLowerCase() { command(64499); }
