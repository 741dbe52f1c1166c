/*
 * Checks, picks and reads the drawing files that take part in a comparison. Validation may
 * complete a path in place and tells the user what is wrong with it. Reading loads a file into a
 * database of its own and sorts the entities of its model space into ids to compare and a count,
 * by kind, of the rest. The functions keep no state between calls, but a flag of the host services
 * is set while a file is read.
 */
#include "maintenance/comparison/drawing_files.h"

#include <algorithm>

#include "access/local_message.h"
#include "afx/file.h"
#include "kstx/message_box.h"
#include "kstx/nav_dialog.h"
#include "kxcore/app_services.h"
#include "kxcore/files.h"
#include "kxcore/paths.h"
#include "kxdb/arc.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/ellipse.h"
#include "kxdb/point.h"
#include "kxdb/polyline.h"
#include "strings/format.h"
#include "win/dialog.h"

namespace {

// The extension is given with its dot, and case doesn't matter: plan.DXF matches .dxf.
bool hasExtension(const KxString& path, const wchar_t* extension) {
  return text::equalNoCase(kxutPathFindExtension(path).view(), extension);
}

bool isFolder(const KxString& path) { return kxutPathExists(path); }

// Up to the last separator; the whole name without one.
KxString folderOf(const KxString& path) { return path.view().substr(0, path.view().rfind(L'\\')); }

// Answers false so that a failed check can report and return in one statement.
bool refuse(std::uint32_t id, const wchar_t* text, const KxString& path) {
  KxUiMessageBox(text::format(L"%s\n%s", messageText(id, text), path).c_str(), nullptr, MB_ICONEXCLAMATION);
  return false;
}

// Opening the file for writing shows whether another session holds it, before the user is asked.
// It is closed at once, so that this handle doesn't block the later write. A path that ends in a
// separator can't be opened either and gets a message of its own.
bool mayReplace(const KxString& path) {
  CFile file;
  if (file.Open(path, CFile::modeReadWrite | CFile::shareDenyWrite)) {
    file.Close();
    const KxString question = messageText(45084, L"%s is already exists.\nIf replace it?");
    return KxUiMessageBox(text::format(question.view(), path).c_str(), nullptr, MB_YESNO | MB_ICONQUESTION) ==
           IDYES;
  }
  const KxString isOpen = messageText(45092,
                                      L"%s exists and is open\nfor editing in another session or by another "
                                      L"user\nand cannot be replaced.");
  const KxString why = path.view().ends_with(L'\\')
                           ? messageText(45097, L"The output file name or full path is not specified.")
                           : KxString(text::format(isOpen.view(), path));
  KxUiMessageBox(why, nullptr, 0);
  return false;
}

// Turns \jobs\a.dwg into C:\jobs\a.dwg when the working directory is C:\work. A path whose folder
// is found stays as it is, which keeps a reachable network path, with its two leading separators,
// whole.
void addDrive(KxString& path) {
  KxString current;
  if (isFolder(folderOf(path)) || path.length() < 3 || !path.view().starts_with(L'\\')) return;
  if (GetCurntWorkingDirectory(current))
    path = std::wstring(current.view().substr(0, current.view().find(L'\\'))) + std::wstring(path.view());
}

// Scoped, so that the flag is cleared on the early return of a failed read too. Does nothing when
// the host services are of another class, as the cast then gives null.
class ReadingAside {
 public:
  ReadingAside() : services_(dynamic_cast<KxDbHostAppServices*>(kxdbHostApplicationServices())) {
    if (services_) services_->setReadsAside(true);
  }
  ~ReadingAside() {
    if (services_) services_->setReadsAside(false);
  }
  ReadingAside(const ReadingAside&) = delete;
  ReadingAside& operator=(const ReadingAside&) = delete;

 private:
  KxDbHostAppServices* services_;
};

}  // namespace

// The ids put into objects belong to the returned database, so the caller has to keep it for as
// long as they are used.
std::unique_ptr<KxDbDatabase> readComparisonDrawing(const KxString& path, ComparedObjects& objects) {
  const KxRxClass* const compared[] = {KxDbPoint::desc(),  KxDbLine::desc(),    KxDbArc::desc(),
                                       KxDbCircle::desc(), KxDbEllipse::desc(), KxDbPolyline::desc()};
  const ReadingAside reading;
  auto drawing = std::make_unique<KxDbDatabase>(false);
  const bool isRead =
      (hasExtension(path, L".dxf") ? drawing->dxfIn(path) : drawing->readDwgFile(path)) == Kstx::eOk;
  if (!isRead) return nullptr;
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing->modelSpaceId());
  if (!space) return drawing;
  for (const KxDbObjectId& id : space->entityIds()) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (!entity) continue;
    // An exact match of the class: an entity of a class derived from one in the list is counted as
    // left out.
    if (std::find(std::begin(compared), std::end(compared), entity->isA()) != std::end(compared))
      objects.ids.append(id);
    else
      ++objects.leftOut[entity->isA()->dxfName()];
  }
  return drawing;
}

bool validateDrawingPath(KxString& path, bool forOutput) {
  addDrive(path);
  if (!forOutput && !kxutPathExists(path) && kxutPathExists(path + L".dwg")) path += L".dwg";
  // Taken after the last change to path, which would leave the view dangling.
  const std::wstring_view name = path.view();
  if (name.find_first_of(L"/|<>?;*") != std::wstring_view::npos)
    return refuse(45081, L"The filename contains invalid characters.", path);
  // A colon may stand at index 1, behind the drive letter. One at index 0, or from index 2 on, is
  // refused.
  const bool isWhole = name.find(L'\\') != std::wstring_view::npos && !name.starts_with(L':') &&
                       name.find(L':', 2) == std::wstring_view::npos;
  if (!isWhole) return refuse(45082, L"A path to the file must be specified.", path);
  const bool isThere = kxutPathExists(path);
  if (!isFolder(folderOf(path)) || (!forOutput && !isThere))
    return refuse(45083, L"The system cannot find the specified path.", path);
  // The question about replacing comes last, when no other check can refuse the name any more.
  return !forOutput || !isThere || mayReplace(path);
}

KxString browseForDrawingFile(const KxString& current, bool forOutput) {
  CNavDataArray files;
  CNavFilter drawings(L"*.dwg"), exchange(L"*.dxf");
  drawings.SetDescription(messageText(45085, L"Drawing"));
  exchange.SetDescription(L"DXF");
  const CNavFilterArray filters{drawings, exchange};
  CKxUiNavDialog dialog(files, filters);
  const bool isDrawing = hasExtension(current, L".dwg") || hasExtension(current, L".dxf");
  const std::size_t separator = current.view().rfind(L'\\');
  const KxString folder =
      separator == std::wstring_view::npos ? KxString() : KxString(current.view().substr(0, separator + 1));
  dialog.SetCreatingFile(forOutput);
  dialog.SetReadOnlyHidden(true);
  dialog.SetDefaultExtension(L"*.dwg");
  // For an output validateDrawingPath asks this, and the user would have to answer twice.
  dialog.SetConfirmReplace(false);
  dialog.SetInitialFileName(isDrawing || current.isEmpty() ? current : current + L".dwg");
  dialog.SetFilterIndex(0);
  dialog.SetDefaultInitialFolder(folder);
  dialog.SetDialogCaption(messageText(45086, L"Browse for Drawing File"));
  return dialog.DoModal() == IDOK && files.length() == 1 ? files[0].GetText() : KxString();
}

KxString withDrawingExtension(const KxString& path) {
  // A path without a file name stays as it is, so that validation can still notice it. Otherwise
  // plan.v2 becomes plan.v2.dwg, and plan.dxf loses its last 4 characters and becomes plan.dwg.
  if (path.view().ends_with(L'\\') || hasExtension(path, L".dwg")) return path;
  if (!hasExtension(path, L".dxf")) return path + L".dwg";
  return KxString(path.view().substr(0, path.view().size() - 4)) + L".dwg";
}
