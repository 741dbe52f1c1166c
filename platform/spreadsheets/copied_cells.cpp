#include "platform/spreadsheets/copied_cells.h"
#include "platform/machine/clipboard.h"

#include <cstring>
#include <stdexcept>

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/memory.h"
#include "platform/machine/metafiles.h"
#include "platform/machine/transcript.h"
#include "platform/ole/item_record.h"
#include "platform/ole/object_descriptor.h"
#include "platform/spreadsheets/cell_names.h"
#include "platform/spreadsheets/compound_file.h"
#include "platform/spreadsheets/sheet_xml.h"
#include "platform/spreadsheets/workbook_file.h"
#include "platform/strings/utf16_bytes.h"
#include "platform/user/user.h"
#include "strings/characters.h"
#include "strings/format.h"
#include "win/clipboard_formats.h"

namespace {

void put(const wchar_t* format, std::string_view bytes) {
  putOnClipboard(RegisterClipboardFormatW(format), bytes);
}

std::wstring rangeText(const WorkbookRange& range) {
  std::wstring text = text::format(L"R%dC%d", range.firstRow + 1, range.firstColumn + 1);
  if (range.rows() > 1 || range.columns() > 1)
    text += text::format(L":R%dC%d", range.lastRow + 1, range.lastColumn + 1);
  return text;
}

std::string fileUrl(const std::wstring& file) {
  std::string url = "file:///";
  for (const char c : text::toUtf8(file)) {
    const auto byte = static_cast<unsigned char>(c);
    const bool isPlain = byte > ' ' && byte < 0x80 && !std::strchr("%\"<>#?&", c);
    url += isPlain ? std::string(1, c) : text::toUtf8(text::format(L"%%%02X", unsigned{byte}));
  }
  return url;
}

std::string htmlText(const std::wstring& file) {
  return "Version:1.0\r\nStartHTML:0000000000\r\nEndHTML:0000000000\r\nSourceURL:" + fileUrl(file) +
         "\r\n<html><body></body></html>";
}

std::wstring plainText(const WorkbookSheet& sheet, const WorkbookRange& range) {
  std::wstring text;
  for (int row = range.firstRow; row <= range.lastRow; ++row) {
    for (int column = range.firstColumn; column <= range.lastColumn; ++column)
      text += (column > range.firstColumn ? L"\t" : L"") + sheet.cell(row, column).text();
    text += L"\r\n";
  }
  return text;
}

// The cells as an object of their program, whose picture shows their texts.
void putObject(const WorkbookSheet& sheet, const WorkbookRange& range) {
  const std::string texts = text::toUtf8(plainText(sheet, range));
  auto object = makeTextItem({texts.begin(), texts.end()});
  if (!object) return;
  object->className = L"Worksheet";
  const auto bytesOf = [](const std::vector<BYTE>& bytes) {
    return std::string_view(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  };
  put(L"Embedded Object", bytesOf(object->toBytes()));
  putOnClipboard(CF_ENHMETAFILE, bytesOf(object->picture));
  const OwnedPicture picture(makePicture(object->picture));
  std::vector<BYTE> older(
      GdipEmfToWmfBits(picture.get(), 0, nullptr, MM_ANISOTROPIC, EmfToWmfBitsFlagsEmbedEmf));
  GdipEmfToWmfBits(picture.get(), static_cast<UINT>(older.size()), older.data(), MM_ANISOTROPIC,
                   EmfToWmfBitsFlagsEmbedEmf);
  const METAFILEPICT head{MM_ANISOTROPIC, object->extent->cx, object->extent->cy};
  putOnClipboard(CF_METAFILEPICT,
                 std::string(reinterpret_cast<const char*>(&head), sizeof head).append(bytesOf(older)));
}

}  // namespace

void copyCells(const std::wstring& file, const WorkbookSheet& sheet, const WorkbookRange& range,
               CopiedFrom program) {
  if (!OpenClipboard(nullptr)) return;
  EmptyClipboard();
  const std::wstring source = sheet.name + L"!" + rangeText(range);
  put(L"XML Spreadsheet", sheetXml(sheet, range, XmlPlaces::FromTheStart) + '\0');
  putOnClipboard(CF_UNICODETEXT, text::toUtf16Bytes(plainText(sheet, range)));
  putObject(sheet, range);
  put(L"ObjectLink", "Excel.Sheet.12" + std::string(1, '\0') + text::toAnsi(file) + '\0' +
                         text::toAnsi(source) + std::string(2, '\0'));
  if (program == CopiedFrom::WpsProgram) {
    put(L"WPS Spreadsheets 6.0 Format", std::string(1, '\0'));
    put(L"Object Descriptor", objectDescriptor(file + L"!" + source));
  } else {
    put(L"Biff8", compoundFileWith(sheetXml(sheet, range, XmlPlaces::TheirOwn)));
    put(L"Object Descriptor", objectDescriptor(source));
    put(L"HTML Format", htmlText(file));
  }
  CloseClipboard();
}

bool copyCells(const Step& step) {
  if (step.verb != L"copycells" && step.verb != L"copywpscells") return false;
  const std::wstring& argument = step.argument;
  const std::size_t mark = std::min(argument.find(L'!'), argument.size());
  const std::wstring file = Machine::current().files.typedName(argument.substr(0, mark));
  const auto [sheetName, cells] = cellsOfSheet(argument.substr(std::min(mark + 1, argument.size())));
  const auto named = rangeNamed(cells);
  try {
    if (!cells.empty() && !named) throw std::runtime_error("cells are named like B2:F20");
    const Workbook workbook = openWorkbook(file, {sheetName, named});
    const WorkbookSheet& sheet = workbook.sheets.front();
    const WorkbookRange range = named.value_or(sheet.used());
    constexpr std::int64_t kMost = 1'000'000;
    if (std::int64_t{range.rows()} * range.columns() > kMost)
      throw std::runtime_error("these are too many cells to copy");
    if (!sheet.withoutResults.empty())
      Machine::current().transcript.show(
          Channel::Alert,
          text::format(L"Formulas of the file that have no results yet, and are left out: %d.\n",
                       sheet.withoutResults.size()));
    copyCells(file, sheet, range,
              step.verb == L"copycells" ? CopiedFrom::FirstProgram : CopiedFrom::WpsProgram);
    return true;
  } catch (const std::runtime_error& reason) {
    Machine::current().transcript.show(Channel::Alert, text::format(L"%s: %S.\n", file, reason.what()));
    Machine::current().user.hasFailed = true;
    return mayTryAgain(Machine::current().user.typist);  // who can't has his file stopped
  }
}
