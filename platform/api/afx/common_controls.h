#pragma once

#include "afx/wnd.h"
#include "win/controls.h"

constexpr DWORD TTS_ALWAYSTIP = 0x01;

class CTabCtrl : public CWnd {
 public:
  ~CTabCtrl() override;

  int GetItemCount() const;
  int InsertItem(int at, LPCWSTR text);
  int GetCurSel() const;
  // Tells nobody.
  int SetCurSel(int tab);
};

class CSliderCtrl : public CWnd {
 public:
  ~CSliderCtrl() override;

  void SetRange(int lowest, int highest, BOOL redraw = FALSE);
  int GetPos() const;
  void SetPos(int position);
  int SetLineSize(int step);
  int SetPageSize(int) { return 0; }
  void SetTicFreq(int) {}
};

struct UDACCEL {
  UINT nSec = 0;  // from when on
  UINT nInc = 0;
};

class CSpinButtonCtrl : public CWnd {
 public:
  ~CSpinButtonCtrl() override;

  void SetRange(short lowest, short highest) { SetRange32(lowest, highest); }
  void SetRange32(int lowest, int highest);
  int GetPos() const;
  int SetPos(int position);
  // How far it moves at a time while an arrow is held.
  BOOL SetAccel(int count, const UDACCEL* steps);
  // The edit that shows the number.
  CWnd* SetBuddy(CWnd* buddy);
  CWnd* GetBuddy() const;
};

// Explains the controls of a dialog while the mouse rests on them.
class CToolTipCtrl : public CWnd {
 public:
  ~CToolTipCtrl() override;

  using CWnd::Create;
  BOOL Create(CWnd* parent, DWORD style = 0);
  BOOL AddTool(CWnd* control, LPCWSTR text);
  void UpdateTipText(LPCWSTR text, CWnd* control) { AddTool(control, text); }
  void DelTool(CWnd* control);
  void Activate(BOOL activate);
  int SetMaxTipWidth(int) { return -1; }
  // Where the mouse is.
  void RelayEvent(MSG*) {}
};
