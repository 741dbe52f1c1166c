#include "view/vports/vports_model.h"

#include "access/complain.h"
#include "access/host_access.h"
#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/text_window.h"
#include "kxcore/viewports.h"
#include "kxdb/symbol_names.h"
#include "kxdb/view_records.h"
#include "view/vports/applying.h"
#include "view/vports/record_sets.h"
#include "view/vports/saving.h"
#include "view/vports/storing.h"

namespace {

bool asksForList(const KxString& answer) { return isKeyword(answer, L"?") || isKeyword(answer, L"_?"); }

// None when the user gave no whole answer.
std::optional<KxString> askText(const KxString& prompt) {
  wchar_t answer[1024];
  if (getStringBuf1024(1, prompt, answer) != RTNORM) return std::nullopt;
  return KxString(text::trim(answer, L" \t"));
}

bool isPossibleName(const KxString& name) {
  return name.view().find_first_of(L"<>/\\\":?*|,=`") == std::wstring_view::npos &&
         kxdbSNValid(name, 0) == RTNORM;
}

}  // namespace

CVrCmdVportsModel::CVrCmdVportsModel() : database_(workingDrawing()) {
  collectConfigurations(set_, database_);
}
CVrCmdVportsModel::~CVrCmdVportsModel() = default;

void CVrCmdVportsModel::run() {
  while (state_ != State::End && state_ != State::Refresh) state_ = next();
  if (state_ == State::Refresh) refreshCurrentView(false);
}

CVrCmdVportsModel::State CVrCmdVportsModel::next() {
  switch (state_) {
    case State::Main:
      return promptMainOption();
    case State::Save:
      return promptSave();
    case State::Restore:
      return promptRestore();
    case State::Delete:
      return promptDelete();
    case State::Join:
      return joinViewports();
    case State::ListSaved:
      return promptList(false);
    case State::ListAll:
      return promptList(true);
    case State::Two:
      return promptTwoArrangement();
    case State::Three:
      return promptThreeArrangement();
    default:
      return State::End;
  }
}

CVrCmdVportsModel::State CVrCmdVportsModel::promptMainOption() {
  const auto answer = askKeyword(
      keywordText(10226, L"Save Restore Delete Join SIngle ? 2 3 4 _Save Restore Delete Join SIngle ? 2 3 4"),
      messageText(30045, L"\n输入选项 [保存(S)/恢复(R)/删除(D)/合并(J)/单一(SI)/?/2/3/4] <3>:"));
  if (!answer) return State::End;
  static constexpr struct {
    const wchar_t* keyword;
    State state;
  } kOptions[] = {{L"", State::Three},        {L"Save", State::Save}, {L"Restore", State::Restore},
                  {L"Delete", State::Delete}, {L"Join", State::Join}, {L"?", State::ListAll},
                  {L"2", State::Two},         {L"3", State::Three}};
  for (const auto& option : kOptions)
    if (isKeyword(*answer, option.keyword)) return option.state;
  if (isKeyword(*answer, L"4")) return divide(4, 0);
  if (!isKeyword(*answer, L"SIngle")) return State::End;
  makeSingleViewport();
  return State::Refresh;
}

CVrCmdVportsModel::State CVrCmdVportsModel::promptSave() {
  const auto name = askText(messageText(30046, L"\n输入新视口配置的名称或 [?]:"));
  if (!name || name->isEmpty()) return State::End;
  if (asksForList(*name)) return State::ListSaved;
  if (!isPossibleName(*name)) {
    complain(messageText(30057, L"\n视口配置名无效。"));
    kxedEatCommandThroat();
    return State::Save;
  }
  const auto mayReplace = confirmReplaceConfiguration(set_, *name);
  if (!mayReplace) return State::End;
  if (!*mayReplace) return State::Save;
  saveUnderName(set_, *name);
  return State::End;
}

CVrCmdVportsModel::State CVrCmdVportsModel::promptRestore() {
  const auto name = askText(messageText(30047, L"\n输入要恢复的视口配置名或 [?]:"));
  if (!name || name->isEmpty()) return State::End;
  if (asksForList(*name)) return State::ListSaved;
  if (findConfiguration(set_, *name) >= 0) {
    if (!restoreConfiguration(set_, *name)) complain(messageText(35102, L"\n未恢复视口配置“%s”。"), *name);
    return State::Refresh;
  }
  complain(messageText(30055, L"\n找不到视口配置“%s”。"), *name);
  kxedEatCommandThroat();
  return State::Restore;
}

CVrCmdVportsModel::State CVrCmdVportsModel::promptDelete() {
  const auto name = askText(messageText(30048, L"\n输入要删除的视口配置名 <无>:"));
  if (!name || name->isEmpty()) return State::End;
  const bool isFound = findConfiguration(set_, *name) >= 0, isDeleted = deleteConfiguration(set_, *name);
  if (isScriptOrAppCommandActive() && integerVariable(L"CMDECHO") == 0) return State::End;
  if (!isFound)
    complain(messageText(30054, L"\n未找到匹配的视口配置。"));
  else if (!isDeleted)
    complain(messageText(35104, L"\n未删除视口配置“%s”。"), *name);
  else
    kxutPrintf(messageText(30058, L"\n已删除一个视口配置。"));
  return State::End;
}

CVrCmdVportsModel::State CVrCmdVportsModel::promptList(bool fromMainPrompt) {
  const auto pattern = askText(messageText(30049, L"\n输入要列出的视口配置的名称 <*>:"));
  if (!pattern) return State::End;
  kxedTextScr();
  listConfigurations(set_, *pattern, fromMainPrompt);
  return State::End;
}

CVrCmdVportsModel::State CVrCmdVportsModel::promptTwoArrangement() {
  const auto answer = askKeyword(keywordText(10227, L"Horizontally Vertically _Horizontally Vertically"),
                                 messageText(30065, L"\n输入配置选项 [水平(H)/垂直(V)] <垂直>: "));
  if (!answer) return State::End;
  return divide(2, isKeyword(*answer, L"Horizontally") ? 0 : 1);
}

CVrCmdVportsModel::State CVrCmdVportsModel::promptThreeArrangement() {
  constexpr const wchar_t* kArrangements[] = {L"Horizontal", L"Vertical", L"Above", L"Below", L"Left"};
  const auto answer = askKeyword(
      keywordText(10228,
                  L"Horizontal Vertical Above Below Left Right _Horizontal Vertical Above Below Left Right"),
      messageText(30066, L"\n输入配置选项 [水平(H)/垂直(V)/上(A)/下(B)/左(L)/右(R)] <右>: "));
  if (!answer) return State::End;
  int arrangement = 0;
  for (const wchar_t* keyword : kArrangements) {
    if (isKeyword(*answer, keyword)) break;
    ++arrangement;
  }
  return divide(3, arrangement);
}

CVrCmdVportsModel::State CVrCmdVportsModel::divide(int viewportCount, int arrangement) {
  const VportsDivision division{
      .viewportCount = viewportCount, .arrangement = arrangement, .onlyCurrentViewport = true};
  if (!applyConfiguration(set_, division, false, VportsTiles())) printTooSmallToDivide();
  return State::Refresh;
}

void CVrCmdVportsModel::makeSingleViewport() {
  const int active = activeConfigurationIndex(set_);
  if (active < 0 || set_.configurations[active].ids.length() < 2) return;
  const VportsConfiguration& shown = set_.configurations[active];
  const KxDbObjectId currentId = findRecordByViewportNumber(shown, currentViewportNumber());
  ChangedRecords others(shown.ids, currentId);
  ViewportRecordPointer current(currentId, KxDb::kForWrite);
  if (!current || !others.areOpen()) return;
  current->setLowerLeftCorner({0, 0});
  current->setUpperRightCorner({1, 1});
  current.close();
  others.erase();
  kxedVportTableRecords2Vports();
}
