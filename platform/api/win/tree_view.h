#pragma once

#include "win/controls.h"

struct TreeItem;
using HTREEITEM = TreeItem*;

// Places instead of items.
#define TVI_ROOT (reinterpret_cast<HTREEITEM>(static_cast<std::uintptr_t>(-0x10000)))
#define TVI_FIRST (reinterpret_cast<HTREEITEM>(static_cast<std::uintptr_t>(-0x0FFFF)))
#define TVI_LAST (reinterpret_cast<HTREEITEM>(static_cast<std::uintptr_t>(-0x0FFFE)))
#define TVI_SORT (reinterpret_cast<HTREEITEM>(static_cast<std::uintptr_t>(-0x0FFFD)))

constexpr DWORD TVS_EDITLABELS = 0x0008;
constexpr DWORD TVS_CHECKBOXES = 0x0100;

constexpr UINT TVIS_SELECTED = 0x0002;
constexpr UINT TVIS_BOLD = 0x0010;
constexpr UINT TVIS_EXPANDED = 0x0020;
constexpr UINT TVIS_STATEIMAGEMASK = 0xF000;
constexpr UINT INDEXTOSTATEIMAGEMASK(int picture) { return static_cast<UINT>(picture) << 12; }

// Which pictures a list has for a tree: of its items, or of their check boxes, where the first isn't used.
constexpr int TVSIL_NORMAL = 0;
constexpr int TVSIL_STATE = 2;

// Where a point lies on the row of an item.
constexpr UINT TVHT_ONITEMICON = 0x0002;
constexpr UINT TVHT_ONITEMLABEL = 0x0004;
constexpr UINT TVHT_ONITEMINDENT = 0x0008;
constexpr UINT TVHT_ONITEMRIGHT = 0x0020;
constexpr UINT TVHT_ONITEMSTATEICON = 0x0040;
constexpr UINT TVHT_ONITEM = TVHT_ONITEMICON | TVHT_ONITEMLABEL | TVHT_ONITEMSTATEICON;

constexpr UINT TVE_COLLAPSE = 1;
constexpr UINT TVE_EXPAND = 2;
constexpr UINT TVE_TOGGLE = 3;

// Answered with TRUE, the first two keep things as they are, and the last takes a new label over.
constexpr UINT TVN_SELCHANGING = static_cast<UINT>(-450);
constexpr UINT TVN_ITEMEXPANDING = static_cast<UINT>(-454);
constexpr UINT TVN_SELCHANGED = static_cast<UINT>(-451);
constexpr UINT TVN_ITEMEXPANDED = static_cast<UINT>(-455);
constexpr UINT TVN_KEYDOWN = static_cast<UINT>(-412);
constexpr UINT TVN_BEGINLABELEDIT = static_cast<UINT>(-459);
constexpr UINT TVN_ENDLABELEDIT = static_cast<UINT>(-460);

struct TVITEMW {
  HTREEITEM hItem = nullptr;
  UINT state = 0;
  LPWSTR pszText = nullptr;  // null when the editing of a label was cancelled
  LPARAM lParam = 0;
};

struct NMTREEVIEW {
  NMHDR hdr;
  UINT action = 0;  // of an item that opens or closes
  TVITEMW itemOld;
  TVITEMW itemNew;
};

struct NMTVDISPINFOW {
  NMHDR hdr;
  TVITEMW item;
};

struct NMTVKEYDOWN {
  NMHDR hdr;
  WORD wVKey = 0;
  UINT flags = 0;
};
