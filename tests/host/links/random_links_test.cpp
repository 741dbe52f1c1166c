/*
 * Plays random steps on a linked text file and its tables, and keeps a simple model of both to
 * compare with the real ones. The list models the file cell by cell, and each modelled table holds
 * its texts and what it last had in common with the file. Updates and writes first work out from
 * these, and from what was written earlier, which changes are expected and whether a question will
 * come. They then type the command and bring the model to the same state. After each step the
 * tables are compared, and some steps are undone and redone. The file has no part in undo, so its
 * model stays as it is then.
 */
#include <set>

#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/code_page.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

using Grid = std::vector<std::vector<std::wstring>>;

// A text file with a line for each row, whose cells may be quoted without need.
struct PlainList {
  // read() moves on by one character after a separator, so it has to be a single one. The mark is
  // what the text begins with, before the first cell, and may be empty.
  std::wstring separator, codePage, mark;
  Grid cells;  // as they stand in the file

  // Takes off the outer quotes and halves the inner ones: "2"" pipe" becomes 2" pipe. The loop
  // stops before the closing quote, and a cell without an opening quote is returned as it is.
  static std::wstring textOf(const std::wstring& cell) {
    if (!cell.starts_with(L'"')) return cell;
    std::wstring text;
    for (std::size_t i = 1; i + 1 < cell.size(); ++i) {
      text += cell[i];
      if (cell[i] == L'"') ++i;
    }
    return text;
  }
  static std::wstring quoted(const std::wstring& text) {
    std::wstring cell = L"\"";
    for (const wchar_t c : text) cell += c == L'"' ? L"\"\"" : std::wstring(1, c);
    return cell + L"\"";
  }

  std::string bytes() const {
    std::wstring all = mark;
    for (const auto& row : cells)
      for (std::size_t i = 0; i < row.size(); ++i) all += row[i] + (i + 1 < row.size() ? separator : L"\r\n");
    // The result is used without a check, so each text in the list must exist in its code page.
    // The letters that start() pairs with each code page see to that.
    return *text::toCodePage(all, text::toUtf8(codePage).c_str());
  }
  // Splits the file but keeps the quotes of each cell, so that write() can tell whether an
  // untouched cell kept its spelling.
  void read(const std::string& bytes) {
    const std::wstring all = text::fromCodePage(bytes, text::toUtf8(codePage).c_str());
    cells = {{L""}};
    bool isQuoted = false;
    for (std::size_t i = mark.size(); i < all.size(); ++i) {
      std::wstring& cell = cells.back().back();
      // A quote opens only at the start of a cell. In "2"" pipe" the second quote closes, and the
      // third finds a cell that begins and ends with a quote and opens it again. A quote inside a
      // bare cell is plain text.
      if (all[i] == L'"' && (isQuoted || cell.empty())) isQuoted = !isQuoted;
      // The second of two quotes begins what goes on.
      else if (all[i] == L'"' && cell.ends_with(L'"') && cell.starts_with(L'"'))
        isQuoted = true;
      if (!isQuoted && all.substr(i, separator.size()) == separator)
        cells.back().emplace_back();
      else if (!isQuoted && all[i] == L'\n')
        cells.push_back({L""});
      else if (all[i] != L'\r' || isQuoted)
        cell += all[i];
    }
    // The line end of the last row has already begun another row, which is empty. The file must
    // therefore end with a line end, or a real row would be lost here.
    cells.pop_back();
  }
};

// A table that shows the upper left cells of the list, and what it had in common with it last.
struct PlainTable {
  // Both count when tables are compared, since a write can change what is known and leave the
  // texts alone.
  Grid texts, known;

  friend bool operator==(const PlainTable&, const PlainTable&) = default;
};

class RandomLinks : public DocumentTest {
 protected:
  static constexpr std::size_t kRows = 4, kColumns = 3;

  // Gives 0 to count - 1, so count must not be zero.
  std::size_t below(std::size_t count) { return numbers_() % count; }

  std::wstring randomText() {
    static const std::wstring kTexts[] = {L"Bolt", L"Nut M8",   L"steel;zinc", L"a, b", L"1,5",      L"250",
                                          L"007",  L"2\" pipe", L"\"x\"",      L"5 kg", L"10;20;30", L"12"};
    const std::wstring& own = ownLetters_[below(ownLetters_.size())];
    return below(4) == 0 ? own + std::to_wstring(below(9)) : kTexts[below(std::size(kTexts))];
  }
  // By which a row is known.
  std::wstring newName() { return ownLetters_[below(ownLetters_.size())] + std::to_wstring(++names_); }
  std::wstring randomTextFor(std::size_t column) { return column == 0 ? newName() : randomText(); }
  std::wstring spelled(const std::wstring& text) {
    // All three separators force quotes, whichever the list uses, except that 1,5 may stay bare
    // where the comma does not separate. Texts that need no quotes still get them one time in
    // four.
    const bool isSafe =
        text.find_first_of(L"\";,\t") == text.npos || (text == L"1,5" && list_.separator != L",");
    return isSafe && below(4) > 0 ? text : PlainList::quoted(text);
  }

  void start() {
    struct Kind {
      const wchar_t *codePage, *mark;
      const char* session;
      std::vector<std::wstring> letters;
    };
    const Kind kinds[] = {{L"UTF-8", L"", "windows-1252", {L"Größe", L"≤ M6", L"编号"}},
                          {L"UTF-8", L"\xFEFF", "windows-936", {L"Größe", L"≤ M6", L"编号"}},
                          {L"UTF-16LE", L"\xFEFF", "windows-1252", {L"Größe", L"≤ M6", L"编号"}},
                          {L"GB18030", L"", "windows-936", {L"编号", L"Ø", L"5 m²", L"㐂"}},
                          {L"windows-1252", L"", "windows-1252", {L"Größe", L"5 m²", L"Ø"}}};
    const Kind& kind = kinds[below(std::size(kinds))];
    const wchar_t* separators[] = {L",", L";", L"\t"};
    list_ = {separators[below(3)], kind.codePage, kind.mark, {}};
    ownLetters_ = kind.letters;
    host.machine.ansiCodePage = kind.session;
    list_.cells = {{kind.letters[0], L"Price", kind.letters.back()}};  // which stay, and need the code page
    while (list_.cells.size() < kRows) {
      list_.cells.emplace_back();
      for (std::size_t i = 0; i < kColumns; ++i) list_.cells.back().push_back(spelled(randomTextFor(i)));
    }
    save();
    // The bound is drawn anew on each pass. Passes 0 and 1 always run, pass 2 runs half the time
    // and pass 3 never, which makes two or three tables.
    for (std::size_t i = 0; i < 2 + below(2); ++i) {
      // Two to four rows and one to three columns. The second row is needed because editCell()
      // leaves the first one alone. Three rows and two columns give A1:B3.
      const std::size_t rows = 2 + below(kRows - 1), columns = 1 + below(kColumns);
      const std::wstring size = text::format(L"table 0,%d %d %d", 1000 * i, rows, columns),
                         cells = text::format(L"A1:%c%d", static_cast<wchar_t>(L'A' + columns - 1), rows);
      if (i == 0)
        type({size.c_str(), L"table link", L"last", cells.c_str(), L"List", L"C:\\list.csv"});
      else
        type({size.c_str(), L"table link", L"last", cells.c_str(), L"List"});
      // take() fills only the places that exist, so the grid has its size before.
      tables_.push_back({Grid(rows, std::vector<std::wstring>(columns)), {}});
      for (PlainTable& table : tables_) take(table);
    }
    written_.resize(tables_.size());
    compare();
  }

  void save() { host.machine.files.replace(L"C:\\list.csv", list_.bytes()); }

  using Place = std::pair<std::size_t, std::size_t>;

  // What others have changed comes into the tables, and what their users have changed stays.
  void update() {
    // Worked out before the command, while the model still has the state that the program starts
    // from.
    const Changes changes = changesOf(false);
    const bool isWanted = below(2) == 0;
    if (changes.contested.empty() && !changes.areLinesMoved)
      type({L"datalinkupdate _u", L"all"});
    else
      type({L"datalinkupdate _u", L"all", isWanted ? L"!click yes" : L"!click no"});
    // Declining when rows have moved leaves everything as it was, including the record of what was
    // written.
    if (changes.areLinesMoved && !isWanted) return;
    written_.assign(tables_.size(), {});
    for (std::size_t number = 0; number < tables_.size(); ++number) {
      // A copy and not a reference, because take() overwrites both grids in the next line.
      const auto [texts, known] = tables_[number];
      take(tables_[number]);
      for (const auto& [row, column] : changes.ofTables[number]) {
        const bool isContested = changes.contested.contains({row, column});
        if (!isContested || !isWanted) tables_[number].texts[row][column] = texts[row][column];
        // With 12 known, 250 in the table and 007 in the file, yes gives 007 for both grids. No
        // keeps 250 and also the old 12, so the place is still contested the next time.
        if (isContested && !isWanted) tables_[number].known[row][column] = known[row][column];
      }
    }
  }
  void take(PlainTable& table) const {
    for (std::size_t row = 0; row < table.texts.size(); ++row)
      for (std::size_t column = 0; column < table.texts[row].size(); ++column)
        table.texts[row][column] = PlainList::textOf(list_.cells[row][column]);
    table.known = table.texts;
  }

  // Plain numbers such as 250 or 1,5 are no words. A change between two of them does not make a
  // row another one.
  static bool isWord(const std::wstring& text) {
    return std::any_of(text.begin(), text.end(), [](wchar_t c) { return std::isalpha(c) || c > 0x2FFF; }) ||
           text.find_first_of(L"öß²Ø") != text.npos;
  }
  // Somebody else has changed its words, and not to those that the table has.
  bool isOtherRow(std::size_t number, std::size_t row) const {
    const auto& [texts, known] = tables_[number];
    bool isKnown = true, isOwn = true;
    for (std::size_t column = 0; column < texts[row].size(); ++column) {
      const std::wstring inFile = PlainList::textOf(list_.cells[row][column]);
      const auto written = written_[number].find({row, column});
      // What this table wrote itself counts as the earlier text, or its own new name in the file
      // would look like somebody else's row.
      const std::wstring& before = written == written_[number].end() ? known[row][column] : written->second;
      const auto isSame = [&](const std::wstring& text) {
        // Two texts that are both no words pass as the same. With Ø1 and 12 before, Ø1 and 250 is
        // still that row, but Ø2 and 12 is another, unless the table itself has Ø2.
        return isWord(text) || isWord(inFile) ? text == inFile : true;
      };
      isKnown = isKnown && isSame(before);
      isOwn = isOwn && isSame(texts[row][column]);
    }
    return !isKnown && !isOwn;
  }

  struct Changes {
    // The text that each place is to get in the file. Where tables disagree, the first one to name
    // the place wins.
    std::map<Place, std::wstring> texts;
    std::set<Place> contested;
    std::vector<std::set<Place>> ofTables;
    bool areLinesMoved = false;
  };
  // Also those that undo has taken back, when they have to leave the file again.
  Changes changesOf(bool areWritten) const {
    Changes changes;
    changes.ofTables.resize(tables_.size());
    for (std::size_t number = 0; number < tables_.size(); ++number) {
      const PlainTable& table = tables_[number];
      for (std::size_t row = 0; row < table.texts.size(); ++row)
        for (std::size_t column = 0; column < table.texts[row].size(); ++column) {
          const std::wstring &own = table.texts[row][column], &known = table.known[row][column];
          const std::wstring inFile = PlainList::textOf(list_.cells[row][column]);
          const auto written = written_[number].find({row, column});
          const bool isOurs = written != written_[number].end() && written->second == inFile;
          // Say one table writes 250 over 12, and undo returns a second table to 12. There own and
          // known are both 12, but the file still holds the written 250. A write has to put 12
          // back, while an update just takes the 250.
          if (own == inFile || (own == known && !(isOurs && areWritten))) continue;
          if (isOtherRow(number, row)) {  // the change goes with its row
            changes.areLinesMoved = changes.areLinesMoved || own != known;
            continue;
          }
          changes.ofTables[number].insert({row, column});
          const auto [first, isNew] = changes.texts.try_emplace({row, column}, own);
          // Contested means that somebody else changed the file since the table last knew it, or
          // that two tables want different texts. A text that this table wrote itself is no
          // foreign change.
          if ((inFile != known && !isOurs) || first->second != own) changes.contested.insert({row, column});
        }
    }
    return changes;
  }

  // What only one table has changed gets into the file; anything else is asked for.
  void write() {
    // The names are bound by position, so they must follow the order of the fields in Changes.
    const auto [changes, contested, ofTables, areLinesMoved] = changesOf(true);
    const bool isAsked = !contested.empty();
    const bool isWanted = below(2) == 0;
    if (areLinesMoved) return type({L"datalinkupdate _w", L"all"});  // nothing is written
    if (isAsked)
      type({L"datalinkupdate _w", L"all", isWanted ? L"!click yes" : L"!click no"});
    else
      type({L"datalinkupdate _w", L"all"});
    if (isAsked && !isWanted) return;
    // Kept because read() replaces the model with what the program really wrote. Untouched cells
    // must match to the quote, but changed ones only by their text, as the program may choose its
    // own quotes.
    const Grid before = list_.cells;
    std::string bytes;
    host.machine.files.read(L"C:\\list.csv", bytes);
    list_.read(bytes);
    ASSERT_EQ(list_.cells.size(), before.size());
    for (std::size_t row = 0; row < before.size(); ++row) {
      ASSERT_EQ(list_.cells[row].size(), before[row].size()) << text::toUtf8(list_.cells[row][0]);
      for (std::size_t column = 0; column < before[row].size(); ++column) {
        const auto changed = changes.find({row, column});
        if (changed == changes.end())
          ASSERT_EQ(list_.cells[row][column], before[row][column]);
        else
          ASSERT_EQ(PlainList::textOf(list_.cells[row][column]), changed->second);
      }
    }
    for (std::size_t number = 0; number < tables_.size(); ++number) {
      const Grid shown = tables_[number].texts;
      take(tables_[number]);
      // Where a table has just taken another text from the file, its old record no longer holds.
      // This comes before the new changes are recorded for every table, or some of those would be
      // erased again.
      for (std::size_t row = 0; row < shown.size(); ++row)
        for (std::size_t column = 0; column < shown[row].size(); ++column)
          if (shown[row][column] != tables_[number].texts[row][column]) written_[number].erase({row, column});
      for (const auto& [place, text] : changes) written_[number][place] = text;
    }
  }

  void editCell() {
    const std::size_t number = below(tables_.size());
    Grid& texts = tables_[number].texts;
    // The heading row is never edited. Row 1 and column 2 here are cell C2 in the command.
    const std::size_t row = 1 + below(texts.size() - 1), column = below(texts[row].size());
    texts[row][column] = randomTextFor(column);
    type({L"table write", text::format(L"0,%d", 1000 * number).c_str(),
          text::format(L"%c%d", static_cast<wchar_t>(L'A' + column), row + 1).c_str(),
          texts[row][column].c_str()});
  }

  // Looked up on each call, since a step may close the document and open it again.
  Journal& journal() const { return host.documents.current()->database->state().journal; }

  // Relies on the model space holding nothing but these tables, in the order in which they were
  // made. The number goes up before the message, so a failure counts tables from 1, but rows and
  // columns from 0.
  void compare() const {
    std::size_t number = 0;
    for (const KxDbObjectId& id :
         KxDbObjectPointer<KxDbBlockTableRecord>(host.documents.current()->database->modelSpaceId())
             ->entityIds()) {
      const KxDbObjectPointer<KxDbTable> table(id);
      const Grid& texts = tables_[number++].texts;
      for (std::size_t row = 0; row < texts.size(); ++row)
        for (std::size_t column = 0; column < texts[row].size(); ++column)
          ASSERT_EQ(table->textString(static_cast<int>(row), static_cast<int>(column)), texts[row][column])
              << "table " << number << ", row " << row << ", column " << column;
    }
  }

  RandomNumbers numbers_;
  PlainList list_;
  std::vector<std::wstring> ownLetters_;
  // Only goes up, also across undo, so no two rows get the same new name.
  int names_ = 0;
  std::vector<PlainTable> tables_;
  // From each table, into the file. No undo takes that back.
  std::vector<std::map<std::pair<std::size_t, std::size_t>, std::wstring>> written_;
};

TEST_F(RandomLinks, ExchangeWhatAPlainListSays) {
  start();
  for (int step = 0; step < 40 && !HasFailure(); ++step) {
    // The state before the step, which undo has to bring back.
    std::vector<PlainTable> other = tables_;
    const std::size_t kind = below(8);
    SCOPED_TRACE(testing::Message() << "step " << step << " of kind " << kind);
    if (kind < 3) {
      editCell();
    } else if (kind == 3) {
      const std::size_t row = 1 + below(kRows - 1), column = below(kColumns);
      // Somebody else edits the file. The tables do not change until an update, and in the first
      // column the new name makes it another row.
      list_.cells[row][column] = spelled(randomTextFor(column));
      save();
    } else if (kind == 4) {
      update();
    } else if (kind == 5) {
      const std::wstring name = text::format(L"C:\\linked%d.dwg", step);
      ASSERT_EQ(host.documents.current()->database->saveAs(name), Kstx::eOk);
      ASSERT_EQ(host.documents.closeDocument(host.documents.current()), Kstx::eOk);
      ASSERT_EQ(host.documents.openDocumentFile(name.c_str()), Kstx::eOk);
    } else if (kind == 6) {
      // Another session, with another encoding of its own.
      host.machine.ansiCodePage = below(2) ? "windows-936" : "windows-1252";
    } else {
      write();
    }
    compare();
    // A step that left the tables alone has nothing of its own to undo here, and undo would reach
    // into an earlier one.
    if (other == tables_ || below(3) > 0) continue;
    journal().undo();
    // After the swap the other copy holds the undone state, ready for redo. Without a redo, the
    // next steps go on from the older state, while the file keeps what was written.
    std::swap(tables_, other);
    compare();
    if (below(2)) continue;
    journal().redo();
    std::swap(tables_, other);
    compare();
  }
  // A failed assertion leaves only the method it stands in, so the loop checks for failures itself
  // and the session's output is added once at the end.
  if (HasFailure()) ADD_FAILURE() << text::toUtf8(shown());
}

}  // namespace
