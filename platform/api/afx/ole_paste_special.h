#pragma once

#include "afx/dialog.h"
#include "afx/ole_item.h"

constexpr DWORD PSF_SELECTPASTE = 2;
constexpr DWORD PSF_SELECTPASTELINK = 4;
constexpr DWORD PSF_CHECKDISPLAYASICON = 8;

constexpr DWORD OLEUIPASTE_PASTEONLY = 0;
constexpr DWORD OLEUIPASTE_PASTE = 0x200;
constexpr DWORD OLEUIPASTE_LINKANYTYPE = 0x400;
constexpr DWORD OLEUIPASTE_ENABLEICON = 0x800;

// The class library's own names for pictures.
constexpr UINT AFX_IDS_METAFILE_FORMAT = 61582;
constexpr UINT AFX_IDS_DIB_FORMAT = 61583;
constexpr UINT AFX_IDS_BITMAP_FORMAT = 61584;

constexpr UINT CF_DIB = 8;

// The number of the control that shows where the copy comes from.
constexpr int IDC_PS_SOURCETEXT = 502;

// Asks in which of its formats the clipboard's contents are to be pasted.
class COlePasteSpecialDialog : public CDialog {
 public:
  enum Selection { pasteLink = 1, pasteNormal = 2, pasteStatic = 3, pasteOther = 4 };

  struct Entry {
    UINT format;
    CString name;
    CString result;  // what the user gets
    DWORD flags;
  };

  explicit COlePasteSpecialDialog(DWORD flags = PSF_SELECTPASTE, CWnd* parent = nullptr);

  void AddFormat(UINT format, LPCWSTR name, LPCWSTR result, DWORD flags);
  void AddFormat(UINT format, UINT nameId, DWORD flags);
  // The object itself comes first.
  void AddStandardFormats(BOOL enableLink = TRUE);

  DWORD GetFlags() const { return flags_; }
  // Of all entries, also those that aren't shown because the clipboard has no such format; -1 for none.
  int GetSelectedIndex() const { return selected_; }
  const Entry& GetSelectedEntry() const { return entries_.at(static_cast<std::size_t>(selected_)); }
  Selection GetSelectionType() const;
  BOOL CreateItem(COleClientItem* item);

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnWayChange();
  void showResults();

  DECLARE_MESSAGE_MAP()

 private:
  bool isOffered(const Entry& entry) const;

  DWORD flags_;
  std::vector<Entry> entries_;
  std::vector<int> shown_;  // their places in the list of all
  int selected_ = -1;
};
