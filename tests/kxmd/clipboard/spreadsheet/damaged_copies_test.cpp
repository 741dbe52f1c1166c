/*
 * Feeds randomly damaged clipboard blocks to the sheet import and the data link paste, and checks
 * after each round that no program, workbook or temporary file is left. A second test checks that
 * the length of a compound file is found from its own content, whatever follows it.
 */
#include <random>

#include "clipboard/paste/paste_clipboard_command.h"
#include "clipboard/paste/sheet_link.h"
#include "clipboard/spreadsheet/automation_reader.h"
#include "tests/kxmd/clipboard/spreadsheet/sheet_test.h"
#include "tests/support/random_numbers.h"

namespace {

// What another program puts on the clipboard by mistake or on purpose.
class DamagedCopies : public SheetTest {
 protected:
  std::string damaged(std::string bytes) {
    // One to four damages, since i counts down to 0 inclusive; an emptied block ends them early.
    for (int i = upTo(3); i >= 0 && !bytes.empty(); --i) {
      const std::size_t at = upTo(static_cast<int>(bytes.size()) - 1);
      // The fields that lead elsewhere stand at the front.
      const std::size_t place = upTo(1) == 0 ? at : at % 120;
      // One time in ten the block is cut short; otherwise, one time in five, a piece of up to 40
      // bytes is repeated, and else a single byte changes. The place never exceeds the position
      // drawn first, so the insertion stays in range.
      if (upTo(9) == 0)
        bytes.resize(at);
      else if (upTo(4) == 0)
        bytes.insert(place, bytes.substr(at, 40));
      else if (place < bytes.size())
        bytes[place] = static_cast<char>(upTo(2) == 0 ? 0xFF : upTo(255));
    }
    return bytes;
  }
  int upTo(int most) { return std::uniform_int_distribution(0, most)(random); }

  RandomNumbers random;
};

TEST_F(DamagedCopies, DoNoHarm) {
  WorkbookSheet sheet;
  WorkbookFormat date;
  date.numberFormat = L"yyyy/m/d";
  sheet.cells = {{{0, 0}, {L"=1+1", {}}}, {{1, 1}, cell(date, 45000.0)}, {{2, 2}, {2.5, {}}}};
  sheet.merged = {{0, 0, 0, 1}};
  constexpr const wchar_t* kFormats[] = {L"XML Spreadsheet", L"Biff8", L"Object Descriptor", L"HTML Format"};
  const char* wanted = std::getenv("KXMD_SHEETS");
  for (int i = wanted ? std::atoi(wanted) : 60; i > 0; --i) {
    copy(sheet, {0, 0, 2, 2});
    for (const wchar_t* format : kFormats) {
      // In about half the rounds the XML is gone, so the import has to do with the other formats.
      if (format == kFormats[0] && upTo(1) == 0)
        drop(format);
      else
        put(format, damaged(block(format)));
    }
    import();
    CPasteClipboardCommand paste(*drawing.database);
    paste.linkedExcelSheet = true;
    pasteHtmlDataLink(paste, L"Sheet1!R1C1:R3C3");
    expectNothingLeft();
    if (HasFailure()) return;
  }
}

TEST_F(DamagedCopies, WorkbooksEndWhereTheirTablesSay) {
  copy({}, {0, 0, 0, 0});
  const std::string whole = block(L"Biff8");
  EXPECT_EQ(compoundFileLength(whole), whole.size());
  EXPECT_EQ(compoundFileLength(whole + std::string(2000, 'x')), whole.size());
  EXPECT_EQ(compoundFileLength(whole.substr(0, whole.size() - 1)), std::nullopt);
  // Each case changes a single byte of an otherwise whole file, and that alone must leave it
  // without a length.
  constexpr struct {
    std::size_t at;
    char byte;
  } kWrong[] = {{30, 8}, {30, 13}, {44, 110}, {47, 1}, {77, 127}, {79, -1}};
  for (const auto& wrong : kWrong) {
    std::string bytes = whole;
    bytes[wrong.at] = wrong.byte;
    EXPECT_EQ(compoundFileLength(bytes), std::nullopt) << wrong.at;
  }
}

}  // namespace
