#include "tables/toolbar/cell_style_list.h"

#include <algorithm>

#include "access/local_message.h"
#include "kxcore/table_service.h"
#include "tables/cells/range_queries.h"
#include "tables/toolbar/style_box.h"

namespace {

// Entries without a style of their own. Those that lead to an operation have its number, negative.
constexpr std::intptr_t kVaries = -1, kSeparator = -2, kManage = -CVrTableService::kManageCellStyles,
                        kCreate = -CVrTableService::kCreateCellStyle;

}  // namespace

void CellStyleList::fill(const KxArray<KxString>& names) {
  names_ = listedCellStyles(names);
  box_.ResetContent();
  const auto add = [&](const KxString& text, std::intptr_t data) {
    box_.SetItemData(box_.AddString(text), static_cast<std::uintptr_t>(data));
  };
  for (int i = 0; i < names_.length(); ++i)
    add(i ? cellStyleDisplayName(names_[i]) : messageText(45100, L"By Row/Column"), i);
  add(TableUITools::styleSeparatorText, kSeparator);
  add(messageText(45229, L"Create new cell styles..."), kCreate);
  add(messageText(45230, L"Manager cell styles..."), kManage);
}

int CellStyleList::find(const KxString& name) const {
  const auto found =
      std::ranges::find_if(names_, [&](const KxString& own) { return own.compareNoCase(name.view()) == 0; });
  for (int item = 0; item < box_.GetCount(); ++item)
    if (static_cast<std::intptr_t>(box_.GetItemData(item)) == found - names_.begin()) return item;
  return -1;
}

void CellStyleList::show(const KxArray<KxString>& used) {
  const bool hasVaries = static_cast<std::intptr_t>(box_.GetItemData(0)) == kVaries;
  if (used.length() > 1 && !hasVaries)
    box_.SetItemData(box_.InsertString(0, messageText(45104, L"*VARIES*")),
                     static_cast<std::uintptr_t>(kVaries));
  if (used.length() == 1 && hasVaries) box_.DeleteString(0);
  box_.SetCurSel(used.isEmpty() ? -1 : used.length() > 1 ? 0 : find(used[0]));
}

std::optional<KxString> CellStyleList::chosenStyle() const {
  const auto data = static_cast<std::intptr_t>(box_.GetItemData(box_.GetCurSel()));
  if (box_.GetCurSel() < 0 || data < 0) return std::nullopt;
  return names_[static_cast<int>(data)];
}

std::optional<int> CellStyleList::chosenOperation() const {
  const auto data = static_cast<std::intptr_t>(box_.GetItemData(box_.GetCurSel()));
  return data == kCreate || data == kManage ? std::optional(static_cast<int>(-data)) : std::nullopt;
}
