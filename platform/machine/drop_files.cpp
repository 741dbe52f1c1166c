/*
 * Drops files on windows and packs lists of file names into bytes. dropFiles allocates a drop and
 * sends it with WM_DROPFILES; the receiver asks it for names and place and ends with DragFinish,
 * which frees it. The ledger entry that is taken with the drop is given back there. Apart from
 * this, makeDropList writes a header with names behind it, and filesOfDropList reads such bytes
 * again.
 */
#include "platform/machine/drop_files.h"

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "platform/strings/copy_text.h"
#include "platform/strings/utf16_bytes.h"
#include "strings/characters.h"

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
  // A window without the style gets no message, and nothing is allocated for it.
  if (!acceptsFiles(window)) return false;
  Machine::current().ledger.take(kDrop);
  // The drop belongs to the receiver from here on: nothing after the call deletes it, so the
  // window's handler has to call DragFinish.
  SendMessageW(window, WM_DROPFILES, reinterpret_cast<WPARAM>(new HDROP__{files, {}}), 0);
  return true;
}

UINT DragQueryFileW(HDROP drop, UINT file, LPWSTR buffer, UINT size) {
  // This number asks for the count of files instead of a name.
  if (file == 0xFFFFFFFF) return static_cast<UINT>(drop->files.size());
  if (file >= drop->files.size()) return 0;
  const std::wstring& name = drop->files[file];
  // Without a buffer the answer is the length without the closing 0, so the caller needs room for
  // one more.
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

namespace {

// Stands before the names, which end with a 0 each, and the last with a second one.
struct DropListHeader {
  DWORD names = sizeof(DropListHeader);  // where they begin
  std::int32_t x = 0, y = 0;
  DWORD isOutside = 0;
  DWORD isWide = 1;
};

template <typename Unit>
std::vector<std::basic_string<Unit>> namesIn(const std::vector<BYTE>& list, std::size_t from) {
  // An odd byte at the end is left out: 7 bytes make 3 units of two bytes. The units are copied,
  // since the bytes need not be aligned for them.
  std::basic_string<Unit> all((list.size() - from) / sizeof(Unit), Unit());
  std::memcpy(all.data(), list.data() + from, all.size() * sizeof(Unit));
  std::vector<std::basic_string<Unit>> names;
  // Stops at an empty name or where no 0 follows, so a last name without its 0 is left out. In
  // "a", 0, "bc", 0, 0 the names are found at 0 and 2, and at 5 the end equals the start.
  for (std::size_t at = 0, end = 0; (end = all.find(Unit(), at)) != all.npos && end > at; at = end + 1)
    names.push_back(all.substr(at, end - at));
  return names;
}

}  // namespace

std::vector<BYTE> makeDropList(const std::vector<std::wstring>& files) {
  const DropListHeader header;
  std::string bytes(reinterpret_cast<const char*>(&header), sizeof header);
  for (const std::wstring& file : files) bytes += text::toUtf16Bytes(file);
  bytes += text::toUtf16Bytes(L"");
  return {bytes.begin(), bytes.end()};
}

std::vector<std::wstring> filesOfDropList(const std::vector<BYTE>& list) {
  DropListHeader header;
  if (list.size() < sizeof header) return {};
  std::memcpy(&header, list.data(), sizeof header);
  // The names must begin behind the header and within the list, or the subtraction in namesIn
  // would wrap around. A start right at the end is allowed and gives no names.
  if (header.names < sizeof header || header.names > list.size()) return {};
  std::vector<std::wstring> files;
  // Wide names are read in units of 16 bits, whatever size wchar_t has here.
  if (header.isWide)
    for (const std::u16string& name : namesIn<char16_t>(list, header.names))
      files.push_back(text::fromUtf16(name));
  else
    for (const std::string& name : namesIn<char>(list, header.names)) files.push_back(text::fromAnsi(name));
  return files;
}
