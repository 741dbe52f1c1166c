/*
 * Moves values between the controls of a page and their stores, led by a table of rows. Each row
 * has a Held pair: shown is what the control displays, stored is the raw value last loaded.
 * Loading fills both, the data exchange carries shown to and from the controls, and saving turns
 * shown back into a value, so the exchange has to run before saveSettings for the user's input to
 * count. Sliders are the exception, as they update shown while they move.
 */
#include "options/settings_page.h"

#include <algorithm>
#include <string_view>

#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "dialogs/dialog_exchange.h"
#include "options/typed_number.h"

namespace {

constexpr UINT kFirstControl = 42000, kLastControl = 43999;

// A bit decides alone: 5 with bit 4 is checked, or unchecked if the row is inverted. With on
// named, nothing but that value is checked, so on 2 and off 1 leave a stored 0 unchecked. Without
// it, every value except off is checked.
bool isChecked(const Setting& setting, int stored) {
  if (setting.bit) return ((stored & setting.bit) != 0) != setting.isInverted;
  return setting.on ? stored == *setting.on : stored != setting.off;
}

// Rows with a bit give 0 or 1 even when they are radio groups, which matches the place of the
// button.
int shownFor(const Setting& setting, int stored) {
  if (setting.kind == Setting::Check || setting.bit) return isChecked(setting, stored);
  return setting.kind == Setting::Slider ? std::clamp(stored, setting.least, setting.most) : stored;
}

// A row with a bit must name a variable, as the names are compared by their text and a null one
// can't be.
bool sharesVariable(const Setting& a, const Setting& b) {
  return a.bit && b.bit && std::wstring_view(a.variable) == b.variable;
}

}  // namespace

BEGIN_MESSAGE_MAP(CSettingsPage, COptionsPageBase)
ON_CONTROL_RANGE(BN_CLICKED, kFirstControl, kLastControl, &CSettingsPage::OnChanged)
ON_CONTROL_RANGE(CBN_SELCHANGE, kFirstControl, kLastControl, &CSettingsPage::OnChanged)
ON_CONTROL_RANGE(EN_CHANGE, kFirstControl, kLastControl, &CSettingsPage::OnChanged)
ON_CONTROL_RANGE(EN_KILLFOCUS, kFirstControl, kLastControl, &CSettingsPage::OnNumberLeft)
ON_WM_HSCROLL()
END_MESSAGE_MAP()

CSettingsPage::CSettingsPage(std::span<const Setting> settings)
    : settings_(settings), held_(settings.size()) {
  // Rows are passed by reference throughout, since held() works out the index from a row's address
  // within the table. A copy of a row would lead to a wrong place.
  for (const Setting& setting : settings_)
    held(setting) = {shownFor(setting, setting.unread), setting.unread};
}

const Setting* CSettingsPage::find(int control) const {
  const auto found = std::find_if(settings_.begin(), settings_.end(),
                                  [&](const Setting& setting) { return setting.control == control; });
  return found == settings_.end() ? nullptr : &*found;
}

// The control must have a row in the table; the result of find isn't tested.
int& CSettingsPage::shown(int control) { return held(*find(control)).shown; }

void CSettingsPage::initHelpTexts() {
  std::vector<ControlTip> tips;
  for (const Setting& setting : settings_) {
    if (setting.help.id) tips.push_back({setting.control, setting.help.id, setting.help.text});
    // A Slider row is the slider itself, while a Number row may name one that goes along with its
    // edit.
    const int slider = setting.kind == Setting::Slider ? setting.control : setting.slider;
    if (!slider) continue;
    // The object is attached to a window, so it must not move afterwards; a map leaves its
    // elements in place when others are added. The range has to be there before a position is set,
    // because a trackbar keeps its position within it.
    sliders_[slider].SubclassDlgItem(static_cast<UINT>(slider), this);
    sliders_[slider].SetRange(setting.least, setting.most);
  }
  explainControls(tips);
}

void CSettingsPage::fillList(int control, std::initializer_list<KxString> entries) {
  for (const KxString& entry : entries)
    GetDlgItem(control)->SendMessage(CB_ADDSTRING, 0, reinterpret_cast<LPARAM>(entry.kszPtr()));
}

void CSettingsPage::setSliderSteps(int slider, int line, int page) {
  sliders_[slider].SetLineSize(line);
  sliders_[slider].SetPageSize(page);
}

void CSettingsPage::loadSettings() {
  for (const Setting& setting : settings_) load(setting);
}

void CSettingsPage::load(const Setting& setting) {
  if (!setting.isKept()) return;
  const int stored = readSetting(setting).value_or(setting.unread);
  held(setting) = {shownFor(setting, stored), stored};
}

void CSettingsPage::saveSettings() {
  for (const Setting& setting : settings_) save(setting);
}

void CSettingsPage::save(const Setting& setting) {
  // A disabled control leaves its stored value untouched.
  if (!setting.isKept() || !GetDlgItem(setting.control)->IsWindowEnabled()) return;
  if (setting.bit) return saveBits(setting);
  const auto [shown, stored] = held(setting);
  if (setting.kind == Setting::Check) {
    // Keeps values that a box can't express. With off 0 and a stored 3, the box is checked: left
    // so, 3 is written back; cleared, 0 is written. A stored 0 that gets ticked becomes 1.
    const bool isAsItWas = !setting.on && (shown != 0) == isChecked(setting, stored);
    return writeSetting(setting, isAsItWas ? stored : shown ? setting.on.value_or(1) : setting.off);
  }
  const bool isChoice = setting.kind == Setting::Radio || setting.kind == Setting::Choice;
  if (isChoice && shown < 0) return;
  // A slider can't show a greater value, which another way of setting it allows.
  const bool isAtEnd = setting.kind == Setting::Slider && shown == setting.most;
  // With most at 100 and 250 in the store, a slider left at its end returns here and the 250
  // stays. The store is read again, so a change made since loading counts.
  if (isAtEnd && readSetting(setting).value_or(0) >= setting.most) return;
  writeSetting(setting, shown);
}

// All boxes of a variable at once.
void CSettingsPage::saveBits(const Setting& setting) {
  // The first row with a bit of this variable writes for all of them; the later ones find that
  // they aren't the first and return. A row shares with itself, so something is always found.
  const auto first = std::find_if(settings_.begin(), settings_.end(),
                                  [&](const Setting& other) { return sharesVariable(setting, other); });
  const auto before = readSetting(setting);
  if (&*first != &setting || (setting.needsReading && !before)) return;
  // Starting from the present value keeps the bits that no row stands for.
  int value = before.value_or(0);
  for (const Setting& part : settings_) {
    if (!sharesVariable(setting, part) || held(part).shown < 0) continue;
    const bool isSet = (held(part).shown != 0) != part.isInverted;
    // From 5, setting bit 2 gives 7, and clearing bit 4 then gives 3.
    value = isSet ? value | part.bit : value & ~part.bit;
  }
  writeSetting(setting, value);
}

void CSettingsPage::DoDataExchange(CDataExchange* exchange) {
  COptionsPageBase::DoDataExchange(exchange);
  for (const Setting& setting : settings_) {
    // One reference serves both directions; stored is left alone, so save() can still compare with
    // it.
    int& shown = held(setting).shown;
    switch (setting.kind) {
      case Setting::Check:
        DDX_Check(exchange, setting.control, shown);
        break;
      case Setting::Radio:
        DDX_Radio(exchange, setting.control, shown);
        break;
      case Setting::Choice:
        DDX_CBIndex(exchange, setting.control, shown);
        break;
      case Setting::Slider:
        DDX_Slider(exchange, setting.control, shown);
        break;
      case Setting::Number:
        exchangeNumber(*exchange, setting);
        break;
      default:
        break;
    }
  }
}

// A number that can't be typed now doesn't keep the user from leaving. The edit has the last word: its slider
// follows only when the focus leaves it.
void CSettingsPage::exchangeNumber(CDataExchange& exchange, const Setting& setting) {
  if (exchange.m_bSaveAndValidate && !GetDlgItem(setting.control)->IsWindowEnabled()) return;
  int& shown = held(setting).shown;
  if (setting.slider) DDX_Slider(&exchange, setting.slider, shown);
  ddxIntInRange(exchange, setting.control, shown, setting.least, setting.most, setting.isNeverZero);
}

BOOL CSettingsPage::OnChanged(UINT control) {
  const Setting* setting = find(static_cast<int>(control));
  // Rows with nothing but a help text, such as buttons that open dialogs, don't mark the page as
  // modified.
  if (!setting || setting->kind == Setting::Help) return FALSE;
  setModified();
  onChanged(setting->control);
  return TRUE;
}

BOOL CSettingsPage::OnNumberLeft(UINT control) {
  const Setting* setting = find(static_cast<int>(control));
  if (!setting || !setting->slider) return FALSE;
  if (const auto typed = typedNumber(*GetDlgItem(setting->control))) {
    // Text that is no number leaves both the value and the slider as they were. The range isn't
    // applied to shown here; that is left to the exchange.
    held(*setting).shown = *typed;
    sliders_[setting->slider].SetPos(*typed);
  }
  return TRUE;
}

void CSettingsPage::OnHScroll(UINT, UINT, CScrollBar* slider) {
  const int control = slider->GetDlgCtrlID();
  const int position = sliders_[control].GetPos();
  for (const Setting& setting : settings_) {
    if (setting.slider != control && (setting.kind != Setting::Slider || setting.control != control))
      continue;
    // Must come before the text is set: changing an edit's text sends EN_CHANGE, so OnChanged
    // already runs for this row during that call.
    held(setting).shown = position;
    if (setting.slider) SetDlgItemText(setting.control, std::to_wstring(position).c_str());
    setModified();
    onChanged(setting.control);
  }
}
