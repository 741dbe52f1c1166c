/*
 * Holds the numbers and structures through which a list view and its parent talk. Styles and
 * states shape the rows, and the control reports changes, keys and label edits as LVN_ codes in a
 * WM_NOTIFY.
 */
#pragma once

#include "win/controls.h"

constexpr DWORD LVS_REPORT = 0x0001;
constexpr DWORD LVS_SINGLESEL = 0x0004;
constexpr DWORD LVS_SORTASCENDING = 0x0010;
constexpr DWORD LVS_SORTDESCENDING = 0x0020;
constexpr DWORD LVS_EDITLABELS = 0x0200;
constexpr DWORD LVS_OWNERDRAWFIXED = 0x0400;

constexpr DWORD LVS_EX_CHECKBOXES = 0x0004;
constexpr DWORD LVS_EX_FULLROWSELECT = 0x0020;

constexpr UINT LVIS_FOCUSED = 0x0001;
constexpr UINT LVIS_SELECTED = 0x0002;
// Four bits hold the number of a row's state image, counted from 1, with 0 for none.
constexpr UINT LVIS_STATEIMAGEMASK = 0xF000;
// Image 2 gives 0x2000. Above 15 the result leaves LVIS_STATEIMAGEMASK: 16 gives 0x10000.
constexpr UINT INDEXTOSTATEIMAGEMASK(UINT image) { return image << 12; }

constexpr UINT LVIF_TEXT = 0x0001;
constexpr UINT LVIF_IMAGE = 0x0002;
constexpr UINT LVIF_PARAM = 0x0004;
constexpr UINT LVIF_STATE = 0x0008;

constexpr int LVCFMT_LEFT = 0;
constexpr int LVCFMT_RIGHT = 1;
constexpr int LVCFMT_CENTER = 2;

constexpr int LVNI_ALL = 0;
constexpr int LVNI_FOCUSED = 1;
constexpr int LVNI_SELECTED = 2;

constexpr int LVIR_BOUNDS = 0;
constexpr int LVIR_LABEL = 2;

constexpr UINT LVM_EDITLABEL = 0x1076;

// The codes are negative numbers kept unsigned, so -101 is 0xFFFFFF9B; compare them as UINT.
constexpr UINT LVN_ITEMCHANGED = static_cast<UINT>(-101);
constexpr UINT LVN_DELETEITEM = static_cast<UINT>(-103);
constexpr UINT LVN_DELETEALLITEMS = static_cast<UINT>(-104);
constexpr UINT LVN_KEYDOWN = static_cast<UINT>(-155);
// Answered with TRUE, the first keeps a label from being edited; the second takes a new label over.
constexpr UINT LVN_BEGINLABELEDIT = static_cast<UINT>(-175);
constexpr UINT LVN_ENDLABELEDIT = static_cast<UINT>(-176);

// The header has to stay first, because a handler gets a pointer to it and casts that to the whole
// structure.
struct NMLISTVIEW {
  NMHDR hdr;
  int iItem = -1;
  int iSubItem = 0;
  UINT uNewState = 0;
  UINT uOldState = 0;
  UINT uChanged = 0;  // what of the row: LVIF_TEXT, LVIF_STATE
  POINT ptAction;
  LPARAM lParam = 0;
};
// What a click tells.
using NMITEMACTIVATE = NMLISTVIEW;

struct NMLVKEYDOWN {
  NMHDR hdr;
  WORD wVKey = 0;
  UINT flags = 0;
};

struct LVITEMW {
  UINT mask = 0;
  int iItem = -1;
  int iSubItem = 0;
  UINT state = 0;
  // Which bits of state count; the others are left out of account.
  UINT stateMask = 0;
  LPWSTR pszText = nullptr;  // null when the editing of a label was cancelled
  int cchTextMax = 0;
  int iImage = 0;
  LPARAM lParam = 0;
};

struct NMLVDISPINFOW {
  NMHDR hdr;
  LVITEMW item;
};
