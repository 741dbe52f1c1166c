#include <algorithm>

#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/ole/item_record.h"
#include "strings/characters.h"

// Objects that are made from what the clipboard says of its contents, beside the contents themselves.

namespace {

// The class, the file and the part of it, each up to a 0.
std::wstring linkedFile(const std::vector<BYTE>& link) {
  const auto name = std::find(link.begin(), link.end(), 0);
  if (name == link.end()) return {};
  const auto file = std::next(name);
  return text::fromAnsi(std::string(file, std::find(file, link.end(), 0)));
}

}  // namespace

BOOL COleClientItem::CreateLinkFromClipboard() {
  if (Machine::current().calls.answer(L"CreateLinkFromClipboard", 1) == 0) return FALSE;
  const auto link = COleDataObject().GetData(RegisterClipboardFormatW(L"ObjectLink"));
  const std::wstring file = link ? linkedFile(*link) : std::wstring();
  COleClientItem seen;
  if (file.empty() || !(seen.CreateFromClipboard() || seen.CreateStaticFromClipboard())) return FALSE;
  OleItemRecord record = *seen.record_;
  record.type = OT_LINK;
  record.source = file;
  record.contents.clear();
  return take(std::move(record));
}

BOOL COleClientItem::CreateStaticFromData(const COleDataObject& data, UINT format) {
  const auto picture = data.GetData(format);
  auto record = picture ? makeStaticItem(*picture) : std::nullopt;
  return record && take(std::move(*record));
}

BOOL COleClientItem::SetIconicMetafile() {
  return Machine::current().calls.answer(L"SetIconicMetafile", 1) != 0;
}
