/*
 * Opens, imports and recovers drawings, and explains to the user why one can't be read. The ways
 * in end either in openNamedDocument, where the drawing keeps its file, or in
 * newDocumentFromTemplate and recover, where it has none. Each reads a database first, hands it to
 * add() only when that worked, and then evaluates fields and reports what is odd about it. A
 * failure is told where it is found, so callers get eUserCancelled for it, the same as for a
 * dialog that was closed.
 */
#include "host/files/opening.h"

#include "host/files/file_choice.h"
#include "host/files/recovery.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/scripts.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/lost_results.h"
#include "host/kxdb/file/damaged_drawing.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/new_layers.h"
#include "host/kxdb/references/chosen_files.h"
#include "host/kxdb/references/measured_files.h"
#include "host/kxdb/references/shown_drawings.h"
#include "kxcore/print.h"
#include "kxdb/field.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/file_names.h"

namespace {

// Null when it is worth a try.
const wchar_t* reasonNotRecovered(std::string_view contents) {
  if (contents.empty()) return L"It is empty.";
  const bool isOwn = contents.find("KxDb") != contents.npos;  // as the names of all classes begin
  return isOwn ? nullptr : L"It holds no drawing of this program. Those of other programs aren't read.";
}

const wchar_t* reasonNotOpened(const std::wstring& path, Kstx::ErrorStatus status) {
  switch (status) {
    case Kstx::eFileNotFound:
      return L"There is no such file.";
    case Kstx::eFileAccess:
      return L"The file can't be read.";
    case Kstx::eFileVersion:
      return L"It was saved by a later version.";
    default:
      break;
  }
  // The remaining statuses don't say what is wrong, so the contents are read once more. RECOVER is
  // suggested only for a file that recover() wouldn't turn down for the same reasons.
  std::string contents;
  Machine::current().files.read(path, contents);
  const wchar_t* reason = reasonNotRecovered(contents);
  return reason ? reason : L"The file is damaged. RECOVER reads what is left of it.";
}

void sayUnreadable(const std::wstring& path, const wchar_t* why) {
  kxedAlert(text::format(L"%s can't be opened. %s", path, why).c_str());
  // Input that was typed ahead was meant for the drawing that didn't open, and would otherwise go
  // to another one.
  stopTyping(GoesOn::WithTheCommand, Failure::OfDrawing);
}

}  // namespace

void refuseToOpen(const std::wstring& path, Kstx::ErrorStatus status) {
  sayUnreadable(path, reasonNotOpened(path, status));
}

namespace {

// The drawing in a file; none when it can't be read, which the user is told.
std::unique_ptr<KxDbDatabase> read(const std::wstring& path) {
  // The database belongs to this function until it is returned, so a failed reading leaves nothing
  // behind.
  auto database = std::make_unique<KxDbDatabase>(false);
  const Kstx::ErrorStatus status = database->readDwgFile(path);
  if (status == Kstx::eOk) {
    noteLostResults(*database);
    return database;
  }
  refuseToOpen(path, status);
  return nullptr;
}

std::wstring namesOf(const std::vector<std::wstring>& lost) {
  constexpr std::size_t kNamed = 20;
  std::wstring names;
  // Of 23 names the first 20 are written out, followed by "and 3 more".
  for (std::size_t i = 0; i < std::min(lost.size(), kNamed); ++i) names += (i ? L", " : L"") + lost[i];
  if (lost.size() > kNamed) names += text::format(L" and %d more", static_cast<int>(lost.size() - kNamed));
  return names;
}

}  // namespace

void tellOfReset(const KxDbDatabase& drawing) {
  const std::vector<std::wstring>& mended = drawing.state().mended;
  if (!mended.empty()) kxutComplain(L"Reset, since their numbers were none: %s.\n", namesOf(mended));
}

Kstx::ErrorStatus Documents::newDocument() {
  create();
  return Kstx::eOk;
}

Kstx::ErrorStatus Documents::newDocumentFromTemplate(const wchar_t* path) {
  auto database = read(path);
  if (!database) return Kstx::eUserCancelled;
  // Without this the new drawing would still carry the name of the template, or of the imported
  // file, as its own.
  database->state().fileName.clear();
  // The database is moved away here, so what follows has to reach it through the document.
  const Document& document = add(newName(), std::move(database));
  vrdbEvaluateFields(document.database.get(), kAtOpening, false);
  tellOfReset(*document.database);
  return Kstx::eOk;
}

Kstx::ErrorStatus Documents::openDocument() {
  FileQuestion question{.caption = L"Open drawing", .extension = L".dwg"};
  const auto path = chooseFile(question);
  return path ? open(*path, question.readOnly) : Kstx::eUserCancelled;
}

// What is imported becomes a drawing without a file.
Kstx::ErrorStatus Documents::openByMode(int mode, const wchar_t* initialName) {
  const bool recovers = mode == KxAp::kRecover;
  FileQuestion question{.caption = recovers ? L"Recover drawing" : L"Open DXF file",
                        .extension = recovers ? L".dwg" : L".dxf",
                        .otherExtension = recovers ? L".dxf" : nullptr,
                        .offered = initialName};
  const auto path = chooseFile(question);
  if (!path) return Kstx::eUserCancelled;
  return recovers ? recover(*path, question.readOnly) : newDocumentFromTemplate(path->c_str());
}

// What is recovered becomes a drawing without a file too, so that the damaged one stays until the user
// replaces it.
Kstx::ErrorStatus Documents::recover(const std::wstring& path, bool readOnly) {
  std::string text;
  const bool isRead = Host::current().machine.files.read(path, text) == FileStatus::Ok;
  // A file that couldn't be read gets no reason here. It goes on to the ordinary opening below,
  // which finds the failure again and words it by its status.
  if (const wchar_t* reason = isRead ? reasonNotRecovered(text) : nullptr; reason) {
    sayUnreadable(path, reason);
    return Kstx::eUserCancelled;
  }
  // Loads the text on trial into a database that is thrown away. Only eBadDwgFile leads on to
  // recovery: a sound file, or one with another failure, is opened in the ordinary way and read
  // anew.
  if (KxDbDatabase whole(false); !isRead || loadDrawing(whole, text) != Kstx::eBadDwgFile)
    return text::hasExtension(path, L".dxf") ? newDocumentFromTemplate(path.c_str()) : open(path, readOnly);
  RecoveredDrawing recovered = recoverDrawing(std::move(text));
  if (!recovered.drawing) {
    sayUnreadable(path, L"Nothing in it can be recovered.");
    return Kstx::eUserCancelled;
  }
  // The file's name is there only while followFolder works, and is cleared right after it. Left in
  // place, it would make the damaged file the drawing's own.
  recovered.drawing->state().fileName = Machine::current().files.fullName(path);
  followFolder(*recovered.drawing, takeNotedFolder(*recovered.drawing));
  recovered.drawing->state().fileName.clear();
  // Nothing of the recovered drawing is in a file yet, so it starts out as changed.
  kxdbSetDbmod(recovered.drawing.get(), 1);
  noteLostResults(*recovered.drawing);
  const Document& document = add(newName(), std::move(recovered.drawing));
  vrdbEvaluateFields(document.database.get(), kAtOpening, false);
  kxutPrintf(L"%s is damaged. What could be read of it is in %s.\n", path, document.name);
  tellOfLaterSaving(path);
  if (recovered.isDoubtful)
    kxutComplain(
        L"Its check sum doesn't fit: numbers and texts may be wrong, also in objects that look sound.\n");
  // The lists in recovered are still valid: only its drawing was moved into the document.
  if (!recovered.lost.empty()) kxutComplain(L"Lost or reset: %s.\n", namesOf(recovered.lost));
  if (recovered.missing > 0) kxutComplain(L"Missing altogether: %d objects.\n", recovered.missing);
  return Kstx::eOk;
}

// What only stands in for another drawing is there to be looked at.
Kstx::ErrorStatus Documents::openDocumentFile(const wchar_t* path) {
  const Document* shownIn = current();
  // With no current drawing there is none that could await another file, and the path opens
  // normally.
  const KxString awaited =
      shownIn ? awaitedInPlaceOf(*shownIn->database, Machine::current().files.fullName(path)) : KxString();
  if (!awaited.isEmpty())
    kxutComplain(L"%s isn't there. %s only stands in for it, and opens read-only.\n", awaited, path);
  return open(path, !awaited.isEmpty());
}

Kstx::ErrorStatus Documents::open(const std::wstring& path, bool readOnly) {
  // The full name is compared, so a relative path also finds the drawing that is open already.
  // That one is brought to the front, and no second document is made of the same file.
  Document* already = findFile(Machine::current().files.fullName(path));
  if (!already) return openNamedDocument(path.c_str(), 0, readOnly, false);
  activate(already);
  kxutPrintf(already->isModified() ? L"%s is open already, with changes that aren't saved.\n"
                                   : L"%s is open already, and has no unsaved changes.\n",
             already->name);
  return Kstx::eOk;
}

Kstx::ErrorStatus Documents::openNamedDocument(const wchar_t* path, int, bool readOnly, bool) {
  // The user has been told of a failure by now, and no document exists yet that would have to be
  // taken back.
  auto database = read(path);
  if (!database) return Kstx::eUserCancelled;
  const std::wstring name(database->getFilename().view());
  Document& document = add(name, std::move(database));
  // A write-protected file makes the document read-only even when the caller didn't ask for it.
  document.readOnly = readOnly || Machine::current().files.isReadOnly(name);
  tellOfLaterSaving(name);
  vrdbEvaluateFields(document.database.get(), kAtOpening, false);
  tellOfMissingFiles(*document.database);
  tellOfMissedFiles(*document.database);
  tellOfReset(*document.database);
  followFilesUnnoticed(*document.database);
  tellOfNewLayers(document.database.get(), LayerOccasion::Opening);
  return Kstx::eOk;
}
