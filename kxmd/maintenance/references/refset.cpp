#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/owned.h"
#include "access/selected_objects.h"
#include "kxbase/status.h"
#include "maintenance/references/refedit.h"
#include "maintenance/references/reference_checks.h"

namespace {

// Lets the user choose what is locked while he edits a reference.
class ChoiceOfAll {
 public:
  explicit ChoiceOfAll(CVrReferenceEditTask& task) : task_(task) { task_.setSelectionToggle(true); }
  ~ChoiceOfAll() { task_.setSelectionToggle(false); }
  ChoiceOfAll(const ChoiceOfAll&) = delete;
  ChoiceOfAll& operator=(const ChoiceOfAll&) = delete;

 private:
  CVrReferenceEditTask& task_;
};

// False when the user gives up.
bool askWhatToDo(CVrReferenceEditTask& task, bool& removes, KxArray<KxDbObjectId>& objects) {
  const ChoiceOfAll all(task);
  SelectionSet before, chosen;
  const bool isChosen = kxedSSGet(L"_I:C", nullptr, nullptr, nullptr, before.name) == RTNORM;
  const auto answer = askKeyword(
      keywordText(10203, L"Add Remove _Add Remove"),
      messageText(42925, L"在参照编辑工作集和宿主图形之间传输对象...\n输入选项 [添加(A)/删除(R)] <添加>: "),
      L"Add");
  if (!answer) return false;
  if (!isChosen && kxedSSGet(L":C", nullptr, nullptr, nullptr, chosen.name) != RTNORM) return false;
  removes = *answer == L"Remove";
  objects = objectsOf(isChosen ? before.name : chosen.name);
  return true;
}

}  // namespace

void cmdRefSet() {
  CVrReferenceEditManager* manager = currentReferenceEdits();
  if (!manager || refEditCommandAllowed(*manager, RefEditUse::ChangeSet)) return;
  CVrReferenceEditTask& task = *manager->task(false);
  bool removes = false;
  KxArray<KxDbObjectId> objects;
  if (!askWhatToDo(task, removes, objects)) return;
  if (removes) return task.removeFromWorkingSet(objects);
  task.checkWorkingSet(objects, false, true);
  task.addToWorkingSet(objects, true, true);
}
