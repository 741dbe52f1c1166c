/*
 * Runs REFEDIT by prompts instead of the dialog. chooseLevel cuts the picked path so that it
 * starts at the chosen reference; checks, reload and options follow, and beginEdit gets the
 * resulting working set. A question left without an answer ends the whole command. ShownReference
 * keeps the reference in question highlighted and takes the highlight off on every way out.
 */
#include "access/complain.h"
#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "maintenance/references/refedit.h"
#include "maintenance/references/refedit_begin.h"
#include "maintenance/references/reference_checks.h"
#include "maintenance/references/reference_contents.h"

namespace {

// Shows the first reference of a path for as long as it lives.
class ShownReference {
 public:
  // The path must hold at least one reference. The highlighter is made once for this path, and
  // change only moves it to another reference.
  ShownReference(CVrReferenceEditTask& task, const ReferencePath& path)
      : highlighter_(task.pathHighlighter(path)), reference_(path[0]) {
    show(true);
  }
  ~ShownReference() { show(false); }
  ShownReference(const ShownReference&) = delete;
  ShownReference& operator=(const ShownReference&) = delete;

  void change(KxDbObjectId reference) {
    show(false);
    reference_ = reference;
    show(true);
  }

 private:
  void show(bool on) {
    // The task may have given no highlighter; the questions then go on without a highlight.
    if (highlighter_) highlighter_->highlight(reference_, on);
  }

  const std::unique_ptr<CVrPathHighlighter> highlighter_;
  KxDbObjectId reference_;
};

void refuseXref(const KxString& reason) {
  std::wstring text(messageText(42930, L"选定的外部参照块不可编辑。").view());
  // The full stop that ends the built-in text turns into a colon, because the reason follows it.
  if (!text.empty()) text.back() = L':';
  complain(L"%s%s\n", text, reason);
}

// Lets the user go from the reference that he has picked to those around it.
bool chooseLevel(CVrReferenceEditTask& task, ReferencePath& path) {
  ShownReference shown(task, path);
  for (int level = 0;;) {
    const auto answer =
        askKeyword(keywordText(10201, L"Ok Next _Ok Next"),
                   messageText(42922, L"选择嵌套层次 [确定(O)/下一个(N)] <下一个>: "), L"Next");
    if (!answer) return false;
    if (*answer == L"Next") {
      // After the outermost reference it starts over with the picked one: a path of three gives
      // the levels 0, 1, 2 and 0 again.
      level = (level + 1) % path.length();
      shown.change(path[level]);
      continue;
    }
    // The candidate is kept apart from the path, since a refused level must leave all levels open
    // for the next question.
    const ReferencePath candidate = pathFrom(path, level);
    KxString reason;
    if (checkXrefEditable(candidate, reason)) {
      path = candidate;
      return true;
    }
    // The loop then asks again at the same level, so the user can move on or cancel.
    refuseXref(reason);
  }
}

bool confirmReload(const KxString& name) {
  const KxString question = KxString().format(
      messageText(42933, L"外部参照可能已修改，必须重载:%s\n重载外部参照 [确定(O)/取消(C)] <确定>:"), name);
  const auto answer = askKeyword(keywordText(10233, L"Ok Cancel _Ok Cancel"), question, L"Ok");
  if (!answer) return false;
  if (*answer == L"Ok") return true;
  // Choosing Cancel is an answer like any other, so the command has to report it by itself.
  printCancelled();
  return false;
}

bool selectNested(CVrReferenceEditTask& task, const ReferencePath& path, KxArray<KxDbObjectId>& workingSet) {
  // This highlighter belongs to the selection only and goes when the function returns. False
  // stands for a missing highlighter as well as for a selection that didn't succeed.
  const std::unique_ptr<CVrPathHighlighter> highlighter = task.pathHighlighter(path);
  if (!highlighter || !highlighter->selectNested(workingSet, path[0])) return false;
  highlighter->completeSelection(workingSet, path[0], false);
  return true;
}

bool askOptions(CVrReferenceEditTask& task, RefEditRequest& request, KxArray<KxDbObjectId>& workingSet) {
  const auto method = askKeyword(keywordText(10202, L"All Nested _All Nested"),
                                 messageText(42923, L"输入对象选择方法 [全部(A)/嵌套(N)] <全部>: "), L"All");
  if (!method) return false;
  const bool isNested = *method == L"Nested";
  if (isNested && !selectNested(task, request.path, workingSet)) return false;
  if (!isNested) collectBlockObjects(request.path[0], workingSet, false, Collected::All);
  const auto definitions = askKeyword(keywordText(10001, L"Yes No _Yes No"),
                                      messageText(42924, L"显示属性定义 [是(Y)/否(N)] <否>: "), L"No");
  if (!definitions) return false;
  request.showAttributeDefinitions = *definitions == L"Yes";
  if (isNested && request.showAttributeDefinitions)
    collectBlockObjects(request.path[0], workingSet, true, Collected::AttributeDefinitions);
  return true;
}

}  // namespace

void cmdRefEditCommandLine() {
  CVrReferenceEditTask* task = taskForNewEdit();
  RefEditRequest request;
  if (!task || !selectReferencePath(request.path) || !checkUniformNesting(request.path)) return;
  if (!chooseLevel(*task, request.path)) return;
  // The highlight of chooseLevel is gone by now, and the path may be shorter. This one is made for
  // the new path and lasts through the remaining questions.
  const ShownReference chosen(*task, request.path);
  KxArray<KxDbObjectId> workingSet;
  // The first failure stops the chain, so its order counts: nobody is asked about a reload before
  // the checks have passed, and askOptions gathers objects only after it.
  if (!checkEditableReference(request.path[0], false, false) || !checkUniformNesting(request.path) ||
      !reloadChanged(request.path, confirmReload) || !askOptions(*task, request, workingSet) ||
      !checkWorkingSet(*task, request.path, workingSet))
    return;
  beginEdit(*task, request, workingSet);
}
