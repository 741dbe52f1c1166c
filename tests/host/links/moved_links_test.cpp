/*
 * Checks that what a table adds to a linked list, beside it or within it, stays with the right
 * rows when others insert, remove, sort or change rows and columns in the file. The fixed cases
 * save a list, link a table, type values and formulas into it, save the list as others have left
 * it, update, and compare the table as text, also after undo and redo. Where no row can be told
 * for certain, a question has to come, and a write has to fail. RandomMoves does the same in a
 * long run against a model of file and table.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/field_results.h"
#include "host/kxdb/fields/named_cells.h"
#include "kxdb/cell_names.h"
#include "kxdb/data_link.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/host/links/list_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Lists in which others put rows in, take some out and sort them, while tables have something of their own
// there.
class MovedLinks : public ListTest {
 protected:
  // Something typed into the table, either into the linked cells or beside them.
  struct Own {
    const wchar_t *cell, *text;
  };

  void write(const wchar_t* cell, const wchar_t* text) { type({L"table write", L"last", cell, text}); }

  static std::wstring cells() {
    // Commas within a text aren't quoted, so a price of 10,50 EUR looks like two fields in the
    // expected strings. Rows end with a line break, without a comma after the last column.
    std::wstring all;
    const auto table = newest<KxDbTable>();
    for (int row = 0; row < table->numRows(); ++row)
      for (int column = 0; column < table->numColumns(); ++column)
        all += std::wstring(table->textString(row, column).view()) +
               (column + 1 < table->numColumns() ? L"," : L"\n");
    return all;
  }

  static void undo() {
    KxDbDatabase& database = *Host::current().documents.current()->database;
    // The journal is called directly and not by a command, so the formulas are counted anew here,
    // before cells() is read.
    database.state().journal.undo();
    bringFieldsUpToDate(database);
  }
  static void redo() {
    KxDbDatabase& database = *Host::current().documents.current()->database;
    database.state().journal.redo();
    bringFieldsUpToDate(database);
  }

  // Answers whether something was asked.
  bool update(const wchar_t* answer) {
    host.machine.transcript.clear();
    type({L"datalinkupdate _u", L"last", answer});
    forgiveWrongAnswers();
    return shown().find(L"Do you want") != std::wstring::npos;
  }
};

// Rows are to be found by what they say, not by where they stand. Pipe and DN25 each occur twice,
// so the 7 has to follow Pipe and DN40 together. With equal names 2,Bolt,6 is found again as
// 3,Bolt,6 by its price. When sizes 8, 10, 12 get a 6 in front, the 7 of Bolt 10 goes from row 3
// to row 4, although row 3 still has a Bolt.
TEST_F(MovedLinks, WhatTheTableHasOfItsOwnStaysWithItsPart) {
  // Formulas move too: beside DN40, now in row 4, 7 doubled gives 14. A sum below the parts goes
  // down from C4 to C5 when a part is added and still counts 20 and 40 as 60; the new row gets no
  // formula. The total without a name keeps what stands beside it, so its 20 doubled is 40.
  const struct {
    const char* about;
    const wchar_t* linked;  // of five rows and four columns
    std::string before;
    std::vector<Own> own;
    std::string after;
    std::wstring cells;
    // The list after a write. Empty where the table has nothing to add, so that the file has to
    // stay as the others saved it.
    std::string written;
  } cases[] = {
      {"groups before the names",
       L"A1:C5",
       "Group,Part,Order\nPipe,DN25,\nPipe,DN40,\nTee,DN25,\n",
       {{L"C3", L"7"}},
       "Group,Part,Order\nPipe,DN25,\nPipe,DN32,\nPipe,DN40,\nTee,DN25,\n",
       L"Group,Part,Order,\nPipe,DN25,,\nPipe,DN32,,\nPipe,DN40,7,\nTee,DN25,,\n",
       "Group,Part,Order\nPipe,DN25,\nPipe,DN32,\nPipe,DN40,7\nTee,DN25,\n"},
      {"numbers before the same names",
       L"A1:C5",
       "Pos,Part,Price\n1,Bolt,5\n2,Bolt,6\n",
       {{L"D3", L"7"}},
       "Pos,Part,Price\n1,Bolt,5\n2,Bolt,4\n3,Bolt,6\n",
       L"Pos,Part,Price,\n1,Bolt,5,\n2,Bolt,4,\n3,Bolt,6,7\n,,,\n",
       {}},
      {"sizes in equal steps",
       L"A1:C5",
       "Part,Size,Order\nBolt,8,\nBolt,10,\nBolt,12,\n",
       {{L"C3", L"7"}},
       "Part,Size,Order\nBolt,6,\nBolt,8,\nBolt,10,\nBolt,12,\n",
       L"Part,Size,Order,\nBolt,6,,\nBolt,8,,\nBolt,10,7,\nBolt,12,,\n",
       "Part,Size,Order\nBolt,6,\nBolt,8,\nBolt,10,7\nBolt,12,\n"},
      {"beside the list, with a formula",
       L"A1:B5",
       "Part,Price\nDN25,\"10,50 EUR\"\nDN40,\"20,50 EUR\"\n",
       {{L"C3", L"7"}, {L"D3", L"=C3*2"}},
       "Part,Price\nDN25,\"10,50 EUR\"\nDN32,\"15,50 EUR\"\nDN40,\"30,50 EUR\"\n",
       L"Part,Price,,\nDN25,10,50 EUR,,\nDN32,15,50 EUR,,\nDN40,30,50 EUR,7,14\n,,,\n",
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
      {"articles of mere numbers above their total, sorted and with other prices",
       L"A1:C5",
       "Article,Price,Order\n1003,10,\n1001,20,\n1002,30,\n,60,\n",
       {{L"C2", L"7"}, {L"D3", L"ordered"}},
       "Article,Price,Order\n1001,21,\n1002,31,\n1003,11,\n,63,\n",
       L"Article,Price,Order,\n1001,21,,ordered\n1002,31,,\n1003,11,7,\n,63,,\n",
       "Article,Price,Order\n1001,21,\n1002,31,\n1003,11,7\n,63,\n"},
      {"both have added a part",
       L"A1:B5",
       "Part,Order\nDN25,3\n",
       {{L"A3", L"Valve"}, {L"B3", L"99"}},
       "Part,Order\nDN25,3\nTee,12\n",
       L"Part,Order,,\nDN25,3,,\nTee,12,,\nValve,99,,\n,,,\n",
       "Part,Order\nDN25,3\nTee,12\nValve,99\n"},
      {"both have added the same part",
       L"A1:B5",
       "Part,Order\nDN25,3\n",
       {{L"A3", L"Valve"}},
       "Part,Order\nDN25,3\nTee,12\nValve,99\n",
       L"Part,Order,,\nDN25,3,,\nTee,12,,\nValve,99,,\n,,,\n",
       {}},
      {"formulas in each row, and a sum below them",
       L"A1:B5",
       "Part,Price\nDN25,10\nDN40,20\n",
       {{L"C2", L"=B2*2"}, {L"C3", L"=B3*2"}, {L"C4", L"=Sum(C2:C3)"}},
       "Part,Price\nDN25,10\nDN40,20\nDN50,30\n",
       L"Part,Price,,\nDN25,10,20,\nDN40,20,40,\nDN50,30,,\n,,60,\n",
       {}},
      {"a total without a name",
       L"A1:B5",
       "Part,Price\nDN25,10\nDN40,20\nDN50,30\n,60\n",
       {{L"C5", L"=B5*2"}, {L"D5", L"in all"}},
       "Part,Price\nDN40,20\n,20\n",
       L"Part,Price,,\nDN40,20,,\n,20,40,in all\n,,,\n,,,\n",
       {}},
      {"a sum of a single part",
       L"A1:B4",
       "Part,Price\nDN25,10\nDN40,20\n",
       {{L"D5", L"=Sum(B3:B3)"}},
       "Part,Price\nDN25,10\nCap,3\nDN40,20\n",
       L"Part,Price,,\nDN25,10,,\nCap,3,,\nDN40,20,,\n,,,20\n",
       {}},
  };
  for (const auto& [about, linked, before, own, after, expected, written] : cases) {
    SCOPED_TRACE(about);
    // First an update alone, then a write without one, which has to take in the rows of the others
    // before it puts its own values into the file.
    for (const bool isRead : {true, false}) {
      save(before);
      type({L"table 0,0 5 4", L"table link", L"last", linked, isRead ? text::fromUtf8(about).c_str() : L"W",
            L"C:\\p.csv"});
      for (const Own& change : own) write(change.cell, change.text);
      const std::wstring earlier = cells();
      save(after);
      host.machine.user.hasFailed = false;
      type({isRead ? L"datalinkupdate _u" : L"datalinkupdate _w", L"last"});
      EXPECT_EQ(cells(), expected);
      EXPECT_EQ(saved(), isRead || written.empty() ? after : written);
      EXPECT_FALSE(host.machine.user.hasFailed);
      // One undo takes back the whole update, with moved values and formulas.
      undo();
      EXPECT_EQ(cells(), earlier);
      redo();
      EXPECT_EQ(cells(), expected);
      // After a write this is the second one, and must change nothing more.
      type({L"datalinkupdate _w", L"last"});
      EXPECT_EQ(saved(), written.empty() ? after : written);
      type({L"erase", L"last", L""});
    }
  }
}

// A column that is put in or taken out changes how many there are. The ranges leave headings out, or the last
// columns of the list.
TEST_F(MovedLinks, ColumnsMoveOnlyWhereTheListHasMoreOrFewer) {
  // With as many columns as before nothing is asked, even where 12 is gone from column B and still
  // stands in the next one. With a column more, Lav;2 has become Lav;5;2: the 2 stands in C now,
  // which has to be asked, and after that B counts 5 and 1 as 6. A column added at the end leaves
  // 3,40 and 0,50 in B, if only as 3,4 and 0,5, so that is clear too.
  const struct {
    const wchar_t* range;
    std::string before, after;
    const wchar_t *asked, *sum;  // of column B; none asked where all is clear
  } cases[] = {
      {L"A2:B3", "Teil;Soll;Ist\nBolzen;12;12\nMutter;4;4\n", "Teil;Soll;Ist\nBolzen;14;12\nMutter;4;4\n",
       nullptr, L"18"},
      {L"A2:C4", "Part,Qty,Min,Price\nBolt,1,4,7\nNut,7,3,2\nPin,6,5,1\n",
       "Part,Qty,Min,Price\nBolt,2,1,7\nNut,7,3,2\nPin,6,5,1\n", nullptr, L"15"},
      {L"A1:B2", "Lav\t3\nSalvia\t4\n", "Lav\t\nSalvia\t4\n", nullptr, L"4"},
      {L"A1:B2", "Lav,3\nSalvia,4\n", "Lav,\nSalvia,\n", nullptr, L"0"},
      {L"A1:B2", "Lav,3,,1\nSalvia,4,,1\n", "Lav,2,3,1\nSalvia,4,,1\n", nullptr, L"6"},
      {L"A1:B2", "Lav;3,40\nSalvia;0,50\n", "Lav;3,4;new\nSalvia;0,5;\n", nullptr, L"3,9"},
      {L"A1:B2", "Lav;2\nSalvia;1\n", "Lav;5;2\nSalvia;1;1\n", L"2 isn't in column B any more.", L"6"},
      {L"A1:B2", "Lav;2\nSalvia;1\n", "Lav;5;2;new\nSalvia;1;1;\n", L"2 isn't in column B any more.", L"6"},
      {L"A1:C2", "Plant,2025,2026,2027\nLav,10,3,4\n", "Plant,2026,2027\nLav,3,4\n",
       L"It has 3 columns in place of 4, and 2025 isn't in column B any more.", L"2029"},
      {L"A1:B2", "Lav,3,,1\nSalvia,4,,1\n", "Lav,,3,,1\nSalvia,,4,,1\n", L"3 isn't in column B any more.",
       L"0"},
  };
  int number = 0;
  for (const auto& [range, before, after, asked, sum] : cases) {
    SCOPED_TRACE(before);
    // The range goes behind the path and a sheet name, as in C:\p.csv!Any!A2:B3, so the table
    // shows only that part of the file.
    const std::wstring name = text::format(L"List %d", ++number),
                       file = L"C:\\p.csv!Any!" + std::wstring(range);
    save(before);
    // B4 stands below the linked cells and adds up column B, so one number shows which column of
    // the file has come to stand there.
    type({L"table 0,0 4 3", L"table link last A1:C3", name.c_str(), file.c_str(),
          L"table write last B4 =Sum(B1:B3)"});
    const std::wstring earlier = cells();
    save(after);
    EXPECT_EQ(update(asked ? L"!click no" : L""), asked != nullptr) << text::toUtf8(shown());
    if (asked) {
      EXPECT_NE(shown().find(asked), std::wstring::npos) << text::toUtf8(shown());
      EXPECT_EQ(cells(), earlier);
      // Drawings that don't know the number of columns yet aren't held up.
      const KxDbObjectId id = newest<KxDbTable>()->getDataLink(0, 0);
      KxDbLinkedFile known = KxDbObjectPointer<KxDbDataLink>(id)->lastFile();
      // With 0 there is no former number of columns to compare with. The update then asks nothing,
      // tells that columns may have moved, and takes the file as it is, so the sum below is that
      // of the new column.
      known.columns = 0;
      KxDbObjectPointer<KxDbDataLink>(id, KxDb::kForWrite)->setLastFile(known);
      EXPECT_FALSE(update(L""));
      EXPECT_NE(shown().find(L"Columns may have moved"), std::wstring::npos) << text::toUtf8(shown());
    }
    EXPECT_EQ(newest<KxDbTable>()->textString(3, 1), sum);
    // The update before must have noted the new number of columns, so the same file tells nothing
    // more.
    EXPECT_FALSE(update(L""));
    EXPECT_EQ(shown().find(L"Columns may have moved"), std::wstring::npos);
    type({L"erase last", L""});
  }
}

// Each question names its row. No leaves all as it is, and nobody is asked when he only writes: that fails.
TEST_F(MovedLinks, WhereNobodyCanKnowTheUserIsAsked) {
  // Against plants, replaced has Acer where Salvia was, longer has Acer before both, and widened
  // has a column between name and price. moreYears has a column before the one that years has.
  const std::string plants = "Plant,Price\nLav,3\nSalvia,4\n", replaced = "Plant,Price\nLav,3\nAcer,50\n",
                    longer = "Plant,Price\nAcer,50\nLav,3\nSalvia,4\n",
                    widened = "Plant,Pot,Price\nLav,9,3\nSalvia,8,4\n", years = "Plant,2026\nLav,3\n",
                    moreYears = "Plant,2025,2026\nLav,10,3\n";
  // In the first case 100 and =B2*C2 follow Lav to row 3 and give 300, =B3*20 follows Salvia and
  // gives 80, and the sum of all rows counts 50, 3 and 4 as 57. Nothing is lost, so nothing is
  // asked. In the third, Salvia is gone, but only =B3*2 stood beside it, which counts its own row
  // and serves Acer as well: 100.
  const struct {
    // Questions come for a value beside a row that is gone, for a formula elsewhere that counts
    // it, and for a changed cell within it. Sum(B2:B3) covers only a part of the list and is asked
    // about when a row comes in before it, and so is a formula that counts a cell of the row
    // above. With nothing typed at all, as in the last case, even a moved column is taken without
    // a question.
    std::vector<Own> own;  // beside A1:B6, in a table of seven rows and four columns
    std::string after;
    const wchar_t* asked;  // none where all is clear
    // After Yes the values beside the list are kept. The 2 of the lost Salvia goes to the first
    // empty row, and 100 beside an empty row goes on to the next one when Acer fills its place.
    // The note in C6 stays with the new part there, as row 6 is the last linked one. A price typed
    // into the list, like the 9 in B3, gives way to the file's 50.
    std::wstring cells;    // after Yes
    // Cases about columns, equal names or mere numbers bring a list of their own, and the others
    // use this one.
    std::string before = "Plant,Price\nLav,3\nSalvia,4\n";
  } cases[] = {
      {{{L"C2", L"100"}, {L"D2", L"=B2*C2"}, {L"D7", L"=B3*20"}, {L"C7", L"=Sum(B2:B6)"}},
       longer,
       nullptr,
       L"Plant,Price,,\nAcer,50,,\nLav,3,100,300\nSalvia,4,,\n,,,\n,,,\n,,57,80\n"},
      {{{L"C2", L"100"}, {L"D2", L"=B2*C2"}, {L"D7", L"=B3*20"}, {L"C7", L"=Sum(B2:B6)"}},
       "Plant,Price\nSalvia,5\nLav,6\n",
       nullptr,
       L"Plant,Price,,\nSalvia,5,,\nLav,6,100,600\n,,,\n,,,\n,,,\n,,11,100\n"},
      {{{L"C2", L"100"}, {L"D3", L"=B3*2"}, {L"C7", L"=Sum(B2:B6)"}},
       replaced,
       nullptr,
       L"Plant,Price,,\nLav,3,100,\nAcer,50,,100\n,,,\n,,,\n,,,\n,,53,\n"},
      {{{L"C3", L"100"}},
       replaced,
       L"A3: Acer in place of Salvia.",
       L"Plant,Price,,\nLav,3,,\nAcer,50,100,\n,,,\n,,,\n,,,\n,,,\n"},
      {{{L"D7", L"=B3*20"}},
       replaced,
       L"A3: Acer in place of Salvia.",
       L"Plant,Price,,\nLav,3,,\nAcer,50,,\n,,,\n,,,\n,,,\n,,,1000\n"},
      {{{L"B3", L"9"}},
       replaced,
       L"A3: Acer in place of Salvia.",
       L"Plant,Price,,\nLav,3,,\nAcer,50,,\n,,,\n,,,\n,,,\n,,,\n"},
      {{{L"C7", L"=Sum(B2:B3)"}},
       longer,
       L"A formula counts B2:B3, and may have to count other rows.",
       L"Plant,Price,,\nAcer,50,,\nLav,3,,\nSalvia,4,,\n,,,\n,,,\n,,53,\n"},
      {{{L"C7", L"=Sum(B2:B6)"}},
       widened,
       L"A1: Plant Pot in place of Plant Price.",
       L"Plant,Pot,,\nLav,9,,\nSalvia,8,,\n,,,\n,,,\n,,,\n,,17,\n"},
      {{{L"C2", L"=B2"}, {L"C3", L"=C2+B3"}},
       longer,
       L"C3 counts C2 of another row.",
       L"Plant,Price,,\nAcer,50,,\nLav,3,3,\nSalvia,4,7,\n,,,\n,,,\n,,,\n"},
      {{{L"C2", L"1"}, {L"C3", L"2"}, {L"C4", L"3"}},
       "Plant,Price\nLav,3\nAcer,50\n",
       L"A3: an empty row in place of Salvia.",
       L"Plant,Price,,\nLav,3,1,\nAcer,50,3,\n,,2,\n,,,\n,,,\n,,,\n",
       "Plant,Price\nLav,3\nSalvia,4\nAcer,50\n"},
      {{{L"C4", L"100"}},
       plants + "Acer,50\n",
       L"A4: Acer in place of an empty row.",
       L"Plant,Price,,\nLav,3,,\nSalvia,4,,\nAcer,50,,\n,,100,\n,,,\n,,,\n"},
      {{{L"C6", L"note"}},
       plants + "a,1\nb,2\nc,3\n",
       L"A6: c in place of an empty row.",
       L"Plant,Price,,\nLav,3,,\nSalvia,4,,\na,1,,\nb,2,,\nc,3,note,\n,,,\n"},
      {{{L"C2", L"5"}},
       "Plant,Price\nLav,6\nLav,4\n",
       L"A2: Lav 6 in place of Lav 3.",
       L"Plant,Price,,\nLav,6,5,\nLav,4,,\n,,,\n,,,\n,,,\n,,,\n",
       "Plant,Price\nLav,3\nLav,4\n"},
      {{{L"C2", L"5"}},
       "Article,Price\n1002,6\n1003,4\n",
       L"A2: 1003 4 in place of 1001 3.",
       L"Article,Price,,\n1002,6,,\n1003,4,5,\n,,,\n,,,\n,,,\n,,,\n",
       "Article,Price\n1001,3\n1002,4\n"},
      {{{L"C7", L"=Sum(B2:B6)"}},
       moreYears,
       L"It has 3 columns in place of 2, and 2026 isn't in column B any more.",
       L"Plant,2025,,\nLav,10,,\n,,,\n,,,\n,,,\n,,,\n,,10,\n",
       years},
      {{{L"C7", L"=Sum(B1:B6)"}},
       "Lav,10,3\nSalvia,5,4\n",
       L"3 isn't in column B any more.",
       L"Lav,10,,\nSalvia,5,,\n,,,\n,,,\n,,,\n,,,\n,,15,\n",
       "Lav,3\nSalvia,4\n"},
      {{{L"C7", L"=Sum(B2:B6)"}},
       "2026\n4\n",
       L"It has 1 columns in place of 2, and 2025 isn't in column A any more.",
       L"2026,,,\n4,,,\n,,,\n,,,\n,,,\n,,,\n,,0,\n",
       "2025,2026\n3,4\n"},
      {{{L"C7", L"=Sum(B2:B6)"}},
       "2025\n3\n",
       L"2026 isn't in column B any more.",
       L"2025,,,\n3,,,\n,,,\n,,,\n,,,\n,,,\n,,0,\n",
       "2025,2026\n3,4\n"},
      {{{L"C7", L"=Sum(B1:B6)"}},
       "Lav,5,12\nSalvia,4\n",
       nullptr,
       L"Lav,5,,\nSalvia,4,,\n,,,\n,,,\n,,,\n,,,\n,,9,\n",
       "Lav,3\nSalvia,4\n"},
      {{{L"C7", L"=Sum(B2:B6)"}},
       "2026,2027\n3,8\n0,0\n",
       nullptr,
       L"2026,2027,,\n3,8,,\n0,0,,\n,,,\n,,,\n,,,\n,,8,\n",
       "2025,2026\n5,3\n0,0\n"},
      {{{L"C7", L"=Sum(B1:B6)"}},
       "2,1\n7,3\n",
       nullptr,
       L"2,1,,\n7,3,,\n,,,\n,,,\n,,,\n,,,\n,,4,\n",
       "1,4\n7,3\n"},
      {{}, moreYears, nullptr, L"Plant,2025,,\nLav,10,,\n,,,\n,,,\n,,,\n,,,\n,,,\n", years},
  };
  int number = 0;
  for (const auto& [own, after, asked, expected, before] : cases) {
    const std::wstring name = text::format(L"List %d", ++number);
    SCOPED_TRACE(name);
    save(before);
    type({L"table 0,0 7 4", L"table link last A1:B6", name.c_str(), L"C:\\p.csv"});
    for (const Own& change : own) write(change.cell, change.text);
    const std::wstring earlier = cells();
    save(after);
    host.machine.user.hasFailed = false;
    if (asked) {
      // A write can't ask, so it has to fail, tell the same thing as the question, and leave the
      // file alone.
      type({L"datalinkupdate _w last"});
      // exchange reads the failure and clears it, so that the next check sees only what comes
      // after.
      EXPECT_TRUE(std::exchange(host.machine.user.hasFailed, false));
      EXPECT_NE(shown().find(asked), std::wstring::npos) << text::toUtf8(shown());
      EXPECT_EQ(saved(), after);
      EXPECT_TRUE(update(L"!click no"));
      EXPECT_NE(shown().find(asked), std::wstring::npos) << text::toUtf8(shown());
      // No counts as a failure as well. The table stays as it was and the question stays open,
      // which the Yes below needs.
      EXPECT_TRUE(std::exchange(host.machine.user.hasFailed, false));
      EXPECT_EQ(cells(), earlier);
      type({L"datalinkupdate _u last", L"!click yes"});
    } else {
      type({L"datalinkupdate _u last"});
    }
    EXPECT_EQ(cells(), expected);
    undo();
    EXPECT_EQ(cells(), earlier);
    redo();
    type({L"datalinkupdate _u last"});
    EXPECT_EQ(cells(), expected) << "nothing is asked twice";
    // More than one comma in the first line means at least three columns, of which A1:B6 shows
    // two. The update is expected to report a failure for that even though the cells are right.
    // Earlier failures have been cleared by now, so none of them is counted here.
    const bool isWider = std::count(after.begin(), after.begin() + after.find('\n'), ',') > 1;
    EXPECT_EQ(host.machine.user.hasFailed, isWider) << "the last column isn't shown any more";
    type({L"erase", L"last", L""});
  }
}

// Clamp comes between two rows that both have a formula beside them. The formulas go with Ledger
// and Brace, so Brace still gives 20, now in row 4. A3 is named as a new row with nothing beside
// it in the first update, and not again in the second, which reads the same file.
TEST_F(MovedLinks, NewRowsWithNothingBesideThemAreTold) {
  save("Part,Pieces\nLedger,1\nBrace,2\n");
  type({L"table 0,0 6 3", L"table link last A1:B5", L"P", L"C:\\p.csv"});
  write(L"C2", L"=B2*10");
  write(L"C3", L"=B3*10");
  save("Part,Pieces\nLedger,1\nClamp,16\nBrace,2\n");
  for (const bool isNew : {true, false}) {
    host.machine.transcript.clear();
    type({L"datalinkupdate _u", L"last"});
    EXPECT_EQ(shown().find(L"have nothing beside them: A3.") != std::wstring::npos, isNew)
        << text::toUtf8(shown());
  }
  EXPECT_EQ(cells(), L"Part,Pieces,\nLedger,1,10\nClamp,16,\nBrace,2,20\n,,\n,,\n");
}

// The store has put a part in where the linked cells were full, say.
TEST_F(MovedLinks, CellsThatAreLinkedAgainAreUpdated) {
  // Linking again has to find the parts just as an update does. With one row more, DN32 gets row
  // 3, and DN40 goes to row 4 together with its typed price 99 and its 2. The sum in C6 is 6 in
  // each case, wherever 1, 2 and 3 end up, so a value that got lost would show there.
  const struct {
    const char* about;
    const wchar_t* cells;
    // With the same name the table's link is taken up again. Another name makes a new link to the
    // same file, and the parts have to be found all the same.
    bool isSameName;
    std::string after;
    // With the same cells the table shows just the list, and 99 gives way to 20. With fewer rows,
    // row 4 still shows DN25 with its 1, though the link ends at row 3. The 2 of a part that is
    // gone is kept in the empty row 4.
    std::wstring expected;
    bool isAsked = false;
    // One more cell to write. The total in B5 stands where Cap has to go once row 5 is linked too,
    // so it would be lost, and the user is asked.
    Own last = {};
  } cases[] = {
      {"one row more", L"A2:B5", true, "DN25,10\nDN32,15\nDN40,20\nTee,8\n",
       L",,\nDN25,10,1\nDN32,15,\nDN40,99,2\nTee,8,3\n,,6\n"},
      {"the same cells show just the list", L"A2:B4", true, "Tee,8\nDN40,20\nDN25,10\n",
       L",,\nTee,8,3\nDN40,20,2\nDN25,10,1\n,,\n,,6\n"},
      {"fewer rows", L"A2:B3", true, "Tee,8\nDN40,20\nDN25,10\n",
       L",,\nTee,8,3\nDN40,99,2\nDN25,10,1\n,,\n,,6\n"},
      {"from the row above on", L"A1:B4", true, "DN25,10\nDN40,20\nTee,8\nCap,3\n",
       L"DN25,10,1\nDN40,99,2\nTee,8,3\nCap,3,\n,,\n,,6\n"},
      {"another name for the list", L"A2:B5", false, "Cap,3\nDN25,10\nDN40,20\nTee,8\n",
       L",,\nCap,3,\nDN25,10,1\nDN40,99,2\nTee,8,3\n,,6\n"},
      {"a part is gone", L"A2:B5", true, "DN25,10\nTee,8\n", L",,\nDN25,10,1\nTee,8,3\n,,2\n,,\n,,6\n", true},
      {"a total in the next row",
       L"A2:B5",
       true,
       "DN25,10\nDN40,20\nTee,8\nCap,3\n",
       L",,\nDN25,10,1\nDN40,99,2\nTee,8,3\nCap,3,\n,,6\n",
       true,
       {L"B5", L"=Sum(B2:B4)"}},
  };
  for (const auto& [about, again, isSameName, after, expected, isAsked, last] : cases) {
    SCOPED_TRACE(about);
    save("DN25,10\nDN40,20\nTee,8\n");
    const std::wstring name = text::fromUtf8(about), other = isSameName ? name : L"Other";
    type({L"table 0,0 6 3", L"table link last A2:B4", name.c_str(), L"C:\\p.csv"});
    for (const Own& own :
         {Own{L"C2", L"1"}, {L"C3", L"2"}, {L"C4", L"3"}, {L"C6", L"=Sum(C1:C5)"}, {L"B3", L"99"}})
      write(own.cell, own.text);
    if (last.cell) write(last.cell, last.text);
    const std::wstring earlier = cells();
    save(after);
    host.machine.user.hasFailed = false;
    // The path is typed only for a new name, and the click only where a question is expected, so
    // that each text meets the prompt it is meant for.
    const auto link = [&](const wchar_t* answer) {
      const std::wstring asks = L"table link last " + std::wstring(again);
      if (!isSameName)
        type({asks.c_str(), other.c_str(), L"C:\\p.csv"});
      else if (answer)
        type({asks.c_str(), other.c_str(), answer});
      else
        type({asks.c_str(), other.c_str()});
    };
    if (isAsked) {
      link(L"!click no");
      EXPECT_TRUE(host.machine.user.hasFailed);
      EXPECT_EQ(cells(), earlier);
      // No has to leave the link on its old cells too, not just the texts.
      EXPECT_TRUE(newest<KxDbTable>()->links()[0].range == *parseCells(L"A2:B4"));
    }
    link(isAsked ? L"!click yes" : nullptr);
    EXPECT_EQ(cells(), expected);
    EXPECT_TRUE(newest<KxDbTable>()->links()[0].range == *parseCells(again));
    undo();
    EXPECT_EQ(cells(), earlier);
    redo();
    // An ordinary update after linking must find nothing left to move.
    type({L"datalinkupdate _u", L"last"});
    EXPECT_EQ(cells(), expected);
    type({L"erase", L"last", L""});
  }
}

// They stay with the rows that they stand beside, and don't hold up what is behind them.
TEST_F(MovedLinks, MergedCellsGoWithTheirRows) {
  // DN25, DN40 and Tee stand in rows 2 to 4 at first. A block beside DN25 and DN40 goes down as
  // one when Cap comes before them, and grows to C2:C4 when DN32 comes between them. A block
  // beside all linked rows stays whatever their order, and one that ends with the last part grows
  // with the list. If Tee gets between DN25 and DN40, the block would take in a part that was
  // outside it, so that is asked.
  const struct {
    const char* about;
    const wchar_t* merged;
    // A formula that counts a merged cell follows it: =C2*2 in E6 gives 10 after the 5 has gone to
    // C3.
    std::vector<std::pair<const wchar_t*, const wchar_t*>> own;
    std::string after;
    std::wstring now, cells;  // none where somebody has to be asked
  } cases[] = {
      {"a group of two, and another part before it",
       L"C2:C3",
       {{L"C2", L"5"}, {L"D3", L"7"}, {L"E6", L"=C2*2"}},
       "Part,Price\nCap,3\nDN25,10\nDN40,20\nTee,8\n",
       L"C3:C4",
       L"Part,Price,,,\nCap,3,,,\nDN25,10,5,,\nDN40,20,,7,\nTee,8,,,\n,,,,10\n"},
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
       {{L"C2", L"Note"}, {L"D3", L"7"}, {L"C6", L"below"}},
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
    // Joins the place of the block and the texts of the table, so that one comparison covers both.
    // It takes the first block, and each table here has just one.
    const auto state = [&] {
      const KxCellRange block = newest<KxDbTable>()->merges()[0];
      return cellName(block.topRow, block.leftColumn) + L":" + cellName(block.bottomRow, block.rightColumn) +
             L"\n" + cells();
    };
    const bool isAsked = expected.empty();
    // The brackets make the right side a wstring first; merged and a literal are both pointers and
    // can't be added. The case that is asked gets a No, so it has to end as it began.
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
      undo();
      EXPECT_EQ(state(), before);
      redo();
      EXPECT_EQ(state(), wanted);
    }
    type({L"erase", L"last", L""});
  }
}

// What others have written comes into the tables first, and the results of formulas go into the lists after
// it.
TEST_F(MovedLinks, SumsAreWrittenWithTheQuantitiesOfOthers) {
  // Two lists and two tables: all.csv gets its number from the table that shows p.csv, so a result
  // has to pass through both.
  save("Part,Price,n,Sum\nDN25,10,2,\nTotal,,,\n");
  host.machine.files.replace(L"C:\\all.csv", "All,\n");
  type({L"table 0,100 1 2", L"table link", L"last", L"A1:B1", L"All", L"C:\\all.csv"});
  const std::wstring ofAll = std::to_wstring(newest().number());
  type({L"table 0,0 3 4", L"table link", L"last", L"A1:D3", L"P", L"C:\\p.csv"});
  write(L"D2", L"=B2*C2");
  write(L"D3", L"=Sum(D2:D2)");
  // Names the second table by its object id, so that a cell of the first one can count its D3. The
  // doubled percent signs come out of the format as single ones.
  const std::wstring sum = text::format(L"=Table(%%<\\_ObjId %llu>%%).D3", newest().number());
  type({L"table write", L"0,100", L"B1", sum.c_str(), L"datalinkupdate _w", L"_k"});
  EXPECT_EQ(saved(), "Part,Price,n,Sum\nDN25,10,2,20\nTotal,,,20\n");
  // n is 5 now, while both sums in the file still come from 2. The 5 has to be read before D2 is
  // counted, and D3 has to be counted before all.csv is written: 10 times 5 gives 50 in all three
  // places.
  save("Part,Price,n,Sum\nDN25,10,5,20\nTotal,,,20\n");
  type({L"datalinkupdate _w", L"_k"});
  EXPECT_EQ(saved(), "Part,Price,n,Sum\nDN25,10,5,50\nTotal,,,50\n");
  std::string all;
  host.machine.files.read(L"C:\\all.csv", all);
  EXPECT_EQ(all, "All,50\n");
}

// One row of the model. price is what the file says, and ownPrice what was typed over it and isn't
// in the file yet, so shownPrice prefers it.
struct Part {
  std::wstring name, price;
  std::wstring ownPrice, quantity;  // of the table; the quantity stands behind a note beside the list

  const std::wstring& shownPrice() const { return ownPrice.empty() ? price : ownPrice; }
  double number() const { return std::stod(shownPrice()); }
};
using Parts = std::vector<Part>;

// Beside the parts stand their quantities and amounts, and below them twenty of one part and the sum of all
// prices.
class RandomMoves : public MovedLinks {
 protected:
  // The list is linked to A1:B8, so seven parts fill all rows below the heading, and an eighth
  // wouldn't be shown.
  static constexpr std::size_t kMostParts = 7;

  // count must be above 0; the result runs from 0 to count - 1.
  std::size_t below(std::size_t count) { return numbers_() % count; }
  std::wstring number() { return std::to_wstring(1 + below(9)); }
  // Names are never used twice, so find can tell each part by its name, and a new part can't be
  // mistaken for one that is gone.
  Part newPart() { return {text::format(L"Part %d", ++names_), number(), {}, {}}; }

  static std::string listOf(const Parts& parts) {
    std::string list = "Part,Price\n";
    for (const Part& part : parts) list += text::toUtf8(part.name + L"," + part.price + L"\n");
    return list;
  }
  static Parts::const_iterator find(const Parts& parts, const std::wstring& name) {
    return std::find_if(parts.begin(), parts.end(), [&](const Part& part) { return part.name == name; });
  }
  std::wstring tableOf(const Parts& parts) const {
    // The note goes out with the first part only, as the merged block C2:C8 has its text in its
    // top cell; exchange leaves it empty for the rows below.
    std::wstring table = L"Part,Price,,,\n", note = L"Note";
    double sum = 0;
    for (const Part& part : parts) {
      // %g writes whole numbers plainly up to six digits, which is enough: the largest amount is
      // 999 times 999, or 998001.
      const std::wstring amount =
          part.quantity.empty() ? L"" : text::format(L"%g", part.number() * std::stod(part.quantity));
      table += part.name + L"," + part.shownPrice() + L"," + std::exchange(note, {}) + L"," + part.quantity +
               L"," + amount + L"\n";
      sum += part.number();
    }
    for (std::size_t i = parts.size(); i < kMostParts; ++i) table += L",,,,\n";
    // The watched part must be among parts. The test compares with the new list only after
    // isAnyMissing has said no, and otherwise goes back to the old one.
    return table + text::format(L",,,%g,%g\n", find(parts, watched_)->number() * 20, sum);
  }

  void changeFile() {
    const std::size_t at = below(parts_.size());
    const auto part = parts_.begin() + static_cast<std::ptrdiff_t>(at);
    // 0 to 2 put a part in, 3 takes one out, 4 replaces one, 5 and 6 move one, and 7 and 8 change
    // a price. With seven parts 0 to 2 move one instead, and with two parts 3 does, since both go
    // on to the branch for kinds below 7. So there are always two to seven parts.
    const std::size_t kind = below(9);
    if (kind < 3 && parts_.size() < kMostParts) {
      parts_.insert(part, newPart());
    } else if (kind == 3 && parts_.size() > 2) {
      parts_.erase(part);
    } else if (kind == 4) {
      *part = newPart();
    } else if (kind < 7) {
      // Copied first, because erase makes part invalid. The new place is drawn from the shorter
      // list, its end included.
      const Part moved = *part;
      parts_.erase(part);
      parts_.insert(parts_.begin() + static_cast<std::ptrdiff_t>(below(parts_.size() + 1)), moved);
    } else if (part->ownPrice.empty()) {
      // Only where the table has no price of its own, so that no cell is changed on both sides.
      part->price = number();
    }
    save(listOf(parts_));
  }
  // The table shows the parts as they were.
  void changeTable() {
    const std::size_t at = below(shown_.size());
    const auto writeAt = [&](const wchar_t* cell, const std::wstring& text) {
      // Index 0 stands in row 2, below the heading.
      write(text::format(cell, at + 2).c_str(), text.c_str());
    };
    const std::wstring text = std::to_wstring(100 + below(900));
    if (below(2) == 0) {
      // The assignment within the call gives the model and the table the same text.
      writeAt(L"B%d", shown_[at].ownPrice = text);
    } else {
      writeAt(L"D%d", shown_[at].quantity = text);
      // The amount is a formula, so it has to move with its part and count the price and quantity
      // of the new row.
      writeAt(L"E%d", text::format(L"=B%d*D%d", at + 2, at + 2));
    }
    // The test changes the table before the file in each step, and the file's model takes the
    // typed values over here. Called after changeFile, this would drop what others have changed.
    parts_ = shown_;
  }
  Journal& journal() const { return host.documents.current()->database->state().journal; }
  void reopen(int number) {
    const std::wstring name = text::format(L"C:\\moved%d.dwg", number);
    ASSERT_EQ(host.documents.current()->database->saveAs(name), Kstx::eOk);
    ASSERT_EQ(host.documents.closeDocument(host.documents.current()), Kstx::eOk);
    ASSERT_EQ(host.documents.openDocumentFile(name.c_str()), Kstx::eOk);
  }
  // Something of the table belongs to a part that the list hasn't any more.
  bool isAnyMissing() const {
    return std::any_of(shown_.begin(), shown_.end(), [&](const Part& part) {
      // Such a part leaves a value or the formula for the watched part without a row, so the
      // update has to ask. A row with nothing typed may go unasked, and the note doesn't count, as
      // it stands beside all rows.
      const bool isUsed = !part.ownPrice.empty() || !part.quantity.empty() || part.name == watched_;
      return isUsed && find(parts_, part.name) == parts_.end();
    });
  }

  RandomNumbers numbers_;
  // parts_ is what the file says and shown_ what the table shows. Both are equal when a step
  // begins.
  Parts parts_, shown_;
  std::wstring watched_;
  int names_ = 0;
};

TEST_F(RandomMoves, KeepWhatStandsBesidePartsOrAsk) {
  while (parts_.size() < 4) parts_.push_back(newPart());
  shown_ = parts_;
  watched_ = parts_[below(4)].name;
  save(listOf(parts_));
  // Row 9 lies below the linked cells. E9 adds up the prices of all rows, and D9 counts one part
  // and has to follow it when the rows move.
  type({L"table 0,0 9 5", L"table link", L"last", L"A1:B8", L"P", L"C:\\p.csv", L"table merge last C2:C8",
        L"table write last C2 Note", L"table write last E9 =Sum(B2:B8)"});
  write(L"D9", text::format(L"=B%d*20", find(parts_, watched_) - parts_.begin() + 2).c_str());
  for (int step = 0; step < 25 && !HasFailure(); ++step) {
    SCOPED_TRACE(step);
    // Up to two changes in the table and then up to three in the file meet in a single update.
    for (std::size_t i = below(3); i > 0; --i) changeTable();
    for (std::size_t i = below(4); i > 0; --i) changeFile();
    const std::wstring before = cells();
    ASSERT_EQ(before, tableOf(shown_));
    // isAsked has to be worked out before the command, since parts_ and shown_ are made equal
    // after it.
    const bool isWritten = below(3) == 0, isAsked = isAnyMissing();
    if (isWritten)
      type({L"datalinkupdate _w", L"last"});
    else
      ASSERT_EQ(update(L"!click no"), isAsked) << text::toUtf8(shown() + before);
    if (isAsked) {
      // Whether the question got a No or a write couldn't ask, table and file must be untouched.
      // The changes of the others are then taken out of the model and the file, so that the next
      // step begins with both equal.
      ASSERT_EQ(cells(), before);
      ASSERT_EQ(saved(), listOf(parts_));
      parts_ = shown_;
      save(listOf(parts_));
      continue;
    }
    // A write brings the typed prices into the file, and from then on they are the list's own.
    // Quantities stand beside the list and stay in the table alone.
    if (isWritten)
      for (Part& part : parts_)
        if (!part.ownPrice.empty()) part.price = std::exchange(part.ownPrice, {});
    ASSERT_EQ(cells(), tableOf(parts_)) << text::toUtf8(before);
    ASSERT_EQ(saved(), listOf(parts_));
    shown_ = parts_;
    if (below(4) == 0) reopen(step);
    // Undo is tried only where the last step in the journal is this update: not after a write, not
    // when the cells are the same as before, and not when there is nothing to undo, as may be in a
    // drawing just opened.
    if (isWritten || cells() == before || !journal().canUndo()) continue;
    undo();
    ASSERT_EQ(cells(), before);
    // Brings the table back to what shown_ says, which the next step checks first.
    redo();
  }
}

}  // namespace
