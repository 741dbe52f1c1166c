/*
 * Creates new multiline texts, with the in-place editor or wholly on the command line. Both ways
 * fill one CMtextCmd: promptFrame settles the plane, the corners and the options, createMText
 * builds the text from them, and append adds it to the drawing. The defaults are stored only once
 * the text has been added, so a cancelled command leaves them alone.
 */
#include "text/commands/mtext_command.h"

#include "access/last_text.h"
#include "access/local_message.h"
#include "access/user_plane.h"
#include "access/variables.h"
#include "kxbase/status.h"
#include "kxcore/menu_macro.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/text_editing.h"
#include "text/commands/mtext_jigs.h"
#include "text/commands/mtext_record.h"
#include "text/editor/inplace_editor.h"
#include "text/model/text_banners.h"
#include "text/model/text_use.h"

namespace {

constexpr int kByLisp = 32;  // of CMDACTIVE

bool isSeenWithoutHeight(const CMtextCmd& record, const KxDbMText& text) {
  // The record holds the answers to the prompts, the text what came out of the editor. Both must
  // qualify, so columns that were set up in the editor keep their height.
  const bool growsByItself = record.columnType == KxDbMText::kNoColumns ||
                             (record.columnType == KxDbMText::kDynamicColumns && !record.columnAutoHeight);
  const bool isOneColumn =
      text.getColumnType() == KxDbMText::kNoColumns ||
      (text.getColumnType() == KxDbMText::kDynamicColumns && !text.getColumnAutoHeight());
  return growsByItself && isOneColumn;
}

void append(const CMtextCmd& record, std::unique_ptr<KxDbMText> text) {
  // Read beforehand, because the text is moved away in the next call.
  const KxDbObjectId style = text->textStyle();
  if (!addText(std::move(text), style).isNull()) record.storeDefaults();
}

void runOnCommandLine(CMtextCmd& record) {
  if (record.promptFrame() && record.promptContents()) append(record, record.createMText(false));
}

void runInteractive(CMtextCmd& record) {
  if (!record.promptFrame()) return;
  std::unique_ptr<KxDbMText> text = record.createMText(true);
  KxEdInplaceTextEditor::instance().setUserData(kNewText);
  kxutPrintf(L"\n");
  kxedEditMTextInteractive(text.get(), true, true);
  KxString typed;
  text->text(typed);
  // An empty text is not added, but the height chosen at the prompts is still remembered.
  if (typed.isEmpty()) {
    record.lastHeight = record.height;
    return;
  }
  record.lastHeight = text->textHeight();
  if (isSeenWithoutHeight(record, *text)) text->setHeight(0);
  append(record, std::move(text));
}

}  // namespace

bool CMtextCmd::promptFrame() {
  tellOfTextStyle();
  showMTextBanner();
  // The order matters: placing the first corner needs the normal, and the frame jig copies the
  // location when it is constructed.
  normal = userNormal();
  if (KxEdInplaceTextEditor::instance().placeMText(nullptr, normal, location) != 0) return false;
  if (!CMtextFrameJig(*this).dragFrame()) return false;
  kxutPrintf(L"\n");
  return true;
}

bool CMtextCmd::promptContents() {
  // While LISP runs the command a blank ends the answer, as is usual for its input; otherwise
  // blanks belong to the text.
  const bool takesBlanks = !(integerVariable(L"CMDACTIVE").value_or(0) & kByLisp);
  const KxString prompt = messageText(45000, L"\nMText: ");
  for (;;) {
    KxString line;
    const int status = kxedGetString(takesBlanks, prompt, line);
    // Enter or an empty line finishes the text; a cancel answers false, and then nothing is added.
    if (status == RTNONE || (status == RTNORM && line.isEmpty())) return true;
    if (status != RTNORM) return false;
    // The break goes in front of a further line, so two lines have one break between them and none
    // at the end.
    if (!contents.isEmpty()) contents += KxDbMText::paragraphBreak;
    contents += line.view();
  }
}

void cmdMtextCommandLine() {
  CMtextCmd record;
  runOnCommandLine(record);
}

void cmdMtext() {
  CMtextCmd record;
  kxedIsDialogInteractive() ? runInteractive(record) : runOnCommandLine(record);
}
