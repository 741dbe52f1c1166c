#include "kstx/nav_dialog.h"

#include <algorithm>

#include "afx/controls.h"
#include "afx/dialog.h"
#include "host/files/file_names.h"
#include "host/files/named_file.h"
#include "host/kstx/typed_file_name.h"
#include "host/kxcore/scripts.h"
#include "kstx/message_box.h"
#include "kxcore/files.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "platform/dialogs/template.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "win/dialog.h"

namespace {

constexpr int kFileName = 1152, kReadOnly = 1040, kFilter = 1136, kFiles = 1120;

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

bool isOffered(const KxString& path, const CNavFilter& filter) {
  const KxString extension = kxutPathFindExtension(path);
  const KxArray<KxString> patterns = kxutSplitString(filter.GetPatterns(), L';');
  return std::any_of(patterns.begin(), patterns.end(), [&](const KxString& pattern) {
    return pattern == L"*.*" || kxutPathFindExtension(pattern).compareNoCase(extension.view()) == 0;
  });
}

bool isOffered(const KxString& path, const CNavFilterArray& filters) {
  return std::any_of(filters.begin(), filters.end(),
                     [&](const CNavFilter& filter) { return isOffered(path, filter); });
}

std::wstring nameOf(const CNavFilter& filter) {
  const KxString& description = filter.GetDescription();
  return description.isEmpty() ? std::wstring(filter.GetPatterns().view())
                               : text::format(L"%s (%s)", description, filter.GetPatterns());
}

std::wstring filesIn(std::wstring_view folder, const CNavFilter& filter) {
  std::wstring names;
  for (const Files::Entry& entry : Machine::current().files.list(folder))
    if (entry.isFolder || isOffered(entry.name, filter))
      names += (names.empty() ? L"" : L", ") + entry.name + (entry.isFolder ? L"\\" : L"");
  return names.empty() ? L"(no files)" : names;
}

// Who types without seeing the dialog has no better name, and what he types next isn't one.
void giveUp(HWND dialog, std::wstring_view extension) {
  stopTyping(GoesOn::WithTheCommand, isOfDrawings(extension) ? Failure::OfDrawing : Failure::OfCommand);
  SendMessageW(dialog, WM_COMMAND, IDCANCEL, 0);
}

}  // namespace

std::wstring typedFileName(HWND dialog) {
  CString typed;
  CWnd::FromHandle(dialog)->GetDlgItemText(kFileName, typed);
  return static_cast<LPCWSTR>(typed);
}

void refuseFileName(HWND dialog, const KxString& complaint, std::wstring_view extension) {
  if (!isAnsweredUnseen()) {
    CString caption;
    CWnd::FromHandle(dialog)->GetWindowText(caption);
    KxUiMessageBox(complaint, caption, MB_OK);
    return;
  }
  kxedAlert(complaint);
  giveUp(dialog, extension);
}

class CKxUiNavDialog::Window : public CDialog {
 public:
  Window(const DialogTemplate& from, CKxUiNavDialog& dialog)
      : CDialog(from, dialog.owner_), dialog_(dialog) {}

 protected:
  BOOL OnInitDialog() override {
    GetDlgItem(kFileName)->SetWindowText(dialog_.fileName_);
    filters_.SubclassDlgItem(kFilter, this);
    for (const CNavFilter& filter : dialog_.filters_) filters_.AddString(nameOf(filter).c_str());
    filters_.SetCurSel(dialog_.filter_);
    showFiles();
    return CDialog::OnInitDialog();
  }

  void showFiles() {
    dialog_.filter_ = std::max(filters_.GetCurSel(), 0);
    if (dialog_.filter_ < dialog_.filters_.length())
      GetDlgItem(kFiles)->SetWindowText(
          filesIn(dialog_.folder_.view(), dialog_.filters_[dialog_.filter_]).c_str());
  }

  void OnOK() override {
    CNavDataArray chosen;
    for (const std::wstring& name : namesIn(typedFileName(m_hWnd))) {
      KxString path = pathOf(name);
      if (name.empty() || !dialog_.OnFileNameOk(m_hWnd, path) || !accepts(path)) return;
      chosen.append(CNavData(path));
    }
    if (chosen.length() > 1 && !dialog_.several_) {
      refuse(L"Choose a single file.");
      return;
    }
    dialog_.chosen_ = chosen;
    dialog_.readOnly_ = GetDlgItem(kReadOnly)->SendMessage(BM_GETCHECK) != 0;
    EndDialog(IDOK);
  }

 private:
  KxString pathOf(const std::wstring& name) const {
    KxString path(Machine::current().files.fromStart(name));
    if (dialog_.creating_)
      path = newFileNamed(std::wstring(dialog_.folder_.view()), name);
    else if (path.isEmpty())
      kxutCombinePath(dialog_.folder_, name.c_str(), path);
    if (dialog_.choosingFolder_) return Machine::current().files.fullName(path.view());
    const std::wstring extension = extensionOf(dialog_.defaultExtension_.view());
    if (lacksExtension(path)) path += extension;
    if (!dialog_.creating_ && !Machine::current().files.exists(path.view()))
      if (const std::wstring found = findNamedFile(name, extension); !found.empty()) return found;
    return Machine::current().files.fullName(path.view());
  }

  // What stands behind the last dot may belong to the name.
  bool lacksExtension(const KxString& path) const {
    if (kxutPathFindExtension(path).isEmpty()) return true;
    const bool isThere = !dialog_.creating_ && Machine::current().files.exists(path.view());
    return !dialog_.anyExtension_ && !isThere && !isOffered(path, dialog_.filters_);
  }

  void refuse(const KxString& complaint) {
    refuseFileName(m_hWnd, complaint, extensionOf(dialog_.defaultExtension_.view()));
  }

  // Tells the user what is wrong with the name.
  bool accepts(const KxString& path) {
    if (dialog_.choosingFolder_) {
      const bool isThere = Machine::current().files.isFolder(path.view());
      if (!isThere) refuse(path + L"\nThere is no such folder.");
      return isThere;
    }
    std::wstring complaint = fileComplaint(std::wstring(path.view()), dialog_.creating_);
    if (complaint.empty() && !dialog_.anyExtension_ && !isOffered(path, dialog_.filters_))
      complaint = L"Files of this kind can't be chosen here.";
    if (!complaint.empty()) {
      refuse(path + L"\n" + complaint);
      return false;
    }
    const bool replaces = dialog_.creating_ && Machine::current().files.exists(path.view());
    if (!replaces || !dialog_.confirmReplace_ ||
        KxUiMessageBox(path + L"\nThe file already exists. Do you want to replace it?", dialog_.caption_,
                       MB_YESNO | MB_DEFBUTTON2) == IDYES)
      return true;
    if (isAnsweredUnseen()) giveUp(m_hWnd, extensionOf(dialog_.defaultExtension_.view()));
    return false;
  }

  DECLARE_MESSAGE_MAP()

  CKxUiNavDialog& dialog_;
  CComboBox filters_;
};

BEGIN_MESSAGE_MAP(CKxUiNavDialog::Window, CDialog)
ON_CBN_SELCHANGE(kFilter, &Window::showFiles)
END_MESSAGE_MAP()

CKxUiNavDialog::~CKxUiNavDialog() = default;

bool CKxUiNavDialog::OnFileNameOk(HWND, KxString&) { return true; }

int CKxUiNavDialog::DoModal() {
  if (const KxString folder = folderOf(fileName_);
      !kxutPathIsRelative(fileName_) && Machine::current().files.isFolder(folder.view()))
    folder_ = folder;
  if (folder_.isEmpty()) GetCurntWorkingDirectory(folder_);
  if (filter_ < 0 || filter_ >= filters_.length()) filter_ = 0;
  const DialogTemplate look{
      caption_,
      {{kNoId, ControlKind::Label, folder_},
       {kFiles, ControlKind::Label},
       {kNoId, ControlKind::Label, L"File name"},
       {kFileName, ControlKind::Edit},
       {kFilter, ControlKind::Choice},
       {kReadOnly, ControlKind::Check, L"Read-only", readOnlyHidden_ ? DWORD{WS_VISIBLE} : DWORD{0}},
       {IDOK, ControlKind::DefaultPush, creating_ ? L"Save" : L"Open"},
       {IDCANCEL, ControlKind::Push, L"Cancel"}}};
  return static_cast<int>(Window(look, *this).DoModal());
}
