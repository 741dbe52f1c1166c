#include "session/vba/project_file.h"

#include <cerrno>
#include <system_error>

#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "access/variables.h"
#include "kstx/file_dialog.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/files.h"
#include "session/vba/projects.h"
#include "win/dialog.h"

namespace {

constexpr std::wstring_view kExtension = L".vbi";

bool namesProject(std::wstring_view path) {
  const std::wstring name = text::lower(path.substr(path.find_last_of(L"\\/:") + 1));
  return name.find(kExtension) != std::wstring::npos;
}

void sayMissing(HWND dialog, const std::wstring& path) {
  wchar_t caption[260] = L"";
  GetWindowTextW(dialog, caption, 260);
  const std::wstring reason = text::fromUtf8(std::generic_category().message(ENOENT));
  MessageBoxW(dialog, (path + L"\n" + reason).c_str(), caption, MB_ICONEXCLAMATION);
}

// Gives a name without the extension its own, and keeps the dialog open when there is no such file.
std::uintptr_t vbiFileOkHook(HWND dialog, UINT message, WPARAM, LPARAM lParam) {
  if (message != RegisterWindowMessageW(L"commdlg_FileNameOK")) return 0;
  const auto* record = reinterpret_cast<const OPENFILENAMEW*>(lParam);
  std::wstring path = record->lpstrFile;
  if (namesProject(path)) return 0;
  if (path.size() + kExtension.size() < record->nMaxFile) {
    path += kExtension;
    record->lpstrFile[path.copy(record->lpstrFile, path.size())] = L'\0';
  }
  if (kxutPathExists(path.c_str())) return 0;
  sayMissing(dialog, path);
  return 1;
}

KxString chooseProject(const KxString& title) {
  CKdUiFileDialog dialog(TRUE, L"*.vbi", nullptr, OFN_HIDEREADONLY | OFN_ENABLEHOOK | OFN_FILEMUSTEXIST,
                         messageText(61104, L"工程(*.vbi)|*.vbi| 所有文件(*.*)|*.*||"));
  dialog.m_ofn.lpstrTitle = title;
  dialog.m_ofn.lpfnHook = vbiFileOkHook;
  return dialog.DoModal() == IDOK ? dialog.GetPathName() : KxString();
}

KxString askProject(const KxString& title) {
  wchar_t typed[260], found[260];
  if (getStringBuf260(0, title + L": ", typed) != RTNORM) return {};
  if (findFileBuf260(typed, found) == RTNORM) return found;
  complain(messageText(61106, L"\n文件名无效。"));
  return {};
}

KxString getVbaProjectPath(bool onCommandLine) {
  const KxString title = messageText(61009, L"打开 VBA 工程");
  const bool showsDialog = !onCommandLine && integerVariable(L"FILEDIA").value_or(0) != 0 && !isLispActive();
  return showsDialog ? chooseProject(title) : askProject(title);
}

}  // namespace

void loadVbaProjectCommand(bool onCommandLine) {
  if (!vbaAvailable()) return;
  const KxString path = getVbaProjectPath(onCommandLine);
  CVrVBAPrjMgr* manager = kxedGetVBAProjMngImpl();
  if (path.isEmpty() || !manager) return;
  CVrVBAProject* project = nullptr;
  const HRESULT status = manager->loadProject(path, &project);
  if (FAILED(status) && status != E_ACCESSDENIED)
    KxUiMessageBox(messageText(61111, L"文件格式错误"), nullptr, MB_ICONEXCLAMATION);
}

std::int32_t vbaLoadProjectHook(const wchar_t* path) {
  CVrVBAPrjMgr* manager = availableProjectManager();
  CVrVBAProject* project = nullptr;
  return manager &&
         (SUCCEEDED(manager->findProject(path, &project)) || SUCCEEDED(manager->loadProject(path, &project)));
}

std::int32_t vbaUnloadProjectHook(const wchar_t* path) {
  CVrVBAPrjMgr* manager = availableProjectManager();
  return manager && SUCCEEDED(manager->unloadProjectFile(path));
}

void installVbaHooks() {
  CVrApp* application = gVrApp();
  if (!application) return;
  application->loadProjectHook = vbaLoadProjectHook;
  application->unloadProjectHook = vbaUnloadProjectHook;
}

void withdrawVbaHooks() {
  CVrApp* application = gVrApp();
  if (!application) return;
  application->loadProjectHook = nullptr;
  application->unloadProjectHook = nullptr;
}
