#include "platform/machine/drop_files.h"

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "platform/strings/copy_text.h"

namespace {
constexpr const wchar_t* kDrop = L"files dropped";
}

void DragAcceptFiles(HWND handle, BOOL accept) {
  const auto window = Machine::current().windows.find(handle);
  if (!window) return;
  window->extendedStyle =
      accept ? window->extendedStyle | WS_EX_ACCEPTFILES : window->extendedStyle & ~WS_EX_ACCEPTFILES;
}

bool acceptsFiles(HWND handle) {
  const auto window = Machine::current().windows.find(handle);
  return window && window->extendedStyle & WS_EX_ACCEPTFILES;
}

bool dropFiles(HWND window, const std::vector<std::wstring>& files) {
  if (!acceptsFiles(window)) return false;
  Machine::current().ledger.take(kDrop);
  SendMessageW(window, WM_DROPFILES, reinterpret_cast<WPARAM>(new HDROP__{files, {}}), 0);
  return true;
}

UINT DragQueryFileW(HDROP drop, UINT file, LPWSTR buffer, UINT size) {
  if (file == 0xFFFFFFFF) return static_cast<UINT>(drop->files.size());
  if (file >= drop->files.size()) return 0;
  const std::wstring& name = drop->files[file];
  if (!buffer || size == 0) return static_cast<UINT>(name.size());
  return static_cast<UINT>(text::copyTo(buffer, size, name));
}

BOOL DragQueryPoint(HDROP drop, POINT* point) {
  *point = drop->point;
  return TRUE;
}

void DragFinish(HDROP drop) {
  Machine::current().ledger.give(kDrop);
  delete drop;
}
