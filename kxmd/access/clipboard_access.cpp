#include "access/clipboard_access.h"

#include <algorithm>

#include "access/complain.h"
#include "access/local_message.h"
#include "win/process.h"

void tellNothingCopied() { complain(messageText(35127, L"剪贴板无法使用，未复制任何内容。\n")); }

std::vector<BYTE> bytesOf(HGLOBAL memory) {
  const auto* first = static_cast<const BYTE*>(GlobalLock(memory));
  std::vector<BYTE> bytes(first, first + GlobalSize(memory));
  GlobalUnlock(memory);
  return bytes;
}

std::optional<std::vector<BYTE>> ClipboardAccess::read(UINT format) const {
  const HGLOBAL memory = GetClipboardData(format);
  return memory ? std::optional(bytesOf(memory)) : std::nullopt;
}

std::optional<std::string> ClipboardAccess::readText(UINT format) const {
  const auto bytes = read(format);
  if (!bytes) return {};
  return std::string(bytes->begin(), std::find(bytes->begin(), bytes->end(), 0));
}

bool ClipboardAccess::write(UINT format, const std::vector<BYTE>& bytes) const {
  const HGLOBAL memory = GlobalAlloc(GMEM_MOVEABLE | GMEM_ZEROINIT, bytes.size());
  if (!memory) return false;
  std::copy(bytes.begin(), bytes.end(), static_cast<BYTE*>(GlobalLock(memory)));
  GlobalUnlock(memory);
  if (SetClipboardData(format, memory)) return true;
  GlobalFree(memory);
  return false;
}

bool ClipboardAccess::isOwnedHere() const {
  DWORD process = 0;
  return GetWindowThreadProcessId(GetClipboardOwner(), &process) && process == GetCurrentProcessId();
}
