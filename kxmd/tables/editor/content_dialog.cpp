#include "tables/editor/content_dialog.h"

#include <map>
#include <set>

#include "access/current_document.h"
#include "access/local_message.h"
#include "afx/menu.h"
#include "kstx/message_box.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "tables/cells/range_operations.h"
#include "tables/copying/cell_locks.h"
#include "win/dialog.h"

namespace {

constexpr int kContents = 45001, kMoveUp = 45002, kMoveDown = 45003, kDelete = 45004, kFlow = 45005,
              kHorizontal = 45006, kVertical = 45007, kSpacing = 45008;
// The menu's ids have no room in a command, which has their lower halves.
constexpr unsigned kUpItem = 70000, kDownItem = 70001, kDeleteItem = 70002;

constexpr ControlTip kTips[] = {
    {kContents, 45184,
     L"Lists all text and/or blocks in the selected cell in order of appearance. Text is indicated with the "
     L"label Table Cell Text. Blocks are indicated with Block preceding the name of the block."},
    {kMoveUp, 45185, L"Moves the selected list box content up in the display order."},
    {kMoveDown, 45186, L"Moves the selected list box content down in the display order."},
    {kDelete, 45187, L"Removes the selected list box content from the table cell."},
    {kFlow, 45188, L"Places cell content based on the width of the cell."},
    {kHorizontal, 45189, L"Places cell content horizontally, regardless of cell width."},
    {kVertical, 45190, L"Places cell content vertically, regardless of cell height."},
    {kSpacing, 45191, L"Determines the spacing between text and/or blocks within the cell."},
};

constexpr std::pair<int, KxDb::CellContentLayout> kLayouts[] = {
    {kFlow, KxDb::kCellLayoutFlow},
    {kHorizontal, KxDb::kCellLayoutStackedHorizontal},
    {kVertical, KxDb::kCellLayoutStackedVertical},
};

// Empty for a content that can't be named.
KxString labelOf(const KxDbTable& table, int row, int column, int content) {
  if (table.contentType(row, column, content) != KxDb::kCellContentBlock)
    return messageText(45182, L"Table Cell Text");
  const KxDbObjectPointer<KxDbBlockTableRecord> block(table.blockTableRecordId(row, column, content));
  return block ? KxString(text::format(messageText(45183, L"Block - %s").kszPtr(), block->getName()))
               : KxString();
}

// Several uses of one block are numbered in their order.
std::vector<KxString> contentLabels(const KxDbTable& table, int row, int column) {
  std::vector<KxString> labels;
  std::map<std::wstring, int> counts;
  for (int i = 0; i < table.numContents(row, column); ++i) {
    labels.push_back(labelOf(table, row, column, i));
    ++counts[std::wstring(labels.back().view())];
  }
  std::set<std::wstring> used;
  for (std::size_t i = 0; i < labels.size(); ++i) {
    const std::wstring plain(labels[i].view());
    const bool isBlock = table.contentType(row, column, static_cast<int>(i)) == KxDb::kCellContentBlock;
    if (plain.empty() || !isBlock || counts[plain] < 2) continue;
    int number = 1;
    do labels[i] = text::format(L"%s(%d)", plain, number++);
    while (!used.insert(std::wstring(labels[i].view())).second);
  }
  return labels;
}

KxString deleteQuestion(const KxString& label) {
  return text::format(messageText(45194, L"Are you sure you want to delete cell content: \"%s\" ?").kszPtr(),
                      label);
}

}  // namespace

BEGIN_MESSAGE_MAP(CKxTableContentMgrDlg, CKxUiDialog)
ON_BN_CLICKED(kMoveUp, &CKxTableContentMgrDlg::onMoveUp)
ON_BN_CLICKED(kMoveDown, &CKxTableContentMgrDlg::onMoveDown)
ON_BN_CLICKED(kDelete, &CKxTableContentMgrDlg::deleteSelectedContent)
ON_COMMAND(LOWORD(kUpItem), &CKxTableContentMgrDlg::onMoveUp)
ON_COMMAND(LOWORD(kDownItem), &CKxTableContentMgrDlg::onMoveDown)
ON_COMMAND(LOWORD(kDeleteItem), &CKxTableContentMgrDlg::deleteSelectedContent)
ON_LBN_SELCHANGE(kContents, &CKxTableContentMgrDlg::updateMoveButtons)
END_MESSAGE_MAP()

CKxTableContentMgrDlg::CKxTableContentMgrDlg(CWnd* parent, KxDbObjectId table, int row, int column)
    : Explained(45000, parent), tableId_(table), row_(row), column_(column), spacing_{.id = kSpacing} {}

BOOL CKxTableContentMgrDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  list_.SubclassDlgItem(kContents, this);
  transaction_.emplace(currentDrawing());
  if (!loadCellContents())
    for (const int id : {kMoveUp, kMoveDown, kDelete, kFlow, kHorizontal, kVertical, kSpacing, IDOK})
      GetDlgItem(id)->EnableWindow(FALSE);
  explainControls(kTips);
  return TRUE;
}

bool CKxTableContentMgrDlg::loadCellContents() {
  table_ = KxDbObjectPointer<KxDbTable>(tableId_, KxDb::kForWrite);
  if (!table_) return false;
  if (row_ < 0 || column_ < 0) {
    const KxCellRange selected = table_->getSubSelection();
    const bool isOne = selected.topRow == selected.bottomRow && selected.leftColumn == selected.rightColumn;
    row_ = isOne ? selected.topRow : -1;
    column_ = selected.leftColumn;
  }
  if (!table_->has(row_, column_)) {
    table_.close();
    return false;
  }
  labels_ = contentLabels(*table_, row_, column_);
  fillContentList(0);
  for (const auto& [radio, layout] : kLayouts)
    if (table_->contentLayout(row_, column_) == layout) CheckRadioButton(kFlow, kVertical, radio);
  spacing_.value = table_->margin(row_, column_, KxDb::kCellMarginHorzSpacing);
  spacing_.show(*this);
  return true;
}

// Selects the last entry when the wanted one doesn't exist.
void CKxTableContentMgrDlg::fillContentList(int selected) {
  list_.ResetContent();
  for (std::size_t i = 0; i < labels_.size(); ++i)
    if (!labels_[i].isEmpty()) list_.SetItemData(list_.AddString(labels_[i]), i);
  list_.SetCurSel(std::min(selected, list_.GetCount() - 1));
  updateMoveButtons();
}

void CKxTableContentMgrDlg::updateMoveButtons() {
  const int selected = list_.GetCurSel(), count = list_.GetCount();
  GetDlgItem(kMoveUp)->EnableWindow(selected > 0);
  GetDlgItem(kMoveDown)->EnableWindow(selected >= 0 && selected < count - 1);
  if (count == 0) GetDlgItem(kDelete)->EnableWindow(FALSE);
}

KxString CKxTableContentMgrDlg::selectedLabel() const {
  const int selected = list_.GetCurSel();
  return selected < 0 ? KxString() : labels_[list_.GetItemData(selected)];
}

// Past the next content that is listed.
void CKxTableContentMgrDlg::moveSelectedContent(int step) {
  const int selected = list_.GetCurSel(), next = selected + step;
  if (!table_ || selected < 0 || next < 0 || next >= list_.GetCount()) return;
  const auto from = static_cast<int>(list_.GetItemData(selected)),
             to = static_cast<int>(list_.GetItemData(next));
  if (table_->moveContent(row_, column_, from, to) != Kstx::eOk) return;
  const KxString label = labels_[static_cast<std::size_t>(from)];
  labels_.erase(labels_.begin() + from);
  labels_.insert(labels_.begin() + to, label);
  fillContentList(next);
}

void CKxTableContentMgrDlg::deleteSelectedContent() {
  const int selected = list_.GetCurSel();
  if (!table_ || selected < 0 ||
      KxUiMessageBox(deleteQuestion(selectedLabel()), nullptr, MB_YESNO | MB_ICONEXCLAMATION) != IDYES)
    return;
  const auto content = static_cast<int>(list_.GetItemData(selected));
  if (table_->deleteContent(row_, column_, content) != Kstx::eOk) return;
  labels_.erase(labels_.begin() + content);
  fillContentList(selected);
}

BOOL CKxTableContentMgrDlg::PreTranslateMessage(MSG* message) {
  if (message->message == WM_RBUTTONDOWN && list_.m_hWnd && message->hwnd == list_.m_hWnd &&
      list_.GetCurSel() >= 0) {
    POINT at{GET_X_LPARAM(message->lParam), GET_Y_LPARAM(message->lParam)};
    ::ClientToScreen(message->hwnd, &at);
    showListMenu(at);
  }
  return Explained::PreTranslateMessage(message);
}

void CKxTableContentMgrDlg::showListMenu(const POINT& at) {
  const auto disabledUnless = [](bool on) { return on ? 0 : MF_DISABLED; };
  CMenu menu;
  menu.CreatePopupMenu();
  menu.AppendMenu(disabledUnless(isOn(kMoveUp)), kUpItem, messageText(45226, L"Move Up"));
  menu.AppendMenu(disabledUnless(isOn(kMoveDown)), kDownItem, messageText(45227, L"Move Down"));
  menu.AppendMenu(disabledUnless(isOn(kDelete)), kDeleteItem, deleteQuestion(selectedLabel()));
  menu.TrackPopupMenu(0, at.x, at.y, this);
}

// A cell whose format is locked keeps its layout.
void CKxTableContentMgrDlg::OnOK() {
  if (!table_) return;
  if (!(table_->cellState(row_, column_) & kFormatLockBits)) {
    if (!spacing_.take(*this)) {
      GetDlgItem(kSpacing)->SendMessage(EM_SETSEL, 0, -1);
      GetDlgItem(kSpacing)->SetFocus();
      return;
    }
    setCellSpacing(*table_, row_, column_, spacing_.value);
    for (const auto& [radio, layout] : kLayouts)
      if (IsDlgButtonChecked(radio)) table_->setContentLayout(row_, column_, layout);
  }
  table_->recompute(true);
  table_.close();
  transaction_->keep();
  EndDialog(IDOK);
}

void CKxTableContentMgrDlg::OnCancel() {
  table_.close();
  transaction_.reset();
  EndDialog(IDCANCEL);
}
