/*
 * Builds random sheets, imports each in three ways and compares the resulting table with the
 * sheet. Cells are filled in first, then merged blocks erase the cells they cover, then widths and
 * hidden lines are added. The comparison maps sheet lines to table lines, because one of the ways
 * leaves hidden lines out.
 */
#include <random>

#include "platform/spreadsheets/number_text.h"
#include "tests/kxmd/clipboard/spreadsheet/sheet_test.h"
#include "tests/support/random_numbers.h"

namespace {

class RandomSheets : public SheetTest {
 protected:
  // Both ends are included, so upTo(1) is a coin toss and upTo(Size - 1) reaches the last element
  // of an array.
  int upTo(int most) { return std::uniform_int_distribution(0, most)(random); }
  template <typename T, std::size_t Size>
  const T& one(const T (&of)[Size]) {
    return of[upTo(Size - 1)];
  }

  WorkbookCell randomCell() {
    constexpr const wchar_t* kTexts[] = {L"=1+1",
                                         L"007",
                                         L"C:\\Plan {a}",
                                         L"two\nlines",
                                         L"%<\\AcVar Date>%",
                                         L"\\P",
                                         L"'",
                                         L" x ",
                                         L"#",
                                         L"a;b|c}",
                                         L"图 é",
                                         L"1.50",
                                         L"a rather long text of words"};
    constexpr double kNumbers[] = {0, 7, -3, 2.5, -2.5, 1234.5678, 45418.25, 1.5, 0.125, 3e9};
    constexpr const wchar_t* kFormats[] = {L"",         L"",   L"#,##0.00", L"[h]:mm",
                                           L"yyyy/m/d", L"0%", L"Fixed",    L"0.0 \"mm\""};
    WorkbookFormat format;
    format.numberFormat = one(kFormats);
    format.isBold = upTo(1) == 1;
    format.fontName = upTo(1) == 1 ? L"Arial" : L"A;{b}\\";
    // One cell in five stays empty, one in five is a boolean, one a number, and two are texts,
    // since 3 and 4 both reach the default.
    switch (upTo(4)) {
      case 0:
        return {};
      case 1:
        return cell(format, upTo(1) == 1);
      case 2:
        return cell(format, std::abs(one(kNumbers)));
      default:
        return cell(format, std::wstring(one(kTexts)));
    }
  }

  // Adds up to four merged blocks of at most 4 x 4 cells, clipped to the range. A block that meets
  // an earlier one is dropped, so blocks never overlap.
  void addBlocks(WorkbookSheet& sheet, const WorkbookRange& range) {
    for (int i = upTo(4); i > 0; --i) {
      WorkbookRange block;
      block.firstRow = upTo(range.lastRow);
      block.firstColumn = upTo(range.lastColumn);
      block.lastRow = std::min(block.firstRow + upTo(3), range.lastRow);
      block.lastColumn = std::min(block.firstColumn + upTo(3), range.lastColumn);
      // Two blocks meet when each begins no later than the other ends, in rows and in columns:
      // rows 0-2 and 2-3 share row 2.
      const bool meets =
          std::any_of(sheet.merged.begin(), sheet.merged.end(), [&](const WorkbookRange& other) {
            return block.firstRow <= other.lastRow && other.firstRow <= block.lastRow &&
                   block.firstColumn <= other.lastColumn && other.firstColumn <= block.lastColumn;
          });
      if (meets) continue;
      sheet.merged.push_back(block);
      // Only the top left cell of a merged block may keep its content.
      for (int row = block.firstRow; row <= block.lastRow; ++row)
        for (int column = block.firstColumn; column <= block.lastColumn; ++column)
          if (row > block.firstRow || column > block.firstColumn) sheet.cells.erase({row, column});
    }
  }

  // The drawing breaks lines where it must.
  static std::wstring joined(std::wstring text) {
    std::erase(text, L'\n');
    return text;
  }

  enum class Way { Xml, FirstProgram, WpsProgram };

  void check(const KxDbTable& table, const WorkbookSheet& sheet, const WorkbookRange& range, Way way) {
    // Entry i is the number of table lines before sheet line i. With 4 rows of which row 1 is
    // hidden, Way::FirstProgram gives 0, 1, 1, 2, 3, and the last entry is the size of the table.
    // The other ways keep hidden lines and count straight on.
    const auto shown = [&](int count, const std::set<int>& hidden) {
      std::vector<int> places(static_cast<std::size_t>(count) + 1);
      for (int i = 0; i < count; ++i)
        places[static_cast<std::size_t>(i) + 1] =
            places[static_cast<std::size_t>(i)] + (way != Way::FirstProgram || !hidden.contains(i));
      return places;
    };
    const std::vector<int> rows = shown(range.rows(), sheet.hiddenRows),
                           columns = shown(range.columns(), sheet.hiddenColumns);
    ASSERT_EQ(table.numRows(), rows.back());
    ASSERT_EQ(table.numColumns(), columns.back());
    for (int row = 0; row < range.rows(); ++row)
      for (int column = 0; column < range.columns(); ++column) {
        const WorkbookRange block = sheet.block(row, column);
        if (block.firstRow != row || block.firstColumn != column) continue;
        const auto at = [](const std::vector<int>& places, int i) {
          return places[static_cast<std::size_t>(i)];
        };
        // The block ends one line before the place of the line behind it. With row 1 hidden, a
        // block of rows 0-1 shrinks to row 0, while one of row 1 alone gets top 1 and bottom 0 and
        // is skipped as wholly hidden.
        const KxCellRange place{at(rows, row), at(columns, column), at(rows, block.lastRow + 1) - 1,
                                at(columns, block.lastColumn + 1) - 1};
        if (place.bottomRow < place.topRow || place.rightColumn < place.leftColumn) continue;
        const WorkbookCell cell = sheet.cell(row, column);
        EXPECT_EQ(joined(std::wstring(table.textString(place.topRow, place.leftColumn).view())),
                  joined(cell.text()));
        KxCellRange merged{place.topRow, place.leftColumn, place.topRow, place.leftColumn};
        table.isMergedCell(place.topRow, place.leftColumn, &merged.topRow, &merged.bottomRow,
                           &merged.leftColumn, &merged.rightColumn);
        EXPECT_EQ(merged, place);
      }
  }

  RandomNumbers random;
};

TEST_F(RandomSheets, KeepTheirTextsAndMergedCellsOnEachWay) {
  const char* wanted = std::getenv("KXMD_SHEETS");
  for (int i = wanted ? std::atoi(wanted) : 25; i > 0; --i) {
    const WorkbookRange range{0, 0, upTo(7), upTo(7)};
    WorkbookSheet sheet;
    for (int row = 0; row <= range.lastRow; ++row)
      for (int column = 0; column <= range.lastColumn; ++column)
        if (const WorkbookCell made = randomCell(); made.value.index() > 0) sheet.cells[{row, column}] = made;
    addBlocks(sheet, range);
    for (int column = 0; column <= range.lastColumn; ++column) sheet.columnWidths[column] = 140 + upTo(100);
    // May name lines outside the range, or the same line twice, which the set merges.
    if (upTo(1) == 1) sheet.hiddenRows = {upTo(7), upTo(7)};
    if (upTo(1) == 1) sheet.hiddenColumns = {upTo(7), upTo(7)};

    for (const Way way : {Way::Xml, Way::FirstProgram, Way::WpsProgram}) {
      SCOPED_TRACE(static_cast<int>(way));
      copy(sheet, range, way == Way::WpsProgram ? CopiedFrom::WpsProgram : CopiedFrom::FirstProgram);
      if (way == Way::FirstProgram) drop(L"XML Spreadsheet");
      const auto table = way == Way::WpsProgram ? importWpsSheetAsTable(*drawing.database) : import();
      // True if all lines from 0 to last are hidden: a set has no duplicates, so it must then hold
      // last + 1 entries up to last. For {0, 1, 5} and last 1 that is 2 == 2.
      const auto hides = [](const std::set<int>& hidden, int last) {
        return std::distance(hidden.begin(), hidden.upper_bound(last)) == last + 1;
      };
      // With nothing visible the import must return null, but only where hidden lines are left
      // out.
      const bool isNothing = way == Way::FirstProgram && (hides(sheet.hiddenRows, range.lastRow) ||
                                                          hides(sheet.hiddenColumns, range.lastColumn));
      ASSERT_EQ(table == nullptr, isNothing);
      if (table) check(*table, sheet, range, way);
      expectNothingLeft();
      if (HasFailure()) return;
    }
  }
}

}  // namespace
