#include "kstx/nav_dialog.h"

#include <algorithm>

#include "afx/dialog.h"
#include "host/files/file_names.h"
#include "kstx/message_box.h"
#include "kxcore/files.h"
#include "kxcore/paths.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "win/dialog.h"

namespace {

constexpr int kFileName = 1152, kReadOnly = 1040;

std::vector<std::wstring> namesIn(std::wstring_view typed) {
  typed = text::trim(typed);
  if (!typed.starts_with(L'"')) return {std::wstring(typed)};
  std::vector<std::wstring> names;
  for (std::size_t from = 0; (from = typed.find(L'"', from)) != typed.npos;) {
    const std::size_t to = std::min(typed.find(L'"', from + 1), typed.size());
    names.emplace_back(typed.substr(from + 1, to - from - 1));
    from = std::min(to + 1, typed.size());
  }
  return names;
}

// The extension of the first pattern; empty for "*.*".
std::wstring extensionOf(std::wstring_view patterns) {
  const std::wstring first(patterns.substr(0, patterns.find(L';')));
  const KxString extension = kxutPathFindExtension(first.c_str());
  return extension == L".*" ? L"" : std::wstring(extension.view());
}

bool isOffered(const KxString& path, const CNavFilterArray& filters) {
  const KxString extension = kxutPathFindExtension(path);
  return std::any_of(filters.begin(), filters.end(), [&](const CNavFilter& filter) {
    const KxArray<KxString> patterns = kxutSplitString(filter.GetPatterns(), L';');
    return std::any_of(patterns.begin(), patterns.end(), [&](const KxString& pattern) {
      return pattern == L"*.*" || kxutPathFindExtension(pattern).compareNoCase(extension.view()) == 0;
    });
  });
}

std::wstring filesIn(std::wstring_view folder, const CNavFilterArray& filters) {
  std::wstring names;
  for (const Files::Entry& entry : Machine::current().files.list(folder))
    if (!entry.isFolder && isOffered(entry.name, filters))
      names += (names.empty() ? L"" : L", ") + entry.name;
  return names.empty() ? L"(no files)" : names;
}

}  // namespace

class CKxUiNavDialog::Window : public CDialog {
 public:
  Window(const DialogTemplate& from, CKxUiNavDialog& dialog)
      : CDialog(from, dialog.owner_), dialog_(dialog) {}

 protected:
  BOOL OnInitDialog() override {
    GetDlgItem(kFileName)->SetWindowText(dialog_.fileName_);
    return CDialog::OnInitDialog();
  }

  void OnOK() override {
    CString typed;
    GetDlgItem(kFileName)->GetWindowText(typed);
    CNavDataArray chosen;
    for (const std::wstring& name : namesIn(static_cast<LPCWSTR>(typed))) {
      const KxString path = pathOf(name);
      if (name.empty() || !accepts(path)) return;
      chosen.append(CNavData(path));
    }
    if (chosen.length() > 1 && !dialog_.several_) {
      KxUiMessageBox(L"Choose a single file.", dialog_.caption_, MB_OK);
      return;
    }
    dialog_.chosen_ = chosen;
    dialog_.readOnly_ = GetDlgItem(kReadOnly)->SendMessage(BM_GETCHECK) != 0;
    EndDialog(IDOK);
  }

 private:
  KxString pathOf(const std::wstring& name) const {
    KxString path;
    kxutCombinePath(dialog_.folder_, name.c_str(), path);
    if (lacksExtension(path)) path += extensionOf(dialog_.defaultExtension_.view());
    return Machine::current().files.fullName(path.view());
  }

  // What stands behind the last dot may belong to the name.
  bool lacksExtension(const KxString& path) const {
    if (kxutPathFindExtension(path).isEmpty()) return true;
    const bool isThere = !dialog_.creating_ && Machine::current().files.exists(path.view());
    return !dialog_.anyExtension_ && !isThere && !isOffered(path, dialog_.filters_);
  }

  // Tells the user what is wrong with the name.
  bool accepts(const KxString& path) const {
    std::wstring complaint = fileComplaint(std::wstring(path.view()), dialog_.creating_);
    if (complaint.empty() && !dialog_.anyExtension_ && !isOffered(path, dialog_.filters_))
      complaint = L"Files of this kind can't be chosen here.";
    if (!complaint.empty()) {
      KxUiMessageBox(path + L"\n" + complaint, dialog_.caption_, MB_OK);
      return false;
    }
    const bool replaces = dialog_.creating_ && Machine::current().files.exists(path.view());
    if (!replaces || !dialog_.confirmReplace_) return true;
    return KxUiMessageBox(path + L"\nThe file already exists. Do you want to replace it?", dialog_.caption_,
                          MB_YESNO) == IDYES;
  }

  CKxUiNavDialog& dialog_;
};

int CKxUiNavDialog::DoModal() {
  if (folder_.isEmpty()) GetCurntWorkingDirectory(folder_);
  KxString kinds;
  for (const CNavFilter& filter : filters_)
    kinds += text::format(L"%s%s (%s)", kinds.isEmpty() ? L"" : L", ", filter.GetDescription().kszPtr(),
                          filter.GetPatterns().kszPtr());
  const std::wstring files = filesIn(folder_.view(), filters_);
  const DialogTemplate look{
      caption_,
      {{kNoId, ControlKind::Label, folder_},
       {kNoId, ControlKind::Label, files.c_str()},
       {kFileName, ControlKind::Edit},
       {kNoId, ControlKind::Label, kinds},
       {kReadOnly, ControlKind::Check, L"Read-only", readOnlyHidden_ ? DWORD{WS_VISIBLE} : DWORD{0}},
       {IDOK, ControlKind::DefaultPush, creating_ ? L"Save" : L"Open"},
       {IDCANCEL, ControlKind::Push, L"Cancel"}}};
  return static_cast<int>(Window(look, *this).DoModal());
}
