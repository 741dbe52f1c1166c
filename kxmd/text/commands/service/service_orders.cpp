/*
 * Carries out what is chosen in the host's ribbon and menus. Host codes are checked against a
 * range or looked up in a table, then turned into an editor command that command() passes to the
 * running edit, or drops when there is none. Where a range maps to commands by adding an offset,
 * those command numbers must stay consecutive. Layer, super- and subscript and closing act on the
 * session directly.
 */
#include "access/working_drawing.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "text/commands/service/editor_service.h"
#include "text/editor/command_numbers.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/stacks.h"
#include "text/model/tolerance.h"
#include "win/window.h"

// What the host's ribbon and menus have done. Most of it are commands of the editor.

namespace {

using namespace TextCommand;

// Pairs a number from the host with the editor's command for it.
struct Order {
  int code;
  unsigned command;
};

// Codes without an entry, such as 19, are ignored by runCommand.
constexpr Order kOrders[] = {
    {4, ImportText},        {15, CombineParagraphs}, {16, RemoveCharacterFormat}, {17, RemoveParagraphFormat},
    {18, RemoveAllFormat},  {20, ToggleDisplayMode}, {21, ToggleToolbar},         {26, EditSpellingSettings},
    {27, EditDictionaries}, {29, ShowHelp}};

// Here a missing kind isn't ignored: setListKind takes 0, 5 or 9 as the order to end the list.
constexpr Order kListKinds[] = {{1, ListBullets},      {2, ListNumbers}, {3, ListLowerLetters},
                                {4, ListUpperLetters}, {6, RestartList}, {7, ContinueList},
                                {8, ToggleAutolist},   {10, ToggleLists}};

// 0 for an order that isn't among them.
template <std::size_t count>
unsigned commandOf(const Order (&orders)[count], int code) {
  for (const Order& order : orders)
    if (order.code == code) return order.command;
  // Callers test for 0, so no command in the tables may have that number.
  return 0;
}

// Null when the layer table can't be opened.
KxDbObjectId layerNamed(const KxString& name) {
  const KxDbDatabase* drawing = workingDrawing();
  const KxDbObjectPointer<KxDbLayerTable> layers(drawing->symbolTableId(KxDbLayerTable::desc()));
  KxDbObjectId id;
  if (layers) layers->getIdAt(name, id);
  return id;
}

}  // namespace

void KxTextEditorService::toggleStack() { command(ToggleStack); }
void KxTextEditorService::toggleSuperscript() {
  if (InplaceSession* edit = formattedSession()) ::toggleSuperscript(*edit);
}
void KxTextEditorService::toggleSubscript() {
  if (InplaceSession* edit = formattedSession()) ::toggleSubscript(*edit);
}

void KxTextEditorService::setLayer(const KxString& name) {
  InplaceSession* edit = session();
  if (!edit) return;
  // The order is refused, but the state is reported as changed.
  if (!edit->hasParagraphFormats()) return setChanged(true);
  const KxDbObjectId layer = layerNamed(name);
  if (layer.isNull()) return;
  endFormatCopy(*edit);
  // The undo step is pushed before the layer changes, so that it precedes the state it has to
  // bring back. Observers are told last, when the contents are committed.
  edit->undoStack->push(InplaceUndo::TextStyle);
  edit->model->mtext()->setLayer(layer);
  edit->model->commitContents();
  edit->notifyObservers(kEverythingChanged);
}

void KxTextEditorService::setParagraphAlignment(int alignment) {
  // 1 is AlignLeft itself and 3 the second command after it.
  if (alignment >= 1 && alignment <= 5) command(AlignLeft + static_cast<unsigned>(alignment - 1));
}

void KxTextEditorService::toggleSpellCheck() { command(ToggleSpelling); }
void KxTextEditorService::toggleAutoCaps() { command(ToggleAutoCaps); }
// With no text being edited there is no session to take the command, so the option of an existing
// editor is flipped instead.
void KxTextEditorService::toggleRuler() {
  if (session()) return command(ToggleRuler);
  if (KxEdInplaceTextEditor* editor = KxEdInplaceTextEditor::existing())
    editor->options.hideRuler = !editor->options.hideRuler;
}

void KxTextEditorService::runCommand(int code) {
  if (const unsigned id = commandOf(kOrders, code)) command(id);
}
void KxTextEditorService::undo() { command(KeyUndo); }
void KxTextEditorService::redo() { command(KeyRedo); }

void KxTextEditorService::closeEditor() {
  InplaceSession* edit = session();
  if (!edit) return;
  // The session is used for its view first and finished last; don't touch edit after that.
  SetFocus(edit->drawingView);
  edit->finishEdit(InplaceSession::kDone, true, true);
}

void KxTextEditorService::editBackgroundMask() {
  if (canFormatParagraphs()) command(EditBackground);
}

void KxTextEditorService::setAttachment(int attachment) {
  // 1 is AttachTopLeft and 5 lies four commands further.
  if (attachment >= 1 && attachment <= 9) command(AttachTopLeft + static_cast<unsigned>(attachment - 1));
}

void KxTextEditorService::setListKind(int kind) {
  const unsigned id = commandOf(kListKinds, kind);
  if (canFormatParagraphs()) command(id ? id : NoList);
}

void KxTextEditorService::setLineSpacingPreset(int preset) {
  if (preset >= 0 && preset <= 5) command(SingleSpacing + static_cast<unsigned>(preset));
}
void KxTextEditorService::showParagraphDialog() { command(EditSpacing); }
void KxTextEditorService::clearLineSpacing() { command(ClearSpacing); }

void KxTextEditorService::setColumns(int kind, int value) {
  enum { None, Static, Dynamic, MoreStatic, Break, Settings };
  if (!session()) return;
  // Columns need paragraph formats and a text width other than 0. A refusal only marks the state
  // as changed.
  if (!canFormatParagraphs() || isZero(session()->model->mtext()->width())) return setChanged(true);
  if (kind == None) command(NoColumns);
  // The value is the number of columns: 4 gives TwoColumns + 2. Counts outside 2 to 6 do nothing.
  if (kind == Static && value >= 2 && value <= 6) command(TwoColumns + static_cast<unsigned>(value - 2));
  if (kind == Dynamic && (value == 0 || value == 1)) command(DynamicColumns + static_cast<unsigned>(value));
  if (kind == MoreStatic) command(MoreColumns);
  if (kind == Break) command(InsertColumnBreak);
  if (kind == Settings) command(EditColumns);
}

void KxTextEditorService::insertSymbol(int code) {
  constexpr int kHardSpace = 23, kCharacterMap = 25;
  // Codes are offsets from InsertDegree, so 4 gives InsertDegree + 4. 3 is left out, and above 20
  // only the two named codes count.
  const bool isSign = code >= 0 && code <= 2, isOfTable = code >= 4 && code <= 20;
  if (isSign || isOfTable) command(InsertDegree + static_cast<unsigned>(code));
  if (code == kHardSpace) command(InsertHardSpace);
  if (code == kCharacterMap) command(ShowCharacterMap);
}

void KxTextEditorService::insertField() { command(InsertField); }
void KxTextEditorService::showParagraphDialogDirect() {
  if (canFormatParagraphs()) command(EditParagraphs);
}
void KxTextEditorService::showFindReplace() { command(FindAndReplace); }
void KxTextEditorService::toUpperCase() { command(UpperCase); }
void KxTextEditorService::toLowerCase() { command(LowerCase); }
