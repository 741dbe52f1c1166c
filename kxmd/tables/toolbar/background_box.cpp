#include "tables/toolbar/background_box.h"

#include <algorithm>

#include "access/local_message.h"
#include "afx/dc.h"
#include "win/drop_list.h"
#include "win/keys.h"

namespace {
std::vector<KxCmColor> recentBackgroundColors;  // of all toolbars
}

void CKxUiTableTrueColorComboBox::fill() {
  SetItemData(InsertString(0, messageText(45131, L"None")), kNone);
  for (const KxCmColor& color : recentBackgroundColors)
    if (FindItemByColor(color) < 0) AddColorToMRU(color);
}

void CKxUiTableTrueColorComboBox::rememberColors() const {
  constexpr int kBasic = 10, kFewest = 12, kSlots = 25;
  if (GetCount() < kFewest) return;
  for (int item = kBasic; item < GetCount() - 1; ++item) {
    const KxCmColor* color = GetItemCargo(item) < kSlots ? colorAt(item) : nullptr;
    if (color && std::ranges::find(recentBackgroundColors, *color) == recentBackgroundColors.end())
      recentBackgroundColors.push_back(*color);
  }
}

BOOL CKxUiTableTrueColorComboBox::PreTranslateMessage(MSG* message) {
  const bool isEnter = message->message == WM_KEYDOWN && message->wParam == VK_RETURN;
  if (!isEnter || !SendMessage(CB_GETDROPPEDSTATE) || GetCurSel() != GetCount() - 1)
    return CKxUiTrueColorComboBox::PreTranslateMessage(message);
  int chosen = GetCurSel();
  if (OnSelectOther(GetCurSel(), chosen)) SetCurSel(chosen);
  GetParent()->GetParent()->SendMessage(kOtherColorMessage);
  return TRUE;
}

void CKxUiTableTrueColorComboBox::DrawItem(LPDRAWITEMSTRUCT item) {
  if (static_cast<int>(item->itemData) != kNone) return CKxUiTrueColorComboBox::DrawItem(item);
  CDC& context = *CDC::FromHandle(item->hDC);
  CRect sample = item->rcItem;
  sample.right = sample.left + sample.Height();
  sample.DeflateRect(2, 2);
  context.FillSolidRect(&sample, RGB(0, 0, 0));
  sample.DeflateRect(1, 1);
  context.FillSolidRect(&sample, RGB(255, 255, 255));
}
