#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/named_cells.h"
#include "kxdb/cell_names.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/host/links/list_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Lists in which others put rows and columns in, take some out and sort them, while tables have something of
// their own there.
class MovedLinks : public ListTest {
 protected:
  void write(const wchar_t* cell, const wchar_t* text) { type({L"table write", L"last", cell, text}); }

  static std::wstring cells() {
    std::wstring all;
    const auto table = newest<KxDbTable>();
    for (int row = 0; row < table->numRows(); ++row)
      for (int column = 0; column < table->numColumns(); ++column)
        all += std::wstring(table->textString(row, column).view()) +
               (column + 1 < table->numColumns() ? L"," : L"\n");
    return all;
  }
};

TEST_F(MovedLinks, WhatTheTableHasOfItsOwnStaysWithItsPart) {
  struct Own {
    const wchar_t *cell, *text;
  };
  const struct {
    const char* about;
    const wchar_t* linked;  // of five rows and four columns
    std::string before;
    std::vector<Own> own;
    std::string after;
    std::wstring cells;  // none where somebody has to be asked
    std::string written;
  } cases[] = {
      {"groups before the names",
       L"A1:C5",
       "Group,Part,Order\nPipe,DN25,\nPipe,DN40,\nTee,DN25,\n",
       {{L"C3", L"7"}},
       "Group,Part,Order\nPipe,DN25,\nPipe,DN32,\nPipe,DN40,\nTee,DN25,\n",
       L"Group,Part,Order,\nPipe,DN25,,\nPipe,DN32,,\nPipe,DN40,7,\nTee,DN25,,\n",
       "Group,Part,Order\nPipe,DN25,\nPipe,DN32,\nPipe,DN40,7\nTee,DN25,\n"},
      {"numbers before the names",
       L"A1:C5",
       "Pos,Part,Order\n1,DN25,\n2,DN40,\n",
       {{L"C3", L"7"}},
       "Pos,Part,Order\n1,DN25,\n2,DN32,\n3,DN40,\n",
       L"Pos,Part,Order,\n1,DN25,,\n2,DN32,,\n3,DN40,7,\n,,,\n",
       "Pos,Part,Order\n1,DN25,\n2,DN32,\n3,DN40,7\n"},
      {"sizes in equal steps",
       L"A1:C5",
       "Part,Size,Order\nBolt,8,\nBolt,10,\nBolt,12,\n",
       {{L"C3", L"7"}},
       "Part,Size,Order\nBolt,6,\nBolt,8,\nBolt,10,\nBolt,12,\n",
       L"Part,Size,Order,\nBolt,6,,\nBolt,8,,\nBolt,10,7,\nBolt,12,,\n",
       "Part,Size,Order\nBolt,6,\nBolt,8,\nBolt,10,7\nBolt,12,\n"},
      {"beside the list, with a formula",
       L"A1:B5",
       "Part,Price\nDN25,10\nDN40,20\n",
       {{L"C3", L"7"}, {L"D3", L"=B3*C3"}},
       "Part,Price\nDN25,10\nDN32,15\nDN40,30\n",
       L"Part,Price,,\nDN25,10,,\nDN32,15,,\nDN40,30,7,210\n,,,\n",
       {}},
      {"sorted, and a row taken out",
       L"A1:C5",
       "Part,Price,Order\nDN25,10,\nDN32,15,\nDN40,20,\nDN50,30,\n",
       {{L"C4", L"7"}, {L"D5", L"ordered"}},
       "Part,Price,Order\nDN50,30,\nDN40,20,\nDN25,10,\n",
       L"Part,Price,Order,\nDN50,30,,ordered\nDN40,20,7,\nDN25,10,,\n,,,\n",
       "Part,Price,Order\nDN50,30,\nDN40,20,7\nDN25,10,\n"},
      {"sorted by who writes accents behind their letters",
       L"A1:C5",
       "Teil,Wert,Menge\nGr\u00F6\u00DFe,1,\nMasse,2,\nDecke,3,\n",
       {{L"C2", L"7"}},
       "Teil,Wert,Menge\nDecke,3,\nMasse,2,\nGro\u0308\u00DFe,1,\n",
       L"Teil,Wert,Menge,\nDecke,3,,\nMasse,2,,\nGro\u0308\u00DFe,1,7,\n,,,\n",
       "Teil,Wert,Menge\nDecke,3,\nMasse,2,\nGro\u0308\u00DFe,1,7\n"},
      {"a new column",
       L"A1:C5",
       "Part,Order\nDN25,\nDN40,\n",
       {{L"B3", L"7"}},
       "Part,Minimum,Order\nDN25,,\nDN40,2,\n",
       L"Part,Minimum,Order,\nDN25,,,\nDN40,2,7,\n,,,\n,,,\n",
       "Part,Minimum,Order\nDN25,,\nDN40,2,7\n"},
      {"both have added a part",
       L"A1:B5",
       "Part,Order\nDN25,3\n",
       {{L"A3", L"Valve"}, {L"B3", L"99"}},
       "Part,Order\nDN25,3\nTee,12\n",
       L"Part,Order,,\nDN25,3,,\nTee,12,,\nValve,99,,\n,,,\n",
       "Part,Order\nDN25,3\nTee,12\nValve,99\n"},
      {"formulas in each row, and a sum below them",
       L"A1:B5",
       "Part,Price\nDN25,10\nDN40,20\n",
       {{L"C2", L"=B2*2"}, {L"C3", L"=B3*2"}, {L"C4", L"=Sum(C2:C3)"}},
       "Part,Price\nDN25,10\nDN40,20\nDN50,30\n",
       L"Part,Price,,\nDN25,10,20,\nDN40,20,40,\nDN50,30,60,\n,,120,\n",
       {}},
      {"formulas in each row of a list that gets shorter",
       L"A1:B5",
       "Part,Price\nDN25,10\nDN40,20\nDN50,30\n",
       {{L"C2", L"=B2*2"}, {L"C3", L"=B3*2"}, {L"C4", L"=B4*2"}},
       "Part,Price\nDN50,30\nDN25,10\n",
       L"Part,Price,,\nDN50,30,60,\nDN25,10,20,\n,,,\n,,,\n",
       {}},
      {"a running total, and a sum below it",
       L"A1:B5",
       "Part,Price\nDN25,10\nDN40,20\n",
       {{L"C2", L"=B2"}, {L"C3", L"=C2+B3"}, {L"C4", L"=Sum(B2:B3)"}},
       "Part,Price\nDN25,10\nDN32,5\nDN40,20\n",
       L"Part,Price,,\nDN25,10,10,\nDN32,5,15,\nDN40,20,35,\n,,35,\n",
       {}},
      {"a balance that begins above a list, with a sum below it",
       L"A2:B5",
       "DN25,10\nDN40,20\n",
       {{L"C1", L"=100"}, {L"C2", L"=C1+B2"}, {L"C3", L"=C2+B3"}, {L"C4", L"=Sum(B2:B3)"}},
       "DN25,10\nDN32,5\nDN40,20\n",
       L",,100,\nDN25,10,110,\nDN32,5,115,\nDN40,20,135,\n,,35,\n",
       {}},
      {"a formula elsewhere whose part is gone, and one whose part stays",
       L"A1:B5",
       "Part,Price\nDN25,10\nDN40,20\nDN50,30\n",
       {{L"C5", L"=B3*2"}, {L"D5", L"=B4*2"}},
       "Part,Price\nDN25,10\nDN50,30\n",
       L"Part,Price,,\nDN25,10,,\nDN50,30,,\n,,,\n,,####,60\n",
       {}},
      {"a total without a name",
       L"A1:B5",
       "Part,Price\nDN25,10\nDN40,20\nDN50,30\n,60\n",
       {{L"C5", L"=B5*2"}, {L"D5", L"in all"}},
       "Part,Price\nDN40,20\n,20\n",
       L"Part,Price,,\nDN40,20,,\n,20,40,in all\n,,,\n,,,\n",
       {}},
      {"a sum over all parts, and a first one before them",
       L"A1:B4",
       "Part,Price\nDN25,10\nDN40,20\n",
       {{L"D5", L"=Sum(B2:B3)"}},
       "Part,Price\nCap,3\nDN25,10\nDN40,20\n",
       L"Part,Price,,\nCap,3,,\nDN25,10,,\nDN40,20,,\n,,,33\n",
       {}},
      {"a sum over the only part below years",
       L"A1:B4",
       "Part,2026\nDN25,10\n",
       {{L"D5", L"=Sum(B2:B2)"}},
       "Part,2026\nCap,3\nDN25,10\nDN40,20\n",
       L"Part,2026,,\nCap,3,,\nDN25,10,,\nDN40,20,,\n,,,33\n",
       {}},
      {"a sum beside the total of the list",
       L"A1:B5",
       "Part,Price\nDN25,10\nDN40,20\nTotal,30\n",
       {{L"C4", L"=Sum(B2:B3)"}},
       "Part,Price\nDN25,10\nDN40,20\nTee,8\nTotal,38\n",
       L"Part,Price,,\nDN25,10,,\nDN40,20,,\nTee,8,,\nTotal,38,38,\n",
       {}},
      {"a sum that leaves out a part",
       L"A1:B4",
       "Part,Price\nDN25,10\nDN40,20\n",
       {{L"D5", L"=Sum(B3:B3)"}},
       "Part,Price\nDN25,10\nCap,3\nDN40,20\n",
       L"Part,Price,,\nDN25,10,,\nCap,3,,\nDN40,20,,\n,,,20\n",
       {}},
      {"a sum over all columns, and a first one before them",
       L"A1:D2",
       "Part,North,West\nDN25,10,20\n",
       {{L"A5", L"=Sum(B2:C2)"}},
       "Part,South,North,West\nDN25,3,10,20\n",
       L"Part,South,North,West\nDN25,3,10,20\n,,,\n,,,\n33,,,\n",
       {}},
      {"the part is gone",
       L"A1:B5",
       "Part,Price\nDN25,10\nDN40,20\nDN50,30\n",
       {{L"C3", L"7"}},
       "Part,Price\nDN25,10\nDN50,30\n",
       {},
       {}},
      {"another part stands there",
       L"A1:C5",
       "Part,Price,Order\nDN25,10,\nDN40,20,\n",
       {{L"C3", L"7"}},
       "Part,Price,Order\nDN25,10,\nTee,8,\n",
       {},
       {}},
      {"the column isn't shown any more",
       L"A1:B5",
       "Part,Order\nDN25,\nDN40,\n",
       {{L"B3", L"7"}},
       "Part,Minimum,Order\nDN25,,\nDN40,,\n",
       {},
       {}},
  };
  for (const auto& [about, linked, before, own, after, expected, written] : cases) {
    SCOPED_TRACE(about);
    for (const bool isRead : {true, false}) {
      save(before);
      type({L"table 0,0 5 4", L"table link", L"last", linked, isRead ? text::fromUtf8(about).c_str() : L"W",
            L"C:\\p.csv"});
      for (const Own& change : own) write(change.cell, change.text);
      const std::wstring earlier = cells();
      save(after);
      host.machine.user.hasFailed = false;
      const wchar_t* command = isRead ? L"datalinkupdate _u" : L"datalinkupdate _w";
      if (expected.empty())
        type({command, L"last", L"!click no"});
      else
        type({command, L"last"});
      EXPECT_EQ(cells(), expected.empty() ? earlier : expected);
      EXPECT_EQ(saved(), isRead || written.empty() ? after : written);
      EXPECT_EQ(host.machine.user.hasFailed, expected.empty());
      if (expected.empty()) continue;
      drawing.database->state().journal.undo();
      EXPECT_EQ(cells(), earlier);
      drawing.database->state().journal.redo();
      EXPECT_EQ(cells(), expected);
      type({L"datalinkupdate _w", L"last"});
      EXPECT_EQ(saved(), written.empty() ? after : written);
      type({L"erase", L"last", L""});
    }
  }
}

// Nobody can say whether it is corrected or another one.
TEST_F(MovedLinks, WhateverStandsBesideAPartThatOnlyKeepsItsNameIsTold) {
  const struct {
    const char* after;
    bool isTold;
  } cases[] = {{"Ledger,2.57,8.4\nStandard,3 m,14.1\n", true},
               {"Ledger,2.57,8.4\nStandard,2 m,9.7\n", false},
               {"Ledger,3.07,9.9\nStandard,2 m,9.6\n", false},
               {"Ledger,3 m,9.9\nStandard,2 m,9.6\n", false}};  // nothing stands beside it
  save("Ledger,2.57,8.4\nStandard,2 m,9.6\n");
  type({L"table 0,0 2 4", L"table link last A1:C2", L"P", L"C:\\p.csv"});
  write(L"D2", L"452");
  for (const auto& [after, isTold] : cases) {
    save(after);
    host.machine.transcript.clear();
    type({L"datalinkupdate _u", L"last"});
    const bool isSaid =
        shown().find(L"beside \"Standard 2 m\" (D2 of the table) stands beside \"Standard 3 m\"") !=
        std::wstring::npos;
    EXPECT_EQ(isSaid, isTold) << after << text::toUtf8(shown());
    EXPECT_EQ(newest<KxDbTable>()->textString(1, 3), KxString(L"452"));
    drawing.database->state().journal.undo();
  }
}

// The store has put a part in where the linked cells were full.
TEST_F(MovedLinks, CellsThatAreLinkedAgainKeepWhatStandsBesideTheirParts) {
  const struct {
    const char* about;
    const wchar_t* cells;
    bool isSameName;
    std::string after;
    std::wstring expected;          // none where somebody has to be asked
    const wchar_t* last = nullptr;  // typed into the last part's cell
  } cases[] = {
      {"one row more", L"A2:B5", true, "DN25,10\nDN32,15\nDN40,20\nTee,8\n",
       L",,\nDN25,10,1\nDN32,15,\nDN40,20,2\nTee,8,3\n,,6\n"},
      {"the same cells", L"A2:B4", true, "Tee,8\nDN40,20\nDN25,10\n",
       L",,\nTee,8,3\nDN40,20,2\nDN25,10,1\n,,\n,,6\n"},
      {"fewer rows", L"A2:B3", true, "Tee,8\nDN40,20\nDN25,10\n",
       L",,\nTee,8,3\nDN40,20,2\nDN25,10,1\n,,\n,,6\n"},
      {"fewer rows, and the last is used for something else", L"A2:B3", true, "DN25,10\nDN40,20\nTee,8\n",
       L",,\nDN25,10,1\nDN40,20,2\nNotes,8,3\n,,\n,,6\n", L"Notes"},
      {"from the row above on", L"A1:B4", true, "DN25,10\nDN40,20\nTee,8\nCap,3\n",
       L"DN25,10,1\nDN40,20,2\nTee,8,3\nCap,3,\n,,\n,,6\n"},
      {"another name for the same list", L"A2:B5", false, "Cap,3\nDN25,10\nDN40,20\nTee,8\n",
       L",,\nCap,3,\nDN25,10,1\nDN40,20,2\nTee,8,3\n,,6\n"},
      {"a part is gone", L"A2:B4", true, "DN25,10\nTee,8\n", {}},
  };
  for (const auto& [about, again, isSameName, after, expected, last] : cases) {
    SCOPED_TRACE(about);
    save("DN25,10\nDN40,20\nTee,8\n");
    const std::wstring name = text::fromUtf8(about);
    type({L"table 0,0 6 3", L"table link last A2:B4", name.c_str(), L"C:\\p.csv"});
    write(L"C2", L"1");
    write(L"C3", L"2");
    write(L"C4", L"3");
    write(L"C6", L"=Sum(C2:C4)");
    write(L"B3", L"99");  // the file is wanted instead
    if (last) write(L"A4", last);
    const std::wstring earlier = cells();
    save(after);
    if (!isSameName)
      type({L"table link last", again, L"Other", L"C:\\p.csv"});
    else if (expected.empty())
      type({L"table link last", again, name.c_str(), L"!click no"});
    else
      type({L"table link last", again, name.c_str()});
    EXPECT_EQ(cells(), expected.empty() ? earlier : expected);
    EXPECT_TRUE(newest<KxDbTable>()->links()[0].range == *parseCells(again));
    if (expected.empty())
      type({L"datalinkupdate _u", L"last", L"!click yes"});
    else
      type({L"datalinkupdate _u", L"last"});
    EXPECT_EQ(cells(), expected.empty() ? L",,\nDN25,10,1\nTee,8,3\n,,\n,,\n,,4\n" : expected);
    type({L"erase", L"last", L""});
  }
}

// They stay with the rows that they stand beside, and don't hold up what is behind them.
TEST_F(MovedLinks, MergedCellsGoWithTheirRowsAndColumns) {
  const struct {
    const char* about;
    const wchar_t* merged;
    std::vector<std::pair<const wchar_t*, const wchar_t*>> own;
    std::string after;
    std::wstring now, cells;  // none where somebody has to be asked
  } cases[] = {
      {"a group of two, and another part before it",
       L"C2:C3",
       {{L"C2", L"5"}, {L"D3", L"7"}, {L"E4", L"=C2*2"}},
       "Part,Price\nCap,3\nDN25,10\nDN40,20\nTee,8\n",
       L"C3:C4",
       L"Part,Price,,,\nCap,3,,,\nDN25,10,5,,\nDN40,20,,7,\nTee,8,,,10\n,,,,\n"},
      {"a part within the group",
       L"C2:C3",
       {{L"C2", L"Pipes"}, {L"D3", L"7"}},
       "Part,Price\nDN25,10\nDN32,15\nDN40,20\nTee,8\n",
       L"C2:C4",
       L"Part,Price,,,\nDN25,10,Pipes,,\nDN32,15,,,\nDN40,20,,7,\nTee,8,,,\n,,,,\n"},
      {"a note beside all parts",
       L"C2:C6",
       {{L"C2", L"Note"}, {L"D3", L"7"}},
       "Part,Price\nCap,3\nDN40,20\nTee,8\n",
       L"C2:C6",
       L"Part,Price,,,\nCap,3,Note,,\nDN40,20,,7,\nTee,8,,,\n,,,,\n,,,,\n"},
      {"all of a short list",
       L"C2:C4",
       {{L"C2", L"Note"}, {L"D3", L"7"}, {L"C5", L"below"}},
       "Part,Price\nCap,3\nDN25,10\nDN40,20\nTee,8\n",
       L"C2:C5",
       L"Part,Price,,,\nCap,3,Note,,\nDN25,10,,,\nDN40,20,,7,\nTee,8,,,\n,,below,,\n"},
      {"two cells of a row",
       L"C3:D3",
       {{L"C3", L"late"}, {L"E3", L"7"}},
       "Part,Price\nTee,8\nDN40,20\nDN25,10\nCap,3\n",
       L"C3:D3",
       L"Part,Price,,,\nTee,8,,,\nDN40,20,late,,7\nDN25,10,,,\nCap,3,,,\n,,,,\n"},
      {"another part within the group",
       L"C2:C3",
       {{L"C2", L"Pipes"}, {L"D3", L"7"}},
       "Part,Price\nDN25,10\nTee,8\nDN40,20\n",
       {},
       {}},
  };
  for (const auto& [about, merged, own, after, now, expected] : cases) {
    SCOPED_TRACE(about);
    save("Part,Price\nDN25,10\nDN40,20\nTee,8\n");
    type({L"table 0,0 6 5", L"table link last A1:B6", text::fromUtf8(about).c_str(), L"C:\\p.csv",
          L"table merge last", merged});
    for (const auto& [cell, text] : own) write(cell, text);
    const std::wstring earlier = cells();
    const auto state = [&] {
      const KxCellRange block = newest<KxDbTable>()->merges()[0];
      return cellName(block.topRow, block.leftColumn) + L":" + cellName(block.bottomRow, block.rightColumn) +
             L"\n" + cells();
    };
    const bool isAsked = expected.empty();
    const std::wstring before = merged + (L"\n" + earlier),
                       wanted = isAsked ? before : now + L"\n" + expected;
    save(after);
    host.machine.user.hasFailed = false;
    if (isAsked)
      type({L"datalinkupdate _u", L"last", L"!click no"});
    else
      type({L"datalinkupdate _u", L"last"});
    EXPECT_EQ(state(), wanted);
    EXPECT_EQ(host.machine.user.hasFailed, isAsked);
    if (!isAsked) {
      drawing.database->state().journal.undo();
      EXPECT_EQ(state(), before);
      drawing.database->state().journal.redo();
      EXPECT_EQ(state(), wanted);
    }
    type({L"erase", L"last", L""});
  }
}

// What others have written comes into the tables first, and the results of formulas go into the lists after
// it.
TEST_F(MovedLinks, SumsAreWrittenWithTheQuantitiesOfOthers) {
  save("Part,Price,n,Sum\nDN25,10,2,\nTotal,,,\n");
  host.machine.files.replace(L"C:\\all.csv", "All,\n");
  type({L"table 0,100 1 2", L"table link", L"last", L"A1:B1", L"All", L"C:\\all.csv"});
  const std::wstring ofAll = std::to_wstring(newest().number());
  type({L"table 0,0 3 4", L"table link", L"last", L"A1:D3", L"P", L"C:\\p.csv"});
  write(L"D2", L"=B2*C2");
  write(L"D3", L"=Sum(D2:D2)");
  const std::wstring sum = text::format(L"=Table(%%<\\_ObjId %llu>%%).D3", newest().number());
  type({L"table write", L"0,100", L"B1", sum.c_str(), L"datalinkupdate _w", L"_k"});
  EXPECT_EQ(saved(), "Part,Price,n,Sum\nDN25,10,2,20\nTotal,,,20\n");
  save("Part,Price,n,Sum\nDN25,10,5,20\nTotal,,,20\n");
  type({L"datalinkupdate _w", L"_k"});
  EXPECT_EQ(saved(), "Part,Price,n,Sum\nDN25,10,5,50\nTotal,,,50\n");
  std::string all;
  host.machine.files.read(L"C:\\all.csv", all);
  EXPECT_EQ(all, "All,50\n");
}

struct Part {
  std::wstring name, price;
  std::wstring ownPrice, quantity;  // of the table; the quantity stands behind a note beside the list

  bool isUsed() const { return !ownPrice.empty() || !quantity.empty(); }
};

class RandomMoves : public MovedLinks {
 protected:
  static constexpr std::size_t kMostParts = 7;

  std::size_t below(std::size_t count) { return numbers_() % count; }
  std::wstring number() { return std::to_wstring(1 + below(9)); }
  Part newPart() { return {text::format(L"Part %d", ++names_), number(), {}, {}}; }

  static std::string listOf(const std::vector<Part>& parts) {
    std::string list = "Part,Price\n";
    for (const Part& part : parts) list += text::toUtf8(part.name + L"," + part.price + L"\n");
    return list;
  }
  static std::wstring tableOf(const std::vector<Part>& parts) {
    std::wstring table = L"Part,Price,,\n", note = L"Note";
    for (const Part& part : parts)
      table += part.name + L"," + (part.ownPrice.empty() ? part.price : part.ownPrice) + L"," +
               std::exchange(note, {}) + L"," + part.quantity + L"\n";
    for (std::size_t i = parts.size(); i < kMostParts; ++i) table += L",,,\n";
    return table;
  }

  void changeFile() {
    const std::size_t at = below(parts_.size());
    const auto part = parts_.begin() + static_cast<std::ptrdiff_t>(at);
    const std::size_t kind = below(4);
    if (kind == 0 && parts_.size() < kMostParts) {
      parts_.insert(part, newPart());
    } else if (kind == 1 && !part->isUsed() && parts_.size() > 2) {
      parts_.erase(part);
    } else if (kind == 2) {
      const Part moved = *part;
      parts_.erase(part);
      parts_.insert(parts_.begin() + static_cast<std::ptrdiff_t>(below(parts_.size() + 1)), moved);
    } else if (part->ownPrice.empty()) {
      part->price = number();
    }
    save(listOf(parts_));
  }
  // The table shows the parts as they were.
  void changeTable() {
    const std::size_t at = below(shown_.size());
    const bool isPrice = below(2) == 0;
    const std::wstring text = std::to_wstring(100 + below(900));
    write(text::format(L"%s%d", isPrice ? L"B" : L"D", at + 2).c_str(), text.c_str());
    (isPrice ? shown_[at].ownPrice : shown_[at].quantity) = text;
    parts_ = shown_;
  }

  RandomNumbers numbers_;
  std::vector<Part> parts_, shown_;
  int names_ = 0;
};

// Where nobody can say which part is which, nothing changes.
TEST_F(RandomMoves, KeepQuantitiesBesideTheirParts) {
  while (parts_.size() < 4) parts_.push_back(newPart());
  shown_ = parts_;
  save(listOf(parts_));
  type({L"table 0,0 8 4", L"table link", L"last", L"A1:B8", L"P", L"C:\\p.csv", L"table merge last C2:C8",
        L"table write last C2 Note"});
  int done = 0, asked = 0;
  for (int step = 0; step < 25 && !HasFailure(); ++step) {
    SCOPED_TRACE(step);
    for (std::size_t i = below(3); i > 0; --i) changeTable();
    for (std::size_t i = below(3); i > 0; --i) changeFile();
    const std::wstring before = cells();
    ASSERT_EQ(before, tableOf(shown_));
    const bool isWritten = below(3) == 0;
    host.machine.transcript.clear();
    type({isWritten ? L"datalinkupdate _w" : L"datalinkupdate _u", L"last", L"!click no"});
    forgiveWrongAnswers();  // where nothing is asked
    if (shown().find(L"Do you want") != std::wstring::npos) {
      ++asked;
      ASSERT_EQ(cells(), before);
      parts_ = shown_;
      save(listOf(parts_));
      continue;
    }
    ++done;
    if (isWritten)
      for (Part& part : parts_)
        if (!part.ownPrice.empty()) part.price = std::exchange(part.ownPrice, {});
    ASSERT_EQ(cells(), tableOf(parts_)) << text::toUtf8(before);
    ASSERT_EQ(saved(), listOf(parts_));
    shown_ = parts_;
    if (isWritten || cells() == before) continue;
    drawing.database->state().journal.undo();
    ASSERT_EQ(cells(), before);
    drawing.database->state().journal.redo();
  }
  EXPECT_GT(done, asked);
}

}  // namespace
