#include "host/links/comma_separated.h"

#include <algorithm>
#include <stdexcept>

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/spreadsheets/delimited_text.h"
#include "platform/strings/file_names.h"
#include "platform/strings/text_encoding.h"

namespace {

bool isPlain(std::wstring_view text) {
  return std::all_of(text.begin(), text.end(), [](wchar_t c) { return c < 0x80; });
}

// Other programs take a text for one in the system's own code page when no mark says more.
TextEncoding markedWhereNeeded(std::wstring_view text) {
  return isPlain(text) ? TextEncoding::Utf8 : TextEncoding::MarkedUtf8;
}

void replace(const std::wstring& file, const std::string& bytes) {
  if (Machine::current().files.replace(file, bytes) != FileStatus::Ok)
    throw std::runtime_error("the file can't be written");
}

}  // namespace

bool CommaSeparatedFiles::includes(std::wstring_view file) const { return text::hasExtension(file, L".csv"); }

void CommaSeparatedFiles::write(const std::wstring& file, const SheetTexts& changes) const {
  constexpr std::int64_t kLargest = 64 << 20;
  if (Machine::current().files.size(file).value_or(0) > kLargest)
    throw std::runtime_error("the file is too large");
  std::string bytes;
  if (Machine::current().files.read(file, bytes) != FileStatus::Ok)
    throw std::runtime_error("the file can't be read");
  const DecodedText earlier = decodeText(bytes);
  if (encodeText(earlier.text, earlier.encoding) != bytes)
    throw std::runtime_error("the file has characters that would be lost");
  const std::wstring text = DelimitedText(earlier.text).with(changes);
  replace(file, encodeText(text, isPlain(earlier.text) && earlier.encoding == TextEncoding::Utf8
                                     ? markedWhereNeeded(text)
                                     : earlier.encoding));
}

void exportCommaSeparated(const std::wstring& file, const std::vector<std::vector<std::wstring>>& rows) {
  const std::wstring text = commaSeparated(rows);
  replace(file, encodeText(text, markedWhereNeeded(text)));
}
