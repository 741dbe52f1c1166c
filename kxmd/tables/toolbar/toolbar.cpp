#include "tables/toolbar/toolbar.h"

#include "access/display_scale.h"
#include "access/local_message.h"
#include "access/resource_scope.h"
#include "kxcore/main_frame.h"
#include "kxdb/open.h"
#include "tables/editor/message_hook.h"
#include "tables/editor/table_editor.h"
#include "tables/toolbar/toolbar_layout.h"
#include "win/drop_list.h"
#include "win/keys.h"
#include "win/metrics.h"

// The toolbar's window, and what it shows of the cells.

using namespace TableTool;

namespace {
// What the height of a box's entries is set for.
constexpr WPARAM kSelectedEntry = static_cast<WPARAM>(-1), kAllEntries = 0;
}  // namespace

tableInplacePanel::tableInplacePanel() : FloatingToolbar(kxedGetKstxDwgView()->m_hWnd) {}

// The focus must not stay in a window that goes.
tableInplacePanel::~tableInplacePanel() {
  if (const HWND focus = ::GetFocus(); m_hWnd && (focus == m_hWnd || ::IsChild(m_hWnd, focus)))
    giveFocusBack();
  DestroyWindow();
}

bool tableInplacePanel::create(KxEdTableInplaceEditor& editor) {
  const ResourceModuleScope resources;
  editor_ = &editor;
  const RECT place{0, 0, scaleForDpi(890), scaleForDpi(65)};
  if (!Create(L"KSTX::TableInplaceEditor", messageText(45132, L"Table"), WS_POPUP | WS_BORDER, place,
              kxedGetKstxFrame(), 0))
    return false;
  createControls();
  fillCellStyleList();
  return true;
}

void tableInplacePanel::createControls() {
  const SIZE picture{scaleForDpi(16), scaleForDpi(16)};
  bar_.Create(this, WS_CHILD | WS_VISIBLE, Bar);
  bar_.SetSizes({picture.cx + scaleForDpi(7), picture.cy + scaleForDpi(6)}, picture);
  loadTablePictures(pictures_, picture);
  bar_.SetImageList(&pictures_);
  addTableButtons(bar_);
  RECT client;
  GetClientRect(&client);
  bar_.MoveWindow(client);

  constexpr DWORD kStyle = CBS_DROPDOWNLIST | CBS_OWNERDRAWFIXED | CBS_HASSTRINGS | WS_TABSTOP;
  createBox(backgroundBox_, bar_, Background, 150, kStyle);
  backgroundBox_.fill();
  createBox(styleBox_, bar_, Style, 150, kStyle);
  constexpr LPARAM kStyleHeight = 15;
  for (const WPARAM part : {kSelectedEntry, kAllEntries})
    styleBox_.SendMessage(CB_SETITEMHEIGHT, part, kStyleHeight);
  if (isDisplayScaled())
    for (CComboBox* box : std::initializer_list<CComboBox*>{&backgroundBox_, &styleBox_}) fitToDisplay(*box);
  tips_.Create(this, TTS_ALWAYSTIP);
  tips_.AddTool(&backgroundBox_, messageText(45148, L"Background fill"));
  tips_.AddTool(&styleBox_, messageText(45153, L"Cell Styles"));
  tips_.Activate(TRUE);
}

// Larger texts need higher entries, and stand lower among the buttons.
void tableInplacePanel::fitToDisplay(CComboBox& box) {
  constexpr int kLower = 3, kSpace = 4;
  LOGFONTW font;
  SystemParametersInfoW(SPI_GETICONTITLELOGFONT, sizeof font, &font, 0);
  for (const WPARAM part : {kSelectedEntry, kAllEntries})
    box.SendMessage(CB_SETITEMHEIGHT, part, std::abs(font.lfHeight) + kSpace);
  CRect place;
  box.GetWindowRect(&place);
  bar_.ScreenToClient(&place);
  place.OffsetRect(0, scaleForDpi(kLower));
  box.MoveWindow(place);
}

// Its list is as long as its entries, so that none has to be looked for.
void tableInplacePanel::fillCellStyleList() {
  KxArray<KxString> names;
  const KxDbObjectPointer<KxDbTable> table(editor_->tableOrLastTableId());
  if (table && table->getCellStyles(names) == Kstx::eOk) styles_.fill(names);
  CRect place;
  styleBox_.GetWindowRect(&place);
  bar_.ScreenToClient(&place);
  place.bottom =
      place.top + static_cast<int>(styleBox_.SendMessage(CB_GETITEMHEIGHT, kSelectedEntry)) +
      static_cast<int>(styleBox_.SendMessage(CB_GETITEMHEIGHT, kAllEntries)) * styleBox_.GetCount();
  styleBox_.MoveWindow(place);
}

void tableInplacePanel::refresh(bool refillStyles) {
  const KxEdTableInplaceEditor& editor = *editor_;
  const bool isFormatFree = !editor.isFormatLocked();
  showPossibleChanges();
  showAlignment();
  backgroundBox_.SetCurSel(backgroundEntry());
  if (refillStyles) fillCellStyleList();
  KxArray<KxString> used;
  editor.rangeCellStyles(used);
  styles_.show(used);
  for (CWnd* box : std::initializer_list<CWnd*>{&backgroundBox_, &styleBox_}) {
    box->EnableWindow(isFormatFree);
    box->Invalidate();
  }
  Invalidate();
}

void tableInplacePanel::showPossibleChanges() {
  const KxEdTableInplaceEditor& editor = *editor_;
  const bool isFormatFree = !editor.isFormatLocked(), isContentFree = !editor.isContentLocked();
  const KxDbObjectPointer<KxDbTable> table(editor.tableId());
  const std::pair<int, bool> states[] = {
      {RowsAbove, editor.canInsert(TableLines::Rows, true)},
      {RowsBelow, editor.canInsert(TableLines::Rows, false)},
      {DeleteRows, editor.canDelete(TableLines::Rows)},
      {ColumnsLeft, editor.canInsert(TableLines::Columns, true)},
      {ColumnsRight, editor.canInsert(TableLines::Columns, false)},
      {DeleteColumns, editor.canDelete(TableLines::Columns)},
      {Merge, editor.canMergeCells()},
      {Unmerge, editor.canUnmergeCells()},
      {Borders, isFormatFree},
      {Alignment, isFormatFree},
      {DataFormat, isFormatFree},
      {Block, isContentFree},
      {Field, isContentFree},
      {Formula, isContentFree},
      {Contents, isContentFree && editor.canManageContent()},
      {LinkCell, editor.rangeCanTakeDataLink()},
      {UpdateLink, table && rangeHasLinkedCell(*table, editor.getRange())},
  };
  for (const auto& [id, isPossible] : states) enable(static_cast<UINT>(id), isPossible);
}

void tableInplacePanel::showAlignment() {
  const KxDbObjectPointer<KxDbTable> table(editor_->tableId());
  const TableCellRange range = editor_->getRange();
  const bool exists = table && table->has(range.topRow, range.leftColumn);
  alignment_ = exists ? table->alignment(range.topRow, range.leftColumn) : 0;
  bar_.ChangeBitmap(Alignment, alignmentPicture(alignment_));
}

// That of the selected cells; -1 when they differ.
int tableInplacePanel::backgroundEntry() {
  bool isMixed = true;
  if (isRangeBackgroundMixed(editor_->tableId(), editor_->getRange(), isMixed) != Kstx::eOk || isMixed)
    return -1;
  if (editor_->isBackgroundNone()) return 0;
  const KxCmColor color = editor_->backgroundColor();
  const int entry = backgroundBox_.FindItemByColor(color);
  return entry >= 0 ? entry : backgroundBox_.AddColorToMRU(color);
}

void tableInplacePanel::OnKillFocus(CWnd*) {
  Default();
  if (GetCapture() == kxedGetKstxDwgView()->m_hWnd) ReleaseCapture();
}

// Keys that are for the window itself belong to the cells, also the letter that begins a text.
BOOL tableInplacePanel::PreTranslateMessage(MSG* message) {
  if (message->message == WM_MOUSEMOVE) tips_.RelayEvent(message);
  if (message->message != WM_KEYDOWN || !editor_->isEditing())
    return FloatingToolbar::PreTranslateMessage(message);
  if (message->wParam == VK_ESCAPE) SetFocus();
  if (message->hwnd == m_hWnd) {
    giveFocusBack();
    message->hwnd = kxedGetKstxDwgView()->m_hWnd;
    return tableMessageHook(message);
  }
  if (message->hwnd == backgroundBox_.m_hWnd &&
      pressInList(backgroundBox_, message->wParam, &tableInplacePanel::applyBackgroundColor))
    return TRUE;
  if (message->hwnd == styleBox_.m_hWnd &&
      pressInList(styleBox_, message->wParam, &tableInplacePanel::applyCellStyle))
    return TRUE;
  return FloatingToolbar::PreTranslateMessage(message);
}

bool tableInplacePanel::pressInList(CComboBox& box, WPARAM key, void (tableInplacePanel::*apply)()) {
  if (!box.SendMessage(CB_GETDROPPEDSTATE)) return false;
  if (key == VK_RETURN) {
    (this->*apply)();
    box.SendMessage(CB_SHOWDROPDOWN, FALSE);
    return true;
  }
  const int last = box.GetCount() - 1,
            step = (key == VK_RIGHT || key == VK_DOWN) - (key == VK_LEFT || key == VK_UP);
  int to = box.GetCurSel();
  if (key == VK_HOME || key == VK_PRIOR)
    to = 0;
  else if (key == VK_END || key == VK_NEXT)
    to = last;
  else if (step == 0)
    return false;
  else if (to >= 0)
    to += step;
  if (TableUITools::isStyleSeparator(box, to)) to += step;
  if (to >= 0 && to <= last) box.SetCurSel(to);
  return true;
}
