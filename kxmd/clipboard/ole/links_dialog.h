#pragma once

#include <string>
#include <vector>

#include "afx/ole_dialogs.h"
#include "kxbase/array.h"

// Links from a plain list of objects. The first has the key 1.
class CKstxOleUILinkInfo : public COleUILinkInfo {
 public:
  explicit CKstxOleUILinkInfo(const KxArray<COleClientItem*>& items) : items_(items) {}

  DWORD GetNextLink(DWORD link) override;
  HRESULT SetLinkUpdateOptions(DWORD link, DWORD options) override;
  HRESULT GetLinkUpdateOptions(DWORD link, DWORD* options) override;
  HRESULT SetLinkSource(DWORD link, LPCWSTR name) override;
  HRESULT GetLinkSource(DWORD link, OleLinkSource* source) override;
  HRESULT OpenLinkSource(DWORD link) override;
  HRESULT UpdateLink(DWORD link, BOOL showsErrors) override;
  HRESULT CancelLink(DWORD link) override;

 private:
  // False for a key that no object has.
  bool select(DWORD link);

  KxArray<COleClientItem*> items_;
};

// The system's dialog for links, with rows whose long paths stay in their column.
class CKstxOleLinksDialog : public COleDialog {
 public:
  explicit CKstxOleLinksDialog(const KxArray<COleClientItem*>& items);

  std::intptr_t DoModal() override;

 protected:
  LRESULT OnDrawItem(WPARAM control, LPARAM item);

  DECLARE_MESSAGE_MAP()

 private:
  std::vector<std::wstring> defaultTexts(DRAWITEMSTRUCT& item);
  std::vector<RECT> columnsOf(const RECT& row) const;

  CKstxOleUILinkInfo links_;
  OLEUIEDITLINKSW setup_;
};
