#include "afx/common_controls.h"

#include <algorithm>
#include <utility>

#include "platform/controls/slider.h"
#include "platform/controls/tab_control.h"
#include "platform/controls/tool_tips.h"

namespace {
TabControl& tab(const CWnd* window) { return controlBehind<TabControl>(window->m_hWnd); }
Slider& slider(const CWnd* window) { return controlBehind<Slider>(window->m_hWnd); }
SpinButton& spin(const CWnd* window) { return controlBehind<SpinButton>(window->m_hWnd); }
ToolTips& tips(const CWnd* window) { return controlBehind<ToolTips>(window->m_hWnd); }
}  // namespace

CTabCtrl::~CTabCtrl() = default;
CSliderCtrl::~CSliderCtrl() = default;
CSpinButtonCtrl::~CSpinButtonCtrl() = default;
CToolTipCtrl::~CToolTipCtrl() = default;

int CTabCtrl::GetItemCount() const { return static_cast<int>(tab(this).tabs.size()); }

int CTabCtrl::InsertItem(int at, LPCWSTR text) {
  TabControl& control = tab(this);
  at = std::clamp(at, 0, GetItemCount());
  control.tabs.insert(control.tabs.begin() + at, text);
  if (control.selected < 0) control.selected = 0;
  return at;
}

int CTabCtrl::GetCurSel() const { return tab(this).selected; }

int CTabCtrl::SetCurSel(int to) { return to < GetItemCount() ? std::exchange(tab(this).selected, to) : -1; }

void CSliderCtrl::SetRange(int lowest, int highest, BOOL) {
  slider(this).lowest = lowest;
  slider(this).highest = highest;
  slider(this).setPosition(slider(this).position);
}

int CSliderCtrl::GetPos() const { return slider(this).position; }
void CSliderCtrl::SetPos(int position) { slider(this).setPosition(position); }
int CSliderCtrl::SetLineSize(int step) { return std::exchange(slider(this).step, step); }

void CSpinButtonCtrl::SetRange32(int lowest, int highest) {
  spin(this).lowest = lowest;
  spin(this).highest = highest;
}

int CSpinButtonCtrl::GetPos() const { return spin(this).currentPosition(); }

int CSpinButtonCtrl::SetPos(int position) {
  const int before = GetPos();
  spin(this).setPosition(position);
  return before;
}

BOOL CSpinButtonCtrl::SetAccel(int count, const UDACCEL* steps) {
  if (count > 0) spin(this).step = static_cast<int>(steps[0].nInc);
  return count > 0;
}

CWnd* CSpinButtonCtrl::SetBuddy(CWnd* buddy) {
  return FromHandle(std::exchange(spin(this).buddy, buddy ? buddy->m_hWnd : nullptr));
}

CWnd* CSpinButtonCtrl::GetBuddy() const { return FromHandle(spin(this).buddy); }

BOOL CToolTipCtrl::Create(CWnd* parent, DWORD style) {
  return Create(L"tooltips_class32", L"", style, {}, parent, 0);
}

BOOL CToolTipCtrl::AddTool(CWnd* control, LPCWSTR text) {
  if (!control) return FALSE;
  tips(this).texts[control->m_hWnd] = text ? text : L"";
  return TRUE;
}

void CToolTipCtrl::DelTool(CWnd* control) { tips(this).texts.erase(control->m_hWnd); }
void CToolTipCtrl::Activate(BOOL activate) { tips(this).isActive = activate; }
