/*
 * Ties macro code to the place where it is kept, either a file or a drawing, and writes it there.
 * The code's changed callback carries the difference: for a file it marks the project as changed,
 * for a drawing it stores the text in the database. Saving runs from save or saveChanges through
 * write, which repeats replace until the file holds what the user knows or has agreed to lose.
 */
#include "host/vba/project.h"

#include "host/files/file_choice.h"
#include "host/files/kept_drawing.h"
#include "host/files/recovery.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/vba/code_objects.h"
#include "host/vba/manager.h"
#include "kxcore/print.h"
#include "platform/machine/call_log.h"
#include "platform/machine/file_turn.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/text_encoding.h"

CVrVBAProject::~CVrVBAProject() = default;

MacroProject::MacroProject(std::wstring projectName, std::shared_ptr<MacroCode> macros)
    : ownName(std::move(projectName)), code(std::move(macros)) {
  // The callback holds this object's address, so the destructor must detach it: the code is shared
  // and may live longer.
  code->changed = [this] { isChanged = true; };
}

MacroProject::~MacroProject() { code->changed = nullptr; }

void MacroProject::embedIn(Document& document) {
  // The drawing is set before noteChange, as the new callback reads it.
  drawing = &document;
  file.clear();
  isChanged = false;
  code->changed = [this] { setStoredMacros(*drawing->database, toText(*code)); };
  code->noteChange();
}

HRESULT MacroProject::save(int) {
  Host& host = Host::current();
  // What is offered is the origin if there is one, else the project's file, else its name: Tools
  // becomes Tools.vbi.
  const std::wstring origin = originOfLeftDrawing(file);
  FileQuestion question{.caption = L"Save macros",
                        .extension = L".vbi",
                        .offered = !origin.empty() ? origin
                                   : file.empty()  ? ownName + L".vbi"
                                                   : file,
                        .saves = true};
  const auto chosen = chooseFile(question);
  if (!chosen || host.machine.calls.answer(L"CVrVBAProject.save", S_OK) != S_OK) return E_FAIL;
  // Two projects on one file would overwrite each other.
  const MacroProject* other = host.vba.findFile(*chosen);
  if (other && other != this) {
    kxedAlert(text::format(L"%s was not saved. Other macros are loaded from this file.", *chosen).c_str());
    return E_FAIL;
  }
  return write(*chosen, host.machine.files.isSame(*chosen, file) ? fileSum : question.replaced);
}

HRESULT MacroProject::saveChanges() {
  return file.empty() || !originOfLeftDrawing(file).empty() ? save(0) : write(file, fileSum);
}

bool MacroProject::copyTo(const std::wstring& path) const {
  // The project's own state stays as it is, so a copy doesn't count as saving.
  const auto changed = changedText(contents, toText(*code));
  return changed && Host::current().machine.files.replace(path, *changed) == FileStatus::Ok;
}

// No question is asked while others wait for the file.
MacroProject::Replaced MacroProject::replace(const std::wstring& path, std::optional<std::size_t>& known) {
  Files& files = Host::current().machine.files;
  const FileTurn turn(files.real(path));
  const auto there = files.sum(path);
  // The exchange remembers the sum just seen. With 5 known and 9 found, the user is asked; on the
  // next round 9 is known and the file is replaced, unless it changed again meanwhile. A missing
  // file raises no question.
  if (there && there != std::exchange(known, there)) return Replaced::HoldsOthers;
  if (!turn.isOurs() || !copyTo(path)) return Replaced::No;
  // Summed while the turn is still held, so that it describes what was written here.
  fileSum = files.sum(path).value_or(0);
  return Replaced::Yes;
}

HRESULT MacroProject::write(const std::wstring& path, std::optional<std::size_t> known) {
  Replaced replaced;
  while ((replaced = replace(path, known)) == Replaced::HoldsOthers)
    if (!confirmUnforeseen(text::format(
            L"%s was changed by somebody else since you opened it. Do you want to replace it?", path)))
      return E_FAIL;
  if (replaced == Replaced::No) {
    kxedAlert(text::format(L"%s was not saved. It can't be written.", path).c_str());
    return E_FAIL;
  }
  // An embedded project stays with its drawing and takes on no file.
  if (!drawing) {
    Files& files = Host::current().machine.files;
    const std::wstring before = std::exchange(file, files.fullName(path));
    for (const LeftDrawing& left : leftDrawings())
      if (files.isSame(left.path, before) && before != file) removeLeftDrawing(left);
  }
  isChanged = false;
  return S_OK;
}

// It is always where its file or its drawing is.
HRESULT MacroProject::setLocation(LPCWSTR) { return S_OK; }

HRESULT MacroProject::location(KxString& location) const {
  if (drawing)
    location = *drawing->documentName() ? drawing->documentName() : drawing->documentTitle();
  else
    location = place();
  return S_OK;
}

HRESULT MacroProject::name(KxString& name) const {
  name = ownName;
  return S_OK;
}

HRESULT MacroProject::codeProject(IVbaProject** project) {
  *project = newCodeObject(code);
  return S_OK;
}

// Moves nothing; it only confirms the drawing that the project is in already, or null when it is
// in none.
HRESULT MacroProject::setDocument(KxApDocument* document) { return document == drawing ? S_OK : E_FAIL; }

HRESULT MacroProject::document(KxApDocument** document) const {
  *document = drawing;
  return drawing ? S_OK : E_FAIL;
}
