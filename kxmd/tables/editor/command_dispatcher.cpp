#include "access/local_message.h"
#include "access/modeless_operation.h"
#include "access/scoped_value.h"
#include "afx/image_list.h"
#include "afx/pictures.h"
#include "dialogs/command_range.h"
#include "dialogs/icons.h"
#include "kxcore/main_frame.h"
#include "kxcore/table_service.h"
#include "tables/editor/command_numbers.h"
#include "tables/editor/menu_state.h"
#include "tables/editor/message_filter.h"
#include "tables/toolbar/toolbar.h"

// Shows the menus, and carries out what the user chooses there.

namespace {

using namespace TableCommand;
using enum CVrTableService::Operation;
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
  CommandRange commands;
  unsigned label;  // 0 for one that isn't a step of undo, or makes its own
  const wchar_t* defaultLabel;
  void (*run)(Editor& editor, unsigned command);
  bool isCutAtDot = false;  // the label
};

// An operation of the table service; with the format lock it is refused for locked cells.
template <CVrTableService::Operation operation, bool checksFormatLock = false, bool refillsStyles = false>
void serve(Editor& editor, unsigned) {
  editor.runTableServiceOperation(operation, checksFormatLock, refillsStyles);
}

constexpr Command kCommands[] = {
    {CommandRange(MergeAll, MergeByColumn), 45140, L"Merge cells",
     [](Editor& editor, unsigned command) {
       editor.mergeCells(static_cast<CellMerge>(command - MergeAll + 1));
     }},
    {Unmerge, 45147, L"Unmerge cells", [](Editor& editor, unsigned) { editor.unmergeCells(); }},
    {CommandRange(AlignTopLeft, AlignBottomRight), 45142, L"Change cell alignment",
     [](Editor& editor, unsigned command) {
       editor.setAlignment(static_cast<int>(command - AlignTopLeft) + 1);
     }},
    {CommandRange(Unlock, LockContentAndFormat), 45143, L"Edit Cell Lock",
     [](Editor& editor, unsigned command) { editor.setLockState(command); }},
    {CommandRange(FormatAngle, FormatCustom), 45219, L"Data Format...",
     [](Editor& editor, unsigned command) { editor.setDataFormat(static_cast<int>(command - FormatAngle)); }},
    {CommandRange(InsertSum, InsertEquation), 0, nullptr,
     [](Editor& editor, unsigned command) {
       const ScopedValue busy(editor.isServiceBusy, true);
       editor.runTableServiceOperation(static_cast<int>(command - InsertSum + kInsertSum), false);
     }},
    {EditBackground, 45141, L"Set background color",
     [](Editor& editor, unsigned) { editor.chooseBackgroundColor(); }},
    {ClearOverrides, 45161, L"Remove cell property overrides",
     [](Editor& editor, unsigned) { editor.clearOverrides(); }},
    {InsertBlock, 45144, L"Insert block", [](Editor& editor, unsigned) { editor.insertBlock(); }},
    {EditField, 45145, L"Edit Field", [](Editor& editor, unsigned) { editor.editField(); }},
    {ManageContent, 0, nullptr,
     [](Editor& editor, unsigned) {
       if (const CWnd* toolbar = editor.toolbarWindow())
         toolbar->PostMessage(tableInplacePanel::kDeferredMessage, tableInplacePanel::kManageContent);
       else
         editor.manageContent(kxedGetKstxFrame());
     }},
    {DeleteAllContents, 0, nullptr, [](Editor& editor, unsigned) { editor.deleteAllContents(false); }},
    {InsertColumnsLeft, 45135, L"Insert column(s) left",
     [](Editor& editor, unsigned) { editor.insertLines(TableLines::Columns, true); }},
    {InsertColumnsRight, 45134, L"Insert column(s) right",
     [](Editor& editor, unsigned) { editor.insertLines(TableLines::Columns, false); }},
    {DeleteColumns, 45139, L"Delete column(s)",
     [](Editor& editor, unsigned) { editor.deleteLines(TableLines::Columns); }},
    {SizeColumnsEqually, 45173, L"Size Equally",
     [](Editor& editor, unsigned) { editor.sizeEqually(TableLines::Columns); }},
    {InsertRowsAbove, 45136, L"Insert row(s) above",
     [](Editor& editor, unsigned) { editor.insertLines(TableLines::Rows, true); }},
    {InsertRowsBelow, 45137, L"Insert row(s) below",
     [](Editor& editor, unsigned) { editor.insertLines(TableLines::Rows, false); }},
    {DeleteRows, 45138, L"Delete row(s)",
     [](Editor& editor, unsigned) { editor.deleteLines(TableLines::Rows); }},
    {SizeRowsEqually, 45178, L"Size Equally",
     [](Editor& editor, unsigned) { editor.sizeEqually(TableLines::Rows); }},
    {Cut, 45214, L"Cut", [](Editor& editor, unsigned) { editor.cutCells(); }},
    {Copy, 45215, L"Copy", [](Editor& editor, unsigned) { editor.copyCells(); }},
    {Paste, 45216, L"Paste", [](Editor& editor, unsigned) { editor.pasteCells(); }},
    {EditBorders, 45228, L"Cell Borders...", serve<kEditBorders>, true},
    {EditDataFormat, 45300, L"Set Data Format", serve<kEditDataFormat, true>},
    {MatchCell, 45220, L"Match Cell", serve<kMatchCell>},
    {ShowProperties, 0, nullptr, serve<kShowProperties>},
    {UpdateLink, 45234, L"Update data link", serve<kUpdateLink, false, true>},
    {WriteLink, 45241, L"Write Data Link", serve<kWriteLink>},
    {OpenLinkFile, 45237, L"Open Data Link File...", serve<kOpenLinkFile>, true},
    {DetachLink, 45238, L"Detach Data Link", serve<kDetachLink>},
    {UpdateExtraction, 45234, L"Update data link", serve<kUpdateExtraction>},
    {EditExtraction, 45239, L"Edit Cell Link", serve<kEditExtraction>},
    {ShowQuickProperties, 0, nullptr, serve<kShowQuickProperties>},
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
  SetMenuItemBitmaps(menu.m_hMenu, ShowProperties, MF_BYCOMMAND, picture.handle(), picture.handle());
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
  const bool isLinked = tableRangeHasLinkedCell(tableId_, range_);
  const ModelessOperation step(
      upToDot(isLinked ? messageText(45239, L"Edit Cell Link") : messageText(45221, L"Link Cell...")));
  runTableServiceOperation(kEditLink, false);
}

bool KxEdTableInplaceEditor::onCommand(unsigned id) {
  if (id == EditText) {
    if (editCellText(false, false) == kLocked) {
      printLockedCell();
      return true;
    }
    cancelEdit();
  } else if (id == LinkCells) {
    linkCells();
  } else if (id >= FirstStyle && id <= LastStyle) {
    applyStyleEntry(static_cast<int>(id - FirstStyle));
  } else if (isAmong(id, FirstContent, contentCount)) {
    const ModelessOperation step(messageText(45222, L"Delete Content"));
    deleteContentAt(static_cast<int>(id - FirstContent));
  } else if (isAmong(id, FirstInput, recentInputCount())) {
    runRecentInput(static_cast<int>(id - FirstInput));
  } else {
    for (const Command& command : kCommands)
      if (command.commands.contains(id)) run(*this, command, id);
  }
  constexpr UINT kSoon = 50;
  if (CWnd* toolbar = toolbarWindow()) toolbar->SetTimer(1, kSoon);
  return true;
}
