/*
 * Brings in a DXF file in one of two ways. Called outside Lisp, it lets the document manager open
 * the file as a drawing. Under Lisp it asks for a name on the command line, finds the file, reads
 * it into a temporary database and inserts that into the current drawing. An empty path from any
 * step means stop.
 */
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/database.h"
#include "session/documents.h"

namespace {

// Empty when the user gave up.
KxString askForName() {
  constexpr int kLongestName = 2047;
  const KxString message = messageText(43005, L"Enter name of drawing file to open<.>");
  // Trims the tail of the message, because a translation may already end in a default or a colon.
  // "open<.>" becomes "open", and the format below makes it "open<.>:". The view points into
  // message, which must stay alive until then.
  const std::wstring_view question = message.view().substr(0, message.view().find_last_not_of(L"<.>:") + 1);
  KxString prompt;
  prompt.format(L"%s<%s>:", question, L".");
  for (;;) {
    KxString typed;
    const int status = kxedGetString(1, prompt, typed);
    // Enter alone repeats the question silently, an empty string does so with a message.
    // Cancelling or an overlong name ends the loop with an empty result.
    if (status == RTNONE) continue;
    if (status != RTNORM || typed.length() > kLongestName) return {};
    if (!typed.isEmpty()) return typed;
    kxutPrintf(messageText(43008, L"Name cannot be null\n"));
  }
}

std::wstring_view withoutQuotes(std::wstring_view name) {
  // Takes off one pair at most, and a lone quote stays because the size must be at least 2. The
  // result is a view into the argument, so it is good only as long as that text lives.
  const bool isQuoted = name.size() >= 2 && name.front() == L'"' && name.back() == L'"';
  return isQuoted ? name.substr(1, name.size() - 2) : name;
}

void sayNotFound() {
  KxUiMessageBox(
      messageText(43007, L"Cannot find the specified drawing file.\nPlease verify that the file exists."),
      nullptr, 0);
}

// The file that the user names; empty when there is none, which he is told.
KxString findDxfFile() {
  constexpr int kLongestPath = 256;
  KxString name = withoutQuotes(askForName().view());
  // An empty name was already dealt with while asking, and "~" is dropped without a message.
  if (name.isEmpty() || name == L"~") return {};
  if (name == L"." || name == L"..") {
    sayNotFound();
    return {};
  }
  // The extension comes before the length test, since it can make the name longer: "plan" turns
  // into "plan.dxf".
  kxutPathRenameExtension(name, L".dxf");
  if (name.length() > kLongestPath || name.view().find_first_of(L"*?\"<>|") != std::wstring_view::npos) {
    KxUiMessageBox(messageText(43006, L"Invalid file name."), nullptr, 0);
    return {};
  }
  wchar_t found[260];
  if (findFileBuf260(name, found) == RTNORM) return found;
  sayNotFound();
  return {};
}

void insertInto(KxDbDatabase& drawing, const KxString& path) {
  KxDbDatabase read(false, true);
  // The file goes into a database of its own first, so one that cannot be read leaves the drawing
  // untouched.
  if (read.dxfIn(path) != Kstx::eOk) return;
  KxGeMatrix3d fromUcs;
  if (kxdbUcsMatrix(fromUcs, &read)) drawing.insert(fromUcs, &read, true);
}

}  // namespace

void cmdDxfin() {
  KxApDocManager* documents = vrDocumentServices();
  // Outside Lisp the manager does the asking, hence the empty name.
  if (!isLispActive()) {
    if (documents) documents->openByMode(KxAp::kDxfIn, L"");
    return;
  }
  const KxString path = findDxfFile();
  KxApDocument* document = documents && !path.isEmpty() ? documents->currentDocument() : nullptr;
  if (document && document->documentDatabase()) insertInto(*document->documentDatabase(), path);
}
