/*
 * Lists the saved configurations and lets the user preview, rename or delete them in a set held in
 * memory. Row 0 stands for the active configuration, so each action on a saved one requires a row
 * above 0. Keys and context menu lead to the same two methods, which change an entry and then fill
 * the list anew. Filling selects a row, and the selection updates the label, selectedName and the
 * preview. Rows are tied to entries by their text alone, which is why display names must stay
 * unique among the entries that aren't deleted.
 */
#include "view/vports/named_viewports_page.h"

#include <algorithm>

#include "access/local_message.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "afx/data_exchange.h"
#include "afx/menu.h"
#include "kstx/message_box.h"
#include "kxbase/compare.h"
#include "kxbase/status.h"
#include "kxdb/symbol_names.h"
#include "kxdb/view_records.h"
#include "view/vports/name_messages.h"
#include "view/vports/standard_layouts.h"
#include "win/keys.h"

namespace {

constexpr int kHiddenLabels[] = {40483, 40488, 40489};
constexpr int kNameLabel = 40484, kList = 40485, kPreview = 40487;
constexpr UINT kRename = 5034, kDelete = 5035;

constexpr ControlTip kTips[] = {
    {kList, 32569, L"Lists all saved model viewport configurations in the drawing."},
    {kPreview, 32563,
     L"Display a preview of the viewport configuration you select and the default views assigned to each "
     L"individual viewport in the configuration."},
};

bool isSame(const KxString& a, const KxString& b) { return a.compareNoCase(b.view()) == 0; }

// Tells the user when the text can't be a name.
bool isPossibleLabel(const KxString& label) {
  // The length is counted without surrounding blanks. A label of blanks alone isn't empty, but its
  // trimmed name is, so it gets the message about unsupported characters.
  const std::wstring_view name = text::trim(label.view());
  // With EXTNAMES at 0 names end at 31 characters. An unreadable variable counts as 1 and allows
  // 255.
  const std::size_t longest = integerVariable(L"EXTNAMES").value_or(1) != 0 ? 255 : 31;
  if (label.isEmpty())
    KxUiMessageBox(messageText(30038, L"名称 必须至少有一个字符长。"), nullptr, 0);
  else if (name.size() > longest)
    showNameTooLong();
  else if (name.empty() || kxdbSNValid(label, 0) != RTNORM)
    showUnsupportedCharacters();
  else
    return true;
  return false;
}

}  // namespace

BEGIN_MESSAGE_MAP(CVrVportsNamedDialog, CKxUiTabChildDialog)
ON_NOTIFY(LVN_ITEMCHANGED, kList, &CVrVportsNamedDialog::OnRowChanged)
ON_NOTIFY(NM_RCLICK, kList, &CVrVportsNamedDialog::showNamedContextMenu)
ON_NOTIFY(LVN_BEGINLABELEDIT, kList, &CVrVportsNamedDialog::OnBeginLabelEdit)
ON_NOTIFY(LVN_ENDLABELEDIT, kList, &CVrVportsNamedDialog::OnEndLabelEdit)
ON_NOTIFY(LVN_KEYDOWN, kList, &CVrVportsNamedDialog::OnKey)
ON_COMMAND(kRename, &CVrVportsNamedDialog::renameSelectedNamed)
ON_COMMAND(kDelete, &CVrVportsNamedDialog::deleteSelectedNamed)
ON_WM_CTLCOLOR()
END_MESSAGE_MAP()

void CVrVportsNamedDialog::DoDataExchange(CDataExchange* exchange) {
  CKxUiTabChildDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kNameLabel, nameLabel_);
  DDX_Control(exchange, kList, list_);
}

BOOL CVrVportsNamedDialog::OnInitDialog() {
  CKxUiTabChildDialog::OnInitDialog();
  preview_.interactive = false;
  if (!preview_.SubclassDlgItem(kPreview, this)) return TRUE;
  explainControls(kTips);
  collectConfigurations(configurations, workingDrawing());
  // The set itself is sorted, not just the list, so each refill shows the same order. A renamed
  // entry keeps its place, as nothing sorts again.
  std::stable_sort(configurations.configurations.begin(), configurations.configurations.end(),
                   [](const VportsConfiguration& a, const VportsConfiguration& b) {
                     return kxutCompareString(a.displayName, b.displayName) == 1;
                   });
  // Also selects the active configuration and so draws the first preview; the set must be
  // collected by then.
  fillNamedList(0);
  for (const int id : kHiddenLabels) GetDlgItem(id)->ShowWindow(SW_HIDE);
  return TRUE;
}

HBRUSH CVrVportsNamedDialog::OnCtlColor(CDC* context, CWnd* control, UINT kind) {
  list_.Invalidate();
  return CKxUiTabChildDialog::OnCtlColor(context, control, kind);
}

int CVrVportsNamedDialog::selectedRow() const {
  POSITION first = list_.GetFirstSelectedItemPosition();
  return first ? list_.GetNextSelectedItem(first) : -1;
}

KxString CVrVportsNamedDialog::textAt(int row) const {
  return static_cast<LPCWSTR>(list_.GetItemText(row, 0));
}

VportsConfiguration* CVrVportsNamedDialog::find(const KxString& displayName) {
  // Deleted entries are passed over, so their names are free again: once "A" is deleted, "B" can
  // be renamed to "A".
  for (VportsConfiguration& known : configurations.configurations)
    if (!known.deleted && isSame(known.displayName, displayName)) return &known;
  return nullptr;
}

void CVrVportsNamedDialog::fillNamedList(int rowToSelect) {
  constexpr UINT kChosen = LVIS_SELECTED | LVIS_FOCUSED;
  list_.DeleteAllItems();
  list_.InsertItem(0, messageText(30003, L"*活动模型配置*"));
  for (const VportsConfiguration& known : configurations.configurations)
    if (!known.deleted && !isActiveConfigurationName(known.name))
      list_.InsertItem(list_.GetItemCount(), known.displayName);
  lastRow_ = -1;  // the row may stand for another configuration now
  // The row is cut to the last one left. If row 3 of rows 0 to 3 was deleted, three rows remain
  // and min(3, 2) selects row 2.
  list_.SetItemState(std::min(rowToSelect, list_.GetItemCount() - 1), kChosen, kChosen);
  // Changing the state may already have brought a notification that did this work; the test
  // against lastRow_ then makes this call return at once.
  onNamedSelectionChanged();
}

void CVrVportsNamedDialog::OnRowChanged(NMHDR*, LRESULT* result) {
  onNamedSelectionChanged();
  *result = 0;
}

void CVrVportsNamedDialog::onNamedSelectionChanged() {
  const int row = selectedRow();
  // A change of selection also notifies for the row that loses it. Nothing is done while no row is
  // selected, so label and preview keep the last choice.
  if (row < 0 || row == lastRow_) return;
  lastRow_ = row;
  nameLabel_.SetWindowText(textAt(row));
  selectedName = row > 0 ? textAt(row) : KxString();
  const VportsConfiguration* chosen = row > 0 ? find(selectedName) : nullptr;
  VportsStandardLayout shown;
  // The tiles are looked up by the original name, because the drawing doesn't know a new display
  // name yet.
  loadTilesFromConfiguration(shown, workingDrawing(),
                             chosen ? chosen->name : KxString(viewportActiveNameStr));
  preview_.showConfiguration(0, 0, 0, false, shown.tiles);
}

// The list is filled anew with the name, or keeps the old one.
void CVrVportsNamedDialog::OnEndLabelEdit(NMLVDISPINFOW* notice, LRESULT* result) {
  *result = FALSE;
  // The text is null when the user cancels the editing.
  if (notice->item.pszText) onNamedLabelEdited(notice->item.iItem, notice->item.pszText);
}

void CVrVportsNamedDialog::onNamedLabelEdited(int row, const KxString& label) {
  const KxString before = textAt(row);
  // A label that differs from the old one only in case counts as unchanged and is dropped.
  if (!isPossibleLabel(label) || isSame(label, before)) return;
  const int selected = selectedRow();
  VportsConfiguration* renamed = selected > 0 ? find(before) : nullptr;
  if (!renamed || isActiveConfigurationName(renamed->name)) return;
  // The reserved name of the active configuration is refused like one in use, since an entry of
  // that name would be taken for the active one.
  if (isActiveConfigurationName(label) || find(label)) {
    const KxString form = messageText(30040, L"名称 %s 已在使用。\n您需要输入其他名称。");
    KxUiMessageBox(KxString().format(form, label), nullptr, 0);
    return;
  }
  // Only the display name changes. The name still has to lead to the records in the drawing.
  renamed->displayName = label;
  fillNamedList(selected);
}

void CVrVportsNamedDialog::OnKey(NMLVKEYDOWN* notice, LRESULT* result) {
  constexpr int kF2 = 0x71;
  *result = 0;
  if (notice->wVKey == VK_DELETE) deleteSelectedNamed();
  if (notice->wVKey == kF2) renameSelectedNamed();
}

void CVrVportsNamedDialog::renameSelectedNamed() {
  // The list does the editing itself and reports the result to OnEndLabelEdit.
  if (selectedRow() > 0) list_.SendMessage(LVM_EDITLABEL, static_cast<WPARAM>(selectedRow()));
}

void CVrVportsNamedDialog::deleteSelectedNamed() {
  const int row = selectedRow();
  VportsConfiguration* deleted = row > 0 ? find(textAt(row)) : nullptr;
  if (!deleted || isActiveConfigurationName(deleted->name)) return;
  // The entry stays in the set with its ids, so that its records can still be found when the
  // change is written.
  deleted->deleted = true;
  // The same row number now selects the following entry: after row 2 of 0 to 4 is deleted, the
  // former row 3 is chosen.
  fillNamedList(row);
}

void CVrVportsNamedDialog::showNamedContextMenu(NMHDR*, LRESULT* result) {
  *result = 0;
  const UINT flags = MF_STRING | (selectedRow() < 0 ? MF_GRAYED : 0);
  CMenu menu;
  menu.CreatePopupMenu();
  menu.AppendMenu(flags, kRename, messageText(32551, L"重命名(&R)"));
  menu.AppendMenu(flags, kDelete, messageText(32552, L"删除(&D)"));
  POINT at;
  GetCursorPos(&at);
  // The chosen command comes back to this dialog through the message map.
  menu.TrackPopupMenu(TPM_RIGHTBUTTON, at.x, at.y, this);
}
