#include "kstx/file_dialog.h"

#include <cwchar>

#include "kstx/nav_dialog.h"
#include "kxcore/paths.h"

namespace {

CNavFilterArray filtersIn(const KxString& text) {
  CNavFilterArray filters;
  const KxArray<KxString> parts = kxutSplitString(text, L'|');
  for (int i = 0; i + 1 < parts.length() && !parts[i].isEmpty(); i += 2) {
    CNavFilter filter(parts[i + 1]);
    filter.SetDescription(parts[i]);
    filters.append(filter);
  }
  if (filters.isEmpty()) filters.append(CNavFilter(L"*.*"));
  return filters;
}

}  // namespace

// Lets the caller's hook see the name.
class CKdUiFileDialog::Dialog : public CKxUiNavDialog {
 public:
  Dialog(CNavDataArray& chosen, const CNavFilterArray& filters, CWnd* parent, const OPENFILENAMEW& record)
      : CKxUiNavDialog(chosen, filters, parent), record_(record) {}

 protected:
  bool OnFileNameOk(HWND dialog, KxString& path) override {
    if (!(record_.Flags & OFN_ENABLEHOOK) || !record_.lpfnHook) return true;
    std::wstring buffer(path.view().substr(0, kMostCharacters - 1));
    buffer.resize(kMostCharacters);
    record_.lpstrFile = buffer.data();
    record_.nMaxFile = kMostCharacters;
    const UINT message = RegisterWindowMessageW(L"commdlg_FileNameOK");
    if (record_.lpfnHook(dialog, message, 0, reinterpret_cast<LPARAM>(&record_))) return false;
    path = buffer.c_str();
    return true;
  }

 private:
  static constexpr DWORD kMostCharacters = 260;

  OPENFILENAMEW record_;
};

CKdUiFileDialog::CKdUiFileDialog(BOOL opens, const wchar_t* defaultExtension, const wchar_t* fileName,
                                 DWORD flags, const wchar_t* filters, CWnd* parent)
    : opens_(opens),
      defaultExtension_(defaultExtension),
      fileName_(fileName),
      filters_(filters),
      parent_(parent) {
  m_ofn.Flags = flags;
}

int CKdUiFileDialog::DoModal() {
  CNavDataArray chosen;
  const CNavFilterArray filters = filtersIn(filters_);
  Dialog dialog(chosen, filters, parent_, m_ofn);
  if (m_ofn.lpstrTitle) dialog.SetDialogCaption(m_ofn.lpstrTitle);
  dialog.SetInitialFileName(fileName_);
  const bool lacksDot = !defaultExtension_.isEmpty() && defaultExtension_.find(L".") < 0;
  dialog.SetDefaultExtension(lacksDot ? KxString(L".") + defaultExtension_.view() : defaultExtension_);
  dialog.SetCreatingFile(!opens_);
  dialog.SetConfirmReplace(m_ofn.Flags & OFN_OVERWRITEPROMPT);
  dialog.SetReadOnlyHidden(m_ofn.Flags & OFN_HIDEREADONLY);
  const int result = dialog.DoModal();
  if (result != 1) return result;
  path_ = chosen.first().GetText();
  m_ofn.Flags = dialog.GetReadOnly() ? m_ofn.Flags | OFN_READONLY : m_ofn.Flags & ~OFN_READONLY;
  return result;
}
