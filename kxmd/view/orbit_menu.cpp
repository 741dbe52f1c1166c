/*
 * Builds the right-click menu of an orbit from tables of rows and carries out the chosen item.
 * Modes, the compass, zooming to a window or the extents, and visual styles are dealt with inside
 * the running orbit. The rest goes to the host as macros that cancel the running command, after
 * which the orbit is issued again unless the user chose to pan or zoom.
 */
#include <utility>

#include "access/host_access.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "kxbase/status.h"
#include "kxcore/documents.h"
#include "kxcore/menu_macro.h"
#include "kxdb/visual_style.h"
#include "view/orbit_filter.h"
#include "view/view_menu.h"
#include "view/visual_style_menu.h"

namespace {

// The views count up from kFirstView and the styles from kFirstVisualStyle. With ten views, 5049
// to 5058 are taken, so a new item must stay out of that range and of 6000 to 6999.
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

// The place in this table is the item's number less kFirstView: 5051 is at index 2, the front
// view. addViews and choose both rely on this order.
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
// UCSICON is a set of bits, and the lowest one turns the icon on: 3 counts as on, 2 as off.
bool isUcsIconOn() { return integerVariable(L"UCSICON").value_or(0) & 1; }
bool isInBlockEditor() { return integerVariable(L"BLOCKEDITOR") == 1; }

// What the rows need to decide whether they are offered and checked. The function leads back into
// the filter, which the rows can't reach by themselves.
struct MenuState {
  OrbitMode mode;
  bool isTransparent;
  bool hasDrawing;
  std::function<void(CMenu&)> addVisualStyles;
};
using Row = MenuRow<MenuState>;

template <OrbitMode mode>
UINT ofMode(const MenuState& state, unsigned) {
  return checkedIf(state.mode == mode);
}
bool isNotTransparent(const MenuState& state) { return !state.isTransparent; }
bool isStyled(const MenuState&) { return !isInBlockEditor(); }

constexpr Row kAids[] = {
    {33811, L"指南针", kCompass,
     [](const MenuState&, unsigned) { return checkedIf(integerVariable(L"COMPASS").value_or(0) > 0); },
     [](const MenuState& state) { return state.hasDrawing; }},
    {33812, L"栅格", kGrid, [](const MenuState&, unsigned) { return checkedIf(isGridOn()); }},
    {33813, L"UCS 图标", kUcsIcon, [](const MenuState&, unsigned) { return checkedIf(isUcsIconOn()); }},
};

void addViews(CMenu& menu, const MenuState&) {
  for (UINT item = kFirstView; const auto& view : kViews)
    menu.AppendMenu(MF_STRING, item++, messageText(view.textId, view.text));
}
void addStyles(CMenu& menu, const MenuState& state) { state.addVisualStyles(menu); }

// The two rows for visual styles have opposite conditions, so the block editor gets a greyed item
// in place of the popup.
constexpr Row kMenu[] = {
    {33801, L"退出", kExit},
    Row::separator(),
    {33808, L"受约束的动态观察", kConstrained, ofMode<OrbitMode::Constrained>},
    {33809, L"自由动态观察", kFree, ofMode<OrbitMode::Free>},
    {33810, L"连续动态观察", kContinuous, ofMode<OrbitMode::Continuous>},
    Row::separator(),
    {33802, L"平移", kPan, nullptr, isNotTransparent},
    {33803, L"缩放", kZoom, nullptr, isNotTransparent},
    Row::separator(isNotTransparent),
    {33805, L"窗口缩放", kZoomWindow},
    {33807, L"范围缩放", kZoomExtents},
    Row::separator(),
    popup(33814, L"预设视图", addViews),
    Row::separator(),
    popup(33825, L"视觉样式", addStyles, isStyled),
    {33825, L"视觉样式", 0, [](const MenuState&, unsigned) { return MF_GRAYED; },
     [](const MenuState& state) { return !isStyled(state); }},
    popup(33831, L"视觉辅助工具", kAids),
};

// The command that goes on with an orbit: the one that runs, or that of the mode where it stands for a mode.
KxString commandToGoOn(OrbitMode mode) {
  // CMDNAMES joins nested commands with apostrophes, so LINE'3DORBIT gives 3DORBIT. Without an
  // apostrophe, rfind answers npos, and adding 1 wraps to 0, which keeps the whole text.
  const KxString all = textVariable(L"CMDNAMES").value_or(KxString());
  const std::wstring_view running = all.view().substr(all.view().rfind(L'\'') + 1);
  // The mode is the index, so the table must keep the order of OrbitMode.
  const wchar_t* command = kModeCommands[static_cast<int>(mode)];
  // The mode may have been changed since the command began: a 3DORBIT switched to continuous goes
  // on as 3DCORBIT.
  for (const wchar_t* name : kModeCommands)
    if (running == name) return command;
  for (const wchar_t* name : {L"RTROT", L"RTROTX", L"RTROTY", L"RTROTZ"})
    if (running == name) return command;
  return running;
}

}  // namespace

bool CGs3dorbitMsgFilter::onRButtonDown(const MSG&) {
  CMenu menu;
  if (!menu.CreatePopupMenu()) return true;
  // Must be empty before the menu is filled, because the items are numbered by their place in this
  // list.
  visualStyleIds_.removeAll();
  fill(menu, kMenu,
       MenuState{orbit_.mode(), transparent, view->viewDatabase() != nullptr,
                 [this](CMenu& styles) { addVisualStyles(styles); }});
  return choose(chooseAtCursor(menu));
}

void CGs3dorbitMsgFilter::addVisualStyles(CMenu& menu) {
  if (!view->viewDatabase()) return;
  const KxDbObjectId current = kxdbGetViewportVisualStyle();
  for (const VisualStyleItem& style : buildVisualStyleMenuList(*view->viewDatabase())) {
    // append answers the index of the new entry, so the third style becomes 6002 and choose finds
    // it at index 2.
    const int item = kFirstVisualStyle + visualStyleIds_.append(style.id);
    menu.AppendMenu(checkedIf(style.id == current), static_cast<UINT>(item), style.text);
  }
}

bool CGs3dorbitMsgFilter::choose(int item) {
  switch (item) {
    case kExit:
      // An orbit that has ended already isn't ended a second time.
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
      // The macro names the new value instead of toggling, so the state is read at the moment of
      // the choice.
      runMenuMacro(isGridOn() ? L"^C^C_GRIDMODE 0" : L"^C^C_GRIDMODE 1", true);
      break;
    case kUcsIcon:
      runMenuMacro(isUcsIconOn() ? L"^C^C_UCSICON _OFF" : L"^C^C_UCSICON _ON", true);
      break;
    default:
      // A style counts only if the last menu offered it: after three styles, 6000 to 6002 are
      // accepted. A number outside both ranges does nothing.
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
  // Stopped before the change, so that the animation of a continuous orbit doesn't run on into the
  // new mode.
  stopAnimationTimer();
  orbit_.setMode(mode);
}

void CGs3dorbitMsgFilter::switchCompass() {
  if (!view->viewDatabase()) return;
  // A missing value or 0 becomes 1, and other values become 0. The variable is set first because
  // refreshOrbitAids reads it again.
  setIntegerVariable(L"COMPASS", integerVariable(L"COMPASS").value_or(0) == 0);
  orbit_.refreshOrbitAids();
}

void CGs3dorbitMsgFilter::setVisualStyle(KxDbObjectId style) {
  constexpr int kForWriting = 4;
  KxApDocManager* documents = kxDocManagerPtr();
  KxApDocument* document = documents->currentDocument();
  // The style is set only under a write lock on the document. When the lock is refused nothing
  // changes, and once it is held it is released whether or not the style could be set.
  if (documents->lockDocument(document, kForWriting, nullptr, nullptr, true) != Kstx::eOk) return;
  const bool isSet = kxdbSetViewportVisualStyle(style) == Kstx::eOk;
  documents->unlockDocument(document);
  // Without this, the end of the orbit could bring the earlier style back.
  if (isSet) orbit_.keepDisplay();
  kxedUpdateDisplay();
}

void CGs3dorbitMsgFilter::runMenuMacro(const wchar_t* macro, bool reissue) {
  viewChanged = true;
  // Asked for before the macro is sent, since its ^C^C cancels the running command, which CMDNAMES
  // would then no longer name.
  const KxString command = commandToGoOn(orbit_.mode());
  CVrInputCenter* current = drawingViewOf(currentViewContext());
  if (!current) return;
  current->setInputSwitch(false);
  kxedMenuMacro(macro, false, true);
  // Follows the macro, so the host makes its change first and the orbit then starts again.
  if (reissue) kxedMenuMacro(command, false, true);
  current->setInputSwitch(true);
}
