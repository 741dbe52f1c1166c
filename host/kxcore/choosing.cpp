#include "host/host.h"
#include "host/kxcore/input_state.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/view/pick_window.h"
#include "host/view/picking.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/services.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/input.h"
#include "platform/user/user.h"
#include "win/keys.h"

namespace {

using Objects = std::vector<KxDbObjectId>;

// What the user chooses in answer to one question, in several ways.
class Choosing {
 public:
  Choosing(const KxDbDatabase& drawing, bool single, const Selection::Wanted& wanted)
      : drawing_(drawing), isSingle_(single), wanted_(wanted) {}

  // False when he cancels.
  bool ask(const wchar_t* prompt) {
    while (!isSingle_ || chosen_.ids().empty()) {
      KxGePoint3d point;
      const int status = askOnce(prompt, point);
      if (status != RTNONE && status != RTNORM && status != RTKWORD) return false;
      const std::wstring word = status == RTKWORD ? Host::current().prompts.lastInput : L"";
      std::optional<Corner> corner = std::exchange(corner_, std::nullopt);
      if (corner && corner->pressedAt && !(status == RTNORM && isDraggedFrom(*corner->pressedAt))) {
        takePointed(entityOrTableAt(drawing_, corner->point, wanted_));
        corner.reset();
      }
      if (status == RTNONE && corner) kxutPrintf(L"0 found\n");
      if (status == RTNONE) return true;
      if (corner && word.empty())
        take(inWindow(corner->point, point), true);
      else if (word.empty())
        takeAt(point);
      else if (!takeByWord(word))
        return false;
      if (isStopped_) return false;
    }
    return true;
  }
  const Objects& chosen() const { return chosen_.ids(); }

 private:
  int askOnce(const wchar_t* prompt, KxGePoint3d& point) {
    Machine::current().transcript.endLine();  // that of whoever has just refused a choice
    kxedInitGet(RSG_OTHER,
                isSingle_ ? L"ALL Last Previous" : L"ALL Last Previous Window Crossing Add Remove");
    if (corner_) return askForCorner(corner_->point, point);
    return askForObjectAt(removes_ ? L"Remove objects: " : prompt, point);
  }

  void takeAt(const KxGePoint3d& point) {
    const KxDbObjectId id = objectAt(point);
    if (!id.isNull() || !beginsWindow()) return takePointed(id);
    corner_ = {.point = point, .pressedAt = {}};
    if (!readsNext()) corner_->pressedAt = Machine::current().input.cursor();
  }

  void takePointed(KxDbObjectId id) {
    take(id.isNull() ? Objects() : Objects{id}, true);
    if (id.isNull()) Machine::current().user.hasFailed = true;  // who points at something means it
  }

  // Of several at one place, one that the click can still add or remove.
  KxDbObjectId objectAt(const KxGePoint3d& point) const {
    const auto changes = [this](const KxDbEntity& entity) {
      return chosen_.contains(entity.objectId()) == removes_ && (!wanted_ || wanted_(entity));
    };
    const Aim aim = lastAim(drawing_, point);
    const KxDbObjectId id = entityAt(drawing_, point, changes, aim);
    if (!id.isNull() && changes(*liveObject<KxDbEntity>(id))) return id;
    // Between the lines of a table a window can begin, where the user points with the mouse.
    return isClick() && beginsWindow() ? entityAt(drawing_, point, wanted_, aim)
                                       : entityOrTableAt(drawing_, point, wanted_, aim);
  }

  // A place beside objects does for who reads the question for the other corner before he answers it. For
  // anybody else that answer would be the next one to this question, unless he drags the mouse there.
  bool beginsWindow() const {
    const Machine& machine = Machine::current();
    if (isSingle_ || Host::current().variables.integer(L"PICKAUTO") <= 0) return false;
    return readsNext() ? isClick() || machine.user.typist == Typist::Person
                       : isClick() && machine.input.isDown(VK_LBUTTON);
  }
  static bool readsNext() {
    const User& user = Machine::current().user;
    SentText sent = user.sent;
    return !user.script && !user.isUnseen() && !user.rest() && !sent.takeLine(false);
  }
  // Whether the mouse was let go elsewhere just now.
  static bool isDraggedFrom(const POINT& pressedAt) {
    const Input& input = Machine::current().input;
    return isClick() && !input.isDown(VK_LBUTTON) && !(input.cursor() == pressedAt);
  }
  static bool isClick() { return Host::current().prompts.lastInput == kPickedPoint; }

  // False when he cancels.
  bool takeByWord(const std::wstring& word) {
    if (word == L"Add" || word == L"Remove") {
      removes_ = word == L"Remove";
    } else if (word == L"Window" || word == L"Crossing") {
      KxGePoint3d corner, opposite;
      if (askForObjectAt(L"Specify first corner: ", corner) != RTNORM ||
          askForCorner(corner, opposite) != RTNORM)
        return Host::current().prompts.lastStatus != RTCAN;
      const PickWindow window = PickWindow::justGiven(corner, opposite);
      take(word == L"Window" ? window.entitiesInside(drawing_) : window.entitiesTouched(drawing_), true);
    } else if (word == L"Last") {
      take({newestEntity(drawing_)}, false);
    } else if (word == L"Previous") {
      take(Host::current().selection.previous, false);
    } else if (word != L"ALL") {
      Prompts::refuse(isSingle_
                          ? L"Give a point on an object, or ALL/Last/Previous."
                          : L"Give a point on an object, or ALL/Last/Previous/Window/Crossing/Add/Remove.");
    } else {
      const KxArray<KxDbObjectId> all =
          liveObject<KxDbBlockTableRecord>(drawing_.currentSpaceId())->entityIds();
      take({all.begin(), all.end()}, false);
    }
    return true;
  }

  // To the right it takes what lies inside as a whole, to the left also what it touches.
  Objects inWindow(const KxGePoint3d& corner, const KxGePoint3d& opposite) const {
    const PickWindow window = PickWindow::justGiven(corner, opposite);
    return window.opensToTheRight() ? window.entitiesInside(drawing_) : window.entitiesTouched(drawing_);
  }

  // What is picked may take the place of what was chosen before.
  void take(const Objects& found, bool isPicked) {
    const ViewedThrough inWork(drawing_);
    Objects there;
    for (const KxDbObjectId id : isPicked && !isSingle_ ? withTheirGroups(found) : found) {
      if (isStopped_ = isStopped_ || Machine::current().user.stopsWork(); isStopped_) return;
      const auto* entity = liveObject<KxDbEntity>(id);
      if (entity && id.database() == &drawing_ && isThere(*entity)) there.push_back(id);
    }
    if (!isSingle_) there = withCutViewports(there);
    if (removes_) {
      const auto removed =
          std::count_if(there.begin(), there.end(), [&](auto id) { return chosen_.remove(id); });
      kxutPrintf(L"%d removed\n", static_cast<int>(removed));
      return;
    }
    if (isPicked && !there.empty() && !Host::current().variables.integer(L"PICKADD")) chosen_ = ObjectSet();
    const std::size_t before = chosen_.ids().size();
    for (const KxDbObjectId id : there) chosen_.add(id);
    kxutPrintf(L"%d found\n", chosen_.ids().size() - before);
  }

  const KxDbDatabase& drawing_;
  const bool isSingle_;
  const Selection::Wanted& wanted_;
  ObjectSet chosen_;
  bool removes_ = false;
  bool isStopped_ = false;  // by the user, while many were looked at
  struct Corner {
    KxGePoint3d point;
    std::optional<POINT> pressedAt;  // by a mouse that has to be dragged for the window
  };
  std::optional<Corner> corner_;  // of one that he has begun beside objects
};

}  // namespace

std::vector<KxDbObjectId> Selection::ask(bool single, const wchar_t* prompt, const Wanted& wanted) {
  if (const auto taken = withCutViewports(takeOffered(single)); !taken.empty()) {
    kxutPrintf(L"%d found\n", taken.size());
    return previous = taken;
  }
  const KxDbDatabase* database = kxdbHostApplicationServices()->workingDatabase();
  if (!database) return {};
  Choosing choosing(*database, single, wanted);
  if (!choosing.ask(prompt)) return {};
  return previous = choosing.chosen();
}
