#include "kstx/color_boxes.h"

#include <algorithm>
#include <sstream>

#include "afx/dialog.h"
#include "host/resources/resources.h"
#include "kstx/color_dialog.h"
#include "kxcore/environment_colors.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "win/dialog.h"

namespace {

constexpr const wchar_t* kNames[] = {L"随块", L"红", L"黄", L"绿", L"青", L"蓝", L"洋红", L"白"};  // by index

const wchar_t* shown(const wchar_t* text) { return Machine::current().modules.caption(text); }

std::wstring nameOf(const KxCmColor& color) {
  if (color.isByLayer()) return shown(L"随层");
  if (color.isByColor()) return text::format(L"%d,%d,%d", color.red(), color.green(), color.blue());
  const int index = color.colorIndex();
  return index < static_cast<int>(std::size(kNames)) ? shown(kNames[index])
                                                     : text::format(shown(L"颜色 %d"), index);
}

// A colour's index, or its red, green and blue with a comma between them.
bool readColor(const std::wstring& typed, KxCmColor& color) {
  std::wistringstream text(typed + L" ");  // a stream that ended with a number can't be read on
  int parts[3] = {-1, 0, 0};
  wchar_t comma = 0;
  text >> parts[0];
  const bool isIndex = (text >> std::ws).eof();
  if (!isIndex) text >> comma >> parts[1] >> comma >> parts[2];
  const auto fits = [](int part) { return part >= 0 && part <= 255; };
  if (text.fail() || !(text >> std::ws).eof() || !std::all_of(parts, parts + 3, fits)) return false;
  if (isIndex && parts[0] == 0) return false;
  if (isIndex)
    color.setColorIndex(static_cast<std::uint16_t>(parts[0]));
  else
    color.setRGB(static_cast<std::uint8_t>(parts[0]), static_cast<std::uint8_t>(parts[1]),
                 static_cast<std::uint8_t>(parts[2]));
  return true;
}

class ColorDialog : public CDialog {
 public:
  ColorDialog(CWnd* parent, KxCmColor& color) : CDialog(kColorDialog, parent), color_(color) {}

 protected:
  void OnOK() override {
    CString typed;
    GetDlgItem(kColorField)->GetWindowText(typed);
    if (readColor(std::wstring(typed), color_)) EndDialog(IDOK);
  }

 private:
  KxCmColor& color_;
};

}  // namespace

CKxUiMRUComboBox::~CKxUiMRUComboBox() = default;
CKxUiTrueColorComboBox::~CKxUiTrueColorComboBox() = default;
CKxUiColorComboBox::~CKxUiColorComboBox() = default;

BEGIN_MESSAGE_MAP(CKxUiMRUComboBox, CKxUiComboBox)
ON_CONTROL_REFLECT(CBN_SELENDOK, &CKxUiMRUComboBox::onChosen)
ON_MESSAGE(CB_SETCURSEL, &CKxUiMRUComboBox::onSet)
END_MESSAGE_MAP()

void CKxUiMRUComboBox::PreSubclassWindow() {
  CKxUiComboBox::PreSubclassWindow();
  ResetContent();
  colors_.clear();
  const auto add = [&](std::uint16_t index) {
    KxCmColor color;
    color.setColorIndex(index);
    insertEntry(GetCount(), color, nameOf(color));
  };
  if (usesByLayer_) add(256);
  if (usesByBlock_) add(0);
  for (std::uint16_t index = 1; index < std::size(kNames); ++index) add(index);
  SetItemData(AddString(shown(L"选择颜色...")), kOther);
}

int CKxUiMRUComboBox::insertEntry(int at, const KxCmColor& color, const std::wstring& text) {
  colors_.push_back(color);
  at = InsertString(at, text.c_str());
  SetItemData(at, colors_.size() - 1);
  return at;
}

int CKxUiMRUComboBox::FindItemByCargo(int cargo) const {
  for (int item = 0; item < GetCount(); ++item)
    if (GetItemCargo(item) == cargo) return item;
  return -1;
}

int CKxUiMRUComboBox::findColor(const KxCmColor& color) const {
  const auto found = std::find_if(colors_.begin(), colors_.end(),
                                  [&](const KxCmColor& known) { return known.getRGBM() == color.getRGBM(); });
  return found == colors_.end() ? -1 : FindItemByCargo(static_cast<int>(found - colors_.begin()));
}

int CKxUiMRUComboBox::addColor(const KxCmColor& color) {
  const int known = findColor(color);
  return known >= 0 ? known : insertEntry(std::max(FindItemByCargo(kOther), 0), color, nameOf(color));
}

const KxCmColor* CKxUiMRUComboBox::colorAt(int item) const {
  const auto cargo = static_cast<std::size_t>(item < 0 ? kOther : GetItemCargo(item));
  return cargo < colors_.size() ? &colors_[cargo] : nullptr;
}

int CKxUiMRUComboBox::OnSelectOther(int, int& chosen) {
  KxCmColor color;
  if (ColorDialog(GetParent(), color).DoModal() != IDOK) return 0;
  chosen = addColor(color);
  return 1;
}

// The last entry is none that can stay chosen. The parent hears of the choice too.
BOOL CKxUiMRUComboBox::onChosen() {
  int item = GetCurSel();
  if (item >= 0 && GetItemCargo(item) == kOther && !OnSelectOther(chosen_, item)) item = chosen_;
  SetCurSel(item);
  return FALSE;
}

// What the box goes back to when the user asks for another colour and then takes none.
LRESULT CKxUiMRUComboBox::onSet(WPARAM item, LPARAM) {
  chosen_ = static_cast<int>(item);
  return Default();
}

BOOL CKxUiTrueColorComboBox::GetCurrentItemColor(KxCmColor& color) const {
  const KxCmColor* chosen = colorAt(GetCurSel());
  if (chosen) color = *chosen;
  return chosen != nullptr;
}

bool kxedSetColorDialogTrueColor(KxCmColor& color, bool allowMetaColor, const KxCmColor&, int) {
  KxCmColor chosen = color;
  const bool isChosen = ColorDialog(nullptr, chosen).DoModal() == IDOK &&
                        (allowMetaColor || (!chosen.isByLayer() && !chosen.isByBlock()));
  if (isChosen) color = chosen;
  return isChosen;
}

void kxdbSetTableIndicatorColor(std::uint32_t color) {
  Machine::current().calls.add(L"setTableIndicatorColor", L"%x", color);
}

KxString kxutColorToStr(const KxCmColor& color) { return nameOf(color); }

void kxuiAddColor(const KxCmColor& color) {
  Machine::current().calls.add(L"kxuiAddColor", L"%s", nameOf(color));
}

BOOL CKxUiTrueColorComboBox::GetCurrentLayerColor(KxCmColor&) { return FALSE; }

KxCmColor CKxUiColorComboBox::ofIndex(int index) const {
  KxCmColor color;
  color.setColorIndex(static_cast<std::uint16_t>(index == blockIndex_ ? 0 : index));
  return color;
}

int CKxUiColorComboBox::AddColorItem(int index, const wchar_t* text) {
  return insertEntry(std::max(FindItemByCargo(kOther), 0), ofIndex(index), text);
}

int CKxUiColorComboBox::GetCurrentItemColorIndex() const {
  const KxCmColor* chosen = colorAt(GetCurSel());
  return !chosen ? -2 : chosen->isByBlock() ? blockIndex_ : chosen->isByLayer() ? 256 : chosen->colorIndex();
}

COLORREF CKxUiColorComboBox::GetRGBColor(int index) const { return kxedGetRGB(index); }
