#include "access/complain.h"
#include "access/editor.h"
#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "kxcore/general_services.h"
#include "kxcore/print.h"
#include "kxcore/profile_values.h"
#include "kxcore/prompts.h"
#include "kxcore/system.h"
#include "kxdb/database.h"
#include "kxdb/undo.h"
#include "session/undo.h"
#include "strings/characters.h"

namespace {

constexpr int kControlActivity = 4;  // what reactors are told for a change of UNDOCTL

KxString on() { return messageText(30102, L"开"); }
KxString off() { return messageText(30103, L"关"); }
KxString yes() { return messageText(30107, L"是"); }
KxString no() { return messageText(30108, L"否"); }

KxString yesNoKeywords() { return keywordText(10001, L"Yes No _Yes No"); }

void refuseAnswer() {
  kxedEatCommandThroat();
  kxedPrompt(messageText(30118, L"\n请回答“是”或“否”。"));
}

// Changes of the settings themselves are no steps of the history.
class RecordingOff {
 public:
  explicit RecordingOff(KxDbDatabase& database) : database_(database), recorded_(database.undoRecording()) {
    database_.disableUndoRecording(true);
  }
  ~RecordingOff() { database_.disableUndoRecording(!recorded_); }
  RecordingOff(const RecordingOff&) = delete;
  RecordingOff& operator=(const RecordingOff&) = delete;

 private:
  KxDbDatabase& database_;
  const bool recorded_;
};

// Whether the next step takes back a mark.
bool isMarkNext(const KxDbDatabase& database) {
  auto* controller = KxDbUndoControllerEx::cast(database.undoController());
  if (!controller) return false;
  kxrxAddRef(controller);
  KxString label;
  const int kind = controller->nextUndoEntryKind(label);
  kxrxRelease(controller);
  return kind == KxDbUndoControllerEx::kMarkEntry;
}

class CVrCmdUndo {
 public:
  void runUndo();

 private:
  enum State { kCancelled, kDone, kMain, kAuto, kControl, kCombine, kLayer };

  State prompt(State state);
  State undoMainPrompt();
  State undoAutoPrompt();
  State undoControlPrompt();
  State undoCombinePrompt();
  State undoLayerPrompt();
  State askGrouping(State state, int bit, const KxString& question);

  State takeCount(int count);
  State takeKeyword();
  void undoSteps(int count);
  State undoBack();

  void showSettings() const;
  State setControl(int value, int reported);
  void applyUndoControl();

  const UndoHistory history_ = workingHistory();
  int undoControl_ = undoControl();
};

void CVrCmdUndo::runUndo() {
  if (!history_.isReady()) return;
  showSettings();
  State state = undoControl_ & kUndoOn ? kMain : kControl;
  while (state != kCancelled && state != kDone) state = prompt(state);
}

CVrCmdUndo::State CVrCmdUndo::prompt(State state) {
  switch (state) {
    case kMain:
      return undoMainPrompt();
    case kAuto:
      return undoAutoPrompt();
    case kControl:
      return undoControlPrompt();
    case kCombine:
      return undoCombinePrompt();
    case kLayer:
      return undoLayerPrompt();
    default:
      return state;
  }
}

void CVrCmdUndo::showSettings() const {
  const KxString control = undoControl_ & kUndoOneStep ? messageText(30104, L"一个")
                           : undoControl_ & kUndoOn    ? messageText(30105, L"全部")
                                                       : messageText(30106, L"无");
  kxutPrintf(messageText(30101, L"\n当前设置: 自动 = %s，控制 = %s，合并 = %s，图层 = %s"),
             undoControl_ & kUndoAuto ? on() : off(), control,
             undoControl_ & kUndoCombinesZooms ? yes() : no(),
             undoControl_ & kUndoCombinesLayers ? yes() : no());
}

CVrCmdUndo::State CVrCmdUndo::undoMainPrompt() {
  const bool oneStep = undoControl_ & kUndoOneStep;
  kxedInitGet(0, oneStep ? keywordText(10222, L"Control _Control")
                         : keywordText(10223,
                                       L"Control Auto Back BEgin End Group Mark "
                                       L"_Control Auto Back BEgin End Group Mark"));
  int count = 1;
  const int status =
      kxedGetIntInRange(oneStep ? messageText(30110, L"\n输入选项 [控制(C)] <1>:")
                                : messageText(30109,
                                              L"\n输入要放弃的操作数目或 "
                                              L"[自动(A)/控制(C)/开始(BE)/结束(E)/标记(M)/后退(B)] <1>:"),
                        1, 32767, count);
  if (status == RTNORM || status == RTNONE) return takeCount(count);
  return status == RTKWORD ? takeKeyword() : kCancelled;
}

CVrCmdUndo::State CVrCmdUndo::takeCount(int count) {
  if (count < 1 || count > 32767) {
    complain(messageText(30111, L"\n需要 1 和 32767 之间的整数, 或选项关键字。"));
    kxedEatCommandThroat();
    return kMain;
  }
  notifyEditorReactors([=](KxEditorReactor& reactor) { reactor.undoStepsRequested(0, count); });
  if (!history_.controller->canUndo(history_.database)) {
    complain(L"%s", messageText(30112, L"\n没有操作可放弃"));
    return kDone;
  }
  undoSteps(count);
  if (!history_.controller->canUndo(history_.database)) kxedPrompt(messageText(30113, L"\n已放弃所有操作"));
  return kDone;
}

void CVrCmdUndo::undoSteps(int count) {
  for (bool atMark = false; count > 0 && !atMark && history_.controller->canUndo(history_.database);
       --count) {
    atMark = isMarkNext(*history_.database);
    history_.controller->undoStep(history_.database);
  }
  showUndoResult();
}

CVrCmdUndo::State CVrCmdUndo::takeKeyword() {
  wchar_t keyword[256];
  readKeywordInput(keyword);
  const auto is = [&](const wchar_t* name) { return text::equalNoCase(keyword, name); };
  KxEdUndoController& controller = *history_.controller;
  if (is(L"Auto")) return kAuto;
  if (is(L"Control")) return kControl;
  if (is(L"BEgin") || is(L"Group")) {
    if (controller.isGroupOpen(history_.database)) controller.setGroup(history_.database, false);
    controller.labelNextEntry(history_.database, messageText(30121, L"命令组开始"));
    controller.setGroup(history_.database, true);
    undoControl_ |= kUndoGroupBegun;
    applyUndoControl();
    notifyEditorReactors([](KxEditorReactor& reactor) { reactor.undoGroupBegun(0); });
    return kDone;
  }
  if (is(L"End")) {
    if (controller.isGroupOpen(history_.database)) controller.setGroup(history_.database, false);
    undoControl_ &= ~kUndoGroupBegun;
    applyUndoControl();
    notifyEditorReactors([](KxEditorReactor& reactor) { reactor.undoGroupEnded(0); });
    return kDone;
  }
  if (is(L"Mark")) {
    controller.labelNextEntry(history_.database, messageText(30120, L"- 标记 -"));
    controller.placeMark(history_.database);
    notifyEditorReactors([](KxEditorReactor& reactor) { reactor.undoMarkPlaced(0); });
    return kDone;
  }
  if (is(L"Back")) {
    notifyEditorReactors([](KxEditorReactor& reactor) { reactor.undoBackRequested(0); });
    return undoBack();
  }
  return kCancelled;
}

CVrCmdUndo::State CVrCmdUndo::undoBack() {
  while (!history_.controller->hasMark(history_.database)) {
    wchar_t answer[256];
    kxedInitGet(RSG_OTHER, yesNoKeywords());
    const int status = getKwordBuf256(messageText(30119, L"\n这将放弃所有操作。确定? <Y>"), answer);
    if (status != RTNORM && status != RTNONE) return kCancelled;
    if (status == RTNONE || text::equalNoCase(answer, L"Yes")) break;
    if (text::equalNoCase(answer, L"No")) return kDone;
    refuseAnswer();
  }
  history_.controller->undoToMark(history_.database);
  showUndoResult();
  return kDone;
}

CVrCmdUndo::State CVrCmdUndo::undoAutoPrompt() {
  KxString question;
  question.format(messageText(30114, L"\n输入 UNDO 自动模式 [开(ON)/关(OFF)] <%s>:"),
                  undoControl_ & kUndoAuto ? on() : off());
  const auto answer = askKeyword(keywordText(10224, L"ON OFf _ON OFf"), question);
  const bool answered = answer && !answer->isEmpty();
  if (answered) {
    if (isKeyword(*answer, L"ON")) undoControl_ |= kUndoAuto;
    if (isKeyword(*answer, L"OFf")) undoControl_ &= ~kUndoAuto;
    applyUndoControl();
  }
  notifyEditorReactors([&](KxEditorReactor& reactor) {
    reactor.undoAutoChanged(kControlActivity, (undoControl_ & kUndoAuto) != 0);
  });
  return answered ? kDone : kCancelled;
}

CVrCmdUndo::State CVrCmdUndo::undoControlPrompt() {
  constexpr int kReportNone = 0, kReportOne = 1, kReportAll = 2;
  const auto answer = askKeyword(
      keywordText(10225, L"All None One Combine Layer _All None One Combine Layer"),
      messageText(30115, L"\n输入 UNDO 控制选项 [全部(A)/无(N)/一个(O)/合并(C)/图层(L)] <全部>: "), L"All");
  if (!answer) return kCancelled;
  const auto is = [&](const wchar_t* name) { return isKeyword(*answer, name); };
  const int rest = undoControl_ & ~(kUndoOn | kUndoOneStep | kUndoAuto);
  if (is(L"All")) return setControl(rest | kUndoOn | kUndoAuto, kReportAll);
  if (is(L"None")) return setControl(rest, kReportNone);
  if (is(L"One")) return setControl(rest | kUndoOn | kUndoOneStep, kReportOne);
  if (is(L"Combine")) return kCombine;
  if (is(L"Layer")) return kLayer;
  applyUndoControl();
  return kDone;
}

CVrCmdUndo::State CVrCmdUndo::undoCombinePrompt() {
  return askGrouping(kCombine, kUndoCombinesZooms,
                     messageText(30116, L"\n要合并“缩放”和“平移”操作吗？[是(Y)/否(N)] <是>:"));
}

CVrCmdUndo::State CVrCmdUndo::undoLayerPrompt() {
  return askGrouping(kLayer, kUndoCombinesLayers,
                     messageText(30117, L"\n是否合并图层对话框操作？[是(Y)/否(N)] <是>:"));
}

CVrCmdUndo::State CVrCmdUndo::askGrouping(State state, int bit, const KxString& question) {
  constexpr int kReportGrouping = 2;
  wchar_t answer[256];
  kxedInitGet(RSG_OTHER, yesNoKeywords());
  const int status = getKwordBuf256(question, answer);
  if (status != RTNORM && status != RTNONE) return kCancelled;
  if (status == RTNONE || text::equalNoCase(answer, L"Yes"))
    return setControl(undoControl_ | bit, kReportGrouping);
  if (text::equalNoCase(answer, L"No")) return setControl(undoControl_ & ~bit, kReportGrouping);
  refuseAnswer();
  return state;
}

CVrCmdUndo::State CVrCmdUndo::setControl(int value, int reported) {
  undoControl_ = value;
  applyUndoControl();
  notifyEditorReactors(
      [=](KxEditorReactor& reactor) { reactor.undoControlChanged(kControlActivity, reported); });
  return kDone;
}

void CVrCmdUndo::applyUndoControl() {
  if (!(undoControl_ & kUndoOn)) history_.controller->discardUndoHistory(history_.database);
  const RecordingOff unrecorded(*history_.database);
  CVrSystem* system = CVrSystem::instance();
  if (CVrProfileValues* profile = system ? system->vrProfileValues() : nullptr) {
    constexpr const wchar_t* kSection = L"Editor Configuration";
    profile->writeInt(kSection, L"UndoZoomPanGrouping", (undoControl_ & kUndoCombinesZooms) != 0);
    profile->writeInt(kSection, L"UndoLayerGrouping", (undoControl_ & kUndoCombinesLayers) != 0);
  }
  history_.controller->setUndoControl(history_.database, undoControl_);
}

}  // namespace

void cmdUndo() { CVrCmdUndo().runUndo(); }
