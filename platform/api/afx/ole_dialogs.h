#pragma once

#include "afx/dialog.h"
#include "afx/ole_item.h"
#include "win/guid.h"
#include "win/ole_links.h"

// A dialog of the system's own, with an object of the class library for its window.
class COleDialog : public CDialog {
 public:
  explicit COleDialog(CWnd* parent = nullptr) : CDialog(0u, parent) {}

 protected:
  // Answers the dialog's owner, and expects the window from now on.
  HWND PreModal();
  void PostModal();
  static std::intptr_t MapResult(UINT result) { return result == OLEUI_SUCCESS ? IDOK : IDCANCEL; }

  // What the system's dialog does.
  void OnOK() override { Default(); }
  void OnCancel() override { Default(); }

 public:
  // For hooks: gives the dialog's window to the object that expects it.
  static UINT DialogProcedure(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);

 private:
  COleDialog* before_ = nullptr;
};

// The links of a document. Its operations work on the item that is the current one.
class COleUILinkInfo : public IOleUILinkContainerW {
 public:
  explicit COleUILinkInfo(COleDocument* = nullptr) {}
  virtual ~COleUILinkInfo() = default;

  // It belongs to whoever made it.
  HRESULT QueryInterface(const IID&, void**) override { return E_NOINTERFACE; }
  unsigned long AddRef() override { return 1; }
  unsigned long Release() override { return 1; }

  DWORD GetNextLink(DWORD) override { return 0; }
  HRESULT SetLinkUpdateOptions(DWORD link, DWORD options) override;
  HRESULT GetLinkUpdateOptions(DWORD link, DWORD* options) override;
  HRESULT SetLinkSource(DWORD link, LPCWSTR name) override;
  HRESULT GetLinkSource(DWORD link, OleLinkSource* source) override;
  HRESULT OpenLinkSource(DWORD link) override;
  HRESULT UpdateLink(DWORD link, BOOL showsErrors) override;
  HRESULT CancelLink(DWORD link) override;

  COleClientItem* m_pSelectedItem = nullptr;
  BOOL m_bUpdateLinks = FALSE;
};

constexpr DWORD IOF_SELECTCREATENEW = 0x2;
constexpr DWORD IOF_CHECKDISPLAYASICON = 0x10;

// Asks for a new object, or for a file that becomes one or is linked.
class COleInsertDialog : public CDialog {
 public:
  enum Selection { createNewItem, createFromFile, linkToFile };

  explicit COleInsertDialog(DWORD flags = IOF_SELECTCREATENEW, CWnd* parent = nullptr);

  // A class that isn't offered.
  void ExcludeClass(const GUID& classId) { excluded_ = classId; }

  Selection GetSelectionType() const { return selection_; }
  CString GetPathName() const { return path_; }
  const GUID& GetClassID() const { return classId_; }
  DWORD GetFlags() const { return flags_; }
  BOOL CreateItem(COleClientItem* item);

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnKindChange();

  DECLARE_MESSAGE_MAP()

 private:
  DWORD flags_;
  GUID excluded_, classId_;
  Selection selection_ = createNewItem;
  CString path_;
  CString className_;
};

constexpr DWORD CF_SELECTCONVERTTO = 0x8;

// Asks for the class that an object becomes.
class COleConvertDialog : public CDialog {
 public:
  explicit COleConvertDialog(COleClientItem* item, DWORD flags = CF_SELECTCONVERTTO, CWnd* parent = nullptr);

  BOOL DoConvert(COleClientItem* item) { return item->ConvertTo(className_); }

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;

 private:
  CString className_;
};

// Watches over other applications that are slow to answer.
class COleMessageFilter {
 public:
  void EnableNotRespondingDialog(BOOL enable = TRUE);
};
// Null for a thread without one.
COleMessageFilter* AfxOleGetMessageFilter();
