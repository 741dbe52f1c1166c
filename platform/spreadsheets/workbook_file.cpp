/*
 * Finds out from a file's bytes, or for lists from its name, which reader can take it, and hands
 * on the bytes and the wanted part. Compound files are searched for the stream that holds the
 * workbook, and zip archives for the part that tells the two kinds apart. Bytes that fit no kind
 * end in an exception.
 */
#include "platform/spreadsheets/workbook_file.h"

#include <stdexcept>

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/spreadsheets/compound_file.h"
#include "platform/spreadsheets/list_file.h"
#include "platform/spreadsheets/ods_file.h"
#include "platform/spreadsheets/xls_file.h"
#include "platform/spreadsheets/xlsx_file.h"
#include "platform/spreadsheets/xml_sheet_file.h"
#include "platform/spreadsheets/zip_archive.h"
#include "platform/strings/file_names.h"

namespace {

std::string withoutZeros(std::string text) {
  // In a text of zeros alone the search finds nothing: npos + 1 is 0, and all of it goes.
  text.erase(text.find_last_not_of('\0') + 1);
  return text;
}

Workbook readCompoundFile(std::string_view bytes, const WorkbookPart& wanted) {
  if (streamOfCompoundFile(bytes, "EncryptedPackage"))
    throw std::runtime_error("the file is protected with a password");
  for (const char* name : {"Workbook", "Book"})
    if (auto stream = streamOfCompoundFile(bytes, name))
      return stream->starts_with("<?xml") ? readXmlSheet(withoutZeros(std::move(*stream)), wanted)
                                          : readXls(*stream, wanted);
  throw std::runtime_error("the file can't be read");
}

}  // namespace

Workbook readWorkbook(std::string_view bytes, const WorkbookPart& wanted) {
  if (isCompoundFile(bytes)) return readCompoundFile(bytes, wanted);
  if (bytes.starts_with("PK")) {
    const ZipArchive archive(bytes);
    return archive.has("content.xml") ? readOds(archive, wanted) : readXlsx(archive, wanted);
  }
  // Nothing else starts with a tag, with or without a mark before it.
  const std::size_t start = bytes.find_first_not_of("\xEF\xBB\xBF\xFF\xFE \t\r\n");
  // For an empty file, or one of blanks and marks alone, start is npos, which isn't below the
  // size.
  if (start < bytes.size() && bytes[start] == '<') return readXmlSheet(bytes, wanted);
  throw std::runtime_error("the file can't be read");
}

Workbook openWorkbook(const std::wstring& file, const WorkbookPart& wanted) {
  if (text::hasExtension(file, L".csv")) {
    ListForm form;
    return readList(file, wanted, form);
  }
  constexpr std::int64_t kLargest = 512 << 20;
  Files& files = Machine::current().files;
  // Checked before the bytes are loaded. An unknown size counts as 0 and leaves it to the reading
  // to fail.
  if (files.size(file).value_or(0) > kLargest) throw std::runtime_error("the file is too large");
  std::string bytes;
  if (files.read(file, bytes) != FileStatus::Ok) throw std::runtime_error("the file can't be read");
  return readWorkbook(bytes, wanted);
}
