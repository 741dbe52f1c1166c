/*
 * Plays random edits on a table in an open drawing and keeps a plain model beside it, which must
 * show the same after each step. An edit first alters plain_, then sends typing and clicks through
 * changes(), which files plain_ under the journal's count of done steps; U and REDO later fetch
 * the expected state from states_ by that count. Two outside files feed a second table, and
 * files_, written_ and the exchanged numbers follow what passes between them. start() has to run
 * first, since the other methods count on the objects it draws and on their order.
 */
#include <array>
#include <optional>
#include <utility>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/value_format.h"
#include "kxcore/units.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/table.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/machine/user_settings.h"
#include "platform/user/user.h"
#include "tests/loaded/plain_parts_list.h"
#include "tests/support/command_test.h"
#include "tests/support/contents.h"
#include "tests/support/packed_sheets.h"
#include "tests/support/random_numbers.h"

namespace {

// A user keeps a list that counts cells, circles and files which others change, and sees after each step what
// a plain calculation says.
class RandomPartsLists : public CommandTest {
 protected:
  using Plain = PlainPartsList;
  using Cell = Plain::Cell;
  using Lines = std::vector<std::wstring>;
  using Table = KxDbObjectPointer<KxDbTable>;

  // Count must be above 0; the result runs from 0 to count - 1.
  int random(int count) { return static_cast<int>(engine_() % static_cast<unsigned>(count)); }

  KxDbDatabase& database() const { return *host.documents.current()->database; }
  Journal& journal() const { return database().state().journal; }
  // The number is a place in model space, by the order in which start() draws: circle 0, list 1,
  // file table 2. It is looked up afresh on each call, because reopen() puts another database in
  // place.
  Table open(int number) const {
    return Table(KxDbObjectPointer<KxDbBlockTableRecord>(database().modelSpaceId())->entityIds()[number]);
  }
  Table list() const { return open(1); }
  Table filesTable() const { return open(2); }

  // Leaves states_ alone, so an edit that U should take back has to go through changes() instead.
  void does(const Lines& lines) {
    for (const std::wstring& line : lines) {
      log_ += line + L" | ";
      host.machine.user.does(line);
    }
    host.commandLine.run();
    EXPECT_TRUE(host.machine.faults.all().empty()) << text::toUtf8(shown());
    host.machine.transcript.clear();
  }

  // Whatever steps that makes, the last of them leads to the list as it is now.
  void changes(const Lines& lines) {
    // By now plain_ must already hold the expected result, because it is compared or filed below.
    const std::size_t done = journal().done();
    does(lines);
    // Without a new step there is nothing to take back, so the edit may not have altered the model
    // either.
    if (journal().done() <= done) {
      EXPECT_TRUE(plain_ == states_[done]) << "no step for U";
      return;
    }
    // With 4 steps done before and 6 after, states 0 to 4 stay, what could have been redone is
    // dropped, and 5 and 6 both become plain_.
    states_.resize(done + 1);
    states_.resize(journal().done() + 1, plain_);
  }

  // --- the user's places

  std::wstring pointOf(int row, int column) const {
    // Measures the table as it is drawn now, not the model, so the point is right even when plain_
    // has already changed. Rows go down from the table's position, hence the minus for y, and the
    // halves lead to the middle of the cell.
    const Table table = list();
    KxGePoint3d at = table->position();
    for (int i = 0; i < row; ++i) at.y -= table->rowHeight(i);
    for (int i = 0; i < column; ++i) at.x += table->columnWidth(i);
    return text::format(L"%g,%g", at.x + table->columnWidth(column) / 2, at.y - table->rowHeight(row) / 2);
  }
  // One cell is pressed and released; a larger range is dragged from the middle of its first cell
  // to the middle of its last.
  Lines choosing(const KxCellRange& range) const {
    const std::wstring first = pointOf(range.topRow, range.leftColumn);
    if (range.topRow == range.bottomRow && range.leftColumn == range.rightColumn)
      return {L"!press " + first, L"!release " + first};
    return {L"!drag " + first + L" " + pointOf(range.bottomRow, range.rightColumn)};
  }
  static std::wstring nameOf(const KxCellRange& range) {
    const std::wstring first = cellName(range.topRow, range.leftColumn);
    return first + L":" + cellName(range.bottomRow, range.rightColumn);
  }
  // Spans 1 to mostRows rows and 1 to mostColumns columns, cut off at the edge. In a list of 4
  // rows a range that starts in row 3 has one row, whatever random() adds.
  KxCellRange randomRange(int mostRows, int mostColumns) {
    const int row = random(plain_.rowCount()), column = random(plain_.columnCount());
    return {row, column, std::min(row + random(mostRows), plain_.rowCount() - 1),
            std::min(column + random(mostColumns), plain_.columnCount() - 1)};
  }

  // --- his steps

  void writeCell() {
    // Inside a merged block the contents belong to its first cell, so that one is written wherever
    // the random place falls.
    const KxCellRange range = plain_.blockAt(random(plain_.rowCount()), random(plain_.columnCount()));
    Cell cell;
    // Adding 1 leaves out the kind with value 0.
    cell.kind = static_cast<Cell::Kind>(1 + random(4));
    // Eighths from 0 to 49.875 are exact in binary and fit the six digits of %g, so typing loses
    // nothing.
    cell.number = cell.kind == Cell::Number ? random(400) / 8.0 : 0;
    // A sum names one range and other formulas name two; for numbers and text the loop doesn't
    // run.
    for (int i = cell.kind == Cell::Sum ? 1 : 2; cell.isFormula() && i > 0; --i) {
      Plain::Named named{random(4) == 0, randomRange(3, 3), false, random(5) == 0};
      // The file table has 3 rows and 2 columns, so this range starts in row 0 and stays within
      // them.
      if (named.areOfFiles) named.cells = {0, random(2), random(3), 1};
      // A product takes single cells, so the range shrinks to its first one.
      if (cell.kind == Cell::Product)
        named.cells = {named.cells.topRow, named.cells.leftColumn, named.cells.topRow,
                       named.cells.leftColumn};
      cell.named.push_back(named);
    }
    const std::wstring typed = cell.kind == Cell::Number ? typedNumber(cell.number)
                               : cell.kind == Cell::Text
                                   ? L"Bolt"
                                   : plain_.formulaOf(cell, filesTable()->objectId().number());
    plain_.at(range.topRow, range.leftColumn) = cell;
    // The same contents go in by command or through the cell editor, and both ways have to give
    // the same list.
    if (random(2))
      changes({L"table write " + kListAt + L" " + cellName(range.topRow, range.leftColumn) + L" " + typed});
    else
      changes({L"!dblclick " + pointOf(range.topRow, range.leftColumn), L"!key ctrl+a", L"!type " + typed,
               L"!key ctrl+enter"});
  }

  // A German user types a comma: 12.5 becomes 12,5.
  std::wstring typedNumber(double number) const {
    std::wstring typed = text::format(L"%g", number);
    if (isGerman_) std::replace(typed.begin(), typed.end(), L'.', L',');
    return typed;
  }

  void typeBehind() {
    const int row = random(plain_.rowCount()), column = random(plain_.columnCount());
    Cell& cell = plain_.at(row, column);
    // Text is added once per formula. Writing the cell anew replaces the whole Cell and so clears
    // it.
    if (!cell.isFormula() || !cell.behind.empty()) return;
    cell.behind = random(2) ? L" \u20AC" : L" pcs";
    changes({L"!dblclick " + pointOf(row, column), L"!key end", L"!type " + cell.behind, L"!key ctrl+enter"});
  }

  void showCircle() {
    const KxCellRange range = plain_.blockAt(random(plain_.rowCount()), random(plain_.columnCount()));
    const bool isLength = random(2) == 0;
    // The cell is replaced as a whole, so an old number, formula or text behind it is gone, as
    // after ctrl+a in the editor.
    plain_.at(range.topRow, range.leftColumn) = {
        .kind = isLength ? Cell::Length : Cell::Area, .named = {}, .behind = {}};
    changes({L"!dblclick " + pointOf(range.topRow, range.leftColumn), L"!key ctrl+a", L"!key ctrl+f",
             L"!set 40071 对象", L"!set 40072 对象", L"!click 40082", L"!pick " + edgeOfCircle(),
             isLength ? L"!set 40085 Circumference" : L"!set 40085 Area", L"!click 40075",
             L"!key ctrl+enter"});
  }

  std::wstring edgeOfCircle() const {
    // The centre is 350,60, as start() draws it, so radius 1 gives 351,60. The radius comes from
    // the filed state, which is the circle as drawn even while plain_ is being changed.
    return text::format(L"%g,%g", 350 + states_[journal().done()].radius, 60.0);
  }

  void changeCircle() {
    // From 1 the radius doubles or halves through powers of two and turns back at 32, so the
    // circle stays inside the window that start() zooms to.
    const bool grows = plain_.radius < 2 || (plain_.radius < 30 && random(2));
    // Taken before the radius changes, since the circle is picked at its old edge.
    const std::wstring edge = edgeOfCircle();
    plain_.radius *= grows ? 2 : 0.5;
    changes({L"scale", edge, L"", L"350,60", grows ? L"2" : L"0.5"});
  }

  // What U has taken back could come again then, in other units.
  void changeUnits() {
    if (journal().canRedo()) return;
    plain_.isInFeet = !plain_.isInFeet;
    changes({plain_.isInFeet ? L"lunits 4" : L"lunits 2"});
  }

  void changeLines() {
    const int row = random(plain_.rowCount()), column = random(plain_.columnCount());
    const KxCellRange block = plain_.blockAt(row, column);
    // Kinds 0 to 2 are for rows and 3 to 5 for columns; within each three come inserting before,
    // inserting after and removing. Kind 4 inserts a column behind the block and clicks 65241.
    const int kind = random(6);
    const bool areRows = kind < 3, isRemoval = kind % 3 == 2;
    const Plain::Axis& axis = areRows ? Plain::kRows : Plain::kColumns;
    const int count = areRows ? plain_.rowCount() : plain_.columnCount(), first = block.*axis.first,
              last = block.*axis.last;
    // Removing takes all lines of the block, so it needs at least 4 lines and must leave one.
    // Inserting stops at 6.
    if (isRemoval ? last - first + 1 >= count || count < 4 : count > 5) return;
    if (isRemoval)
      plain_.erase(axis, first, last);
    else
      plain_.insert(axis, kind % 3 == 0 ? first : last + 1, 1);
    constexpr int kCommands[] = {65244, 65245, 65246, 65240, 65241, 65242};
    // The model has its new lines already but the drawn table hasn't, so these points still hit
    // the cell that was chosen.
    Lines lines = choosing({row, column, row, column});
    lines.push_back(L"!rpress " + pointOf(row, column));
    lines.push_back(text::format(L"!click %d", kCommands[kind]));
    lines.push_back(L"!key esc");
    changes(lines);
  }

  void merge() {
    const KxCellRange range = randomRange(3, 3);
    // Blocks that meet the range are taken apart instead of merged. The model drops each of them
    // whole, even where it reaches beyond the range.
    if (plain_.hasBlockIn(range)) {
      std::erase_if(plain_.blocks, [&](const KxCellRange& block) { return Plain::doMeet(block, range); });
      return changes({L"table unmerge " + kListAt + L" " + nameOf(range)});
    }
    if (range.topRow == range.bottomRow && range.leftColumn == range.rightColumn) return;
    Lines lines{L"table merge " + kListAt + L" " + nameOf(range)};
    // The question about lost contents has to be foreseen before plain_.merge() runs, because
    // afterwards the model no longer holds them.
    if (plain_.losesContents(range)) lines.push_back(L"!click yes");
    plain_.merge(range);
    changes(lines);
  }

  void copy() {
    const KxCellRange from = randomRange(3, 2);
    KxCellRange to = from;
    Plain::shift(to, random(plain_.rowCount()) - from.topRow, random(plain_.columnCount()) - from.leftColumn);
    // From row 0, column 1 to row 2, column 0 this gives 2 and -1.
    const int rows = to.topRow - from.topRow, columns = to.leftColumn - from.leftColumn;
    // The target must lie inside the list, and neither range may touch a merged block.
    if (!Plain::isWithin(to, plain_.all()) || plain_.hasBlockIn(from) || plain_.hasBlockIn(to)) return;
    const bool isCut = random(2) == 0;
    Lines lines = choosing(from);
    lines.push_back(isCut ? L"!key ctrl+x" : L"!key ctrl+c");
    lines.push_back(L"!key esc");
    // A cut already empties the cells in the model, so this comes before changes() and the
    // comparison that follows.
    Plain::Cells copied = isCut ? plain_.cut(from) : plain_.copy(from);
    changes(lines);
    compare();

    lines = choosing({to.topRow, to.leftColumn, to.topRow, to.leftColumn});
    lines.push_back(L"!key ctrl+v");
    lines.push_back(L"!key esc");
    // A copied formula names cells moved by the same distance. After a cut, it is the formulas in
    // the list that follow the cells to their new place.
    if (!isCut) Plain::shiftNamed(copied, rows, columns);
    plain_.paste(copied, to.topRow, to.leftColumn);
    if (isCut) plain_.follow(from, rows, columns);
    changes(lines);
  }

  // --- others, and the files that the list shows

  void saveFiles() {
    // The first numbers go into the text file and the second into the workbook, one row for each
    // pair.
    std::string lines, rows;
    for (const auto& [first, second] : files_) {
      lines += text::toUtf8(text::format(L"%g\n", first));
      rows += text::toUtf8(text::format(L"<row><c><v>%g</v></c></row>", second));
    }
    host.machine.files.replace(L"C:\\list.csv", lines);
    pack(host.machine.files, L"C:\\book.xlsx", xlsx(rows));
  }

  void changeFiles() {
    // The model of the list isn't touched: it sees the new number at the next update().
    auto& [first, second] = files_[static_cast<std::size_t>(random(3))];
    (random(2) ? first : second) = random(200) / 4.0;
    saveFiles();
  }

  // What he changes himself goes into the file.
  void writeFile() {
    // Takes in what others wrote first, so that writing doesn't replace numbers the list has never
    // seen.
    update();
    const auto row = static_cast<std::size_t>(random(3));
    const double number = random(300) / (isGerman_ ? 1 : 2.0);  // others write points
    plain_.ofFiles[row][0] = number;
    changes({L"table write " + kFilesAt + text::format(L" A%d ", row + 1) + typedNumber(number)});
    compare();
    // Writing sends the whole column, so numbers of his own from earlier go out too. written_
    // notes those that differ from the file.
    for (std::size_t i = 0; i < files_.size(); ++i) {
      const double own = plain_.ofFiles[i][0];
      if (files_[i].first != own) written_[i] = own;
      files_[i].first = plain_.exchanged[i] = own;
    }
    changes({L"datalinkupdate _w _d", L"List"});
    // files_ already holds the expected numbers but saveFiles() isn't called, so the file read
    // here is what the program itself wrote.
    std::string lines, expected;
    host.machine.files.read(L"C:\\list.csv", lines);
    for (const auto& [first, second] : files_) expected += text::toUtf8(text::format(L"%g\n", first));
    EXPECT_EQ(lines, expected);
  }

  void formatFiles() {
    constexpr int kCurrency = 65219, kDecimal = 65221, kGeneral = 65222;
    // The middles of the cells in a table at 20,80 with columns 40 wide and rows 9 high: the first
    // is 40,75.5. The model stays as it is, since a format may not change what formulas count.
    const std::wstring at = text::format(L"%d,%g", 40 + 40 * random(2), 75.5 - 9 * random(3));
    const int format = std::array{kCurrency, kDecimal, kGeneral}[static_cast<std::size_t>(random(3))];
    changes({L"!press " + at, L"!release " + at, L"!open 65007", text::format(L"!click %d", format),
             L"!key esc"});
  }

  // What he has changed stays, unless others have changed it too.
  void update() {
    bool isAsked = false;
    for (std::size_t row = 0; row < files_.size(); ++row) {
      const auto& [inFile, second] = files_[row];
      // Known is the number last exchanged with the file. If it is 1 and the table has 5, a file
      // that still says 1 leaves the 5; a file that says 7 leads to the question, and yes takes
      // the 7.
      const double own = plain_.ofFiles[row][0], known = std::exchange(plain_.exchanged[row], inFile);
      // U can bring back an older exchanged number while the file keeps what the table wrote.
      // written_ tells such a number from a foreign one; an empty entry equals no number.
      const bool isOwn = own != inFile && own != known,
                 isForeign = inFile != known && written_[row] != inFile;
      isAsked = isAsked || (isOwn && isForeign);
      plain_.ofFiles[row] = {isOwn && !isForeign ? own : inFile, second};
    }
    written_ = {};
    Lines lines{L"datalinkupdate _u _k"};
    if (isAsked) lines.push_back(L"!click yes");
    changes(lines);
  }

  // --- the whole

  void start() {
    isGerman_ = random(3) == 0;
    host.machine.settings.language = isGerman_ ? "de-DE" : "en-US";
    saveFiles();
    plain_.rows.assign(4, std::vector<Cell>(4));
    plain_.ofFiles.assign(3, {0, 0});
    // The order of the first three commands sets the places that open() uses. Both links go to the
    // last table, which is the one for the files.
    does({L"circle 350,60 1", L"table " + kListAt + L" 4 4", L"table " + kFilesAt + L" 3 2",
          L"zoom w -30,-20 400,290", L"table link last A1:A3", L"List", L"C:\\list.csv",
          L"table link last B1:B3", L"Book", L"C:\\book.xlsx"});
    for (std::size_t row = 0; row < files_.size(); ++row) {
      plain_.ofFiles[row] = {files_[row].first, files_[row].second};
      plain_.exchanged.push_back(files_[row].first);
    }
    // What start() did can't be taken back, so a journal with 0 steps done matches states_[0].
    journal().discard();
    states_ = {plain_};
  }

  void reopen() {
    // A new number each time, so no earlier file is replaced.
    const std::wstring name = text::format(L"C:\\list%d.dwg", ++saved_);
    ASSERT_EQ(database().saveAs(name), Kstx::eOk);
    // Kept as text, because the database it comes from is closed before the comparison.
    const std::string before = contentsOf(database());
    ASSERT_EQ(host.documents.closeDocument(host.documents.current()), Kstx::eOk);
    ASSERT_EQ(host.documents.openDocumentFile(name.c_str()), Kstx::eOk);
    does({L"regen"});
    EXPECT_TRUE(contentsOf(database()) == before) << "opening changes nothing";
    written_ = {};
    journal().discard();
    states_ = {plain_};
  }

  void step() {
    constexpr std::pair<int, void (RandomPartsLists::*)()> kKinds[] = {
        {10, &RandomPartsLists::writeCell},  {3, &RandomPartsLists::typeBehind},
        {2, &RandomPartsLists::showCircle},  {2, &RandomPartsLists::changeCircle},
        {1, &RandomPartsLists::changeUnits}, {6, &RandomPartsLists::changeLines},
        {4, &RandomPartsLists::merge},       {5, &RandomPartsLists::copy},
        {2, &RandomPartsLists::changeFiles}, {2, &RandomPartsLists::update},
        {1, &RandomPartsLists::reopen},      {2, &RandomPartsLists::writeFile},
        {2, &RandomPartsLists::formatFiles}};
    // The weights in kKinds add up to 42, and the 12 numbers above are for U and REDO. Whoever
    // changes a weight must change 42 and 54 with it. A 14 passes 10 and 3, leaves 1 and ends at
    // showCircle().
    int kind = random(54);
    if (kind >= 42) {
      const bool goesBack = random(3) > 0;
      if (!(goesBack ? journal().canUndo() : journal().canRedo())) return;
      // Goes through does(), because moving along the journal adds no state.
      does({goesBack ? L"u" : L"redo"});
      ASSERT_LT(journal().done(), states_.size());
      plain_ = states_[journal().done()];
      return;
    }
    const auto* chosen = kKinds;
    while (kind >= chosen->first) kind -= chosen++->first;
    (this->*chosen->second)();
  }

  // As a person reads it, who may count in feet or write commas before decimals.
  static double numberIn(std::wstring shown) {
    constexpr int kFeetAndInches = 4;
    std::replace(shown.begin(), shown.end(), L',', L'.');
    // Cells hold no numbers below 0, so -1 can't pass for a result.
    double number = -1;
    kxdbDisToF(shown.c_str(), kFeetAndInches, &number);
    return number;
  }

  void compare() {
    const Table table = list();
    ASSERT_EQ(table->numRows(), plain_.rowCount());
    ASSERT_EQ(table->numColumns(), plain_.columnCount());
    Plain::forEach(plain_.all(), [&](int row, int column) {
      // After the first wrong cell the others are skipped, which keeps the message short.
      if (HasFailure()) return;
      const Cell& cell = plain_.at(row, column);
      const std::wstring shown(table->textString(row, column).view());
      SCOPED_TRACE(text::toUtf8(cellName(row, column) + L" shows " + shown));
      if (cell.kind == Cell::Empty || cell.kind == Cell::Text) {
        EXPECT_EQ(shown, cell.kind == Cell::Text ? L"Bolt" : L"");
        return;
      }
      EXPECT_TRUE(shown.ends_with(cell.behind));
      const auto wanted = plain_.resultOf(row, column);
      // Without a result the cell shows #### and still keeps the text behind it.
      if (!wanted) {
        EXPECT_EQ(shown, L"####" + cell.behind);
        return;
      }
      const double number = cell.isFormula() ? numberIn(shown.substr(0, shown.size() - cell.behind.size()))
                                             : shownNumber(table->value(row, column)).value_or(-1);
      // Half of the last place shown: a sixteenth of an inch, the eighth decimal, or the fourth
      // when text stands behind. The factor 1.01 and the relative part below leave room for binary
      // rounding.
      const double rounding = shown.find(L'"') != shown.npos ? 1 / 32.0 : cell.behind.empty() ? 5e-9 : 5e-5;
      EXPECT_NEAR(number, *wanted, 1.01 * rounding + std::abs(*wanted) * 1e-9);
    });
  }

  // These points place the tables in start() and later tell the TABLE commands which one is meant,
  // so the tables must stay where they are.
  const std::wstring kListAt = L"20,250", kFilesAt = L"20,80";
  Plain plain_;
  std::vector<Plain> states_;  // by the steps that U can take back
  std::vector<std::pair<double, double>> files_{{1, 10}, {2, 20}, {3, 30}};
  std::array<std::optional<double>, 3> written_;  // from the table into the file, which no undo takes back
  std::wstring log_;
  int saved_ = 0;
  bool isGerman_ = false;
  RandomNumbers engine_;
};

TEST_F(RandomPartsLists, ShowWhatAPlainCalculationSays) {
  start();
  compare();
  for (int i = 0; i < 60 && !HasFailure(); ++i) {
    log_ += L"\n";
    step();
    if (!HasFailure()) compare();
    // The log holds each line sent to the user, so a failed run can be followed from its start.
    if (HasFailure()) ADD_FAILURE() << "in step " << i << ": " << text::toUtf8(log_);
  }
}

}  // namespace
