#pragma once

#include <string>

#include "win/dispatch.h"
#include "win/types.h"

constexpr HRESULT E_INVALIDARG = static_cast<HRESULT>(0x80070057);

// What a dialog shows of a link.
struct OleLinkSource {
  std::wstring name;
  std::wstring type;
  bool isAvailable = false;
};

// A list of links, which gives each a number above 0.
class IOleUILinkContainerW : public IUnknown {
 public:
  // 0 for the first, and 0 after the last.
  virtual DWORD GetNextLink(DWORD link) = 0;
  virtual HRESULT SetLinkUpdateOptions(DWORD link, DWORD options) = 0;
  virtual HRESULT GetLinkUpdateOptions(DWORD link, DWORD* options) = 0;
  virtual HRESULT SetLinkSource(DWORD link, LPCWSTR name) = 0;
  virtual HRESULT GetLinkSource(DWORD link, OleLinkSource* source) = 0;
  virtual HRESULT OpenLinkSource(DWORD link) = 0;
  virtual HRESULT UpdateLink(DWORD link, BOOL showsErrors) = 0;
  // Leaves only the picture.
  virtual HRESULT CancelLink(DWORD link) = 0;

 protected:
  ~IOleUILinkContainerW() = default;
};

// Sees each message of the dialog first; an answer other than 0 ends its handling.
using LPFNOLEUIHOOK = UINT (*)(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);

struct OLEUIEDITLINKSW {
  DWORD cbStruct = sizeof(OLEUIEDITLINKSW);
  DWORD dwFlags = 0;
  HWND hWndOwner = nullptr;
  LPCWSTR lpszCaption = nullptr;
  LPFNOLEUIHOOK lpfnHook = nullptr;
  IOleUILinkContainerW* lpOleUILinkContainer = nullptr;
};

constexpr UINT OLEUI_SUCCESS = 1;
constexpr UINT OLEUI_CANCEL = 2;
UINT OleUIEditLinksW(OLEUIEDITLINKSW* setup);

// Controls of that dialog.
constexpr int IDC_EL_LINKSLISTBOX = 206;
constexpr int IDC_EL_COL1 = 220;
constexpr int IDC_EL_COL2 = 221;
constexpr int IDC_EL_COL3 = 222;
constexpr int IDC_OLEUIHELP = 99;
