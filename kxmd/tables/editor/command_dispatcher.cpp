#include "access/local_message.h"
#include "access/modeless_operation.h"
#include "access/scoped_value.h"
#include "afx/image_list.h"
#include "afx/pictures.h"
#include "dialogs/icons.h"
#include "kxcore/main_frame.h"
#include "tables/editor/menu_state.h"
#include "tables/editor/message_filter.h"
#include "tables/toolbar/toolbar.h"

// Shows the menus, and carries out what the user chooses there.

namespace {

using Editor = KxEdTableInplaceEditor;

// Picture 36 of the toolbar, on the colour of a menu.
class PropertiesPicture {
 public:
  PropertiesPicture() {
    constexpr int kIcon = 72001, kSize = 16, kMenuColor = 4;
    CMemoryDC context;
    bitmap_.Attach(CreateCompatibleBitmap(context.m_hDC, kSize, kSize));
    const HGDIOBJ before = context.SelectObject(bitmap_.m_hObject);
    const RECT all{0, 0, kSize, kSize};
    context.FillSolidRect(&all, GetSysColor(kMenuColor));
    const HICON icon = moduleIcon(kIcon, kSize, kSize);
    CImageList pictures;
    pictures.Create(kSize, kSize, ILC_COLOR32 | ILC_MASK, 1, 1);
    pictures.Draw(&context, pictures.Add(icon), {0, 0}, ILD_TRANSPARENT);
    DestroyIcon(icon);
    context.SelectObject(before);
  }

  HGDIOBJ handle() const { return bitmap_.m_hObject; }

 private:
  CGdiObject bitmap_;
};

struct Command {
  unsigned first, last;
  unsigned label;  // 0 for one that isn't a step of undo, or makes its own
  const wchar_t* defaultLabel;
  void (*run)(Editor& editor, unsigned command);
  bool isCutAtDot = false;  // the label
};

// An operation of the table service; with the format lock it is refused for locked cells.
template <int code, bool checksFormatLock = false, bool refillsStyles = false>
void serve(Editor& editor, unsigned) {
  editor.runTableServiceOperation(code, checksFormatLock, refillsStyles);
}

constexpr unsigned kEditText = 65248, kLinkCell = 65252;

constexpr Command kCommands[] = {
    {65201, 65203, 45140, L"Merge cells",
     [](Editor& editor, unsigned command) { editor.mergeCells(static_cast<CellMerge>(command - 65200)); }},
    {65204, 65204, 45140, L"Merge cells", [](Editor& editor, unsigned) { editor.unmergeCells(); }},
    {65205, 65213, 45142, L"Change cell alignment",
     [](Editor& editor, unsigned command) { editor.setAlignment(static_cast<int>(command - 65204)); }},
    {65214, 65217, 45143, L"Edit Cell Lock",
     [](Editor& editor, unsigned command) { editor.setLockState(command); }},
    {65218, 65227, 45219, L"Data Format...",
     [](Editor& editor, unsigned command) { editor.setDataFormat(static_cast<int>(command - 65218)); }},
    {65228, 65232, 0, nullptr,
     [](Editor& editor, unsigned command) {
       constexpr unsigned kFirstFormula = 11;
       const ScopedValue busy(editor.isServiceBusy, true);
       editor.runTableServiceOperation(static_cast<int>(command - 65228 + kFirstFormula), false);
     }},
    {65233, 65233, 45141, L"Set background color",
     [](Editor& editor, unsigned) { editor.chooseBackgroundColor(); }},
    {65234, 65234, 45161, L"Remove cell property overrides",
     [](Editor& editor, unsigned) { editor.clearOverrides(); }},
    {65235, 65235, 45144, L"Insert block", [](Editor& editor, unsigned) { editor.insertBlock(); }},
    {65236, 65236, 45145, L"Edit Field", [](Editor& editor, unsigned) { editor.editField(); }},
    {65237, 65237, 0, nullptr,
     [](Editor& editor, unsigned) {
       if (const CWnd* toolbar = editor.toolbarWindow())
         toolbar->PostMessage(tableInplacePanel::kDeferredMessage, tableInplacePanel::kManageContent);
     }},
    {65239, 65239, 0, nullptr, [](Editor& editor, unsigned) { editor.deleteAllContents(false); }},
    {65240, 65240, 45135, L"Insert column(s) left",
     [](Editor& editor, unsigned) { editor.insertColumns(true); }},
    {65241, 65241, 45134, L"Insert column(s) right",
     [](Editor& editor, unsigned) { editor.insertColumns(false); }},
    {65242, 65242, 45139, L"Delete column(s)", [](Editor& editor, unsigned) { editor.deleteColumns(); }},
    {65243, 65243, 45173, L"Size Equally",
     [](Editor& editor, unsigned) { editor.sizeEqually(TableLines::Columns); }},
    {65244, 65244, 45136, L"Insert row(s) above", [](Editor& editor, unsigned) { editor.insertRows(true); }},
    {65245, 65245, 45137, L"Insert row(s) below", [](Editor& editor, unsigned) { editor.insertRows(false); }},
    {65246, 65246, 45138, L"Delete row(s)", [](Editor& editor, unsigned) { editor.deleteRows(); }},
    {65247, 65247, 45178, L"Size Equally",
     [](Editor& editor, unsigned) { editor.sizeEqually(TableLines::Rows); }},
    {65249, 65249, 45214, L"Cut", [](Editor& editor, unsigned) { editor.cutCells(); }},
    {65250, 65250, 45215, L"Copy", [](Editor& editor, unsigned) { editor.copyCells(); }},
    {65251, 65251, 45216, L"Paste", [](Editor& editor, unsigned) { editor.pasteCells(); }},
    {65253, 65253, 45228, L"Cell Borders...", serve<0>, true},
    {65254, 65254, 45300, L"Set Data Format", serve<1, true>},
    {65255, 65255, 45220, L"Match Cell", serve<4>},
    {65256, 65256, 0, nullptr, serve<3>},
    {65257, 65257, 45234, L"Update data link", serve<7, false, true>},
    {65258, 65258, 45241, L"Write Data Link", serve<8>},
    {65259, 65259, 45237, L"Open Data Link File...", serve<9>, true},
    {65260, 65260, 45238, L"Detach Data Link", serve<10>},
    {65261, 65261, 45234, L"Update data link", serve<17>},
    {65262, 65262, 45239, L"Edit Cell Link", serve<18>},
    {65263, 65263, 0, nullptr, serve<19>},
};

void run(Editor& editor, const Command& command, unsigned id) {
  std::optional<ModelessOperation> step;
  if (command.label) {
    const KxString label = messageText(command.label, command.defaultLabel);
    step.emplace(command.isCutAtDot ? upToDot(label) : label);
  }
  command.run(editor, id);
}

}  // namespace

void KxEdTableInplaceEditor::showCellMenu(const POINT& at) {
  CMenu menu;
  buildCellMenu(menu);
  openMenu = StyleTarget::Cells;
  const PropertiesPicture picture;
  SetMenuItemBitmaps(menu.m_hMenu, 65256, MF_BYCOMMAND, picture.handle(), picture.handle());
  menu.TrackPopupMenu(0, at.x, at.y, kxedGetKstxFrame());
}

bool KxEdTableInplaceEditor::buildMenu(CMenu& menu, std::span<const MenuRow<TableMenuState>> rows,
                                       void (*mark)(CMenu&, const TableMenuState&)) {
  if (!menu.CreatePopupMenu()) return false;
  const TableMenuState state(*this);
  fill(menu, rows, state);
  if (mark) mark(menu, state);
  return true;
}

void KxEdTableInplaceEditor::buildCellMenu(CMenu& menu) { buildMenu(menu, kCellMenu); }
void KxEdTableInplaceEditor::buildRowHeaderMenu(CMenu& menu) { buildMenu(menu, kRowHeaderMenu); }
void KxEdTableInplaceEditor::buildColumnHeaderMenu(CMenu& menu) { buildMenu(menu, kColumnHeaderMenu); }
bool KxEdTableInplaceEditor::buildAlignmentMenu(CMenu& menu) {
  return buildMenu(menu, kAlignmentMenu, markAlignment);
}
bool KxEdTableInplaceEditor::buildMergeMenu(CMenu& menu) { return buildMenu(menu, kMergeMenu); }
bool KxEdTableInplaceEditor::buildLockingMenu(CMenu& menu) {
  return buildMenu(menu, kLockingMenu, markLocks);
}
bool KxEdTableInplaceEditor::buildFormulaMenu(CMenu& menu) { return buildMenu(menu, kFormulaMenu); }
bool KxEdTableInplaceEditor::buildDataFormatMenu(CMenu& menu) {
  return buildMenu(menu, kDataFormatMenu, markDataFormat);
}

void KxEdTableInplaceEditor::applyStyleEntry(int entry) {
  if (entry >= cellStyles_.length()) return;
  const KxString name = cellStyles_[entry], saving = messageText(45243, L"Save as New Cell Style...");
  const ModelessOperation step(name == saving ? upToDot(saving) : messageText(45181, L"Set cell style"));
  setCellStyle(name, openMenu);
}

void KxEdTableInplaceEditor::linkCells() {
  constexpr int kLink = 2;
  const bool isLinked = tableRangeHasLinkedCell(tableId_, range_);
  const ModelessOperation step(
      upToDot(isLinked ? messageText(45239, L"Edit Cell Link") : messageText(45221, L"Link Cell...")));
  runTableServiceOperation(kLink, false);
}

bool KxEdTableInplaceEditor::onCommand(unsigned id) {
  if (id == kEditText) {
    if (editCellText(false, false) == kLocked) {
      printLockedCell();
      return true;
    }
    cancelEdit();
  } else if (id == kLinkCell) {
    linkCells();
  } else if (id >= kFirstStyle && id <= kLastStyle) {
    applyStyleEntry(static_cast<int>(id - kFirstStyle));
  } else if (isAmong(id, kFirstContent, contentCount)) {
    const ModelessOperation step(messageText(45222, L"Delete Content"));
    deleteContentAt(static_cast<int>(id - kFirstContent));
  } else if (isAmong(id, kFirstInput, recentInputCount())) {
    runRecentInput(static_cast<int>(id - kFirstInput));
  } else {
    for (const Command& command : kCommands)
      if (id >= command.first && id <= command.last) run(*this, command, id);
  }
  constexpr UINT kSoon = 50;
  if (CWnd* toolbar = toolbarWindow()) toolbar->SetTimer(1, kSoon);
  return true;
}
