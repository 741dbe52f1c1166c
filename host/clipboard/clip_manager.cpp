#include "host/clipboard/clip_manager.h"

#include <cstring>

#include "afx/ole_data.h"
#include "host/host.h"
#include "kxcore/clipboard_drawing.h"
#include "kxcore/print.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/utf16_bytes.h"
#include "win/clipboard_formats.h"
#include "win/files.h"
#include "win/guid.h"

std::optional<ClipDrawing> HostClipManager::drawing() const {
  const COleDataObject data;
  for (const wchar_t* name : kClipboardDrawingFormats) {
    const auto bytes = data.GetData(RegisterClipboardFormatW(name));
    if (!bytes || bytes->size() < sizeof(ClipboardDrawingRecord)) continue;
    ClipboardDrawingRecord record;
    std::memcpy(&record, bytes->data(), sizeof record);
    std::u16string_view path(record.path, std::size(record.path));
    path = path.substr(0, path.find(u'\0'));
    auto* view = Machine::current().clipboard.isOwn ? reinterpret_cast<CWnd*>(record.sourceView) : nullptr;
    return ClipDrawing{text::fromUtf16(path), view, contentKind};
  }
  return std::nullopt;
}

std::optional<KxString> HostClipManager::text() const {
  const auto bytes = COleDataObject().GetData(CF_UNICODETEXT);
  if (!bytes) return std::nullopt;
  return KxString(text::fromUtf16Bytes({reinterpret_cast<const char*>(bytes->data()), bytes->size()}));
}

KxArray<UINT> HostClipManager::offeredFormats() const {
  KxArray<UINT> formats;
  const auto add = [&](UINT format) {
    if (!formats.contains(format)) formats.append(format);
  };
  // One kind of plain text stands for all.
  if (IsClipboardFormatAvailable(CF_TEXT))
    for (const UINT text : {CF_TEXT, CF_OEMTEXT, CF_UNICODETEXT}) add(text);
  for (const auto& [format, memory] : Machine::current().clipboard.contents) add(format);
  return formats;
}

namespace {

constexpr std::wstring_view kStart = L"KC", kEnd = L".dwg";

bool isOfClipboard(std::wstring_view path) {
  constexpr std::size_t kDigits = 32;
  wchar_t folder[MAX_PATH];
  const std::wstring start = std::wstring(folder, GetTempPathW(MAX_PATH, folder)) + std::wstring(kStart);
  return path.size() == start.size() + kDigits + kEnd.size() &&
         text::equalNoCase(path.substr(0, start.size()), start) &&
         path.find_first_not_of(L"0123456789ABCDEF", start.size()) == start.size() + kDigits &&
         path.ends_with(kEnd);
}

}  // namespace

void HostClipManager::removeUnnamed() {
  if (!OpenClipboard(nullptr) || !CloseClipboard()) return;
  const auto named = drawing();
  const std::wstring_view kept = named ? named->path.view() : std::wstring_view();
  std::erase_if(made_, [&](const std::wstring& path) {
    return text::equalNoCase(kept, path) || !Machine::current().files.exists(path) ||
           DeleteFileW(path.c_str());
  });
  if (named && isOfClipboard(kept)) made_.emplace_back(kept);
}

// A name that no session gives twice: the block that a paste makes has it too, and may stay in a drawing.
KxString HostClipManager::newDrawingPath() {
  removeUnnamed();
  wchar_t folder[MAX_PATH];
  GUID unique;
  if (!GetTempPathW(MAX_PATH, folder) || CoCreateGuid(&unique) != 0) {
    kxutPrintf(L"Nothing was copied: there is no folder for temporary files.\n");
    return {};
  }
  KxString path;
  path.format(L"%s%s%08X%04X%04X", folder, std::wstring(kStart), unique.Data1, unique.Data2, unique.Data3);
  for (const BYTE part : unique.Data4) path += text::format(L"%02X", part).c_str();
  path += kEnd;
  made_.emplace_back(path.view());
  return path;
}
