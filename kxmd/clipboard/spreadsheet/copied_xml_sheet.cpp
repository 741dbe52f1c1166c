#include "clipboard/spreadsheet/copied_xml_sheet.h"

#include "access/clipboard_access.h"

TemporaryFile copiedXmlSheet() {
  const auto block = ClipboardAccess(nullptr).read(RegisterClipboardFormatW(L"XML Spreadsheet"));
  if (!block) return {};
  // The block may end in zero bytes, which strict readers refuse in a text.
  const std::string_view text(reinterpret_cast<const char*>(block->data()), block->size());
  return {L"XML", text.substr(0, text.find_last_not_of('\0') + 1)};
}
