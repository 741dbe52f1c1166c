/*
 * Writes clipboard contents to a file in the temporary folder, which the object deletes at its
 * end. The path stays empty unless all bytes were written.
 */
#include "clipboard/spreadsheet/temporary_file.h"

#include <memory>

#include "clipboard/clipboard_access.h"
#include "win/file_stream.h"

TemporaryFile::TemporaryFile(const wchar_t* prefix, std::string_view contents) {
  wchar_t folder[MAX_PATH] = L"", name[MAX_PATH] = L"";
  if (!GetTempPathW(MAX_PATH, folder) || !GetTempFileNameW(folder, prefix, 0, name)) return;
  // The file exists from here on, so the destructor must know its name even if writing fails.
  name_ = name;
  std::FILE* file = _wfopen(name, L"wb");
  if (!file) return;
  const bool isWritten = std::fwrite(contents.data(), 1, contents.size(), file) == contents.size();
  // Buffered bytes may fail only at the closing, so its result counts too.
  if (std::fclose(file) == 0 && isWritten) path_ = name_;
}

TemporaryFile copiedXmlSheet() {
  const auto block = ClipboardAccess(nullptr).read(RegisterClipboardFormatW(L"XML Spreadsheet"));
  if (!block) return {};
  // The block may end in zero bytes, which strict readers refuse in a text.
  const std::string_view text(reinterpret_cast<const char*>(block->data()), block->size());
  // A block of nothing but zeros gives npos + 1, which is 0, and so an empty text.
  return {L"XML", text.substr(0, text.find_last_not_of('\0') + 1)};
}
