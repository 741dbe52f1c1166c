/*
 * Copies the selected text for this program and for others, and pastes from either. A copy goes
 * through the conversion window, is taken over by the drawing view, and then gets what the model
 * itself puts there. A paste first tries the text that such a copy left; without it, the clipboard
 * is converted as foreign text. Both ways of pasting end with a spelling check of the whole
 * session.
 */
#include "text/editor/clipboard.h"

#include "access/clipboard_access.h"
#include "access/local_message.h"
#include "kstx/task_dialog.h"
#include "text/editor/foreign_paragraphs.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/paste_window.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "text/editor/undo_scope.h"
#include "win/clipboard_formats.h"
#include "win/dialog.h"

namespace {

// The tick is stored only when the Close button ends the dialog, so a cancelled warning comes
// again at the next copy.
void warnOfColors(InplaceSession& session) {
  CKxUiTaskDialog warning(CWnd::FromHandle(GetActiveWindow()));
  warning.SetWindowTitle(messageText(33001, L"Multiline Text - Copy and Paste"));
  warning.SetMainInstruction(
      messageText(33002, L"If you paste this text into another application, it might be difficult to see. "));
  warning.SetContent(messageText(
      33003, L"The selected text is similar to the background color used by other applications. "));
  warning.SetVerificationCheckboxText(messageText(33004, L"Do not show me this message again"));
  warning.SetCommonButtons(kTaskClose);
  warning.SetOptions(kTaskMayCancel);
  const InplaceDialogScope dialog(session);
  if (warning.DoModal() == IDCLOSE)
    session.editor.options.promptCopy = !warning.GetVerificationCheckboxState();
}

// The window of the conversion goes with the edit. Only what belongs to one that stays is known as this
// program's own later.
bool takeOverClipboard(const InplaceSession& session) {
  // Both formats must be read before EmptyClipboard, which frees the data and makes the window
  // that opened the clipboard its owner. A format that wasn't there is left out, while a failed
  // write makes the whole copy fail.
  const ClipboardAccess clipboard(session.drawingView);
  if (!clipboard) return false;
  const UINT formats[] = {RegisterClipboardFormatW(CF_RTF), CF_UNICODETEXT};
  std::vector<BYTE> contents[std::size(formats)];
  for (std::size_t i = 0; i < std::size(formats); ++i)
    contents[i] = clipboard.read(formats[i]).value_or(std::vector<BYTE>());
  EmptyClipboard();
  for (std::size_t i = 0; i < std::size(formats); ++i)
    if (!contents[i].empty() && !clipboard.write(formats[i], contents[i])) return false;
  return true;
}

// An empty answer means no rich text, or a clipboard that couldn't be opened;
// insertForeignClipboard then lets lists go on instead of taking them as written.
std::string richSourceOnClipboard(const InplaceSession& session) {
  const ClipboardAccess clipboard(session.drawingView);
  return clipboard ? clipboard.readText(RegisterClipboardFormatW(CF_RTF)).value_or("") : "";
}

bool isClipboardOurs(const InplaceSession& session) {
  const ClipboardAccess clipboard(session.drawingView);
  return clipboard && clipboard.isOwnedHere();
}

void insertCopiedText(InplaceSession& session, PastedText text, PasteMode mode) {
  TextEditor& model = *session.model;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Paste);
  // Must come before the deletion, while the selection still tells which paragraphs are concerned.
  if (session.numbering) session.numbering->unlinkSelectedParagraphs(session.isWholeTextSelected());
  model.deleteSelection();
  // The scope starts after the old selection is gone and ends after commitContents, so it spans
  // just the insertion.
  const InplaceUndoScope scope(session, InplaceUndoScope::FromEnd, true);
  model.insertPastedText(text, mode);
  model.commitContents();
}

void insertForeignClipboard(InplaceSession& session, PasteMode mode) {
  TextEditor& model = *session.model;
  const std::string source = richSourceOnClipboard(session);
  // In multiline text, any mode but Everything drops the look, and fields are then not read as
  // such. Other kinds of text read them in every mode.
  const bool keepsLook = mode == PasteMode::Everything || !session.isMultilineKind();
  // References to objects are accepted only while this program owns the clipboard, which is what
  // takeOverClipboard arranges for a copy.
  const ForeignTextUse use{
      .mode = mode, .readsFields = keepsLook, .mayNameObjects = isClipboardOurs(session)};
  PastedText text =
      toPastedText(model, session.pasteWindow().readClipboard(model, lookAtSelection(session), source), use);
  insertForeignText(session, std::move(text), InplaceUndo::Paste,
                    source.empty() ? ForeignLists::GoOn : ForeignLists::AsWritten);
}

}  // namespace

bool hasClipboardText(const InplaceSession& session) {
  // Windows offers CF_TEXT also when a program has put only Unicode text there, so one format is
  // enough to ask for.
  const ClipboardAccess clipboard(session.drawingView);
  return clipboard && IsClipboardFormatAvailable(CF_TEXT);
}

bool copySelection(InplaceSession& session) {
  TextEditor& model = *session.model;
  if (model.isSelectionEmpty()) return false;
  if (session.editor.options.promptCopy && session.isMultilineKind()) warnOfColors(session);
  // The order matters: takeOverClipboard empties the clipboard and restores two formats, so the
  // model's own copy has to come last. The first step that fails ends the chain, and the user is
  // told.
  const bool isCopied = session.pasteWindow().copySelection(model, model.measurementText) &&
                        takeOverClipboard(session) && model.copyToClipboard(session.drawingView);
  if (!isCopied) tellNothingCopied();
  return isCopied;
}

// Everything is read before anything goes: a clipboard that has nothing costs no text.
void pasteText(InplaceSession& session, PasteMode mode) {
  if (!hasClipboardText(session)) return;
  TextEditor& model = *session.model;
  const bool isDimension = session.kind == InplaceSession::Dimension;
  // The text is read only after the anchor is at the start of the selection, and nothing is
  // deleted until the reading has succeeded.
  putAnchorAtSelectionStart(model);
  if (auto text = readCopiedText(model, session.drawingView, mode, isDimension)) {
    // Copied text that turns out empty leaves the selection alone, and isn't tried again as
    // foreign text.
    if (!text->isEmpty()) insertCopiedText(session, std::move(*text), mode);
  } else {
    insertForeignClipboard(session, mode);
  }
  checkAllSpelling(session);
}
