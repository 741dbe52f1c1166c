#include "host/kxcore/command_line.h"
#include "host/kxcore/variables.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

using Cells = std::vector<std::vector<std::wstring>>;

// Rows of a table that stand in a job, a line each with tabs between the cells.
class TypedRows : public CommandTest {
 protected:
  enum class By { File, Pipe, Script };
  static constexpr By kAll[] = {By::File, By::Pipe, By::Script};

  // Answers whether all went well.
  bool run(By by, const std::wstring& lines) {
    User& user = host.machine.user;
    user.typist = by == By::Pipe ? Typist::Pipe : Typist::File;
    user.hasFailed = false;
    host.variables.set(L"FILEDIA", short{0});
    std::wstringstream all(by == By::Script ? L"script C:\\rows.scr\n" : lines);
    if (by == By::Script) host.machine.files.replace(L"C:\\rows.scr", text::toUtf8(lines));
    for (std::wstring line; std::getline(all, line);) user.does(line);
    host.commandLine.run();
    user.typist = Typist::Tester;
    return !user.hasFailed;
  }

  static Cells cells() {
    const auto table = newest<KxDbTable>();
    Cells all(static_cast<std::size_t>(table->numRows()));
    for (int row = 0; row < table->numRows(); ++row)
      for (int column = 0; column < table->numColumns(); ++column)
        all[static_cast<std::size_t>(row)].emplace_back(table->textString(row, column).view());
    return all;
  }

  static void lock(int row, int column) {
    newest<KxDbTable>(KxDb::kForWrite)->setCellState(row, column, KxDb::kCellContentLocked);
  }
};

TEST_F(TypedRows, BeginBelowTheFirstCellOfTheOneBefore) {
  const struct {
    const wchar_t* lines;
    Cells cells;
    bool isFine = true;
  } kJobs[] = {
      {L"A1\nBolt\t12\t0.35\nNut\t3\t4\n",
       {{L"Bolt", L"12", L"0.35"}, {L"Nut", L"3", L"4"}, {L"Total", L"", L""}}},
      {L"B1\n12\t0.35\n7\n\t4\n", {{L"", L"12", L"0.35"}, {L"", L"7", L""}, {L"Total", L"", L"4"}}},
      {L"A2\nNut\t3\nTotal\t\t9\nHex nut\t5\n;\t6\n",
       {{L"", L"", L""},
        {L"Nut", L"3", L""},
        {L"Total", L"", L"9"},
        {L"Hex nut", L"5", L""},
        {L";", L"6", L""}}},
      {L"B1\n1\t2\n\n!key tab\n3\n", {{L"", L"1", L"2"}, {L"", L"", L""}, {L"Total", L"", L"3"}}},
      // There Enter has always ended the edit.
      {L"A3\nAll\t5\ncircle 500,0 1\nerase last\n\n",
       {{L"", L"", L""}, {L"", L"", L""}, {L"All", L"5", L""}}},
      {L"B1\n1\t2\t3\n4\t5\n", {{L"", L"4", L"5"}, {L"", L"", L""}, {L"Total", L"", L""}}, false},
  };
  for (const auto& [lines, expected, isFine] : kJobs)
    for (const By by : kAll) {
      type({L"erase all", L"", L"table 10,170 3 3", L"table write last A3 Total"});
      EXPECT_EQ(run(by, std::wstring(L"table edit last ") + lines + L"!key ctrl+enter\n"), isFine)
          << text::toUtf8(lines + shown());
      EXPECT_EQ(cells(), expected) << text::toUtf8(lines);
    }
}

TEST_F(TypedRows, LeaveLockedCellsAndWhatIsBelowThemAlone) {
  for (const By by : kAll) {
    type({L"erase all", L"", L"table 10,170 4 2", L"table write last A4 Total"});
    lock(1, 0);
    EXPECT_FALSE(run(by, L"table edit last A1\nBolt\t12\nNut\t3\nWasher\t4\n!key ctrl+enter\n"));
    EXPECT_EQ(cells(), (Cells{{L"Bolt", L"12"}, {L"", L""}, {L"", L""}, {L"Total", L""}}));
  }
}

TEST_F(TypedRows, StandAmongMergedCells) {
  constexpr const wchar_t* kNone = L"";
  const struct {
    const wchar_t *merged, *lines;
    Cells cells;
    bool isFine = true;
  } kJobs[] = {
      {L"A2:C2",
       L"A1\nBolt\t12\t0.35\nSection\nNut\t3\t4\n",
       {{L"Bolt", L"12", L"0.35"}, {L"Section", kNone, kNone}, {L"Nut", L"3", L"4"}}},
      {L"A2:C2",
       L"B1\n12\t0.35\nSection\n3\t4\n",
       {{kNone, L"12", L"0.35"}, {L"Section", kNone, kNone}, {kNone, L"3", L"4"}}},
      {L"A1:A2",
       L"A1\nGroup\t12\t0.35\n\t13\t0.4\nNut\t3\t4\n",
       {{L"Group", L"12", L"0.35"}, {kNone, L"13", L"0.4"}, {L"Nut", L"3", L"4"}}},
      {L"A1:A2",
       L"A1\nGroup\t12\n!key tab\n5\n",
       {{L"Group", L"12", kNone}, {kNone, kNone, kNone}, {kNone, L"5", kNone}}},
      {L"A1:A2",
       L"B1\n12\t0.35\n3\t4\n",
       {{kNone, L"12", L"0.35"}, {kNone, L"3", L"4"}, {kNone, kNone, kNone}}},
      {L"B2:C3",
       L"A1\nBolt\t12\t0.35\nNut\t3\t4\nWasher\t\t\n\t\t\nRivet\t5\t6\n",
       {{L"Bolt", L"12", L"0.35"}, {L"Washer", kNone, kNone}, {kNone, kNone, kNone}, {L"Rivet", L"5", L"6"}},
       false},
      // Behind the last row Enter ends the edit, also beside a merged cell that reaches it.
      {L"A2:A3",
       L"A1\nAll\t5\nGroup\t1\n\t2\ncircle 500,0 1\nerase last\n\n",
       {{L"All", L"5", kNone}, {L"Group", L"1", kNone}, {kNone, L"2", kNone}}},
      {L"B3:C3",
       L"A3\nAll\t5\nBolt\t12\t0.35\n",
       {{kNone, kNone, kNone}, {kNone, kNone, kNone}, {L"All", L"5", kNone}, {L"Bolt", L"12", L"0.35"}}},
  };
  for (const auto& [merged, lines, expected, isFine] : kJobs)
    for (const By by : kAll) {
      type({L"erase all", L"", L"table 10,170 3 3", text::format(L"table merge last %s", merged).c_str()});
      EXPECT_EQ(run(by, std::wstring(L"table edit last ") + lines + L"!key ctrl+enter\n"), isFine)
          << text::toUtf8(lines + shown());
      type({L"u", L"redo"});
      EXPECT_EQ(cells(), expected) << text::toUtf8(lines);
    }
}

// Against a grid of plain texts.
TEST_F(TypedRows, StandWhereTheyBelong) {
  RandomNumbers random;
  const auto upTo = [&](std::size_t most) { return random() % (most + 1); };
  for (int job = 0; job < 10; ++job) {
    const std::size_t rows = 1 + upTo(4), columns = 2 + upTo(2);
    type({L"erase all", L"", text::format(L"table 10,170 %d %d", rows, columns).c_str()});
    Cells grid(rows, std::vector<std::wstring>(columns));
    const std::size_t first = upTo(columns - 2);
    std::size_t row = upTo(rows - 1);
    std::wstring lines = text::format(L"table edit last %c%d\n", static_cast<wchar_t>(L'A' + first), row + 1);
    bool isFine = true, hasBegun = false;
    for (auto count = 1 + upTo(5); count > 0; --count) {
      // A line without a tab is a row where another one is above it and some are below.
      const std::size_t cells = hasBegun && row + 2 < grid.size() ? 1 + upTo(3) : 2 + upTo(2);
      const bool hasRoom = first + cells <= columns;
      isFine &= hasRoom;
      if (hasRoom && hasBegun && ++row == grid.size()) grid.emplace_back(columns);
      for (std::size_t i = 0; i < cells; ++i) {
        const std::wstring text = cells == 1 || upTo(3) ? std::to_wstring(random() % 1000) : L"";
        lines += (i ? L"\t" : L"") + text;
        if (hasRoom && !text.empty()) grid[row][first + i] = text;
      }
      lines += L"\n";
      hasBegun |= hasRoom;
    }
    const By by = kAll[upTo(2)];
    EXPECT_EQ(run(by, lines + L"!key ctrl+enter\n"), isFine) << text::toUtf8(lines + shown());
    EXPECT_EQ(cells(), grid) << text::toUtf8(lines);
  }
}

}  // namespace
