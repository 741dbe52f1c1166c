#include "host/files/backup.h"
#include "host/files/file_choice.h"
#include "host/files/kept_drawing.h"
#include "host/files/recovery.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/scripts.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/new_layers.h"
#include "host/kxdb/references/external_files.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

Kstx::ErrorStatus refuse(std::wstring_view file, const wchar_t* reason) {
  kxedAlert(text::format(L"%s was not saved. %s", file, reason).c_str());
  stopTyping(GoesOn::WithTheCommand, Failure::OfDrawing);
  return Kstx::eFileAccess;
}

const wchar_t* reasonNotSaved(Kstx::ErrorStatus status) {
  switch (status) {
    case Kstx::eFileNotFound:
      return L"Its folder is not there.";
    case Kstx::eFileAccess:
      return L"The file or its folder is write-protected.";
    default:
      return L"The disk is full or failed.";
  }
}

FileQuestion questionFor(const Document& document, int mode, const std::wstring& offered) {
  const bool exports = mode == KxAp::kDxfOut;
  KxString name = offered.empty() ? document.name : offered;
  if (exports) kxutPathRenameExtension(name, L".dxf");
  return {.caption = exports                 ? L"Write DXF file"
                     : mode == KxAp::kSaveAs ? L"Save drawing as"
                                             : L"Save drawing",
          .extension = exports ? L".dxf" : L".dwg",
          .offered = std::wstring(name.view()),
          .saves = true};
}

}  // namespace

Kstx::ErrorStatus Documents::saveDocument(KxApDocument* which, int mode) {
  Document* document = find(which);
  if (!document) return Kstx::eNoDocument;
  const std::wstring own(document->database->getFilename().view());
  const std::wstring origin = originOfLeftDrawing(own);
  std::wstring file = own;
  if (mode != KxAp::kQuickSave || own.empty() || !origin.empty()) {
    FileQuestion question = questionFor(*document, mode, origin);
    const auto chosen = chooseFile(question);
    if (!chosen) return Kstx::eUserCancelled;
    file = *chosen;
  }
  const bool isOwn = text::equalNoCase(file, own);
  if (isOwn && document->readOnly)
    return refuse(file, L"It was opened read-only. SAVEAS gives it another name.");
  if (!isOwn && findFile(file)) return refuse(file, L"Another open drawing has this name.");
  if (!isOwn && showsFile(*document->database, file)) return refuse(file, L"It is attached to this drawing.");
  if (isOwn && isFileChanged(*document->database) &&
      !confirmUnforeseen(file +
                         L" was changed by somebody else since you opened it. Do you want to replace it?"))
    return refuse(file, L"SAVEAS gives it another name.");

  // A copy leaves the drawing its name, and its changes unsaved.
  const bool isCopy = mode == KxAp::kDxfOut || (mode == KxAp::kSave && !own.empty() && !isOwn);
  const Backup backup(mode == KxAp::kDxfOut ? L"" : file);
  const Kstx::ErrorStatus status =
      isCopy ? writeDrawing(*document->database, file) : document->database->saveAs(file);
  if (status != Kstx::eOk) {
    refuse(file, reasonNotSaved(status));
    return status;
  }
  kxutPrintf(L"Saved %s.\n", Host::current().machine.files.shown(file));
  backup.keep();
  if (isCopy) return status;
  document->kept.remove();
  if (!isOwn && !own.empty()) forgetLeftDrawing(own, *document);
  document->name = document->database->getFilename().view();
  document->readOnly = false;
  if (document == current_) shown_ = document->name;
  tellOfNewLayers(document->database.get(), LayerOccasion::Saving);
  return status;
}
