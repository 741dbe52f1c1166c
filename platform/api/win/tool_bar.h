#pragma once

#include "win/controls.h"

constexpr BYTE BTNS_BUTTON = 0x00;
constexpr BYTE BTNS_SEP = 0x01;  // a gap, in which a control may stand
constexpr BYTE BTNS_CHECK = 0x02;
constexpr BYTE BTNS_CHECKGROUP = 0x06;  // one at a time among neighbours of this kind
constexpr BYTE BTNS_DROPDOWN = 0x08;    // with an arrow beside it, which opens something
constexpr BYTE BTNS_WHOLEDROPDOWN = 0x80;

constexpr BYTE TBSTATE_CHECKED = 0x01;
constexpr BYTE TBSTATE_ENABLED = 0x04;

struct TBBUTTON {
  int iBitmap = 0;  // the number of its picture, or the width of a gap
  int idCommand = 0;
  BYTE fsState = TBSTATE_ENABLED;
  BYTE fsStyle = BTNS_BUTTON;
};

// A button that opens something was pressed.
constexpr UINT TBN_DROPDOWN = static_cast<UINT>(-710);

struct NMTOOLBAR {
  NMHDR hdr;
  int iItem = 0;
};

// What the tip of a button says now, if it isn't the button's own text.
constexpr UINT TTN_NEEDTEXT = static_cast<UINT>(-530);
constexpr UINT TTF_IDISHWND = 1;
struct NMTTDISPINFO {
  NMHDR hdr;
  wchar_t szText[80] = {};
  UINT uFlags = 0;
};
