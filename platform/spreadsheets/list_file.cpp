/*
 * Reads, changes and creates text files that hold a table. The functions for existing files share
 * a ListForm: each decodes the bytes, splits them with DelimitedText and leaves the separator, the
 * code page and a hash of the contents there for the next call. The remembered separator is used
 * again only while the hash still matches. readList reads in growing parts until it has enough
 * rows, while changeList needs the whole file and replaces it only after all checks have passed.
 */
#include "platform/spreadsheets/list_file.h"

#include <algorithm>
#include <fstream>
#include <functional>
#include <stdexcept>

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/spreadsheets/delimited_text.h"
#include "platform/strings/code_page.h"
#include "platform/strings/text_encoding.h"
#include "strings/characters.h"
#include "strings/composed.h"

namespace {

constexpr std::size_t kFirstPart = 1 << 20, kLargest = 64 << 20;
constexpr int kTellingRows = 100;  // read at least, to tell how the list's numbers are written

// The separator shows at the start of a file.
std::int64_t contentsOf(std::string_view bytes) {
  // The lowest bit is set so that the result is never 0, which in a ListForm means that no file
  // has been read yet.
  return static_cast<std::int64_t>(std::hash<std::string_view>()(bytes.substr(0, kFirstPart)) | 1);
}

DecodedText decode(std::string_view bytes, ListForm& form) {
  DecodedText decoded = decodeText(bytes, form.codePage);
  form.hasWrongLetters = decoded.letters != Letters::Right;
  // A marked or UTF-8 text leaves the page that was found before.
  if (decoded.encoding == TextEncoding::Ansi) form.codePage = form.hasWrongLetters ? "" : decoded.codePage;
  return decoded;
}

// Half a letter at the end of what was read would make it another encoding.
std::string_view wholeLines(std::string_view bytes) { return bytes.substr(0, bytes.rfind('\n') + 1); }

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

// A letter for each byte. In no code page is a quote, a separator or a line end part of another letter.
std::wstring asLetters(std::string_view bytes) {
  std::wstring letters;
  // Without the cast, a signed char such as 0xE4 would become 0xFFE4, and asBytes and the
  // separators need values up to 0xFF.
  for (const char c : bytes) letters += static_cast<unsigned char>(c);
  return letters;
}

std::string asBytes(std::wstring_view letters) {
  std::string bytes;
  for (const wchar_t c : letters) bytes += static_cast<char>(c);
  return bytes;
}

}  // namespace

Workbook readList(const std::wstring& file, const WorkbookPart& wanted, ListForm& form) {
  // Without a range this is kMostRows; with one whose last row is 4, it is 5.
  const int rows = wanted.range.value_or(WorkbookRange{0, 0, WorkbookSheet::kMostRows - 1, 0}).lastRow + 1;
  Files& files = Machine::current().files;
  std::ifstream in(files.isFile(file) ? files.real(file) : "", std::ios::binary);
  if (!in) throw std::runtime_error("the file can't be read");
  std::string bytes;
  wchar_t separator = 0;
  // The text grows to 1, 4, 16 and 64 MiB. Each round reads only the new bytes, but decodes and
  // splits from the start.
  for (std::size_t size = kFirstPart;; size *= 4) {
    const std::size_t had = bytes.size();
    bytes.resize(size);
    in.read(bytes.data() + had, static_cast<std::streamsize>(size - had));
    bytes.resize(had + static_cast<std::size_t>(in.gcount()));
    if (had == 0 && form.contents == contentsOf(bytes)) separator = form.separator;
    // A file of exactly 1 MiB fills the first part, so only a second round, which gets no more
    // bytes, would show its end.
    const bool isWhole = bytes.size() < size;
    const DelimitedText text(decode(isWhole ? bytes : wholeLines(bytes), form).text,
                             rows < WorkbookSheet::kMostRows ? std::max(rows + 1, kTellingRows) : rows,
                             separator);
    // One row beyond the wanted ones shows that these are complete. Without a range, text never
    // has more than rows, so reading goes on to the end of the file.
    if (!isWhole && text.rows() <= rows) {
      if (size < kLargest) continue;
      throw std::runtime_error("the file is too large");
    }
    form.separator = text.separator();
    form.contents = contentsOf(bytes);
    // The signs are judged by the rows that were read, often more than the wanted ones that go
    // into the sheet below.
    form.numbers.find(text);
    SheetBuilder builder(wanted);
    for (int row = 0; row < std::min(text.rows(), rows); ++row)
      for (int column = 0; column < text.columns(row); ++column)
        if (builder.isWanted(row, column)) builder.put(row, column, {text.cell(row, column), {}});
    return {{std::move(builder.sheet)}, false};
  }
}

void changeList(const std::wstring& file, const std::map<std::pair<int, int>, std::wstring>& changes,
                ListForm& form) {
  Files& files = Machine::current().files;
  if (files.size(file).value_or(0) > static_cast<std::int64_t>(kLargest))
    throw std::runtime_error("the file is too large");
  std::string bytes;
  if (files.read(file, bytes) != FileStatus::Ok) throw std::runtime_error("the file can't be read");
  const DecodedText earlier = decode(bytes, form);
  if (form.hasWrongLetters)
    throw std::runtime_error(
        "the file is in another country's encoding. Save the list as UTF-8 with the program that it comes "
        "from, and write again");
  const DelimitedText list(earlier.text, INT_MAX, form.contents == contentsOf(bytes) ? form.separator : 0);
  form.separator = list.separator();
  if (earlier.encoding == TextEncoding::Ansi) {
    const std::string page = earlier.pageToWrite();
    const auto encode = [&](const std::wstring& written) {
      // A code page may have ä as one letter but lack the mark of an "a" with a separate
      // diaeresis.
      const std::wstring cell = text::composed(written);
      if (const auto encoded = text::toCodePage(cell, page.c_str())) return asLetters(*encoded);
      const auto isMissing = [&](wchar_t c) { return !text::toCodePage({&c, 1}, page.c_str()); };
      const auto missing = std::find_if(cell.begin(), cell.end(), isMissing);
      // Stays empty when each letter can be encoded alone, as end() mustn't be dereferenced.
      const std::wstring letter(missing, missing + (missing != cell.end()));
      throw std::runtime_error("the file's encoding lacks the letter " + text::toUtf8(letter) +
                               " of a cell. Save the list as UTF-8 with the program that it comes from, and "
                               "write again");
    };
    // The bytes themselves are split here, with the separator found in the decoded text, so
    // unchanged cells never pass through a decoding. encode throws before anything is written.
    bytes = asBytes(DelimitedText(asLetters(bytes), INT_MAX, form.separator).with(changes, encode));
  } else {
    // Decoding and encoding must give the same bytes, or else cells that nobody changed would be
    // altered.
    if (encodeText(earlier.text, earlier.encoding) != bytes)
      throw std::runtime_error("the file has characters that would be lost");
    const std::wstring text = list.with(changes);
    // A file with only ASCII gets a mark when a change brings its first other letter. UTF-8 that
    // had such letters without a mark stays unmarked.
    const bool wasPlain = earlier.encoding == TextEncoding::Utf8 && isPlain(earlier.text);
    bytes = encodeText(text, wasPlain ? markedWhereNeeded(text) : earlier.encoding);
  }
  replace(file, bytes);
  // Set after the file is replaced, so that the next call knows the new contents and keeps the
  // separator.
  form.contents = contentsOf(bytes);
}

void writeNewList(const std::wstring& file, const std::vector<std::vector<std::wstring>>& rows) {
  // There must be a first row, as front() needs one. A single column has no cells to separate and
  // gets the comma.
  const bool hasSemicolons = text::ownNumberSigns().hasDecimalCommas() && rows.front().size() > 1;
  const std::wstring text = delimited(rows, hasSemicolons ? L';' : L',');
  replace(file, encodeText(text, markedWhereNeeded(text)));
}
