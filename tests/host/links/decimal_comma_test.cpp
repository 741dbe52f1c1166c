/*
 * Checks that commas and points in numbers count in table sums as the typist or the linked list
 * means them, and that saved lists keep their own way of writing. The tests set the language and
 * files of a simulated machine, send typed commands, then compare cell texts and saved files with
 * expected strings. Language and files last from one command to the next, so a test has to set
 * them before the typing that depends on them. The last test makes random edits and compares the
 * total with a model of its own.
 */
#include <numeric>

#include "host/kxdb/value_format.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/machine/user_settings.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

class DecimalCommas : public DocumentTest {
 protected:
  // Row and column start at 0, so cell(4, 1) is B5. A test that makes a second table reads that
  // one from then on.
  KxString cell(int row, int column) const { return newest<KxDbTable>()->textString(row, column); }
};

// Lists travel between people who write 1,234.50 and those who write 1.234,50.
TEST_F(DecimalCommas, CountAsTheListHasThem) {
  // The list itself decides where it can: 0,125 has a comma before decimals, so 1.500 beside it is
  // 1500 and the sum is 1502,125. Where it leaves both readings open, the language does: 1.000, 12
  // and 3 make 1015 in de-DE but 16 in en-US. Item numbers such as 1.1 in the first column do not
  // turn 1.250 into a decimal, and a date or "1,5 and 2" adds nothing.
  const struct {
    const char *language, *list;
    // The sum is compared as text, so its decimal mark matters too: 1,50, 12,5% and 1.234,56 give
    // 1.5 + 0.125 + 1234.56, shown with a comma even in en-US.
    const wchar_t* sum;
  } cases[] = {{"en-US", "Teil;Preis\n1.1;1,50\n1.2;12,5%\n1.3;1.234,56 \xE2\x82\xAC\n", L"1236,185"},
               {"de-DE", "Part,Price\nBolt,1.50\nNut,\"1,234\"\nPipe,0.35\n", L"1235.85"},
               {"en-US", "Teil,Preis\nBolzen,\"0,125\"\nMutter,1.500\nRohr,2\n", L"1502,125"},
               {"en-US", "Teil\tMenge\na\t1.000.000\nb\t1.000\nc\t03.05.2026\n", L"1001000"},
               {"en-US", "Part;Qty\na;1,000,000\nb;1,000\nc;1\n", L"1001001"},
               {"de-DE", "Teil;Menge\na;1.000\nb;12\nc;3\n", L"1015"},
               {"en-US", "Part,Price\na,12.25\nb,\"4,5\"\nc,\"1,5 and 2\"\n", L"16.75"},
               {"de-AT", "Teil;Preis\na;38,50\xC2\xA0\xE2\x82\xAC\nb;1.250\nc;1\n", L"1289,5"},
               {"en-US", "Part;Length\na;1.000\nb;12\nc;3\n", L"16"},
               {"de-DE", "Pos;Preis\n1.1;1.250\n1.2;2.500\n", L"3750"},
               {"de-DE", "Stand;Preis\n12.05.;1.250 EUR\nVersion 3.0;2.500\n", L"3750"},
               {"de-CH", "Teil;Preis\na;1'250.00\nb;0.50\nc;2\n", L"1252.5"},
               {"de-CH", "Teil;Menge\na;12'500,125\nb;2\nc;3\n", L"12505,125"},
               {"de-DE", "Teil;Menge\na;1'250.125\nb;2\nc;3\n", L"1255.125"},
               {"de-DE", "Teil;Menge\na;1'250.125\nb;1.250\n", L"1251.375"},
               {"en-US", "Part;Length\nM8 'hot', 5 mm;1.250\nb;12\n", L"13.25"},
               {"ja-JP", "Sheet,Price\n\"1,2\",\"12,500\"\n\"3,4\",\"2,500\"\n", L"15"}};
  int links = 0;
  for (const auto& [language, list, sum] : cases) {
    SCOPED_TRACE(std::string(language) + " " + list);
    const std::wstring name = text::format(L"List %d", ++links);
    host.machine.settings.language = language;
    host.machine.files.replace(L"C:\\list.csv", list);
    // The formula stands in B5, below the linked range, so an update cannot overwrite it. A1:B4
    // has room for the titles and three records.
    type({L"erase all", L"", L"table 0,0 5 2", L"table link", L"last", L"A1:B4", name.c_str(),
          L"C:\\list.csv", L"datalinkupdate _u", L"_k", L"table write", L"last", L"B5", L"=Sum(B2:B4)"});
    EXPECT_EQ(cell(4, 1), sum);
  }
}

// The file gets the letters that were typed, and the sum their number.
TEST_F(DecimalCommas, CountWhenTheyWereTypedAndWritten) {
  host.machine.settings.language = "en-US";
  host.machine.files.replace(L"C:\\list.csv", "Teil;Preis\nBolzen;1,50\nMutter;0,35\n");
  // The sum is entered before B2 changes, so it has to follow the later entry: 1,60 and 0,35 make
  // 1,95. In en-US alone 1,60 would be no number; the linked list gives it its meaning.
  type({L"table 0,0 4 2", L"table link", L"last", L"A1:B3", L"List", L"C:\\list.csv", L"table write", L"last",
        L"B4", L"=Sum(B2:B3)", L"table write", L"last", L"B2", L"1,60", L"datalinkupdate _w", L"_k"});
  std::string list;
  host.machine.files.read(L"C:\\list.csv", list);
  EXPECT_EQ(list, "Teil;Preis\nBolzen;1,60\nMutter;0,35\n");
  EXPECT_EQ(cell(1, 1), L"1,60");
  EXPECT_EQ(cell(3, 1), L"1,95");
}

// The list gets the number of a cell in its own way, whoever has written it and however the table shows it.
TEST_F(DecimalCommas, AreThoseOfTheListWhateverTheTableShows) {
  // What is typed follows the user, what is saved follows the list. In zh-CN 2.345 is a decimal,
  // so the sum is 18.25 + 2.345 and the file gets 2,345. In en-US 3.000 is three, though the list
  // groups thousands with points, and it is saved as 3,000. Letters around a number stay, as in
  // Fr. 2,50.
  const struct {
    const char *language, *list;
    const wchar_t *typed, *sum;
    const char* written;
  } cases[] = {
      {"de-DE", "Teil;Preis\na;18,25\nb;1,00\n", L"=B2/10", L"20,075", "Teil;Preis\na;18,25\nb;1,825\n"},
      {"zh-CN", "Teil;Preis\na;18,25\nb;1,00\n", L"2.345", L"20,595", "Teil;Preis\na;18,25\nb;2,345\n"},
      {"de-CH", "Teil;Preis\na;18,25\nb;1,00\n", L"Fr. 2.50", L"20,75", "Teil;Preis\na;18,25\nb;Fr. 2,50\n"},
      {"de-DE", "Part,Qty\na,18.25\nb,1.00\n", L"2,345", L"20.595", "Part,Qty\na,18.25\nb,2.345\n"},
      {"en-US", "Teil;Menge\na;1.000.000\nb;2.000\n", L"3.000", L"1000003",
       "Teil;Menge\na;1.000.000\nb;3,000\n"},
      {"de-DE", "Pos;Preis\n1.1;18,25\n1.2;1,00\n", L"12.50", L"30,75", "Pos;Preis\n1.1;18,25\n1.2;12,50\n"},
      {"de-DE", "Part,Qty\na,\"1,000.5\"\nb,2\n", L"3,000", L"1003.5", "Part,Qty\na,\"1,000.5\"\nb,3.000\n"}};
  int links = 0;
  for (const auto& [language, list, typed, sum, written] : cases) {
    SCOPED_TRACE(list + text::toUtf8(typed));
    const std::wstring name = text::format(L"List %d", ++links);
    host.machine.settings.language = language;
    host.machine.files.replace(L"C:\\list.csv", list);
    // B3 is typed last, over a value that came from the list and after the sum exists. The file
    // still has the old value until the write below.
    type({L"erase all", L"", L"table 0,0 4 2", L"table link", L"last", L"A1:B3", name.c_str(),
          L"C:\\list.csv", L"datalinkupdate _u", L"_k", L"table write", L"last", L"B4", L"=Sum(B2:B3)",
          L"table write", L"last", L"B3", typed});
    EXPECT_EQ(cell(3, 1), sum);
    // The sum is checked before the write, after it and after reading the file back, because each
    // step could change what the number means.
    type({L"datalinkupdate _w", L"_k"});
    EXPECT_EQ(cell(3, 1), sum);
    std::string saved;
    host.machine.files.read(L"C:\\list.csv", saved);
    EXPECT_EQ(saved, written);
    // Reading back shows whether the saved letters still mean the same: 2.345 saved with its point
    // beside 18,25 could return as 2345.
    type({L"datalinkupdate _u", L"_k"});
    EXPECT_EQ(cell(3, 1), sum);
  }
}

TEST_F(DecimalCommas, CountWhereTheUserWritesSo) {
  // There is no list here, so the typed letters and the language decide. In de-DE 1.234 is 1234,
  // but 1.50 and 0.125 are decimals, since neither can be a group of thousands. With both marks
  // present the last one stands before the decimals, as in 1,234.50. A count of 0 means that no
  // number was read: 1'250 000 mixes two ways of grouping.
  const struct {
    const char* language;
    const wchar_t *typed, *counted;
  } cases[] = {{"de-DE", L"1 234,50", L"1234,5"},
               {"de-DE", L"18 000", L"18000"},
               {"de-DE", L"1,50", L"1,5"},
               {"de-DE", L"1.234,50 \u20AC", L"1234,5"},
               {"de-DE", L"1,234", L"1,234"},
               {"de-DE", L"1.234", L"1234"},
               {"de-DE", L"1.50", L"1.5"},
               {"de-DE", L"1'234,50", L"1234,5"},
               {"de-DE", L"1'250.125", L"1250.125"},
               {"de-DE", L"CHF 1'250.125", L"1250.125"},
               {"de-DE", L"Fr. 1.250", L"1250"},
               {"de-DE", L"12,50 Fr.", L"12,5"},
               {"de-DE", L"1'250 000", L"0"},
               {"de-DE", L"0.125", L"0.125"},
               {"fr-FR", L"1 234,50", L"1234,5"},
               {"fr-FR", L"1.234", L"1.234"},
               {"de-DE", L"38,50\u00A0\u20AC", L"38,5"},
               {"de-DE", L"\u00A07,5\u202F%\u00A0", L"0,075"},
               {"de-AT", L"\u20AC 1.250", L"1250"},
               {"de-AT", L"1\u00A0250,50", L"1250,5"},
               {"de-CH", L"1.250", L"1.25"},
               {"de-DE", L"1,234.50", L"1234.5"},
               {"en-US", L"1,50", L"0"},
               {"en-US", L"1,234", L"1234"},
               {"en-US", L"0,125", L"0"}};
  type({L"table 0,0 2 1"});
  for (const auto& [language, typed, counted] : cases) {
    host.machine.settings.language = language;
    type({L"table write", L"last", L"A1", typed, L"table write", L"last", L"A2", L"=Sum(A1:A1)"});
    // A plain cell keeps the letters as typed; the sum alone shows how they were read.
    EXPECT_EQ(cell(0, 0), typed);
    EXPECT_EQ(cell(1, 0), counted) << language << " " << typed;
    // The meaning has to stay with the cell once it is typed. Adding 0 makes it a different
    // formula with the same value, entered while the language is en-US: 1.234 typed in de-DE is
    // still 1234.
    host.machine.settings.language = "en-US";
    type({L"table write", L"last", L"A2", L"=Sum(A1:A1)+0"});
    EXPECT_EQ(cell(1, 0), counted) << "in another session";
  }
}

TEST_F(DecimalCommas, StayThoseOfAListInEverySession) {
  const auto save = [&](const char* list) { host.machine.files.replace(L"C:\\list.csv", list); };
  host.machine.settings.language = "de-DE";
  // Both prices could be decimals or thousands, so the German session settles them as 1250 and
  // 2500.
  save("Teil;Preis\na;1.250\nb;2.500\n");
  type({L"table 0,0 4 2", L"table link", L"last", L"A1:B3", L"List", L"C:\\list.csv", L"datalinkupdate _u",
        L"_k", L"table write", L"last", L"B4", L"=Sum(B2:B3)"});
  EXPECT_EQ(cell(3, 1), L"3750");
  host.machine.settings.language = "ja-JP";
  type({L"datalinkupdate _u", L"_k"});
  EXPECT_EQ(cell(3, 1), L"3750");
  // The unchanged 1.250 keeps its meaning from the first reading, while the new 2.50 can only be a
  // decimal: 1250 + 2.5.
  save("Teil;Preis\na;1.250\nb;2.50\n");
  type({L"datalinkupdate _u", L"_k"});
  EXPECT_EQ(cell(3, 1), L"1252.5");
}

// Whatever stood there before, and whoever wrote it.
TEST_F(DecimalCommas, AreReadAsTheSessionOfWhoTypesHasThem) {
  // The cases build on each other in one table, so their order matters. After 2.600 typed in ja-JP
  // and 12.5 in de-DE, the German -95.033 is -95033 and the sum is 2.6 + 12.5 - 95033 = -95017.9.
  const struct {
    const char* language;
    // A null told means that no message about the meaning of a mark may appear.
    const wchar_t *cell, *typed, *sum, *told;
  } cases[] = {{"de-DE", L"A1", L"2.500", L"2500", nullptr},
               {"de-DE", L"A2", L"0,95", L"2500,95", nullptr},
               {"ja-JP", L"A1", L"2.600", L"3.55", L"The point stands before decimals in A1."},
               {"ja-JP", L"A2", L"0,85", L"2.6", L"Sums leave out A2: no number can be read there."},
               {"de-DE", L"A2", L"12.5", L"15.1", nullptr},
               {"de-DE", L"A3", L"-95.033", L"-95017.9",
                L"The point stands before decimals in A1, A2, but between thousands in A3."},
               {"de-DE", L"A2", L"12,5", L"-95017.9", nullptr},
               {"de-DE", L"A1", L"11309.734", L"-83710.766",
                L"The point stands before decimals in A1, but between thousands in A3."},
               {"de-DE", L"A1", L"7", L"-95013,5", nullptr},
               {"en-US", L"A3", L"1,234", L"1253,5",
                L"The comma stands before decimals in A2, but between thousands in A3."}};
  type({L"table 0,0 4 1", L"table write last A4 =Sum(A1:A3)"});
  for (const auto& [language, cell, typed, sum, told] : cases) {
    SCOPED_TRACE(text::toUtf8(typed));
    host.machine.settings.language = language;
    // A message from an earlier case would otherwise be found again.
    host.machine.transcript.clear();
    type({L"table write last", cell, typed});
    // The name cell is taken by the binding of the loop, so the method needs this.
    EXPECT_EQ(this->cell(3, 0), sum);
    EXPECT_TRUE(!told || shown().find(told) != std::wstring::npos) << text::toUtf8(shown());
    // Messages about a mark begin with T, the one about a cell left out of sums with S. The check
    // therefore demands the words "stands before" for the first kind and forbids them for all
    // other cases.
    EXPECT_EQ(shown().find(L"stands before") != std::wstring::npos, told && told[0] == L'T');
  }
}

TEST_F(DecimalCommas, AreExportedAsTheCountryHasLists) {
  host.machine.settings.language = "de-DE";
  // One column has no separator, so a field with a comma is quoted. Two columns are parted by
  // semicolons, and the comma needs no quotes.
  for (const int columns : {1, 2}) {
    const std::wstring name = text::format(L"Out %d", columns), file = L"C:\\" + name + L".csv";
    // A3 is 0.73 * 2.5 = 1.825, and the sum is 1250 + 0.73 + 1.825.
    type({text::format(L"table 0,0 4 %d", columns).c_str(), L"table write last A1 1.250",
          L"table write last A2 0,73", L"table write last A3 =A2*2.5", L"table write last A4 =Sum(A1:A3)",
          L"tableexport", L"last", file.c_str(), L"!click ok"});
    EXPECT_EQ(cell(3, 0), L"1252,555");
    std::string list;
    host.machine.files.read(file, list);
    EXPECT_EQ(list, columns == 1 ? "1.250\n\"0,73\"\n\"1,825\"\n\"1252,555\"\n"
                                 : "1.250;\n0,73;\n1,825;\n1252,555;\n");
    // The exported file is linked into a second table, which becomes the newest. The same total
    // there shows that the file kept the meaning of 1.250 as well as the decimals.
    type({L"table 0,0 4 1", L"table link", L"last", L"A1:A3", name.c_str(), file.c_str(),
          L"table write last A4 =Sum(A1:A3)"});
    EXPECT_EQ(cell(3, 0), L"1252,555");
  }
  std::string positions;
  // 2. goes out as typed, while 2.5 gets the comma of the country.
  type({L"table 0,0 1 2", L"table write last A1 2.", L"table write last B1 2.5", L"tableexport", L"last",
        L"C:\\Positions.csv", L"!click ok"});
  host.machine.files.read(L"C:\\Positions.csv", positions);
  EXPECT_EQ(positions, "2.;2,5\n");
}

TEST_F(DecimalCommas, CountInCellsForNumbersToo) {
  host.machine.settings.language = "de-DE";
  type({L"table 0,0 2 1"});
  // The type is set before anything is typed, so the cell turns the letters into a number and
  // shows it without its grouping mark.
  newest<KxDbTable>(KxDb::kForWrite)->setDataType(0, 0, KxValue::kReal, KxValue::kNoUnit);
  for (const wchar_t* typed : {L"table write last A1 1.234,50", L"table write last A1 1'234,50"}) {
    type({typed, L"table write last A2 =Sum(A1:A1)"});
    EXPECT_EQ(cell(0, 0), L"1234,5");
    EXPECT_EQ(cell(1, 0), L"1234,5");
  }
}

// The list keeps its letters.
TEST_F(DecimalCommas, OfALinkedListCountInCellsForNumbersToo) {
  const struct {
    const char *language, *list;
    const wchar_t *shown, *sum;
  } cases[] = {{"de-DE", "a;1.250,00\nb;12 EUR\n", L"$1250,00", L"1262"},
               {"de-CH", "a;1'250.00\nb;12\u2019400.50\n", L"$1250.00", L"13650.5"}};
  // The write comes first: if setting the data type had changed what the cells hold for the list,
  // the file would differ from the letters it had. The update then has to give the same text and
  // sum again.
  const auto expectSame = [&](const auto& wanted) {
    type({L"datalinkupdate _w last"});
    std::string saved;
    host.machine.files.read(L"C:\\list.csv", saved);
    EXPECT_EQ(saved, wanted.list);
    type({L"datalinkupdate _u last"});
    EXPECT_EQ(cell(0, 1), wanted.shown);
    EXPECT_EQ(cell(2, 1), wanted.sum);
  };
  for (const auto& wanted : cases) {
    host.machine.settings.language = wanted.language;
    host.machine.files.replace(L"C:\\list.csv", wanted.list);
    // The sum also serves as the name of the link, which gives each case a different one.
    type({L"table 0,0 3 2", L"table link last A1:B2", wanted.sum, L"C:\\list.csv",
          L"table write last B3 =Sum(B1:B2)"});
    // The types are set after the link has filled the cells, so values already read have to
    // survive the change.
    for (const int row : {0, 1})
      newest<KxDbTable>(KxDb::kForWrite)->setDataType(row, 1, KxValue::kReal, KxValue::kCurrency);
    expectSame(wanted);
  }
  // The language is still de-CH from the last case. The new number is saved without its
  // apostrophe, while the row nobody touched keeps its own.
  type({L"table write last B1 1'300.25", L"datalinkupdate _w last"});
  std::string saved;
  host.machine.files.read(L"C:\\list.csv", saved);
  EXPECT_EQ(saved, "a;1300.25\nb;12\u2019400.50\n");
  EXPECT_EQ(cell(0, 1), L"$1300.25");
  host.machine.files.replace(L"C:\\list.csv", cases[1].list);
  type({L"datalinkupdate _u last"});
  // An earlier drawing has 1'250.00 as feet and inches.
  newest<KxDbTable>(KxDb::kForWrite)->setValue(0, 1, 0, KxValue(262.0));
  // One foot and 250 inches are 262 inches. The write still has to save 1'250.00, and the update
  // has to bring the cell back to $1250.00.
  expectSame(cases[1]);
}

// Rounded ones would count in sums.
TEST_F(DecimalCommas, OfALinkedListStayInCellsForWholeNumbers) {
  host.machine.files.replace(L"C:\\list.csv", "a;45\nb;12\n");
  type({L"table 0,0 3 2", L"table link last A1:B2", L"List", L"C:\\list.csv",
        L"table write last B3 =Sum(B1:B2)"});
  for (const int row : {0, 1})
    newest<KxDbTable>(KxDb::kForWrite)->setDataType(row, 1, KxValue::kInteger, KxValue::kNoUnit);
  // Rounding 47.6 to 48 would make the sum 60. The second list goes into the same cells with a
  // comma, and the sum follows its mark.
  for (const auto& [list, sum] :
       {std::pair("a;47.6\nb;12\n", L"59.6"), std::pair("a;47,6\nb;12\n", L"59,6")}) {
    host.machine.files.replace(L"C:\\list.csv", list);
    type({L"datalinkupdate _u last"});
    EXPECT_EQ(cell(2, 1), sum);
  }
}

// The user's last word on them, though the number is the same.
TEST_F(DecimalCommas, OfALinkedListAreKeptAsTheyWereTyped) {
  host.machine.files.replace(L"C:\\list.csv", "a;007\nb;1.10\n");
  // The update runs while the file still has 007 and 1.10. It must not bring those back over the
  // typed 7 and 1.1, which the write then saves.
  type({L"table 0,0 2 2", L"table link last A1:B2", L"List", L"C:\\list.csv", L"table write last B1 7",
        L"table write last B2 1.1", L"datalinkupdate _u last", L"datalinkupdate _w last"});
  std::string saved;
  host.machine.files.read(L"C:\\list.csv", saved);
  EXPECT_EQ(saved, "a;7\nb;1.1\n");
}

// In a list that has 1.250 for a thousand, others would take it for one and a quarter beside 12.50.
TEST_F(DecimalCommas, KeepTheMeaningOfThousandsBeside) {
  host.machine.settings.language = "de-DE";
  host.machine.files.replace(L"C:\\list.csv", "Teil;Preis\na;1.250\nb;2.500\nc;1\n");
  // The file is written and read again before the sum is checked. If 12.50 made the point a
  // decimal mark for the whole list, 1.250 would shrink to 1.25; the sum has to stay 1250 + 2500 +
  // 12.5.
  type({L"table 0,0 5 2", L"table link", L"last", L"A1:B4", L"List", L"C:\\list.csv",
        L"table write last B4 12.50", L"table write last B5 =Sum(B2:B4)", L"datalinkupdate _w", L"_k",
        L"datalinkupdate _u", L"_k"});
  EXPECT_EQ(cell(4, 1), L"3762,5");
}

// Drawings keep formulas with points, which mean the same in every country.
TEST_F(DecimalCommas, CountInFormulas) {
  // A comma between arguments stays a separator: =Sum(A1,B1)*1,5 is 2501 * 1.5. In de-DE 1.000.000
  // can only be grouped, but 1.000 could be one or a thousand, so it gives #### instead of a
  // guess. In ja-JP 1,19 is neither a decimal nor a group of thousands and fails too.
  const struct {
    const char* language;
    const wchar_t *formula, *result;
  } cases[] = {{"de-DE", L"=A1*1,19", L"2975"},          {"de-DE", L"=A1*1.19", L"2975"},
               {"de-DE", L"=(A1+0,5)", L"2500,5"},       {"de-DE", L"=A1+1.000,5", L"3500,5"},
               {"de-DE", L"=A1+1 000", L"3500"},         {"de-DE", L"=A1+1.000.000", L"1002500"},
               {"de-DE", L"=A1*1,025", L"2562,5"},       {"de-DE", L"=Sum(A1,B1)*1,5", L"3751,5"},
               {"de-DE", L"=Sum(A1;B1)", L"2501"},       {"de-DE", L"=A1+1.000", L"####"},
               {"ja-JP", L"=A1*1.025", L"2562,5"},       {"ja-JP", L"=A1+1,000", L"3500"},
               {"ja-JP", L"=Average(A1,B1)", L"1250,5"}, {"ja-JP", L"=A1*1,19", L"####"}};
  host.machine.settings.language = "de-DE";
  // Both values are typed in the German session, so A1 stays 2500 in the ja-JP cases.
  type({L"table 0,0 2 2", L"table write last A1 2.500", L"table write last B1 1"});
  for (const auto& [language, formula, result] : cases) {
    SCOPED_TRACE(text::toUtf8(formula));
    host.machine.settings.language = language;
    type({L"table write", L"last", L"A2", formula});
    EXPECT_EQ(cell(1, 0), result);
    for (const char* other : {"ja-JP", "de-DE"}) {
      host.machine.settings.language = other;
      // Changing B1 and changing it back has the table calculate again under the other language,
      // and the result must not move.
      type({L"table write last B1 2", L"table write last B1 1"});
      EXPECT_EQ(cell(1, 0), result) << "in " << other;
    }
  }
}

TEST_F(DecimalCommas, ShowInFormulasWhereTheUserWritesSo) {
  host.machine.settings.language = "de-DE";
  type({L"table 0,0 2 1", L"table write last A1 10", L"table write last A2 =A1*1,25", L"list last", L""});
  EXPECT_EQ(cell(1, 0), L"12,5");
  EXPECT_NE(shown().find(L"=(A1*1,25)"), std::wstring::npos);
  // The 1.1 in A1 must not make the result of 5/4 appear with a point.
  type({L"table 0,0 2 1", L"table write last A1 1.1", L"table write last A2 =5/4"});
  EXPECT_EQ(cell(1, 0), L"1,25") << "an item tells nothing of numbers";
  type({L"table write last A2 =A1*1.250"});
  EXPECT_NE(shown().find(L"1.250 in the formula may be 1250 or 1,250."), std::wstring::npos);
}

// People of two countries keep a list, and the total is what each of them means.
class RandomDecimals : public DecimalCommas {
 protected:
  // Gives 0 to count - 1; count must be above 0, since it is the divisor.
  int below(int count) { return static_cast<int>(engine_() % static_cast<unsigned>(count)); }

  // In thousandths.
  int randomNumber() {
    // The step cuts the number to whole units, tenths, hundredths or thousandths: 1234567 with
    // step 100 becomes 1234500, which is 1234.5. About half of the numbers stay below 40, where
    // three decimals look like a group of thousands.
    constexpr int kSteps[] = {1000, 100, 10, 1};
    const int step = kSteps[below(4)];
    return below(below(2) ? 40'000 : 5'000'000) / step * step;
  }
  // Writes a number as a user with commas or with points might: 1234500 becomes 1234,5 or 1.234,5
  // with commas.
  std::wstring written(int number, bool hasCommas) {
    std::wstring whole = std::to_wstring(number / 1000), decimals = text::format(L"%03d", number % 1000);
    while (decimals.ends_with(L'0')) decimals.pop_back();
    // The mark is clear if it cannot be taken for one between thousands. 12.345 is not clear;
    // 12.34, 0.345 and 1234.567 are.
    const bool isClear = decimals.size() != 3 || whole.size() > 3 || whole == L"0";
    if (hasCommas && isClear && whole.size() < 4 && below(4) == 0) hasCommas = false;  // also read so there
    // One grouping mark is enough, since randomNumber stays below 5000 units. It is the opposite
    // of the decimal mark.
    if (whole.size() > 3 && below(2)) whole.insert(whole.size() - 3, 1, hasCommas ? L'.' : L',');
    return whole + (decimals.empty() ? L"" : (hasCommas ? L"," : L".") + decimals);
  }

  void expectTotal(const std::vector<int>& numbers) const {
    // B7 holds the total, below the titles, the Clear row and the kRows random rows. Its value is
    // read as a number, so the mark it is shown with does not matter here.
    const auto total = shownNumber(newest<KxDbTable>()->value(kRows + 2, 1));
    ASSERT_TRUE(total);
    // The thousandths are added as whole numbers and divided once, so the expected total gathers
    // no rounding errors.
    EXPECT_NEAR(*total, std::accumulate(numbers.begin(), numbers.end(), 0) / 1000.0, 1e-6);
  }

  static constexpr int kRows = 4;
  RandomNumbers engine_;
};

TEST_F(RandomDecimals, CountAsTheyWereMeant) {
  for (int round = 0; round < 6 && !HasFailure(); ++round) {
    const bool hasCommas = below(2);
    // inFile and inTable model the random rows of the file and of the table, in thousandths. They
    // differ while typed values are not yet written.
    std::vector<int> inFile(kRows, 1500), inTable;
    const auto save = [&] {
      // The Clear row can only be a decimal, so it settles the mark of the list whatever the
      // random rows look like.
      std::string list = hasCommas ? "Teil;Preis\nClear;0,5\n" : "Part;Price\nClear;0.5\n";
      for (const int number : inFile) {
        // Written with points and then swapped, because written may fall back to a point when
        // asked for commas, and the file has to keep to one way.
        std::wstring text = written(number, false);
        if (hasCommas)
          for (wchar_t& c : text) c = c == L',' ? L'.' : c == L'.' ? L',' : c;
        list += "x;" + text::toUtf8(text) + "\n";
      }
      host.machine.files.replace(L"C:\\list.csv", list);
    };
    // Takes a copy, so the 500 for the Clear row does not get into the model.
    const auto totalOf = [](std::vector<int> numbers) {
      numbers.push_back(500);
      return numbers;
    };
    save();
    type({L"table 0,0 7 2", L"table link", L"last", L"A1:B6", text::format(L"List %d", round).c_str(),
          L"C:\\list.csv", L"table write last B7 =Sum(B2:B6)"});
    inTable = inFile;
    std::wstring log;
    for (int i = 0; i < 25 && !HasFailure(); ++i) {
      const bool isGerman = below(2);
      host.machine.settings.language = isGerman ? "de-DE" : "en-US";
      // Kinds 0 and 1 type a number, 2 writes the list, and 3 has others change the file.
      const int row = below(kRows), kind = below(4);
      if (kind < 2) {
        inTable[static_cast<std::size_t>(row)] = randomNumber();
        const std::wstring typed = written(inTable[static_cast<std::size_t>(row)], isGerman);
        // Random row 0 is B3, after the titles and the Clear row.
        log += text::format(L"%s types %s into B%d\n", isGerman ? L"German" : L"Other", typed, row + 3);
        type({text::format(L"table write last B%d", row + 3).c_str(), typed.c_str()});
      } else if (kind == 2) {
        log += L"writes\n";
        type({L"datalinkupdate _w", L"last"});
        inFile = inTable;
      } else if (inFile == inTable) {
        // Others change the file only while it agrees with the table. Otherwise the update would
        // meet typed values not yet written, and the model has no rule for which one wins.
        inFile[static_cast<std::size_t>(row)] = randomNumber();
        log += text::format(L"others change B%d\n", row + 3);
        save();
        type({L"datalinkupdate _u", L"last"});
        inTable = inFile;
      }
      // Checked after each step, even one that changed nothing, so the log ends with the step that
      // broke the total.
      expectTotal(totalOf(inTable));
    }
    if (HasFailure()) ADD_FAILURE() << text::toUtf8(log) << text::toUtf8(shown());
    type({L"erase last", L""});
  }
}

}  // namespace
