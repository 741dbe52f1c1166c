#pragma once

#include "afx/wnd.h"
#include "win/rich_edit.h"

// Text in which each character has a format of its own. The user may type or paste 32767 characters unless
// the limit is another one.
class CRichEditCtrl : public CWnd {
 public:
  ~CRichEditCtrl() override;

  using CWnd::Create;
  BOOL Create(DWORD style, const RECT& place, CWnd* parent, UINT id) {
    return Create(RICHEDIT_CLASSW, L"", style | WS_CHILD, place, parent, id);
  }

  void LimitText(int most) { SendMessage(EM_EXLIMITTEXT, 0, most); }
  void SetSel(int from, int end);
  void GetSel(CHARRANGE& selection) const { send(EM_EXGETSEL, 0, &selection); }
  void ReplaceSel(LPCWSTR text) { SendMessage(EM_REPLACESEL, 0, reinterpret_cast<LPARAM>(text)); }

  // Answers, and leaves in the format's mask, what all selected characters have in common.
  DWORD GetSelectionCharFormat(CHARFORMAT2W& format) const;
  BOOL SetSelectionCharFormat(CHARFORMAT2W& format) { return send(EM_SETCHARFORMAT, SCF_SELECTION, &format); }
  DWORD GetDefaultCharFormat(CHARFORMAT2W& format) const;
  BOOL SetDefaultCharFormat(CHARFORMAT2W& format) { return send(EM_SETCHARFORMAT, SCF_DEFAULT, &format); }

  void Copy() { SendMessage(WM_COPY); }
  void Paste() { SendMessage(WM_PASTE); }
  // In place of all text. Answers how many characters were read.
  int StreamIn(int format, EDITSTREAM& stream) {
    return send(EM_STREAMIN, static_cast<WPARAM>(format), &stream);
  }

 private:
  int send(UINT message, WPARAM first, void* second) const {
    return static_cast<int>(SendMessage(message, first, reinterpret_cast<LPARAM>(second)));
  }
};
