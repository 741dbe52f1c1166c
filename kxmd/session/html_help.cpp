/*
 * Loads the system's help viewer on first use and keeps it for later calls. Releasing it clears
 * the whole record, so the next request would search again.
 */
#include "session/html_help.h"

#include <cstdint>

#include "win/modules.h"
#include "win/registry.h"

namespace {

using HtmlHelp = HWND (*)(HWND owner, LPCWSTR file, UINT command, std::uintptr_t data);

// The system's viewer. It is looked for once, whether or not there is one.
struct Viewer {
  bool sought = false;
  HMODULE library = nullptr;
  HtmlHelp show = nullptr;
};
Viewer viewer;

HMODULE loadLibrary() {
  constexpr const wchar_t* kClass =
      L"Software\\Classes\\CLSID\\{ADB880A6-D8FF-11CF-9377-00AA003B7A11}\\InprocServer32";
  wchar_t path[260] = L"";
  HKEY key = nullptr;
  if (RegOpenKeyExW(HKEY_LOCAL_MACHINE, kClass, 0, KEY_READ, &key) == ERROR_SUCCESS) {
    // Room for the terminator is held back: 260 two-byte characters less one give 518 bytes.
    DWORD size = sizeof path - sizeof *path;
    RegQueryValueExW(key, nullptr, nullptr, nullptr, reinterpret_cast<BYTE*>(path), &size);
    RegCloseKey(key);
  }
  // Without a registered path, or when that library does not load, the plain name is tried.
  HMODULE library = *path ? LoadLibraryW(path) : nullptr;
  return library ? library : LoadLibraryW(L"hhctrl.ocx");
}

void findViewer() {
  constexpr std::uintptr_t kExport = 15;
  viewer.sought = true;
  viewer.library = loadLibrary();
  if (!viewer.library) return;
  // GetProcAddress takes a small number in place of a name as an export's ordinal.
  viewer.show =
      reinterpret_cast<HtmlHelp>(GetProcAddress(viewer.library, reinterpret_cast<const char*>(kExport)));
}

}  // namespace

void showHtmlHelp(const wchar_t* file) {
  if (!viewer.sought) findViewer();
  if (viewer.show) viewer.show(nullptr, file, 0, 0);
}

void releaseHtmlHelp() {
  if (viewer.library) FreeLibrary(viewer.library);
  // The function pointer must not outlast the library it points into.
  viewer = {};
}
