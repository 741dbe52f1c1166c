/*
 * Builds the formatting panel, a popup window with two toolbars that carry the boxes and number
 * fields, and settles who gets the keyboard. The constructor depends on its order: the window, the
 * bars in it, the controls in the bars, the layout, and then a first update() of everything. The
 * focus belongs to the text unless the user is in an entry field, so a click on the panel, Esc and
 * a Tab that finds no other field give it back. The heights in the list are kept in a static
 * member for the next panel.
 */
#include "text/view/panel.h"

#include "access/display_scale.h"
#include "access/local_message.h"
#include "access/resource_scope.h"
#include "access/variables.h"
#include "kstx/palette_set.h"
#include "kxbase/status.h"
#include "kxcore/main_frame.h"
#include "kxcore/units.h"
#include "kxdb/layer.h"
#include "text/editor/session.h"
#include "text/view/panel_buttons.h"
#include "win/dialog.h"
#include "win/drop_list.h"
#include "win/keys.h"
#include "win/metrics.h"

// The panel's window and the controls in it.

namespace {

constexpr int kPanelWidth = 878, kPanelHeight = 80, kBarHeight = 22;
constexpr double kLeastHeight = 1e-9;  // of text; none can be 0

bool isListOpen(const CWnd& box) { return box.SendMessage(CB_GETDROPPEDSTATE) != 0; }

KxArray<KxString> entriesOf(const CComboBox& box) {
  KxArray<KxString> all;
  CString text;
  for (int i = 0; i < box.GetCount(); ++i) {
    box.GetLBText(i, text);
    all.append(KxString(text));
  }
  return all;
}

}  // namespace

bool isInplaceToolbarVisible() {
  constexpr int kAlways = 1, kWithoutRibbon = 2;
  const auto mode = integerVariable(L"MTEXTTOOLBAR");
  // With 2 the ribbon decides; a value other than 1 and 2 hides the panel.
  return mode == kAlways || (mode == kWithoutRibbon && !RibbonPeleteSetIsVisible());
}

InplacePanel::InplacePanel(InplaceSession& session)
    : FloatingToolbar(session.drawingView),
      session_(session),
      colorBox_(session),
      height_{.id = PanelId::Height, .least = kLeastHeight},
      numbers_{PanelNumber(kObliqueAngle), PanelNumber(kTracking), PanelNumber(kWidthFactor)} {
  const ResourceModuleScope resources;
  // A size to begin with: layOut() sets the final height from the bars.
  const RECT place{0, 0, scaleForDpi(kPanelWidth), scaleForDpi(kPanelHeight)};
  Create(L"KSTX::TextEditor", messageText(32701, L"文字格式"), WS_POPUP | WS_BORDER, place,
         kxedGetKstxFrame(), 0);
  createBars();
  createBoxes();
  for (PanelNumber& number : numbers_) number.create(lowerBar_);
  layOut();
  explainBoxes();
  placeAboveText();
  update(kEverythingChanged);
}

// The focus must not come to a window that goes, and an entry that is left now comes too late.
InplacePanel::~InplacePanel() {
  // Set before the focus moves: from here on OnCommand() answers TRUE by itself, and what the
  // controls report while they go reaches no handler.
  isClosing_ = true;
  if (const HWND focus = ::GetFocus(); focus == m_hWnd || ::IsChild(m_hWnd, focus)) giveFocusBack();
  // Has to happen before DestroyWindow(), because the entries live in the box. Those that can't be
  // read as a number above 0 are dropped.
  savedHeights.clear();
  for (const KxString& text : heightList())
    if (double height = 0; kxdbDisToF(text, -1, &height) == RTNORM && height > 0)
      savedHeights.push_back(height);
  DestroyWindow();
}

void InplacePanel::createBars() {
  const SIZE picture = panelPictureSize();
  // An MFC toolbar wants its buttons at least 7 pixels wider and 6 higher than the pictures.
  // Unscaled, 16 by 16 gives 23 by 22, and 22 is kBarHeight.
  const SIZE button{picture.cx + scaleForDpi(7), picture.cy + scaleForDpi(6)};
  upperBar_.Create(this, WS_CHILD | WS_VISIBLE, PanelId::Bar);
  upperBar_.SetSizes(button, picture);
  loadUpperPictures(upperImages_);
  upperBar_.SetImageList(&upperImages_);
  addUpperButtons(upperBar_);

  lowerBar_.Create(this, WS_CHILD, PanelId::Bar);
  lowerBar_.SetSizes(button, picture);
  loadLowerPictures(lowerImages_, lowerDisabledImages_);
  lowerBar_.SetImageList(&lowerImages_);
  lowerBar_.SetDisabledImageList(&lowerDisabledImages_);
  addLowerButtons(lowerBar_);
}

// Only fields that are typed into are stops of the Tab key: elsewhere it belongs to the text.
void InplacePanel::createBoxes() {
  createBox(styleBox_, upperBar_, PanelId::Style, 100, CBS_DROPDOWNLIST | CBS_SORT);
  createBox(fontBox_, upperBar_, PanelId::Font, 150, CBS_DROPDOWNLIST | CBS_SORT);
  createBox(heightBox_, upperBar_, PanelId::Height, 100, CBS_DROPDOWN | CBS_SORT | WS_TABSTOP);
  createBox(colorBox_, upperBar_, PanelId::Color, 150,
            CBS_DROPDOWNLIST | CBS_OWNERDRAWFIXED | CBS_HASSTRINGS);
  // Compared by the text shown, so that two heights that look alike in the current format give one
  // entry.
  for (const double height : savedHeights)
    if (const KxString text = shownLength(height); heightBox_.FindStringExact(-1, text) < 0)
      heightBox_.AddString(text);
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(session_.model->mtext()->layerId());
  // When the layer can't be opened, layerColor stays as it was.
  if (layer) colorBox_.layerColor = layer->color();
}

void InplacePanel::layOut() {
  constexpr UINT kEtchedLine = 0x10;
  const int x = GetSystemMetrics(SM_CXSIZEFRAME), y = GetSystemMetrics(SM_CYSIZEFRAME);
  const int right = scaleForDpi(kPanelWidth), barHeight = scaleForDpi(kBarHeight);
  // Each value builds on the one before. Unscaled and with a frame of 4, the line lies at 28, the
  // lower bar at 32, and the window becomes 32 + 22 + 8 + 3 = 65 high.
  const int line = y + scaleForDpi(24), lower = line + scaleForDpi(4);
  upperBar_.MoveWindow(CRect(x, y, right, y + barHeight));
  separator_.Create(L"Static", L"", WS_CHILD | WS_VISIBLE | kEtchedLine,
                    {x, line, right - barHeight, line + std::max(2, scaleForDpi(2))}, this, 0);
  lowerBar_.MoveWindow(CRect(x, lower, right, lower + barHeight));
  MoveWindow(CRect(0, 0, right, lower + barHeight + 2 * y + scaleForDpi(3)));

  LOGFONTW font;
  CFont::FromHandle(GetStockObject(DEFAULT_GUI_FONT))->GetLogFont(&font);
  // Windows don't own the font that they are given. It is a member so that it lasts until the
  // destructor has destroyed them.
  panelFont_.CreateFontIndirect(&font);
  for (CWnd* window : std::initializer_list<CWnd*>{this, &upperBar_, &lowerBar_, &styleBox_, &fontBox_,
                                                   &heightBox_, &colorBox_})
    window->SetFont(&panelFont_);
}

void InplacePanel::explainBoxes() {
  tips_.Create(this, TTS_ALWAYSTIP);
  tips_.SetMaxTipWidth(365);
  tips_.AddTool(&styleBox_, messageText(32702, L"Style"));
  tips_.AddTool(
      &fontBox_,
      messageText(32703, L"Font\nSpecifies a font for new text or changes the font of selected text"));
  tips_.AddTool(
      &heightBox_,
      messageText(32704,
                  L"Text Height\nSets the character height in drawing units for new or selected text"));
  tips_.AddTool(
      &colorBox_,
      messageText(32712, L"Color\nSpecifies a color for new text or changes the color of selected text"));
  tips_.Activate(TRUE);
}

KxArray<KxString> InplacePanel::heightList() const { return entriesOf(heightBox_); }
KxArray<KxString> InplacePanel::fontList() const { return entriesOf(fontBox_); }

const KxFontEntry* InplacePanel::lookupFont(const KxString& name) const {
  // An exact match goes first, so that a looser one can't hide it.
  if (const KxFontEntry* exact = fontBox_.findExactly(name)) return exact;
  const KxFontEntry* entry = fontBox_.findByFontName(name);
  return entry ? entry : fontBox_.findByListName(name);
}

// Besides the height box and its inner field, a window counts that reports DLGC_HASSETSEL, as edit
// controls do. That takes in such fields outside the panel too; null is no entry.
bool InplacePanel::isEntry(HWND window) const {
  return window && (window == heightBox_.m_hWnd || ::IsChild(heightBox_.m_hWnd, window) ||
                    ::SendMessageW(window, WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL);
}

// Keys belong to a list only while it is open.
bool InplacePanel::ownsWindow(HWND window) {
  // With its list closed, such a box disowns its keys, and the message hook may carry them to the
  // text. The height box isn't in this loop: as a child of the panel it is owned whether open or
  // not.
  for (const CWnd* box : std::initializer_list<const CWnd*>{&styleBox_, &fontBox_, &colorBox_})
    if (window == box->m_hWnd || ::IsChild(box->m_hWnd, window)) return isListOpen(*box);
  return window == m_hWnd || ::IsChild(m_hWnd, window);
}

// By another control of the panel, or a field of another window.
void InplacePanel::giveFocusBackUnlessUsed() {
  const HWND focus = ::GetFocus();
  if (!isEntry(focus) && !::IsChild(m_hWnd, focus)) giveFocusBack();
}

BOOL InplacePanel::OnCommand(WPARAM wParam, LPARAM lParam) {
  return isClosing_ || FloatingToolbar::OnCommand(wParam, lParam);
}

BOOL InplacePanel::PreTranslateMessage(MSG* message) {
  // The tooltip control doesn't see the mouse over other windows by itself and has to be told.
  if (message->message == WM_MOUSEMOVE) tips_.RelayEvent(message);
  if (!::IsChild(m_hWnd, message->hwnd) || !isEntry(message->hwnd)) return FALSE;
  const bool isKey = message->message == WM_KEYDOWN;
  // While the height list is open, Esc doesn't leave the field but goes on to IsDialogMessageW.
  if (isKey && message->wParam == VK_ESCAPE && !isListOpen(heightBox_)) {
    giveFocusBack();
    return TRUE;
  }
  // Moves the focus between the controls with WS_TABSTOP. If it is still in the same window after
  // Tab, there was nowhere to go.
  const BOOL isDone = IsDialogMessageW(m_hWnd, message);
  // There may be no other field.
  if (isKey && message->wParam == VK_TAB && ::GetFocus() == message->hwnd) giveFocusBack();
  return isDone;
}

LRESULT InplacePanel::OnMouseActivate(WPARAM, LPARAM) {
  // A field in use keeps the focus, and the click is treated as usual. Otherwise MA_NOACTIVATE
  // lets the click work the button without making the panel the active window.
  if (isEntry(::GetFocus())) return Default();
  giveFocusBack();
  return MA_NOACTIVATE;
}
