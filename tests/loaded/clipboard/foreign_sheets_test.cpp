/*
 * Reads a list of what spreadsheet programs show in their own cells and compares it with what the
 * drawing shows for the same files. shownCells() groups the lines by file and sheet, rangeOf()
 * finds how far the texts of a sheet reach, and expectTexts() compares the newest table with them
 * cell by cell. A sheet comes in twice, through a data link that is updated and through the
 * clipboard, and both ways must give the same texts. Formulas that were saved without results have
 * a test of their own.
 */
#include <map>
#include <sstream>

#include "kxdb/cell_names.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/spreadsheets/cell_names.h"
#include "tests/loaded/clipboard/clipboard_test.h"
#include "tests/support/module.h"

namespace {

using Texts = std::map<std::pair<int, int>, std::wstring>;

std::wstring unescaped(std::wstring text) {
  // Once the backslash is erased, "at" stands on the character after it, and ++at steps over that
  // one. So an escaped backslash followed by n stays a backslash and an n, and doesn't become a
  // line break.
  for (std::size_t at = 0; (at = text.find(L'\\', at)) != text.npos; ++at) {
    text.erase(at, 1);
    if (text[at] != L'\\') text[at] = text[at] == L'n' ? L'\n' : L'\t';
  }
  return text;
}

// The sheets of all files, with the texts that their programs show.
std::map<std::pair<std::string, std::wstring>, Texts> shownCells() {
  std::map<std::pair<std::string, std::wstring>, Texts> sheets;
  std::istringstream lines(keptFile("exchange/cells.tsv"));
  for (std::string file, sheet, cell, shown; std::getline(lines, file, '\t');) {
    std::getline(lines, sheet, '\t');
    std::getline(lines, cell, '\t');
    std::getline(lines, shown);
    // A cell that the list doesn't name gets no entry here, and expectTexts() takes it as empty.
    sheets[{file, text::fromUtf8(sheet)}][*cellNamed(text::fromUtf8(cell))] =
        unescaped(text::fromUtf8(shown));
  }
  return sheets;
}

class ForeignSheets : public ClipboardTest {
 protected:
  static void expectTexts(const Texts& expected, const WorkbookRange& range) {
    const auto table = newest<KxDbTable>();
    ASSERT_TRUE(table);
    ASSERT_EQ(table->numRows(), range.rows());
    ASSERT_EQ(table->numColumns(), range.columns());
    for (int row = 0; row < range.rows(); ++row)
      for (int column = 0; column < range.columns(); ++column) {
        const auto found = expected.find({row, column});
        const KxString shown = table->textString(row, column);
        EXPECT_EQ(text::trim(shown.view()), found == expected.end() ? L"" : found->second)
            << text::toUtf8(cellName(row, column));
      }
  }
  // Only the last row and column grow, so the range begins at A1 even if no text stands there.
  // Texts at {0, 0} and {4, 1} give five rows and two columns.
  static WorkbookRange rangeOf(const Texts& texts) {
    WorkbookRange range;
    for (const auto& [place, text] : texts) {
      range.lastRow = std::max(range.lastRow, place.first);
      range.lastColumn = std::max(range.lastColumn, place.second);
    }
    return range;
  }
};

TEST_F(ForeignSheets, ShowInTheDrawingWhatTheirProgramsShow) {
  for (const auto& [source, texts] : shownCells()) {
    const auto& [file, sheet] = source;
    if (file.starts_with("never-calculated")) continue;
    SCOPED_TRACE(file + " " + text::toUtf8(sheet));
    const std::wstring path = L"C:\\" + text::fromUtf8(file);
    host.machine.files.replace(path, keptFile(("exchange/" + file).c_str()));
    const WorkbookRange range = rangeOf(texts);
    const std::wstring cells = L"A1:" + cellName(range.lastRow, range.lastColumn);
    const std::wstring linked = path + L"!" + sheet + L"!" + cells;

    type({text::format(L"table 0,0 %d %d", range.rows(), range.columns()).c_str()});
    type({L"table link", L"last", cells.c_str(), linked.c_str(), linked.c_str()});
    type({L"datalinkupdate _u", L"last"});
    expectTexts(texts, range);

    type({(L"!copycells " + linked).c_str(), L"pastespec", L"!set 503 KSTX 图元", L"!click ok", L"10,20"});
    expectTexts(texts, range);
    type({L"erase all", L""});
  }
}

// Nobody here works out other programs' formulas.
TEST_F(ForeignSheets, TellWhichFormulasHaveNoResults) {
  host.machine.files.replace(L"C:\\totals.xlsx", keptFile("exchange/never-calculated-openpyxl.xlsx"));
  type({L"table 0,0 5 2"});
  // The link covers A1:B4 only. B3 loses its old text, because its formula has no result in the
  // file, and A5 lies outside the link but sums B1:B3, so it can't be worked out either. Together
  // with B4 that makes two formulas of the file without results, but three cells with ####.
  type({L"table write", L"last", L"B3", L"old", L"table write", L"last", L"A5", L"=Sum(B1:B3)"});
  type({L"table link", L"last", L"A1:B4", L"Totals", L"C:\\totals.xlsx!Totals!A1:B4"});
  type({L"datalinkupdate _u", L"last"});
  EXPECT_NE(shown().find(L"have no results yet: 2"), std::wstring::npos) << text::toUtf8(shown());
  expectTexts({{{0, 0}, L"bolts"},
               {{0, 1}, L"2"},
               {{1, 0}, L"nuts"},
               {{1, 1}, L"3"},
               {{2, 0}, L"all"},
               {{2, 1}, L"####"},
               {{3, 0}, L"doubled"},
               {{3, 1}, L"####"},
               {{4, 0}, L"####"}},
              {0, 0, 4, 1});
  host.machine.transcript.clear();
  type({L"!copycells C:\\totals.xlsx!Totals!A1:B4", L"pastespec", L"!set 503 KSTX 图元", L"!click ok",
        L"10,20"});
  EXPECT_NE(shown().find(L"have no results yet, and are left out: 2"), std::wstring::npos);
}

}  // namespace
