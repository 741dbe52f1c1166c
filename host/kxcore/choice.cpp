/*
 * Keeps the objects chosen before a command and those with grips, and offers the chosen ones to
 * the command that runs. Objects may die while they are in the sets, so readers get them through
 * living(). take() counts each setting, and ChoiceForCommand compares that count before and after
 * a command to tell whether the command has made a choice of its own.
 */
#include "host/kxcore/choice.h"

#include <cmath>
#include <utility>

#include "host/host.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxgs/camera_plane.h"
#include "kxcore/command_stack.h"
#include "kxcore/coordinates.h"
#include "kxdb/entity.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

CVrGripSelection::~CVrGripSelection() = default;

namespace {

std::vector<KxDbObjectId> living(const ObjectSet& objects) {
  std::vector<KxDbObjectId> ids = objects.ids();
  // Only the copy is thinned out; the set itself keeps its ids.
  std::erase_if(ids, [](KxDbObjectId id) { return !liveObject<KxDbEntity>(id); });
  return ids;
}

}  // namespace

std::vector<KxDbObjectId> Choice::forCommand() const {
  // With PICKFIRST off a command gets nothing, though the choice itself stays.
  return Host::current().variables.integer(L"PICKFIRST") ? living(chosen_) : std::vector<KxDbObjectId>();
}

std::vector<KxDbObjectId> Choice::gripped() const { return living(gripped_); }

bool Choice::isShown() const {
  return isActive_ && Host::current().variables.integer(L"GRIPS") && !gripped().empty();
}

bool Choice::gripAt(const KxGePoint3d& point, KxGePoint3d& grip) const {
  if (!isActive_ || !Host::current().variables.integer(L"GRIPS")) return false;
  const double reach = Host::current().variables.integer(L"PICKBOX");
  const KxGeMatrix3d toScreen = vrtfWorld2Screen(nullptr, nullptr);
  // Compared on the screen, so that the reach is the same however far the view is zoomed.
  const KxGePoint3d cursor = toScreen * point;
  for (const KxDbObjectId id : gripped())
    for (const KxGePoint3d& own : liveObject<KxDbEntity>(id)->getStretchPoints()) {
      // A point behind the camera could still be projected to a place near the cursor.
      if (!isBeforeCamera(toScreen, own)) continue;
      const KxGeVector3d away = toScreen * own - cursor;
      // The reach goes to each side, so a PICKBOX of 3 makes a square 6 wide. The first grip
      // within it is taken, not the nearest.
      if (std::abs(away.x) > reach || std::abs(away.y) > reach) continue;
      grip = own;
      return true;
    }
  return false;
}

void Choice::select(const KxGdsName& set) {
  const auto& sets = Host::current().selection.sets;
  const auto found = sets.find(set.words[0]);
  // An unknown set empties the choice. The parameter hides the method of the same name, hence
  // this.
  this->set(found == sets.end() ? std::vector<KxDbObjectId>() : found->second.ids());
}

void Choice::select(const KxArray<KxDbObjectId>& ids) {
  set(std::vector<KxDbObjectId>(ids.begin(), ids.end()));
}

KxGdsName Choice::currentSet() {
  Selection& selection = Host::current().selection;
  // The name is taken once and used again, so each call refills the same set and an earlier result
  // shows the new choice too.
  if (!ownSet_) ownSet_ = selection.nextName();
  selection.sets[ownSet_->words[0]] = ObjectSet(living(chosen_));
  return *ownSet_;
}

// Only logged, nothing is drawn.
void Choice::refresh(bool redraw) { Machine::current().calls.add(L"refreshGrips", L"%d", redraw); }

void Choice::add(const std::vector<KxDbObjectId>& ids) {
  // Worked on as copies, so that take() can compare them with the present sets and report one
  // change for the whole list.
  ObjectSet chosen = chosen_, gripped = gripped_;
  for (const KxDbObjectId id : ids) {
    chosen.add(id);
    gripped.add(id);
  }
  take(std::move(chosen), std::move(gripped));
}

void Choice::take(ObjectSet chosen, ObjectSet gripped) {
  // Counted even when the objects stay the same, as choosing them again is a choice too.
  ++timesSet_;
  const bool isChanged = chosen.ids() != chosen_.ids() || gripped.ids() != gripped_.ids();
  chosen_ = std::move(chosen);
  gripped_ = std::move(gripped);
  // Told after both sets are stored, so that a reactor that asks sees the new ones.
  if (isChanged)
    Host::current().editor.reactors.walk([](KxEditorReactor* reactor) { reactor->selectionChanged(); });
}

ChoiceForCommand::ChoiceForCommand(int commandFlags, bool runsByItself) {
  Selection& selection = Host::current().selection;
  const bool isOffered = runsByItself && commandFlags & KxCommandFlags::kTakesChoice;
  // The earlier offer is kept for the destructor, so commands can run within one another. A
  // command that isn't offered the choice sees an empty list, not that of the outer one.
  offeredBefore_ = std::exchange(selection.offered,
                                 isOffered ? selection.choice().forCommand() : std::vector<KxDbObjectId>());
  // Without a document noted, the destructor leaves the choice alone.
  if (!runsByItself || commandFlags & KxCommandFlags::kKeepsChoice) return;
  document_ = Host::current().documents.current();
  timesSet_ = selection.choice().timesSet();
}

// What the command has chosen itself is for the next one.
ChoiceForCommand::~ChoiceForCommand() {
  Host& host = Host::current();
  host.selection.offered = std::move(offeredBefore_);
  // Looked up again, as the command may have closed the document or made another one current.
  Document* document = document_ ? host.documents.find(document_) : nullptr;
  // An equal count means that nothing was chosen meanwhile, so the old choice is used up.
  if (document && document->context.choice.timesSet() == timesSet_) document->context.choice.clear();
}
