/*
 * Answers what is on the clipboard by asking the system's clipboard, and looks after the temporary
 * drawings through which copied objects travel. A new copy first clears the files that the
 * clipboard no longer names and then gets a fresh path, which made_ keeps together with the
 * document window. That list later decides whether a view pointer read from the clipboard may
 * still be used, and which files removeUnnamed may delete.
 */
#include "host/clipboard/clip_manager.h"

#include <algorithm>
#include <cstring>

#include "afx/ole_data.h"
#include "host/clipboard/left_files.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "kxcore/clipboard_drawing.h"
#include "kxcore/main_frame.h"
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
    // Data shorter than the record is passed over, since a whole record is copied out of it below.
    if (!bytes || bytes->size() < sizeof(ClipboardDrawingRecord)) continue;
    ClipboardDrawingRecord record;
    std::memcpy(&record, bytes->data(), sizeof record);
    std::u16string_view path(record.path, std::size(record.path));
    // A path that fills the array has no final zero: find then gives npos, and substr keeps all of
    // it.
    path = path.substr(0, path.find(u'\0'));
    const std::wstring file = text::fromUtf16(path);
    // The pointer in the record is an address in the process that copied, so it counts only when
    // isOwn is set and no entry of made_ says that the window has gone.
    const bool isFromHere = Machine::current().clipboard.isOwn && isViewThere(file);
    auto* view = isFromHere ? reinterpret_cast<CWnd*>(record.sourceView) : nullptr;
    return ClipDrawing{file, view, contentKind};
  }
  return std::nullopt;
}

bool HostClipManager::isViewThere(std::wstring_view path) const {
  return std::none_of(made_.begin(), made_.end(), [&](const Made& made) {
    return text::equalNoCase(made.path, path) && !IsWindow(made.view);
  });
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
  for (const auto& [format, memory] : Machine::current().clipboard.contents)
    if (IsClipboardFormatAvailable(format)) add(format);
  return formats;
}

namespace {

constexpr FileNames kNames{L"KC", 32, L".dwg"};

bool isOfClipboard(std::wstring_view path) {
  wchar_t folder[MAX_PATH];
  const std::size_t length = GetTempPathW(MAX_PATH, folder);
  // The folder is compared without regard to case, the name with it: behind the folder, KC with 32
  // digits and .dwg passes, kc doesn't.
  return text::equalNoCase(path.substr(0, length), std::wstring_view(folder, length)) &&
         kNames.contain(path.substr(std::min(length, path.size())));
}

}  // namespace

// Also when nobody can say it, because another program has the clipboard open.
bool HostClipManager::isNamed(std::wstring_view path) const {
  const WholeClipboard whole(Machine::current().clipboard);
  // Opening is only a probe, and true is the answer that keeps the file.
  if (!OpenClipboard(nullptr) || !CloseClipboard()) return true;
  const auto named = drawing();
  return named && text::equalNoCase(named->path.view(), path);
}

void HostClipManager::removeUnnamed() {
  const WholeClipboard whole(Machine::current().clipboard);
  if (!OpenClipboard(nullptr) || !CloseClipboard()) return;
  const auto named = drawing();
  const std::wstring_view kept = named ? named->path.view() : std::wstring_view();
  bool isKnown = false;
  std::erase_if(made_, [&](const Made& made) {
    const bool isKept = text::equalNoCase(kept, made.path);
    isKnown = isKnown || isKept;
    // An entry goes when its file is gone or can be deleted; one that can't be deleted yet stays
    // for the next call.
    return !isKept && (!Machine::current().files.exists(made.path) || DeleteFileW(made.path.c_str()));
  });
  // A file of the same pattern that the clipboard names but made_ lacks is taken over without a
  // view, so that a later call can remove it.
  if (!isKnown && isOfClipboard(kept)) made_.push_back({std::wstring(kept)});
}

// A name that no session gives twice: the block that a paste makes has it too, and may stay in a drawing.
KxString HostClipManager::newDrawingPath() {
  removeUnnamed();
  removeLeftFiles(kNames, [this](std::wstring_view path) { return isNamed(path); });
  wchar_t folder[MAX_PATH];
  GUID unique;
  if (!GetTempPathW(MAX_PATH, folder) || CoCreateGuid(&unique) != 0) {
    kxutComplain(L"Nothing was copied: there is no folder for temporary files.\n");
    return {};
  }
  KxString path;
  // Data1 to Data3 give 8, 4 and 4 digits, the eight bytes of Data4 another 16: together the 32
  // that kNames asks for.
  path.format(L"%s%s%08X%04X%04X", folder, std::wstring(kNames.start), unique.Data1, unique.Data2,
              unique.Data3);
  for (const BYTE part : unique.Data4) path += text::format(L"%02X", part).c_str();
  path += kNames.end;
  made_.push_back({std::wstring(path.view()), kdsw_kstxDocWnd()});
  return path;
}
