/*
 * Saves reference edits into the files of other drawings and can take them out again. Each saving
 * is one labelled step in the other drawing's journal and one entry in a list kept by the host;
 * taking back matches the two by number, so they have to grow and shrink together. Before a file
 * is written, its turn must be held and its hash must equal the one noted last, which is why
 * noteKnownFile has to run before the first saving.
 */
#include "host/kxdb/references/saved_edits.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/field_results.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/references/external_files.h"
#include "host/kxdb/references/reference_edit.h"
#include "kxdb/database.h"
#include "platform/machine/file_turn.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

// Steps are recognised by this label when savings are taken back, so beginStep and takeBackSavings
// must use the same one.
constexpr const wchar_t* kSaving = L"REFCLOSE";

// An edit that was written to another drawing's file.
struct Saving {
  KxDbObjectId edit;
  const KxDbDatabase* other;
  std::wstring file;
};

struct SavedEdits {
  std::map<KxDbObjectId, std::map<KxDbObjectId, KxDbObjectId>> ofEdits;
  std::vector<Saving> savings;
  std::map<const KxDbDatabase*, std::size_t> knownFiles;  // what they held when an edit began or was saved
  std::map<std::wstring, std::size_t> written;            // what edits have left in files
};

SavedEdits& savedEdits() { return Host::current().part<SavedEdits>(); }

std::size_t& knownFileOf(const KxDbDatabase& other) { return savedEdits().knownFiles[&other]; }

// What saving changes in the other drawing can be taken back as a whole.
class SavingStep {
 public:
  explicit SavingStep(KxDbDatabase& other) : journal_(other.state().journal) { journal_.beginStep(kSaving); }
  ~SavingStep() { journal_.endStep(); }
  SavingStep(const SavingStep&) = delete;
  SavingStep& operator=(const SavingStep&) = delete;

 private:
  Journal& journal_;
};

bool isFileKnown(const KxDbDatabase& other) {
  return !isFileChanged(other) && other.state().fileHash == knownFileOf(other);
}

void noteWritten(KxDbDatabase& other) {
  knownFileOf(other) = other.state().fileHash;
  savedEdits().written[std::wstring(other.getFilename().view())] = other.state().fileHash;
  if (KxDbDatabase* shownIn = other.state().shownIn)
    for (const auto& [name, file] : shownIn->state().externalFiles)
      if (file->drawing() == &other) file->noteWritten();
}

// Undoes steps from the newest on until that many savings are gone; other steps lying between them
// go too, but don't count. With the labels REFCLOSE, LINE, REFCLOSE and savings = 2, three steps
// are undone while the count goes 2, 1, 1, 0. False means that the journal ran out first.
bool takeBackSavings(Journal& journal, std::size_t savings) {
  while (savings > 0 && journal.canUndo()) {
    if (journal.steps()[journal.done() - 1].label == kSaving) --savings;
    journal.undo();
  }
  return savings == 0;
}

}  // namespace

std::map<KxDbObjectId, KxDbObjectId>& savedOf(const KxDbReferenceEdit& edit) {
  return savedEdits().ofEdits[edit.objectId()];
}

void noteKnownFile(const KxDbDatabase& other) { knownFileOf(other) = other.state().fileHash; }

Kstx::ErrorStatus saveIntoFile(const KxDbReferenceEdit& edit, KxDbDatabase& other,
                               const std::function<Kstx::ErrorStatus()>& change) {
  const FileTurn turn(Host::current().machine.files.real(other.getFilename().view()));
  // It may also have been read again since, before undo brought the edit back.
  if (!turn.isOurs() || !isFileKnown(other)) return Kstx::eFileAccess;
  const SavingStep step(other);
  other.transactionManager()->startTransaction();
  bringFieldsUpToDate(other);  // only then they notice what changes
  Kstx::ErrorStatus status = change();
  bringFieldsUpToDate(other);
  // Written while the transaction is open, so that a file that can't be saved also takes the
  // changes in memory back.
  if (status == Kstx::eOk) status = other.saveAs(other.getFilename());
  if (status != Kstx::eOk) {
    other.transactionManager()->abortTransaction();
    return status;
  }
  other.transactionManager()->endTransaction();
  other.state().journal.holdStep();  // discarding takes back as many as were saved
  noteWritten(other);
  savedEdits().savings.push_back({edit.objectId(), &other, std::wstring(other.getFilename().view())});
  return status;
}

void takeBackFromFile(const KxDbReferenceEdit& edit) {
  std::vector<Saving>& all = savedEdits().savings;
  const auto first = std::find_if(all.begin(), all.end(),
                                  [&](const Saving& saving) { return saving.edit == edit.objectId(); });
  KxDbDatabase* other = first == all.end() ? nullptr : edit.block().database();
  if (!other) return;
  const FileTurn turn(Host::current().machine.files.real(other->getFilename().view()));
  if (!turn.isOurs() || !isFileKnown(*other)) return;
  // The journal can only be undone from its end, so later savings into the same drawing have to go
  // along. With E1 in A, E2 in B and E3 in A, taking back E1 reorders the list to E2, E1, E3; own
  // points at E1 and two savings are undone.
  const auto own =
      std::stable_partition(first, all.end(), [&](const Saving& saving) { return saving.other != other; });
  Journal& journal = other->state().journal;
  // The mark to redo up to if undoing falls short or the file can't be written.
  const std::size_t done = journal.done();
  if (takeBackSavings(journal, static_cast<std::size_t>(all.end() - own)) &&
      other->saveAs(other->getFilename()) == Kstx::eOk) {
    all.erase(own, all.end());
    savedOf(edit).clear();
    return noteWritten(*other);
  }
  while (journal.done() < done && journal.canRedo()) journal.redo();
}

std::vector<KxDbObjectId> editedElsewhere(const KxDbReferenceEdit& edit) {
  std::vector<KxDbObjectId> ids;
  for (const EditedCopy& pair : edit.copies()) ids.push_back(pair.original);
  // Saved objects count only while they lie directly in the edited block. One of them may be an
  // original as well, hence the sorting that unique needs below.
  for (const auto& [object, saved] : savedOf(edit))
    if (!saved.isErased() && liveObject<KxDbObject>(saved)->ownerId() == edit.block()) ids.push_back(saved);
  std::sort(ids.begin(), ids.end());
  ids.erase(std::unique(ids.begin(), ids.end()), ids.end());
  std::erase_if(ids, [](KxDbObjectId id) { return id.isErased(); });
  return ids;
}

bool isSavedInFile(KxDbObjectId edit) {
  const std::vector<Saving>& all = savedEdits().savings;
  return std::any_of(all.begin(), all.end(), [&](const Saving& saving) { return saving.edit == edit; });
}

std::vector<std::wstring> filesAheadOf(const KxDbDatabase& drawing) {
  std::vector<std::wstring> files;
  // An absent edit whose saving is still listed has been undone in this drawing, while the file
  // kept its changes.
  for (const Saving& saving : savedEdits().savings)
    if (const ObjectSlot* edit = findSlot(saving.edit);
        edit && edit->database == &drawing && edit->presence == Presence::Absent &&
        std::find(files.begin(), files.end(), saving.file) == files.end())
      files.push_back(saving.file);
  return files;
}

bool isWrittenByReferenceEdit(std::wstring_view file, std::size_t contents) {
  const auto& written = savedEdits().written;
  return std::any_of(written.begin(), written.end(), [&](const auto& known) {
    return known.second == contents && Host::current().machine.files.isSame(known.first, file);
  });
}
