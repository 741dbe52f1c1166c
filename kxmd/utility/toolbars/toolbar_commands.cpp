#include "utility/toolbars/toolbar_commands.h"

#include <cmath>
#include <limits>
#include <optional>

#include "access/complain.h"
#include "access/host_access.h"
#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "access/resource_scope.h"
#include "kxbase/status.h"
#include "kxcore/init_dialog.h"
#include "kxcore/prompts.h"
#include "kxcore/system.h"
#include "kxcore/toolbars.h"
#include "kxcore/ui_manager.h"
#include "kxcore/units.h"
#include "utility/toolbars/toolbar_dialog.h"

CVrToolbars* hostToolbars() {
  CVrSystem* system = CVrSystem::instance();
  CVrUiManager* manager = system ? system->vrUiManager() : nullptr;
  return manager ? manager->toolbars() : nullptr;
}

void cmdToolbar() {
  if (isScriptOrAppCommandActive() && !kxedInitDialog(false)) {
    cmdToolbarCommandLine();
    return;
  }
  const ResourceModuleScope resources;
  CToolbarSelectD().DoModal();
}

namespace {

constexpr struct {
  const wchar_t* keyword;
  int side;
} kSides[] = {
    {L"Top", kToolbarTop}, {L"Bottom", kToolbarBottom}, {L"Left", kToolbarLeft}, {L"Right", kToolbarRight}};

// A whole number from a length as the user writes it.
std::optional<int> readNumber(const std::wstring& text) {
  double value = 0;
  if (kxdbDisToF(text.c_str(), -1, &value) != RTNORM) return std::nullopt;
  value = std::trunc(value);
  using Limits = std::numeric_limits<int>;
  return value >= Limits::min() && value <= Limits::max() ? std::optional(static_cast<int>(value))
                                                          : std::nullopt;
}

std::optional<int> readPosition(const std::wstring& text) {
  const auto number = readNumber(text);
  return number && *number >= 0 ? number : std::nullopt;
}

struct Position {
  bool hasComma = false;
  std::optional<int> x, y;  // none when it isn't one
};

// What stands behind a second comma doesn't count. Nothing at all is the corner.
Position readPair(const std::wstring& typed) {
  if (typed.empty()) return {true, 0, 0};
  const std::size_t comma = typed.find(L',');
  if (comma == typed.npos) return {};
  const std::wstring rest = typed.substr(comma + 1);
  return {true, readPosition(typed.substr(0, comma)), readPosition(rest.substr(0, rest.find(L',')))};
}

std::optional<std::wstring> ask(unsigned message, const wchar_t* text) {
  wchar_t typed[260];
  return getStringBuf260(0, messageText(message, text), typed) == RTNORM ? std::optional<std::wstring>(typed)
                                                                         : std::nullopt;
}

std::optional<Position> askScreenPosition() {
  while (const auto typed = ask(33707, L"输入新位置 (屏幕坐标) <0,0>: ")) {
    const Position position = readPair(*typed);
    if (position.hasComma && position.x && position.y) return position;
    complain(!position.y ? messageText(33706, L"Y坐标无效。\n") : messageText(33705, L"X坐标无效。\n"));
  }
  return std::nullopt;
}

void complainOfRows() { complain(messageText(33704, L"行无效。\n")); }

std::optional<int> askRows() {
  while (const auto typed = ask(33709, L"输入工具栏的行数 <1>: ")) {
    const auto rows = typed->empty() ? std::optional(1) : readNumber(*typed);
    if (rows && *rows >= 1) return rows;
    complainOfRows();
  }
  return std::nullopt;
}

void floatToolbar(CVrToolbars& toolbars, const std::wstring& name) {
  const auto position = askScreenPosition();
  const auto rows = position ? askRows() : std::nullopt;
  if (rows) toolbars.floatAt(name.c_str(), *position->x, *position->y, *rows);
}

void dockToolbar(CVrToolbars& toolbars, int toolbar, int side) {
  while (const auto typed = ask(33708, L"输入新位置 (水平,垂直) <0,0>: ")) {
    const Position position = readPair(*typed);
    if (!position.x || !position.y) {
      complainOfRows();
      continue;
    }
    toolbars.show(toolbar, true);
    toolbars.dock(toolbar, side, *position.x, *position.y, 1);
    return;
  }
}

void showAll(CVrToolbars& toolbars) {
  KxString choice;
  kxedInitGet(RSG_NONULL, keywordText(10212, L"Show Hide _Show Hide"));
  if (kxedGetKword(messageText(33701, L"\n输入选项 [显示(S)/隐藏(H)]: "), choice) != RTNORM) return;
  for (int i = 0; i < toolbars.count(); ++i) toolbars.show(i, choice.compareNoCase(L"Show") == 0);
}

void place(CVrToolbars& toolbars, int toolbar, const std::wstring& name) {
  const auto choice = askKeyword(
      keywordText(10213, L"Left Right Top Bottom Float Move Show Hide"),
      messageText(33702, L"\n[显示(S)/隐藏(H)/左(L)/右(R)/上(T)/下(B)/浮动(F)] <显示>: "), L"Show");
  if (!choice) return;
  const auto is = [&](const wchar_t* keyword) { return isKeyword(*choice, keyword); };
  if (is(L"Show") || is(L"Hide")) toolbars.show(toolbar, is(L"Show"));
  if (is(L"Float")) floatToolbar(toolbars, name);
  for (const auto& [keyword, side] : kSides)
    if (is(keyword)) dockToolbar(toolbars, toolbar, side);
}

}  // namespace

void cmdToolbarCommandLine() {
  CVrToolbars* toolbars = hostToolbars();
  if (!toolbars) return;
  const std::wstring question(messageText(33700, L"输入工具栏名称或 [全部(ALL)]").view());
  std::wstring prompt = question + L": ";
  for (;;) {
    wchar_t typed[1024];
    kxedInitGet(RSG_OTHER, keywordText(35065, L"All _All"));
    if (getKwordBuf1024(prompt.c_str(), typed) != RTNORM || !*typed) return;
    const std::wstring answer = typed;
    if (text::equalNoCase(answer, L"All")) {
      showAll(*toolbars);
      return;
    }
    const std::size_t dot = answer.find(L'.');
    const std::wstring group = dot == answer.npos ? L"" : answer.substr(0, dot);
    const std::wstring name = dot == answer.npos ? answer : answer.substr(dot + 1);
    const int toolbar = toolbars->find(group.c_str(), name.c_str());
    if (toolbar >= 0) {
      place(*toolbars, toolbar, name);
      return;
    }
    complain(messageText(33703, L"Toolbar not found.\n"));
    prompt = question + L"<" + answer + L">: ";
  }
}
