/*
 * Keeps copies of unsaved changes while the session runs and when it ends, and deals with the
 * copies that ended sessions left. AutomaticSave::step and keepUnsavedDrawings both go through
 * keep(), which writes or removes the copies held by each document. The other functions start from
 * leftDrawings(), read anew each time, to list copies, drop them, or compare them with their
 * originals. A left copy goes only when the user confirms it, or when a saved drawing has replaced
 * the original or holds all that the copy has.
 */
#include "host/files/recovery.h"

#include <algorithm>
#include <filesystem>
#include <new>

#include "host/files/file_choice.h"
#include "host/files/kept_drawing.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/typed_text.h"
#include "host/kxcore/undo_memory.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/date_text.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/unsaved_view.h"
#include "host/vba/manager.h"
#include "kxbase/status.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/entity.h"
#include "platform/machine/clock.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

// An entity has to be the same. What holds others, or what others refer to, may have changed since.
bool holds(const StoredDrawing& drawing, KxDbHandle handle, const StoredDrawing::Object& object) {
  const auto found = drawing.objects.find(handle);
  if (found == drawing.objects.end() || found->second.className != object.className) return false;
  const KxRxClass* record = kxrxFindKxRxClass(object.className.c_str());
  const bool isEntity = record && record->isDerivedFrom(KxDbEntity::desc());
  // For anything but an entity it is enough that the handle exists with the same class. Entities
  // have to agree in all their members.
  return !isEntity || found->second.members == object.members;
}

// Whether all that the file has is in the drawing.
bool holdsAllOf(const KxDbDatabase& drawing, const std::wstring& path) {
  std::string text;
  StoredDrawing file;
  if (Host::current().machine.files.read(path, text) != FileStatus::Ok || fromText(text, file) != Kstx::eOk)
    return false;
  const StoredDrawing now = storedDrawing(drawing);
  if (!file.macros.empty() && file.macros != now.macros) return false;
  // Looks in one direction only: objects that the drawing has beyond those in the file don't
  // matter.
  return std::all_of(file.objects.begin(), file.objects.end(),
                     [&](const auto& entry) { return holds(now, entry.first, entry.second); });
}

struct Copy {
  std::wstring name;
  std::wstring path;
  bool isKept;
  bool isNew;
};

// Of the document, and of an attached drawing that is being edited in it, if they have unsaved changes.
std::vector<Copy> keep(Document& document) {
  std::vector<Copy> copies;
  const auto write = [&](KeptDrawing& kept, const std::wstring& name, const auto& writing) {
    const std::wstring before = kept.path();
    bool isKept = false;
    // Writing a large drawing may run out of memory. Caught here, that counts as not kept, and the
    // other drawings still get their turn.
    try {
      isKept = writing();
    } catch (const std::bad_alloc&) {
    }
    // A changed path means that the copy went to a new place, which the user hasn't been told of
    // yet. An update in the same place stays silent.
    copies.push_back({name, kept.path(), isKept, kept.path() != before});
  };
  if (document.isModified() || hasTypedText(*document.database))
    write(document.kept, document.name,
          [&] { return document.kept.write(*document.database, document.name); });
  else
    document.kept.remove();
  const KxDbReferenceEdit* edit = referenceEditOf(*document.database);
  // Once no other drawing is being edited, its copy has no more use and goes.
  if (!edit || !edit->isOfOtherDrawing()) return document.keptReference.remove(), copies;
  const KxDbDatabase* other = edit->block().database();
  if (!other) return copies;  // a colleague has removed the block
  const std::wstring name(other->getFilename().view());
  write(document.keptReference, name, [&] {
    const WithReferenceEdit edited(*document.database);
    return edited.other() && document.keptReference.write(*edited.other(), name, false);
  });
  return copies;
}

}  // namespace

void AutomaticSave::step() {
  Host& host = Host::current();
  const std::int64_t now = host.machine.clock.universalDate(),
                     interval = host.variables.integer(L"SAVETIME") * 60;
  // The first call only starts the count, so nothing is written before a whole interval has
  // passed.
  if (!last_) last_ = now;
  const std::int64_t passed = now - *last_;  // below 0 when the clock was put back
  // SAVETIME is in minutes: 10 makes 600 seconds, and 0 or less turns this off. After the clock
  // was put back passed is negative, and saving at once starts a new count instead of waiting
  // until the old time is reached again.
  if (interval <= 0 || (passed >= 0 && passed < interval)) return;
  // Set before the writing, so that a failure is tried again after an interval and not at the next
  // step.
  last_ = now;
  for (const auto& document : host.documents.all()) {
    for (const Copy& copy : keep(*document))
      if (!copy.isKept)
        kxedAlert(text::format(L"The changes of %s can't be kept. Save them.", copy.name).c_str());
      else if (copy.isNew)
        kxutPrintf(L"The changes of %s are kept in %s until you save them.\n", copy.name,
                   host.machine.files.shown(copy.path));
  }
}

bool isOnlyLookedAt(const Document& document) {
  return !hasTypedText(*document.database) && lacksOnlyView(*document.database);
}

void keepUnsavedDrawings() {
  Host& host = Host::current();
  // This has to come before keep(), which would otherwise write a copy of a drawing where only the
  // view differs.
  for (const auto& document : host.documents.all())
    if (isOnlyLookedAt(*document)) kxdbSetDbmod(document->database.get(), 0);
  while (UndoMemory::giveUpOldest()) {  // memory may be what the session ends for
  }
  for (const auto& document : host.documents.all()) {
    for (const Copy& copy : keep(*document))
      if (copy.isKept)
        kxutComplain(L"%s was not saved. Its changes are kept in %s.\n", copy.name,
                     host.machine.files.shown(copy.path));
      else
        host.machine.faults.add(text::format(L"%s was not saved, and can't be kept", copy.name));
  }
  for (const auto& macros : host.vba.all()) {
    if (!macros->isChanged) continue;
    // Its destructor doesn't call remove(), so the copy outlasts this block for a later session to
    // find.
    KeptDrawing kept;
    const auto write = [&](const std::wstring& path) { return macros->copyTo(path); };
    if (kept.write(macros->place(), L".vbi", write))
      kxutComplain(L"%s was not saved. Its changes are kept in %s.\n", macros->place(),
                   host.machine.files.shown(kept.path()));
    else
      host.machine.faults.add(text::format(L"%s was not saved, and can't be kept", macros->place()));
  }
}

bool showLeftDrawings() {
  const std::vector<LeftDrawing> left = leftDrawings();
  if (left.empty()) return false;
  kxutPrintf(
      L"Drawings that were not saved, and what was kept of them. OPEN and the path opens a drawing, "
      L"VBALOAD macros; DRAWINGRECOVERY and the number drops one for good.\n");
  int number = 0;
  for (const LeftDrawing& drawing : left) {
    // The time is stored as universal time and turned into local time for display only.
    KxDbImpDate written;
    written.setTime(drawing.written);
    written.universalToLocal();
    kxutPrintf(L"  %d  %s  %s: %s\n", ++number, dateText(written, L"yyyy-MM-dd HH:mm"), drawing.name,
               Host::current().machine.files.shown(drawing.path));
  }
  return true;
}

void dropLeftDrawings() {
  // The list is read again on each round, since dropping one shifts the numbers and other sessions
  // may have changed the folders.
  for (std::vector<LeftDrawing> left = leftDrawings(); !left.empty(); left = leftDrawings()) {
    int number = 0;
    kxedInitGet(0, L"All");
    const int status = kxedGetIntInRange(L"Enter number of one to drop for good, or [All] <keep them>: ", 1,
                                         static_cast<int>(left.size()), number);
    if (status != RTNORM && status != RTKWORD) return;
    const bool isAll = status == RTKWORD;
    // The user counts from 1: number 3 is left[2]. With All no number was given, so the list isn't
    // indexed then.
    const std::wstring what = isAll ? L"all of them" : left[static_cast<std::size_t>(number - 1)].name;
    if (!confirm(text::format(L"Drop what was kept of %s?", what))) continue;
    for (std::size_t i = 0; i < left.size(); ++i)
      if (isAll || static_cast<int>(i) == number - 1) removeLeftDrawing(left[i]);
    showLeftDrawings();
  }
}

std::wstring originOfLeftDrawing(const std::wstring& path) {
  for (const LeftDrawing& left : leftDrawings())
    if (Host::current().machine.files.isSame(left.path, path)) return left.name;
  return L"";
}

void tellOfLaterSaving(const std::wstring& path) {
  Files& files = Host::current().machine.files;
  const std::wstring origin = originOfLeftDrawing(path);
  // Speaks up only for a left copy whose original has a full path. A drawing that was never saved
  // has just a bare name, and no file whose time could be compared.
  if (origin.empty() || kxutPathIsRelative(origin.c_str())) return;
  std::error_code error;
  const auto saved = std::filesystem::last_write_time(files.real(origin), error);
  if (error || saved <= std::filesystem::last_write_time(files.real(path), error)) return;
  kxutPrintf(L"%s was saved after this copy of it was kept: what the copy shows is older.\n", origin);
}

// Called with the path of a copy and the drawing that was saved. Saving over the original settles
// it by name. Under another name the copy goes only if holdsAllOf finds everything of it in the
// saved drawing, or changes that exist nowhere else would be lost.
void forgetLeftDrawing(const std::wstring& path, const Document& saved) {
  Files& files = Host::current().machine.files;
  const KxString file = saved.database->getFilename();
  const auto isReplaced = [&](const std::wstring& name) {  // one that never had a file has no folder either
    return !kxutPathIsRelative(name.c_str()) && files.isSame(name, file.view());
  };
  for (const LeftDrawing& left : leftDrawings())
    if (files.isSame(left.path, path) && (isReplaced(left.name) || holdsAllOf(*saved.database, path)))
      removeLeftDrawing(left);
}
