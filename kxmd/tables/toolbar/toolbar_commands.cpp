#include "access/local_message.h"
#include "access/modeless_operation.h"
#include "afx/menu.h"
#include "kxcore/table_service.h"
#include "kxdb/open.h"
#include "tables/editor/command_numbers.h"
#include "tables/editor/menu_state.h"
#include "tables/editor/table_editor.h"
#include "tables/toolbar/toolbar.h"
#include "tables/toolbar/toolbar_layout.h"

// What the user does with the toolbar.

using namespace TableTool;

namespace {

// One step of undo. Afterwards the toolbar, which may be another one by then, looks at the cells again.
class ToolbarOperation {
 public:
  ToolbarOperation(KxEdTableInplaceEditor& editor, const KxString& label) : editor_(editor), step_(label) {}
  ~ToolbarOperation() {
    constexpr UINT kSoon = 50;
    if (CWnd* toolbar = editor_.toolbarWindow()) toolbar->SetTimer(1, kSoon);
  }
  ToolbarOperation(const ToolbarOperation&) = delete;
  ToolbarOperation& operator=(const ToolbarOperation&) = delete;

 private:
  KxEdTableInplaceEditor& editor_;
  const ModelessOperation step_;
};

using Editor = KxEdTableInplaceEditor;

// Buttons that do the same as an entry of the menus.
constexpr struct {
  UINT button;
  unsigned command;
} kCommands[] = {
    {RowsAbove, TableCommand::InsertRowsAbove},
    {RowsBelow, TableCommand::InsertRowsBelow},
    {DeleteRows, TableCommand::DeleteRows},
    {ColumnsLeft, TableCommand::InsertColumnsLeft},
    {ColumnsRight, TableCommand::InsertColumnsRight},
    {DeleteColumns, TableCommand::DeleteColumns},
    {Unmerge, TableCommand::Unmerge},
    {Borders, TableCommand::EditBorders},
    {DataFormat, TableCommand::EditDataFormat},
    {Field, TableCommand::EditField},
    {MatchCell, TableCommand::MatchCell},
    {UpdateLink, TableCommand::UpdateLink},
};

constexpr struct {
  int button;
  bool (Editor::*build)(CMenu& menu);
} kMenus[] = {
    {Merge, &Editor::buildMergeMenu},     {Alignment, &Editor::buildAlignmentMenu},
    {Locking, &Editor::buildLockingMenu}, {DataFormat, &Editor::buildDataFormatMenu},
    {Formula, &Editor::buildFormulaMenu},
};

bool hasLinkedCell(const Editor& editor) {
  return tableRangeHasLinkedCell(editor.tableId(), editor.getRange());
}

}  // namespace

BEGIN_MESSAGE_MAP(tableInplacePanel, FloatingToolbar)
ON_WM_TIMER()
ON_WM_KILLFOCUS()
ON_COMMAND_RANGE(RowsAbove, UpdateLink, &tableInplacePanel::OnButton)
ON_CBN_SELCHANGE(Background, &tableInplacePanel::applyBackgroundColor)
ON_CBN_SELCHANGE(Style, &tableInplacePanel::applyCellStyle)
ON_CONTROL_RANGE(CBN_CLOSEUP, Background, Style, &tableInplacePanel::OnListClosed)
ON_NOTIFY(TBN_DROPDOWN, Bar, &tableInplacePanel::OnDropDown)
ON_NOTIFY_RANGE(TTN_NEEDTEXT, 0, 0xFFFF, &tableInplacePanel::OnNeedText)
ON_MESSAGE(CKxUiTableTrueColorComboBox::kOtherColorMessage, &tableInplacePanel::applyBackgroundColor)
ON_MESSAGE(tableInplacePanel::kStyleMessage, &tableInplacePanel::applyCellStyle)
ON_MESSAGE(tableInplacePanel::kDeferredMessage, &tableInplacePanel::onDeferredCommand)
END_MESSAGE_MAP()

void tableInplacePanel::OnButton(UINT id) {
  if (editor_->refusesChange()) return;
  if (id == Block) return void(PostMessage(kDeferredMessage, kInsertBlock));
  if (id == Contents) return editor_->manageContent(this);
  if (id == LinkCell) return linkCell();
  if (id == Alignment) {
    const ToolbarOperation operation(*editor_, messageText(45142, L"Change cell alignment"));
    return editor_->setAlignment(alignment_);
  }
  for (const auto& [button, command] : kCommands)
    if (button == id) return void(editor_->onCommand(command));
}

LRESULT tableInplacePanel::onDeferredCommand(WPARAM what, LPARAM) {
  what == kInsertBlock ? insertBlock() : editor_->manageContent(this);
  return 0;
}

void tableInplacePanel::insertBlock() {
  if (!editor_->refusesChange()) editor_->onCommand(TableCommand::InsertBlock);
}

void tableInplacePanel::linkCell() {
  const TableCellRange range = editor_->getRange();
  const bool isLinked = hasLinkedCell(*editor_);
  bool settingsExist = false;
  const bool isExtraction = isLinked && isDataExtractionRange(editor_->tableId(), range, settingsExist);
  const ToolbarOperation operation(*editor_, upToDot(isLinked ? messageText(45239, L"Edit Cell Link")
                                                              : messageText(45221, L"Link Cell...")));
  editor_->runTableServiceOperation(
      isExtraction ? CVrTableService::kEditExtraction : CVrTableService::kEditLink, false);
}

void tableInplacePanel::applyBackgroundColor() {
  if (editor_->refusesChange()) return;
  const int chosen = backgroundBox_.GetCurSel();
  KxCmColor color;
  const bool isColor = backgroundBox_.GetCurrentItemColor(color);
  if (chosen < 0 || (chosen > 0 && !isColor)) {
    backgroundBox_.SetCurSel(backgroundEntry());
    return;
  }
  backgroundBox_.rememberColors();
  const ToolbarOperation operation(*editor_, messageText(45141, L"Set background color"));
  KxDbObjectPointer<KxDbTable> table(editor_->tableId(), KxDb::kForWrite);
  if (!table) return;
  if (isColor)
    setRangeBackgroundColor(*table, color, editor_->getRange());
  else
    forEachRangeBlock(*table, editor_->getRange(), [&](const TableCellRange& block) {
      table->setBackgroundColorNone(block.topRow, block.leftColumn, true);
      return true;
    });
  table.close();
  editor_->updateToolbar();
}

void tableInplacePanel::applyCellStyle() {
  if (editor_->refusesChange()) return;
  const auto style = styles_.chosenStyle();
  const auto operationCode = styles_.chosenOperation();
  const ToolbarOperation operation(*editor_, messageText(45181, L"Set cell style"));
  if (style) editor_->setCellStyle(*style, StyleTarget::Cells);
  if (operationCode) editor_->runTableServiceOperation(*operationCode, true, true);
}

// What is chosen there comes to the editor by its message hook.
BOOL tableInplacePanel::OnDropDown(NMTOOLBAR* notice, LRESULT*) {
  for (const auto& known : kMenus) {
    if (known.button != notice->iItem) continue;
    CMenu menu;
    const POINT at = belowButton(bar_, static_cast<UINT>(notice->iItem));
    if ((editor_->*known.build)(menu) && menu.GetMenuItemCount() > 0)
      menu.TrackPopupMenu(0, at.x, at.y, this);
    return TRUE;
  }
  return FALSE;
}

BOOL tableInplacePanel::OnNeedText(UINT id, NMTTDISPINFO* notice, LRESULT*) {
  if (id != LinkCell || notice->uFlags & TTF_IDISHWND) return FALSE;
  std::wstring text(hasLinkedCell(*editor_) ? messageText(45235, L"Edit Data Link...").view()
                                            : messageText(45221, L"Link Cell...").view());
  if (text.find(L'.') == std::wstring::npos) text += L"...";
  text.copy(notice->szText, std::size(notice->szText) - 1);
  notice->szText[std::min(text.size(), std::size(notice->szText) - 1)] = 0;
  return TRUE;
}
