#include "access/local_message.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/file_dialog.h"
#include "kxcore/paths.h"
#include "kxcore/text_file.h"
#include "text/editor/commands/commands.h"
#include "text/editor/foreign_paragraphs.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/paste_window.h"
#include "text/editor/plain_text.h"
#include "text/editor/session.h"
#include "win/dialog.h"

namespace {

std::optional<KxString> chooseFile(InplaceSession& session) {
  const InplaceDialogScope dialog(session);
  KxResBuf* chosen = nullptr;
  const int answer = kxedGetFileNavDialog(messageText(33300, L"选择文件"), L"",
                                          session.editor.options.importsRichText ? L"rtf;txt" : L"txt;rtf",
                                          L"MTextInsertText", 0, &chosen);
  const KxString path = answer == RTNORM && chosen ? KxString(chosen->text) : KxString();
  kxutRelRb(chosen);
  return answer == RTNORM ? std::optional(path) : std::nullopt;
}

void reportFailure(InplaceSession& session) {
  const InplaceDialogScope dialog(session);
  KxUiMessageBox(messageText(33301,
                             L"Unexpected exception encountered while inserting text."
                             L"Contact technical support."),
                 nullptr, MB_OK | MB_ICONERROR);
}

std::optional<ForeignText> readPlainFile(InplaceSession& session, const KxString& path) {
  KxString text;
  if (!kxutReadText(path, text)) return {};
  TextEditor& model = *session.model;
  model.cursor().insertionAttributes = lookAtSelection(session);
  return plainText(model, model.autoCaps ? text::upper(text.view()) : text.view());
}

}  // namespace

void InplaceCommands::importText(InplaceSession& session, unsigned) {
  const std::optional<KxString> path = chooseFile(session);
  if (!path) return;
  const KxString extension = kxutPathFindExtension(*path);
  const bool isRich = extension.compareNoCase(L".rtf") == 0;
  if (!isRich && extension.compareNoCase(L".txt") != 0) return;
  session.editor.options.importsRichText = isRich;
  TextEditor& model = *session.model;
  putAnchorAtSelectionStart(model);
  std::optional<ForeignText> text =
      isRich ? session.pasteWindow().importFile(*path, model, lookAtSelection(session))
             : readPlainFile(session, *path);
  if (!text) return reportFailure(session);
  const PasteMode mode = session.isMultilineKind() ? PasteMode::Everything : PasteMode::SingleLine;
  insertForeignText(session, toPastedText(model, std::move(*text), {.mode = mode}), InplaceUndo::InputMethod,
                    isRich ? ForeignLists::AsWritten : ForeignLists::GoOn);
}
