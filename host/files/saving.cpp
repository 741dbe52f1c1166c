/*
 * Saves one drawing: it settles the file, asks the user where needed, refuses a file that clashes
 * with what is open, writes, and then brings the document up to date. The sum of what the user
 * knows to be in the file goes along all the way. Writing goes ahead only when the file holds just
 * that or is gone; otherwise he is asked, and the sum he agreed to is tried next. A mere copy
 * returns before the document is changed.
 */
#include <functional>
#include <optional>

#include "host/files/backup.h"
#include "host/files/file_choice.h"
#include "host/files/kept_drawing.h"
#include "host/files/recovery.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/scripts.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/lost_results.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/new_layers.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/references/shown_drawings.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "platform/machine/file_turn.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

// Gives the same status whatever the reason, so who has a more exact one must return that himself.
Kstx::ErrorStatus refuse(std::wstring_view file, const wchar_t* reason) {
  kxedAlert(text::format(L"%s was not saved. %s", file, reason).c_str());
  stopTyping(GoesOn::WithTheCommand, Failure::OfDrawing);
  return Kstx::eFileAccess;
}

// To be asked only after a failure, for eOk would end in the last case as well.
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
  const bool exports = mode == KxAp::kDxfOut, isAlwaysAsked = exports || mode == KxAp::kSaveAs;
  // A kept copy offers the drawing it was made of, not its own name.
  KxString name = offered.empty() ? document.name : offered;
  if (exports) kxutPathRenameExtension(name, L".dxf");
  return {.caption = exports                 ? L"Write DXF file"
                     : mode == KxAp::kSaveAs ? L"Save drawing as"
                                             : L"Save drawing",
          .extension = exports ? L".dxf" : L".dwg",
          .offered = std::wstring(name.view()),
          .saves = true,
          .own = std::wstring(mode == KxAp::kSave ? document.database->getFilename().view() : L""),
          .mayBeMisplaced = !isAlwaysAsked || !isAnsweredUnseen()};
}

// Whether what was kept of a drawing belongs in that file. One that never had a file may have any.
bool leadsBack(const std::wstring& origin, const std::wstring& file) {
  // An empty origin means that the drawing is no kept copy, so it leads back nowhere. A relative
  // one has no folder to compare, and fits whichever file was chosen.
  return !origin.empty() &&
         (kxutPathIsRelative(origin.c_str()) || Host::current().machine.files.isSame(origin, file));
}

// The user hears of it when the file is free for others again.
struct Attempt {
  bool isBusy = false;                         // the file, for too long
  std::optional<std::size_t> unforeseen = {};  // the sum of what the file holds instead
  Kstx::ErrorStatus status = Kstx::eOk;
  // Stays true when nothing was written, so the user is told of a lost backup only after a
  // successful save.
  bool isEarlierKept = true;
};

// Writes a file that holds what the user knows, or is gone.
Attempt replaceKnown(const std::wstring& file, std::optional<std::size_t> known, bool keepsEarlier,
                     const std::function<Kstx::ErrorStatus()>& write) {
  Files& files = Host::current().machine.files;
  // Held until the return, so that the sum still fits the file when the writing starts. The
  // questions to the user come after it.
  const FileTurn turn(files.real(file));
  if (!turn.isOurs()) return {.isBusy = true};
  const auto there = files.sum(file);
  // A missing file passes, whatever was known. When nothing was known, an existing file is
  // unforeseen.
  if (there && there != known) return {.unforeseen = there};
  // Made before the writing, while the file still has the earlier drawing. It is kept only when
  // the writing has succeeded.
  const Backup backup(keepsEarlier ? file : L"");
  const Kstx::ErrorStatus status = write();
  return {.status = status, .isEarlierKept = status != Kstx::eOk || backup.keep()};
}

}  // namespace

Kstx::ErrorStatus Documents::saveDocument(KxApDocument* which, int mode) {
  Document* document = find(which);
  if (!document) return Kstx::eNoDocument;
  const std::wstring own(document->database->getFilename().view());
  const std::wstring origin = originOfLeftDrawing(own);
  std::wstring file = own;
  std::optional<std::size_t> known = document->database->state().fileHash;
  // Only a quick save of a drawing with a file of its own, which is no kept copy, goes without a
  // question.
  if (mode != KxAp::kQuickSave || own.empty() || !origin.empty()) {
    FileQuestion question = questionFor(*document, mode, origin);
    const auto chosen = chooseFile(question);
    if (!chosen) return Kstx::eUserCancelled;
    file = *chosen;
    // If he chose the drawing's own file, the sum from the database stays, so that a change by
    // others is still noticed. For another file, what he agreed to replace in the dialog counts.
    if (findFile(file) != document) known = question.replaced;
  }
  const Document* const open = findFile(file);
  const bool isOwn = open == document;
  // Only the drawing's own file is refused for this; a read-only drawing may be written to any
  // other.
  if (isOwn && document->readOnly)
    return refuse(file, L"It was opened read-only. SAVEAS gives it another name.");
  if (!isOwn && open) return refuse(file, L"Another open drawing has this name.");
  if (!isOwn && showsFile(*document->database, file)) return refuse(file, L"It is attached to this drawing.");

  // A copy leaves the drawing its name, and its changes unsaved; what was kept of a drawing becomes it again.
  const bool hasOwnName = !own.empty() && !isOwn && !leadsBack(origin, file);
  // For example, a drawing from a.dwg that kSave writes to b.dwg remains a.dwg, while kSaveAs
  // makes it b.dwg. DXF is a copy in any case.
  const bool isCopy = mode == KxAp::kDxfOut || (mode == KxAp::kSave && hasOwnName);
  const auto write = [&] {
    return isCopy ? writeDrawing(*document->database, file) : document->database->saveAs(file);
  };
  Attempt attempt;
  // The turn is over while the user thinks, so the file may change again. With 5 known and 8
  // found, his consent makes 8 the known sum; if the next attempt finds 9, he is asked anew. A sum
  // of 0 counts as found too, since the optional is tested and not its number.
  while ((attempt = replaceKnown(file, known, mode != KxAp::kDxfOut, write)).unforeseen) {
    const wchar_t* question =
        isWrittenByReferenceEdit(file, *attempt.unforeseen)
            ? L"%s was changed by an edit of its reference since you %s it. Do you want to replace it, "
              L"and lose what that edit has saved?"
            : L"%s was changed by somebody else since you %s it. Do you want to replace it?";
    if (!confirmUnforeseen(text::format(question, file, isOwn ? L"opened" : L"chose")))
      return refuse(file, L"SAVEAS gives it another name.");
    known = attempt.unforeseen;
  }
  if (attempt.isBusy) return refuse(file, L"Others have been writing it for too long.");
  const Kstx::ErrorStatus status = attempt.status;
  if (status != Kstx::eOk) {
    refuse(file, reasonNotSaved(status));
    // The exact status, where refuse() would give eFileAccess for a full disk too.
    return status;
  }
  kxutPrintf(L"Saved %s.\n", Host::current().machine.files.shown(file));
  if (!attempt.isEarlierKept)
    kxedAlert(text::format(L"The earlier drawing can't be kept in %s.", backupOf(file)).c_str());
  tellOfLostResults(*document->database);
  // A copy leaves the changes unsaved, so what is kept of them, the name and the read-only mark
  // must stay.
  if (isCopy) return status;
  document->kept.remove();
  // Uses the name from before the writing, which was copied at the start; the database may have
  // the new one by now.
  if (!isOwn && !own.empty()) forgetLeftDrawing(own, *document);
  document->name = document->database->getFilename().view();
  document->readOnly = false;
  // The name shown belongs to the current document, so saving another one leaves it alone.
  if (document == current_) shown_ = document->name;
  tellOfNewLayers(document->database.get(), LayerOccasion::Saving);
  return status;
}
