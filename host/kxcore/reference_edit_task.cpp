#include "host/kxcore/reference_edit_task.h"

#include <algorithm>

#include "host/files/kept_drawing.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/scripts.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/object_record.h"
#include "host/kxdb/references/edited_objects.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/references/external_files.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/view/picking.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

// The interfaces declare these destructors without a body, so the classes derived from them here
// link only with these definitions.
CVrPathHighlighter::~CVrPathHighlighter() = default;
CVrReferenceEditTask::~CVrReferenceEditTask() = default;
CVrReferenceEditManager::~CVrReferenceEditManager() = default;

namespace {

// Goes from the reference to its block for the name. The name is empty when either of them is not
// a live object, so messages can use the result unchecked.
KxString nameOfReference(KxDbObjectId id) {
  const auto* reference = liveObject<KxDbBlockReference>(id);
  const auto* block = reference ? liveObject<KxDbBlockTableRecord>(reference->blockTableRecord()) : nullptr;
  return block ? block->getName() : KxString();
}

// The object that a reference shows directly at a point; null when it shows none there.
KxDbObjectId partAt(const KxDbDatabase& drawing, const KxArray<KxDbObjectId>& path,
                    const KxGePoint3d& point) {
  // The hits run from the innermost object outwards, as the path does. For a path {A, B} and hits
  // {line, C, A, B}, the last two match the path and the result is C, the object directly in A,
  // not the line inside C.
  const std::vector<KxDbObjectId> found = entityPathAt(drawing, point, {}, lastAim(drawing, point));
  const auto length = static_cast<std::size_t>(path.length());
  // There must be at least one hit more than the path has, or start - 1 below would lie before the
  // first element.
  if (found.size() <= length) return {};
  const auto start = found.end() - path.length();
  return std::equal(start, found.end(), path.begin()) ? *(start - 1) : KxDbObjectId();
}

// Works on one fixed path of references, for highlighting and for picking what lies directly in
// one of them.
class PathHighlighter : public CVrPathHighlighter {
 public:
  explicit PathHighlighter(const KxArray<KxDbObjectId>& path) : path_(path) {}

  void highlight(KxDbObjectId reference, bool on) override {
    // A reference that was erased in the meantime is passed over silently, without a message
    // either.
    const auto* entity = liveObject<KxDbEntity>(reference);
    if (!entity) return;
    on ? entity->highlight() : entity->unhighlight();
    if (on) kxutPrintf(L"Highlighted: %s\n", nameOfReference(reference));
  }

  bool selectNested(KxArray<KxDbObjectId>& chosen, KxDbObjectId reference) override {
    KxArray<KxDbObjectId> path;
    // Picks are matched from the given reference outwards. For {A, B, C} and B that leaves {B, C};
    // a reference that isn't in the path gives a negative index, which becomes 0 and so the whole
    // path.
    for (int i = std::max(path_.find(reference), 0); i < path_.length(); ++i) path.append(path_[i]);
    // The last reference of the path is the outermost, so its database is the drawing in which the
    // user picks.
    const KxDbDatabase* drawing = path_.isEmpty() ? nullptr : path_.last().database();
    for (;;) {
      KxGePoint3d point;
      const int status = askForObjectAt(L"Select nested objects: ", point);
      if (status == RTNONE) return true;
      // Giving up returns false, but what was picked until then stays in chosen. An empty path
      // ends here as well, after one prompt.
      if (status != RTNORM || !drawing) return false;
      const KxDbObjectId part = partAt(*drawing, path, point);
      // An object picked twice is kept once, though the message counts it as found both times.
      if (!part.isNull() && !chosen.contains(part)) chosen.append(part);
      kxutPrintf(L"%d found\n", part.isNull() ? 0 : 1);
    }
  }

  void completeSelection(const KxArray<KxDbObjectId>& chosen, KxDbObjectId, bool) override {
    Machine::current().calls.add(L"completeSelection", L"%d", chosen.length());
  }

 private:
  // Held by value and not as a reference to the caller's array, since pathHighlighter hands out
  // objects that outlive its call.
  const KxArray<KxDbObjectId> path_;
};

// Its window doesn't follow the file.
void tellOfOpenDrawing(const KxDbReferenceEdit& edit) {
  // The block of such an edit belongs to another database, whose file may also be open as a
  // document. For a block of this drawing there is no second file to warn of.
  if (!edit.isOfOtherDrawing()) return;
  const KxString file = edit.block().database()->getFilename();
  if (Host::current().documents.findFile(file.view()))
    kxutPrintf(
        L"%s is open in a window of its own, which won't show what this edit saves. Close it before you "
        L"go on there.\n",
        file);
}

// Whether the file that the edit would change only stands in for another one, which the user is told.
bool isOfStandIn(const KxArray<KxDbObjectId>& path) {
  // Goes outwards from the edited reference. The first block that comes from an external reference
  // decides, since its file is the one the edit would change; those further out are not looked at.
  for (const KxDbObjectId& id : path) {
    const auto* reference = liveObject<KxDbBlockReference>(id);
    const auto* block = reference ? liveObject<KxDbBlockTableRecord>(reference->blockTableRecord()) : nullptr;
    if (!block || !block->isFromExternalReference()) continue;
    const ShownDrawing shown = drawingShownBy(*block);
    if (shown.state != ShownDrawing::StandsIn) return false;
    kxutComplain(L"%s can't be edited here: %s isn't there, and %s only stands in for it.\n",
                 block->getName(), shown.awaited, shown.path);
    stopTyping(GoesOn::WithTheCommand, Failure::OfDrawing);
    return true;
  }
  return false;
}

// Gives the middle sentence of the alert in ReferenceEditTask::end, which adds the full stop
// itself.
const wchar_t* reason(Kstx::ErrorStatus status) {
  switch (status) {
    case Kstx::eFileAccess:
      return L"Its file was changed by somebody else, or can't be written now";
    case Kstx::eFileNotFound:
      return L"The folder of its file is not there";
    default:
      return L"Its file can't be written";
  }
}

// Of the texts that a block gives its references.
std::vector<std::vector<StoredValue>> attributeDefinitions(KxDbObjectId block) {
  // One list of values for each definition, in the order of the block's entities, so that end can
  // compare the lists from before and after an edit.
  std::vector<std::vector<StoredValue>> all;
  for (const KxDbObjectId& id : entitiesOf(block)) {
    const auto* definition = liveObject<KxDbAttributeDefinition>(id);
    if (!definition) continue;
    all.push_back(ObjectRecord(*definition).values);
    // Ids are dropped, so a definition that differs only in the objects it refers to counts as
    // unchanged.
    std::erase_if(all.back(),
                  [](const StoredValue& value) { return std::holds_alternative<StoredId>(value); });
  }
  return all;
}

}  // namespace

Kstx::ErrorStatus ReferenceEditTask::begin(const KxArray<KxDbObjectId>& path, bool createUniqueNames,
                                           bool showAttributeDefinitions, bool lockOthers,
                                           const KxArray<KxDbObjectId>& workingSet) {
  Machine::current().calls.add(L"begin reference edit", L"%d, %d", createUniqueNames,
                               showAttributeDefinitions);
  // Comes before anything is begun, so a refusal leaves the drawing as it was. The user has
  // already been told why.
  if (isOfStandIn(path)) return Kstx::eFileNotFound;
  // Without showAttributeDefinitions, attribute definitions are left out of the objects handed to
  // the edit.
  KxArray<KxDbObjectId> objects;
  for (const KxDbObjectId& id : workingSet)
    if (showAttributeDefinitions || !liveObject<KxDbAttributeDefinition>(id)) objects.append(id);
  const Kstx::ErrorStatus status =
      beginReferenceEdit(*document_.database, {.path = path, .objects = objects, .locksOthers = lockOthers});
  if (status == Kstx::eOk) {
    kxutPrintf(L"%s is being edited. REFCLOSE ends that.\n", nameOfReference(path[0]));
    // After eOk the database holds an edit, so the pointer is used unchecked.
    tellOfOpenDrawing(*referenceEditOf(*document_.database));
  } else
    kxutComplain(L"Nothing in %s can be edited here.\n",
                 path.isEmpty() ? KxString() : nameOfReference(path[0]));
  return status;
}

Kstx::ErrorStatus ReferenceEditTask::end(bool save) {
  // Name, ids and attributes are read before the edit ends. Afterwards referenceEditOf may find
  // nothing, and editedName would give an empty name for the messages below.
  KxString name;
  editedName(name);
  const KxDbReferenceEdit* edit = referenceEditOf(*document_.database);
  const KxDbObjectId id = edit ? edit->objectId() : KxDbObjectId();
  const KxDbObjectId block = edit ? edit->block() : KxDbObjectId();
  const auto attributesBefore = attributeDefinitions(block);
  ReferenceEditLosses losses;
  const Kstx::ErrorStatus status = endReferenceEdit(
      *document_.database, save ? ReferenceEditEnd::Save : ReferenceEditEnd::Discard, &losses);
  // What was kept for this edit goes only once the end has succeeded; after a failure the edit
  // goes on and still needs it.
  if (status == Kstx::eOk) document_.keptReference.remove();
  if (status != Kstx::eOk) {
    kxedAlert(text::format(L"%s was not saved. %s. It is still being edited.", name, reason(status)).c_str());
    if (status == Kstx::eFileAccess)
      kxutPrintf(L"COPYBASE and PASTECLIP take new objects into the next edit, after REFCLOSE Discard.\n");
    stopTyping(GoesOn::WithTheCommand, Failure::OfDrawing);
  } else if (!save && isSavedInFile(id)) {
    // Reached when the user discards but an earlier save already went to the file: discarding
    // doesn't take that back.
    kxutPrintf(L"The file of %s keeps what was saved before. It can't be changed back now.\n", name);
  } else {
    if (losses.leftOver > 0)
      kxutPrintf(L"%d objects stay in the drawing, since %s would show itself with them.\n", losses.leftOver,
                 name);
    if (losses.freed > 0)
      kxutPrintf(L"Dimensions that no longer follow what they measured in %s: %d\n", name, losses.freed);
    const auto attributes = attributeDefinitions(block);
    // Both ends of both lists are given, so an added or removed definition counts as a change too,
    // not only a changed value.
    if (!std::equal(attributes.begin(), attributes.end(), attributesBefore.begin(), attributesBefore.end(),
                    [](const auto& now, const auto& before) {
                      return std::equal(now.begin(), now.end(), before.begin(), before.end(), isNearlySame);
                    }))
      kxutPrintf(
          L"The changed attributes are for new references of %s. Those in the drawing keep theirs as they "
          L"are.\n",
          name);
    for (const KxString& changed : losses.changedHere)
      kxutPrintf(L"\"%s\" was changed in this drawing only. %s has its own, which stays as it was.\n",
                 changed, name);
  }
  return status;
}

bool ReferenceEditTask::isActive() const { return referenceEditOf(*document_.database) != nullptr; }

void ReferenceEditTask::editedName(KxString& name) const {
  const KxDbReferenceEdit* edit = referenceEditOf(*document_.database);
  name = edit ? nameOfReference(edit->path()[0]) : KxString();
}

void ReferenceEditTask::editedSpace(KxDbObjectId& space) const {
  // Without an edit the caller's id is overwritten with a null one, as editedName overwrites the
  // name with an empty one.
  const KxDbReferenceEdit* edit = referenceEditOf(*document_.database);
  space = edit ? edit->space() : KxDbObjectId();
}

void ReferenceEditTask::addToWorkingSet(const KxArray<KxDbObjectId>& ids, bool, bool) {
  kxutPrintf(L"%d added\n", addToReferenceEdit(*document_.database, ids));
}

void ReferenceEditTask::removeFromWorkingSet(const KxArray<KxDbObjectId>& ids) {
  kxutPrintf(L"%d removed\n", removeFromReferenceEdit(*document_.database, ids));
}

void ReferenceEditTask::checkWorkingSet(KxArray<KxDbObjectId>& ids, bool, bool) {
  // ids is both input and result, so what remains is gathered separately, in the same order, and
  // assigned after the loop. Erased objects and those in refused drop out.
  KxArray<KxDbObjectId> left;
  for (const KxDbObjectId& id : ids)
    if (!id.isErased() && !refused.contains(id)) left.append(id);
  ids = left;
}

bool ReferenceEditTask::selectNestedObjects(const KxArray<KxDbObjectId>& path,
                                            KxArray<KxDbObjectId>& workingSet) {
  // The check for an empty path must come first, since path[0] is read after it. Starting at
  // path[0] means that a pick has to match the whole path.
  return !path.isEmpty() && PathHighlighter(path).selectNested(workingSet, path[0]);
}

std::unique_ptr<CVrPathHighlighter> ReferenceEditTask::pathHighlighter(const KxArray<KxDbObjectId>& path) {
  return std::make_unique<PathHighlighter>(path);
}

double ReferenceEditTask::lastTextHeight() const {
  // Stays 0 unless getReal writes a value.
  double height = 0;
  document_.context.namedData()->getReal(L"LastTextHeight", height);
  return height;
}

CVrReferenceEditTask* ReferenceEditManager::task(bool make) {
  // Once set, this stays set: task(false) gives null at first, but after one task(true), or one
  // call during an active edit, it gives the task from then on.
  isMade_ = isMade_ || make || edit.isActive();
  return isMade_ ? &edit : nullptr;
}

// The manager is a member of the Document, so the caller must neither delete it nor use it after
// the document is gone. Null stands for a document that isn't among the open ones.
CVrReferenceEditManager* kxedReferenceEditManager(KxApDocument* document) {
  Document* open = Host::current().documents.find(document);
  return open ? &open->referenceEdits : nullptr;
}

bool canBeChosen(const KxDbEntity& entity) {
  // Comes before the toggle is asked, so choosesAll opens up locked objects but never hidden ones.
  // A locked object whose database belongs to no open document can't be chosen.
  if (isHidden(entity)) return false;
  Document* document = Host::current().documents.find(entity.database());
  return !isLockedByReferenceEdit(entity) || (document && document->referenceEdits.edit.choosesAll());
}
