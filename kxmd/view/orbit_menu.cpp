#include <utility>

#include "access/host_access.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "kxbase/status.h"
#include "kxcore/documents.h"
#include "kxcore/frame_services.h"
#include "kxcore/menu_macro.h"
#include "kxcore/system.h"
#include "kxdb/visual_style.h"
#include "view/orbit_filter.h"
#include "view/visual_style_menu.h"
#include "win/keys.h"

namespace {

enum Item {
  kExit = 5036,
  kPan = 5037,
  kZoom = 5038,
  kZoomWindow = 5040,
  kZoomExtents = 5042,
  kConstrained = 5043,
  kFree,
  kContinuous,
  kCompass,
  kGrid,
  kUcsIcon,
  kFirstView = 5049,
  kFirstVisualStyle = 6000,
  kLastVisualStyle = 6999
};

constexpr struct {
  std::uint32_t textId;
  const wchar_t* text;
  const wchar_t* macro;
} kViews[] = {
    {33815, L"俯视", L"^C^C_-VIEW _TOP"},         {33816, L"仰视", L"^C^C_-VIEW _BOTTOM"},
    {33817, L"前视", L"^C^C_-VIEW _FRONT"},       {33818, L"后视", L"^C^C_-VIEW _BACK"},
    {33819, L"左", L"^C^C_-VIEW _LEFT"},          {33820, L"右", L"^C^C_-VIEW _RIGHT"},
    {33821, L"西南等轴测", L"^C^C_-VIEW _SWISO"}, {33822, L"东南等轴测", L"^C^C_-VIEW _SEISO"},
    {33823, L"东北等轴测", L"^C^C_-VIEW _NEISO"}, {33824, L"西北等轴测", L"^C^C_-VIEW _NWISO"},
};

// The commands of the modes, in their order.
constexpr const wchar_t* kModeCommands[] = {L"3DXORBIT", L"3DYORBIT", L"3DZORBIT",
                                            L"3DORBIT",  L"3DFORBIT", L"3DCORBIT"};

bool isGridOn() { return integerVariable(L"GRIDMODE").value_or(0) > 0; }
bool isUcsIconOn() { return integerVariable(L"UCSICON").value_or(0) & 1; }
bool isInBlockEditor() { return integerVariable(L"BLOCKEDITOR") == 1; }

void append(HMENU menu, int item, std::uint32_t textId, const wchar_t* text, bool isChecked = false) {
  AppendMenuW(menu, isChecked ? MF_CHECKED : MF_STRING, static_cast<UINT>(item), messageText(textId, text));
}

void appendLine(HMENU menu) { AppendMenuW(menu, MF_SEPARATOR, 0, nullptr); }

HMENU appendMenu(HMENU menu, const KxString& caption) {
  const HMENU inner = CreatePopupMenu();
  AppendMenuW(menu, MF_POPUP, reinterpret_cast<std::uintptr_t>(inner), caption);
  return inner;
}

// The command that goes on with an orbit: the one that runs, or that of the mode where it stands for a mode.
KxString commandToGoOn(OrbitMode mode) {
  const KxString all = textVariable(L"CMDNAMES").value_or(KxString());
  const std::wstring_view running = all.view().substr(all.view().rfind(L'\'') + 1);
  const wchar_t* command = kModeCommands[static_cast<int>(mode)];
  for (const wchar_t* name : kModeCommands)
    if (running == name) return command;
  for (const wchar_t* name : {L"RTROT", L"RTROTX", L"RTROTY", L"RTROTZ"})
    if (running == name) return command;
  return running;
}

}  // namespace

bool CGs3dorbitMsgFilter::onRButtonDown(const MSG&) {
  const HMENU menu = makeMenu();
  if (!menu) return true;
  POINT cursor;
  GetCursorPos(&cursor);
  const int item = CVrSystem::instance()->vrFrameServices()->trackPopupMenu(menu, cursor.x, cursor.y, 0, 0);
  DestroyMenu(menu);
  return choose(item);
}

HMENU CGs3dorbitMsgFilter::makeMenu() {
  const HMENU menu = CreatePopupMenu();
  if (!menu) return nullptr;
  const OrbitMode mode = orbit_.mode();
  append(menu, kExit, 33801, L"退出");
  appendLine(menu);
  append(menu, kConstrained, 33808, L"受约束的动态观察", mode == OrbitMode::Constrained);
  append(menu, kFree, 33809, L"自由动态观察", mode == OrbitMode::Free);
  append(menu, kContinuous, 33810, L"连续动态观察", mode == OrbitMode::Continuous);
  appendLine(menu);
  if (!transparent) {
    append(menu, kPan, 33802, L"平移");
    append(menu, kZoom, 33803, L"缩放");
    appendLine(menu);
  }
  append(menu, kZoomWindow, 33805, L"窗口缩放");
  append(menu, kZoomExtents, 33807, L"范围缩放");
  appendLine(menu);
  const HMENU views = appendMenu(menu, messageText(33814, L"预设视图"));
  for (int item = kFirstView; const auto& row : kViews) append(views, item++, row.textId, row.text);
  appendLine(menu);
  addVisualStyles(menu);
  const HMENU aids = appendMenu(menu, messageText(33831, L"视觉辅助工具"));
  if (view->viewDatabase())
    append(aids, kCompass, 33811, L"指南针", integerVariable(L"COMPASS").value_or(0) > 0);
  append(aids, kGrid, 33812, L"栅格", isGridOn());
  append(aids, kUcsIcon, 33813, L"UCS 图标", isUcsIconOn());
  return menu;
}

void CGs3dorbitMsgFilter::addVisualStyles(HMENU menu) {
  const KxString caption = messageText(33825, L"视觉样式");
  visualStyleIds_.removeAll();
  if (isInBlockEditor()) {
    AppendMenuW(menu, MF_GRAYED, 0, caption);
    return;
  }
  const HMENU styles = appendMenu(menu, caption);
  if (!view->viewDatabase()) return;
  const KxDbObjectId current = kxdbGetViewportVisualStyle();
  for (const VisualStyleItem& style : buildVisualStyleMenuList(*view->viewDatabase())) {
    const int item = kFirstVisualStyle + visualStyleIds_.append(style.id);
    AppendMenuW(styles, style.id == current ? MF_CHECKED : MF_STRING, static_cast<UINT>(item), style.text);
  }
}

bool CGs3dorbitMsgFilter::choose(int item) {
  switch (item) {
    case kExit:
      if (ended) return false;
      orbit_.setFlag(true);
      onEnd();
      break;
    case kPan:
      runMenuMacro(L"^C^C_RTPAN", false);
      break;
    case kZoom:
      runMenuMacro(L"^C^C_RTZOOM", false);
      break;
    case kZoomWindow:
      zoomWindowState = ZoomWindow::FirstCorner;
      break;
    case kZoomExtents:
      zoomExtents();
      break;
    case kConstrained:
      chooseMode(OrbitMode::Constrained);
      break;
    case kFree:
      chooseMode(OrbitMode::Free);
      break;
    case kContinuous:
      chooseMode(OrbitMode::Continuous);
      break;
    case kCompass:
      switchCompass();
      break;
    case kGrid:
      runMenuMacro(isGridOn() ? L"^C^C_GRIDMODE 0" : L"^C^C_GRIDMODE 1", true);
      break;
    case kUcsIcon:
      runMenuMacro(isUcsIconOn() ? L"^C^C_UCSICON _OFF" : L"^C^C_UCSICON _ON", true);
      break;
    default:
      if (item >= kFirstView && item < kFirstView + static_cast<int>(std::size(kViews)))
        runMenuMacro(kViews[item - kFirstView].macro, true);
      else if (item >= kFirstVisualStyle && item <= kLastVisualStyle &&
               item - kFirstVisualStyle < visualStyleIds_.length())
        setVisualStyle(visualStyleIds_[item - kFirstVisualStyle]);
  }
  return true;
}

void CGs3dorbitMsgFilter::chooseMode(OrbitMode mode) {
  if (orbit_.mode() == mode) return;
  stopAnimationTimer();
  orbit_.setMode(mode);
}

void CGs3dorbitMsgFilter::switchCompass() {
  if (!view->viewDatabase()) return;
  setIntegerVariable(L"COMPASS", integerVariable(L"COMPASS").value_or(0) == 0);
  orbit_.refreshOrbitAids();
}

void CGs3dorbitMsgFilter::setVisualStyle(KxDbObjectId style) {
  constexpr int kForWriting = 4;
  KxApDocManager* documents = kxDocManagerPtr();
  KxApDocument* document = documents->currentDocument();
  if (documents->lockDocument(document, kForWriting, nullptr, nullptr, true) != Kstx::eOk) return;
  const bool isSet = kxdbSetViewportVisualStyle(style) == Kstx::eOk;
  documents->unlockDocument(document);
  if (isSet) orbit_.keepDisplay();
  kxedUpdateDisplay();
}

void CGs3dorbitMsgFilter::runMenuMacro(const wchar_t* macro, bool reissue) {
  viewChanged = true;
  const KxString command = commandToGoOn(orbit_.mode());
  CVrInputCenter* current = drawingViewOf(currentViewContext());
  if (!current) return;
  current->setInputSwitch(false);
  kxedMenuMacro(macro, false, true);
  if (reissue) kxedMenuMacro(command, false, true);
  current->setInputSwitch(true);
}
