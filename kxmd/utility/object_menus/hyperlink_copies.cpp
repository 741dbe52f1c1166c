#include "utility/object_menus/hyperlink_copies.h"

#include <algorithm>
#include <vector>

#include "access/clipboard_access.h"
#include "access/local_message.h"
#include "access/used_automation.h"
#include "kstx/file_dialog.h"
#include "kxcore/edit_services.h"
#include "kxcore/paths.h"
#include "win/dialog.h"
#include "win/environment.h"
#include "win/files.h"
#include "win/registry.h"
#include "win/shortcuts.h"

namespace {

// As other programs expect it on the clipboard; empty when it can't be had.
std::vector<BYTE> savedLink(const KxEdHyperlink& link) {
  Used<IHlink> object;
  HlinkCreateFromString(link.target, link.subLocation, link.friendlyName, nullptr, 1, nullptr, IID_IHlink,
                        reinterpret_cast<void**>(object.receive()));
  const Used<IPersistStream> saver(object.get(), IID_IPersistStream);
  Used<IStream> stream;
  HGLOBAL memory = nullptr;
  if (!saver || FAILED(CreateStreamOnHGlobal(nullptr, TRUE, stream.receive())) ||
      FAILED(OleSaveToStream(saver.get(), stream.get())) ||
      FAILED(GetHGlobalFromStream(stream.get(), &memory)))
    return {};
  return bytesOf(memory);
}

void save(IUnknown* object, const KxString& path) {
  if (const Used<IPersistFile> file(object, IID_IPersistFile); file) file->Save(path, TRUE);
}

void saveInternetShortcut(const KxEdHyperlink& link, const KxString& path) {
  const AutomationUse use;
  Used<IUniformResourceLocatorW> shortcut;
  CoCreateInstance(CLSID_InternetShortcut, nullptr, CLSCTX_INPROC_SERVER, IID_IUniformResourceLocatorW,
                   reinterpret_cast<void**>(shortcut.receive()));
  if (shortcut && SUCCEEDED(shortcut->SetURL(link.target, 0))) save(shortcut.get(), path);
}

void saveShellLink(const KxEdHyperlink& link, const KxString& path) {
  const AutomationUse use;
  Used<IShellLinkW> shortcut;
  CoCreateInstance(CLSID_ShellLink, nullptr, CLSCTX_INPROC_SERVER, IID_IShellLinkW,
                   reinterpret_cast<void**>(shortcut.receive()));
  if (shortcut && SUCCEEDED(shortcut->SetPath(link.target)) &&
      SUCCEEDED(shortcut->SetDescription(link.description)))
    save(shortcut.get(), path);
}

// Empty when it isn't known or too long. The registry doesn't promise a terminator.
std::wstring favouritesFolder() {
  constexpr const wchar_t* kKey =
      L"Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders";
  HKEY key = nullptr;
  if (RegOpenKeyExW(HKEY_CURRENT_USER, kKey, 0, KEY_READ, &key) != ERROR_SUCCESS) return {};
  wchar_t value[MAX_PATH + 1] = {}, folder[MAX_PATH] = {};
  DWORD size = MAX_PATH * sizeof(wchar_t), type = 0;
  const LSTATUS status =
      RegQueryValueExW(key, L"Favorites", nullptr, &type, reinterpret_cast<BYTE*>(value), &size);
  RegCloseKey(key);
  if (status != ERROR_SUCCESS || (type != REG_SZ && type != REG_EXPAND_SZ)) return {};
  value[size / sizeof(wchar_t)] = L'\0';
  return ExpandEnvironmentStringsW(value, folder, MAX_PATH) <= MAX_PATH ? folder : L"";
}

}  // namespace

void copyHyperlink(const KxEdHyperlink& link) {
  const ClipboardAccess clipboard(nullptr);
  if (!clipboard) return;
  EmptyClipboard();
  const std::vector<BYTE> saved = savedLink(link);
  if (!saved.empty()) clipboard.write(RegisterClipboardFormatW(L"Hyperlink"), saved);
}

KxString favouriteName(const KxString& description) {
  constexpr std::size_t kLongestExtension = 4;
  std::wstring path = favouritesFolder();
  if (!path.empty() && !path.ends_with(L'\\')) path += L'\\';
  std::wstring name(description.view());
  std::replace_if(
      name.begin(), name.end(),
      [](wchar_t c) {
        return c < L' ' || std::wstring_view(L"\\/:*?\"<>|").find(c) != std::wstring_view::npos;
      },
      L'-');
  constexpr std::size_t kRoom = MAX_PATH - 1 - kLongestExtension;
  if (path.size() >= kRoom) path.clear();
  return KxString(path + name.substr(0, kRoom - path.size()));
}

void addToFavourites(const KxEdHyperlink& link) {
  CKdUiFileDialog dialog(FALSE, L"url", favouriteName(link.description), OFN_HIDEREADONLY,
                         messageText(33604, L"快捷方式|*.lnk|Internet 快捷方式|*.url|所有文件|*.*||"));
  if (dialog.DoModal() != IDOK) return;
  KxString path = dialog.GetPathName();
  const KxString extension = kxutPathFindExtension(path);
  if (extension.compareNoCase(L".url") == 0) {
    saveInternetShortcut(link, path);
    return;
  }
  if (extension.compareNoCase(L".lnk") != 0) path += L".lnk";
  saveShellLink(link, path);
}
