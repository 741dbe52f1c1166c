/*
 * Turns the id of a key, menu or button command into a change of the edited text or of the
 * editor's options. InplaceSession::onCommand looks the id up in kCommands, runs the function of
 * the row and gives the focus back to the drawing view. The functions that change the model's text
 * or layout here end a format copy, push an undo entry, make the change and commit it, in that
 * order. Typed codes and signs go through session.keyboard instead, and character formatting
 * through InplaceFormatting.
 */
#include "text/editor/formatting.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/seams.h"
#include "text/editor/session.h"
#include "text/editor/undo_scope.h"
#include "text/model/pasted_text.h"
#include "text/model/selection_offsets_guard.h"
#include "win/window.h"

// The commands of keys, menus and buttons.

namespace {

// These are codes of multiline text, so they are inserted as code and not as the characters they
// show.
constexpr const wchar_t *kHardSpace = L"\\~", *kColumnBreak = L"\\N";

InplaceFormatting formatting(InplaceSession& session) { return InplaceFormatting(session); }

void selectAll(InplaceSession& session, unsigned) {
  TextEditor& model = *session.model;
  model.setSelectionRange(model.paragraphStartLocation(0), model.lastParagraphEnd(),
                          SelectionNotice::RefreshAndSyncAttributes);
  model.typingState = 1;
  session.notifyObservers(kEverythingChanged);
}

void copy(InplaceSession& session, unsigned) { session.model->copyToClipboard(session.drawingView); }

// The copy comes first: when the clipboard refuses it, neither the text nor the undo stack has
// been touched.
void cut(InplaceSession& session, unsigned) {
  TextEditor& model = *session.model;
  if (!model.copyToClipboard(session.drawingView)) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Cut);
  if (session.numbering) session.numbering->unlinkSelectedParagraphs(false);
  model.deleteSelection();
  const InplaceUndoScope scope(session, InplaceUndoScope::FromStart, true);
  model.commitContents();
}

void paste(InplaceSession& session, unsigned) {
  TextEditor& model = *session.model;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Paste);
  const PasteMode mode =
      session.kind == InplaceSession::SingleLine ? PasteMode::SingleLine : PasteMode::Everything;
  // The undo entry has to exist before the paste changes anything, so it is taken back when there
  // was nothing to paste.
  if (!model.pasteFromClipboard(session.drawingView, mode, session.kind == InplaceSession::Dimension))
    return session.undoStack->takeBack();
  model.commitContents();
  session.notifyObservers(kEverythingChanged);
}

void insertColumnBreak(InplaceSession& session, unsigned) {
  // A break between columns has a meaning only where the text has columns; otherwise the command
  // does nothing, though onCommand still counts it as handled.
  if (session.kind == InplaceSession::Multiline &&
      session.model->mtext()->getColumnType() != KxDbMText::kNoColumns)
    session.keyboard.insertText(kColumnBreak);
}

void insertHardSpace(InplaceSession& session, unsigned) {
  if (session.kind != InplaceSession::SingleLine) session.keyboard.insertText(kHardSpace);
}

// The ids 64457 to 64459 give the indexes 0 to 2. The row in kCommands is what keeps the index in
// range, so both must change together.
void insertSign(InplaceSession& session, unsigned id) {
  constexpr const wchar_t* kSigns[] = {L"%%D", L"%%P", L"%%C"};
  session.keyboard.insertText(kSigns[id - 64457], true);
}

// The ids 64461 to 64477 pick one of 17 characters. Those from 0xE100 to 0xE200 are in Unicode's
// private use area, so they need a font that defines them.
void insertSymbol(InplaceSession& session, unsigned id) {
  constexpr wchar_t kSymbols[] = {0x2248, 0x2220, 0xE100, 0x2104, 0x0394, 0x0278, 0xE101, 0x2261, 0xE200,
                                  0xE102, 0x2260, 0x2126, 0x03A9, 0x214A, 0x2082, 0x00B2, 0x00B3};
  session.keyboard.insertText(std::wstring(1, kSymbols[id - 64461]), true);
}

void setAlignment(InplaceSession& session, unsigned id) {
  TextEditor& model = *session.model;
  // The ids 64523 to 64527 give 1 to 5. The base itself, 64522, belongs to toggleRuler.
  const int alignment = static_cast<int>(id - 64522);
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Alignment);
  model.activeSelectionBase()->setAlignment(alignment);
  model.commitContents();
  session.notifyObservers(kAlignmentChanged | kUndoChanged | kRedoChanged);
}

void setAttachment(InplaceSession& session, unsigned id) {
  // The ids 64528 to 64536 give 1 to 9.
  const int attachment = static_cast<int>(id - 64527);
  KxDbMText& text = *session.model->mtext();
  // Choosing the attachment that the text already has leaves no undo entry.
  if (attachment == text.attachment()) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Alignment);
  text.setAttachmentMovingLocation(attachment);
  session.model->commitContents();
  session.notifyObservers(kAlignmentChanged | kUndoChanged | kRedoChanged);
}

void setSpacing(InplaceSession& session, const TextEditorLineSpacing& spacing) {
  TextEditor& model = *session.model;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::LineSpacing);
  const auto [first, last] = std::minmax(model.anchor().paragraph, model.active().paragraph);
  // Lists are told for each paragraph from the first to the last, both included, so a mere caret
  // still counts as one. The selection gets the same spacing afterwards.
  if (session.numbering)
    for (int p = first; p <= last; ++p) session.numbering->setLineSpacingAcrossLevel(p, spacing);
  model.activeSelectionBase()->setLineSpacing(spacing);
  model.commitContents();
  session.notifyObservers(kAlignmentChanged | kUndoChanged | kRedoChanged);
}
void setLineSpacing(InplaceSession& session, unsigned id) {
  constexpr int kMultiple = 3;
  // The id 64537 gives 2 * 0.5 = 1.0 and 64540 gives 2.5.
  setSpacing(session, {kMultiple, (id - 64535) * 0.5});
}
void clearLineSpacing(InplaceSession& session, unsigned) {
  setSpacing(session, {0, session.model->mtext()->textHeight()});
}

// A change of lists that keeps the selection at its characters.
template <typename Change>
void changeLists(InplaceSession& session, Change apply) {
  // A session without lists is left before anything is pushed or announced.
  if (!session.numbering) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::List);
  {
    // The guard ends with this block, after the commit and before the observers are told, so they
    // find the selection in its place.
    const SelectionOffsetsGuard guard(*session.model);
    apply(*session.numbering);
    session.model->commitContents();
  }
  session.notifyObservers(kListChanged | kUndoChanged | kRedoChanged);
}
void setListType(InplaceSession& session, unsigned id) {
  // The order is that of the ids from 64551: 64554, for instance, has index 3 and so sets type 2,
  // numbers.
  constexpr unsigned kTypes[] = {0, 3, 4, 2, 1};  // none, letters, capitals, numbers, bullets
  changeLists(session, [&](TextEditorNumbering& lists) { lists.setListType(kTypes[id - 64551]); });
}
void restartNumbering(InplaceSession& session, unsigned) {
  changeLists(session, [](TextEditorNumbering& lists) { lists.restartNumbering(); });
}
void continueNumbering(InplaceSession& session, unsigned) {
  changeLists(session, [](TextEditorNumbering& lists) { lists.continueNumbering(); });
}

void toggleRuler(InplaceSession& session, unsigned) {
  // This is an option of the editor and not part of the text, so it needs a redraw but no undo
  // entry.
  session.editor.options.hideRuler = !session.editor.options.hideRuler;
  session.redraw(true);
  session.notifyObservers(kRulerShownChanged);
}

void toggleAutoCaps(InplaceSession& session, unsigned) {
  session.model->autoCaps = !session.model->autoCaps;
  session.notifyObservers(kDisplayModeChanged);
}

void toggleAutolist(InplaceSession& session, unsigned) {
  session.undoStack->push(InplaceUndo::List);
  session.editor.options.autolistDisabled = !session.editor.options.autolistDisabled;
}

// Maps ids to functions; first and last are both included, and a single command has the same id
// twice. A function that serves several ids subtracts a fixed base from its id, so moving a range
// here means changing that base too. Several commands have two ids, such as 60101 and 64576 for
// cut.
constexpr struct Command {
  unsigned first;
  unsigned last;
  void (*run)(InplaceSession& session, unsigned id);
} kCommands[] = {
    {60101, 60101, cut},
    {60102, 60102, copy},
    {60103, 60104, paste},
    {60105, 60105, [](InplaceSession& s, unsigned) { formatting(s).toggleBold(); }},
    {60106, 60106, [](InplaceSession& s, unsigned) { formatting(s).toggleItalic(); }},
    {60107, 60107, [](InplaceSession& s, unsigned) { formatting(s).toggleOverline(); }},
    {60108, 60108, [](InplaceSession& s, unsigned) { formatting(s).toggleUnderline(); }},
    {60109, 60109, [](InplaceSession& s, unsigned) { s.redo(); }},
    {60110, 60110, [](InplaceSession& s, unsigned) { s.undo(); }},
    {60111, 60111, selectAll},
    {60114, 60114, insertColumnBreak},
    {60115, 60115, insertHardSpace},
    {60116, 60116, [](InplaceSession& s, unsigned) { formatting(s).toUpperCase(); }},
    {60117, 60117, [](InplaceSession& s, unsigned) { formatting(s).toLowerCase(); }},
    {60119, 60119, [](InplaceSession& s, unsigned) { formatting(s).removeCharacterFormatting(); }},
    {64450, 64450, insertColumnBreak},
    {64457, 64459, insertSign},
    {64461, 64477, insertSymbol},
    {64478, 64478, insertHardSpace},
    {64498, 64498, [](InplaceSession& s, unsigned) { formatting(s).toUpperCase(); }},
    {64499, 64499, [](InplaceSession& s, unsigned) { formatting(s).toLowerCase(); }},
    {64500, 64500, toggleAutoCaps},
    {64515, 64515, [](InplaceSession& s, unsigned) { formatting(s).removeCharacterFormatting(); }},
    {64516, 64516, [](InplaceSession& s, unsigned) { formatting(s).removeParagraphFormatting(); }},
    {64517, 64517, [](InplaceSession& s, unsigned) { formatting(s).removeAllFormatting(); }},
    {64522, 64522, toggleRuler},
    {64523, 64527, setAlignment},
    {64528, 64536, setAttachment},
    {64537, 64540, setLineSpacing},
    {64542, 64542, clearLineSpacing},
    {64551, 64555, setListType},
    {64556, 64556, restartNumbering},
    {64557, 64557, continueNumbering},
    {64558, 64558, toggleAutolist},
    {64560, 64560, restartNumbering},
    {64561, 64561, continueNumbering},
    {64575, 64575, selectAll},
    {64576, 64576, cut},
    {64577, 64577, copy},
    {64578, 64578, paste},
    {64653, 64653, [](InplaceSession& s, unsigned) { s.undo(); }},
    {64654, 64654, [](InplaceSession& s, unsigned) { s.redo(); }},
};

}  // namespace

// Answers whether the id was one of these commands, not whether it changed anything. Without a
// model there is no edit to act on, and the id is left to others.
bool InplaceSession::onCommand(unsigned id) {
  constexpr unsigned kFinish = 60118;
  if (!model) return false;
  // Finishing ends the edit, so it returns at once and doesn't set the focus to the drawing view
  // as the commands below do.
  if (id == kFinish) {
    finishEdit(kFinishedWithKey, true, true);
    return true;
  }
  for (const Command& command : kCommands) {
    // The search stops at the first row that holds the id, so an overlapping row further down
    // would never run.
    if (id < command.first || id > command.last) continue;
    command.run(*this, id);
    SetFocus(drawingView);
    return true;
  }
  return false;
}
