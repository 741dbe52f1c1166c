#include "utility/object_menus/hyperlink_copies.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "access/local_message.h"
#include "clipboard/clipboard_access.h"
#include "kstx/file_dialog.h"
#include "kxcore/edit_services.h"
#include "kxcore/paths.h"
#include "win/dialog.h"
#include "win/environment.h"
#include "win/files.h"
#include "win/registry.h"
#include "win/shortcuts.h"

namespace {

struct Releasing {
  void operator()(IUnknown* object) const { object->Release(); }
};
template <typename Interface>
using Com = std::unique_ptr<Interface, Releasing>;

// Null when a step of the way fails.
template <typename Interface, typename Make>
Com<Interface> made(Make make) {
  void* object = nullptr;
  return Com<Interface>(SUCCEEDED(make(&object)) ? static_cast<Interface*>(object) : nullptr);
}

template <typename Interface>
Com<Interface> otherSide(IUnknown* object, const IID& id) {
  return made<Interface>([&](void** where) { return object->QueryInterface(id, where); });
}

std::vector<BYTE> contentsOf(HGLOBAL memory) {
  const auto* bytes = static_cast<const BYTE*>(GlobalLock(memory));
  if (!bytes) return {};
  std::vector<BYTE> contents(bytes, bytes + GlobalSize(memory));
  GlobalUnlock(memory);
  return contents;
}

// As other programs expect it on the clipboard; empty when it can't be had.
std::vector<BYTE> savedLink(const KxEdHyperlink& link) {
  const auto object = made<IHlink>([&](void** where) {
    return HlinkCreateFromString(link.target, link.subLocation, link.friendlyName, nullptr, 1, nullptr,
                                 IID_IHlink, where);
  });
  const auto saver = object ? otherSide<IPersistStream>(object.get(), IID_IPersistStream) : nullptr;
  const auto stream = made<IStream>(
      [](void** where) { return CreateStreamOnHGlobal(nullptr, TRUE, reinterpret_cast<IStream**>(where)); });
  HGLOBAL memory = nullptr;
  if (!saver || !stream || FAILED(OleSaveToStream(saver.get(), stream.get())) ||
      FAILED(GetHGlobalFromStream(stream.get(), &memory)))
    return {};
  return contentsOf(memory);
}

class ComScope {
 public:
  ComScope() : isStarted_(SUCCEEDED(CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED))) {}
  ~ComScope() {
    if (isStarted_) CoUninitialize();
  }
  ComScope(const ComScope&) = delete;
  ComScope& operator=(const ComScope&) = delete;

 private:
  const bool isStarted_;
};

void save(IUnknown* object, const KxString& path) {
  if (const auto file = otherSide<IPersistFile>(object, IID_IPersistFile)) file->Save(path, TRUE);
}

void saveInternetShortcut(const KxEdHyperlink& link, const KxString& path) {
  const ComScope com;
  const auto shortcut = made<IUniformResourceLocatorW>([](void** where) {
    return CoCreateInstance(CLSID_InternetShortcut, nullptr, CLSCTX_INPROC_SERVER,
                            IID_IUniformResourceLocatorW, where);
  });
  if (shortcut && SUCCEEDED(shortcut->SetURL(link.target, 0))) save(shortcut.get(), path);
}

void saveShellLink(const KxEdHyperlink& link, const KxString& path) {
  const ComScope com;
  const auto shortcut = made<IShellLinkW>([](void** where) {
    return CoCreateInstance(CLSID_ShellLink, nullptr, CLSCTX_INPROC_SERVER, IID_IShellLinkW, where);
  });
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
