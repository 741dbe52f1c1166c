#include "host/links/comma_separated.h"

#include <csv.h>

#include <stdexcept>

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/text_encoding.h"
#include "strings/characters.h"

namespace {

struct Parser {
  Parser() {
    csv_init(&state, CSV_REPALL_NL);
    csv_set_space_func(&state, [](unsigned char) { return 0; });
  }
  ~Parser() { csv_free(&state); }
  Parser(const Parser&) = delete;
  Parser& operator=(const Parser&) = delete;

  csv_parser state;
};

DecodedText contentsOf(const std::wstring& file) {
  std::string bytes;
  if (Machine::current().files.read(file, bytes) != FileStatus::Ok)
    throw std::runtime_error("the file can't be read");
  return decodeText(bytes);
}

// Each end of a line is one character, also within a cell.
std::string withPlainLineEnds(std::string text) {
  std::size_t kept = 0;
  for (std::size_t i = 0; i < text.size(); ++i)
    if (text[i] != '\r')
      text[kept++] = text[i];
    else if (i + 1 == text.size() || text[i + 1] != '\n')
      text[kept++] = '\n';
  text.resize(kept);
  return text;
}

std::wstring quoted(const std::wstring& cell) {
  if (cell.find_first_of(L",\"\r\n") == cell.npos && text::trim(cell).size() == cell.size()) return cell;
  std::wstring inQuotes = L"\"";
  for (const wchar_t c : cell) inQuotes += c == L'"' ? L"\"\"" : std::wstring(1, c);
  return inQuotes + L'"';
}

}  // namespace

bool CommaSeparatedFiles::includes(std::wstring_view file) const {
  constexpr std::wstring_view kExtension = L".csv";
  return file.size() > kExtension.size() &&
         text::equalNoCase(file.substr(file.size() - kExtension.size()), kExtension);
}

SheetTexts CommaSeparatedFiles::read(const std::wstring& file, const std::wstring&) const {
  const std::string text = withPlainLineEnds(text::toUtf8(contentsOf(file).text));
  SheetTexts rows(1);
  const auto addCell = [](void* cell, std::size_t length, void* data) {
    static_cast<SheetTexts*>(data)->back().push_back(text::fromUtf8({static_cast<char*>(cell), length}));
  };
  const auto endRow = [](int, void* data) { static_cast<SheetTexts*>(data)->emplace_back(); };
  Parser parser;
  csv_parse(&parser.state, text.data(), text.size(), addCell, endRow, &rows);
  csv_fini(&parser.state, addCell, endRow, &rows);
  rows.pop_back();
  return rows;
}

void CommaSeparatedFiles::write(const std::wstring& file, const std::wstring&, const SheetTexts& rows) const {
  const bool isNew = !Machine::current().files.exists(file);
  const DecodedText earlier = isNew ? decodeText("") : contentsOf(file);
  const std::wstring lineEnd = earlier.text.find(L"\r\n") == std::wstring::npos ? L"\n" : L"\r\n";
  std::wstring text;
  for (const std::vector<std::wstring>& row : rows) {
    for (std::size_t i = 0; i < row.size(); ++i) text += (i > 0 ? L"," : L"") + quoted(row[i]);
    text += lineEnd;
  }
  if (Machine::current().files.replace(file, encodeText(text, earlier.encoding)) != FileStatus::Ok)
    throw std::runtime_error("the file can't be written");
}
