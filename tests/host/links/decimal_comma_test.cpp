#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/user_settings.h"
#include "tests/support/host_test.h"

namespace {

class DecimalCommas : public DocumentTest {
 protected:
  KxString cell(int row, int column) const { return newest<KxDbTable>()->textString(row, column); }
};

// Lists travel between people who write 1,234.50 and those who write 1.234,50.
TEST_F(DecimalCommas, CountAsTheListHasThem) {
  const struct {
    const char *language, *list;
    const wchar_t* sum;
  } cases[] = {{"en-US", "Teil;Preis\n1.1;1,50\n1.2;12,5%\n1.3;1.234,56 \xE2\x82\xAC\n", L"1236.185"},
               {"de-DE", "Part,Price\nBolt,1.50\nNut,\"1,234\"\nPipe,0.35\n", L"1235.85"},
               {"en-US", "Teil,Preis\nBolzen,\"0,125\"\nMutter,1.500\nRohr,2\n", L"1502.125"},
               {"en-US", "Teil\tMenge\na\t1.000.000\nb\t1.000\nc\t03.05.2026\n", L"1001000"},
               {"en-US", "Part;Qty\na;1,000,000\nb;1,000\nc;1\n", L"1001001"},
               {"de-DE", "Teil;Menge\na;1.000\nb;12\nc;3\n", L"1015"},
               {"en-US", "Part,Price\na,12.25\nb,\"4,5\"\nc,\"1,5 and 2\"\n", L"16.75"},
               {"en-US", "Part;Length\na;1.000\nb;12\nc;3\n", L"16"}};
  for (const auto& [language, list, sum] : cases) {
    SCOPED_TRACE(std::string(language) + " " + list);
    host.machine.settings.language = language;
    host.machine.files.replace(L"C:\\list.csv", list);
    type({L"erase all", L"", L"table 0,0 5 2", L"table link", L"last", L"A1:B4", L"List", L"C:\\list.csv",
          L"datalinkupdate _u", L"_k", L"table write", L"last", L"B5", L"=Sum(B2:B4)"});
    EXPECT_EQ(cell(4, 1), sum);
  }
}

// The file gets the letters that were typed, and the sum their number.
TEST_F(DecimalCommas, CountWhenTheyWereTypedAndWritten) {
  host.machine.settings.language = "en-US";
  host.machine.files.replace(L"C:\\list.csv", "Teil;Preis\nBolzen;1,50\nMutter;0,35\n");
  type({L"table 0,0 4 2", L"table link", L"last", L"A1:B3", L"List", L"C:\\list.csv", L"table write", L"last",
        L"B4", L"=Sum(B2:B3)", L"table write", L"last", L"B2", L"1,60", L"datalinkupdate _w", L"_k"});
  std::string list;
  host.machine.files.read(L"C:\\list.csv", list);
  EXPECT_EQ(list, "Teil;Preis\nBolzen;1,60\nMutter;0,35\n");
  EXPECT_EQ(cell(1, 1), L"1,60");
  EXPECT_EQ(cell(3, 1), L"1.95");
}

// He writes as the file does, which isn't his own way.
TEST_F(DecimalCommas, CountAsTheFileHasThemOnceTheyAreWritten) {
  const struct {
    const char *language, *list;
    const wchar_t *typed, *before, *after;
  } cases[] = {{"en-US", "Teil;Menge\na;1.000.000\nb;2,5\n", L"3.000", L"1000003", L"1003000"},
               {"de-DE", "Part,Qty\na,\"1,000.5\"\nb,2.5\n", L"3,000", L"1003.5", L"4000.5"}};
  for (const auto& [language, list, typed, before, after] : cases) {
    host.machine.settings.language = language;
    host.machine.files.replace(L"C:\\list.csv", list);
    type({L"erase all", L"", L"table 0,0 4 2", L"table link", L"last", L"A1:B3", L"List", L"C:\\list.csv",
          L"datalinkupdate _u", L"_k", L"table write", L"last", L"B4", L"=Sum(B2:B3)", L"table write",
          L"last", L"B3", typed});
    EXPECT_EQ(cell(3, 1), before);
    type({L"datalinkupdate _w", L"_k"});
    EXPECT_EQ(cell(2, 1), typed);
    EXPECT_EQ(cell(3, 1), after);
  }
}

TEST_F(DecimalCommas, CountWhereTheUserWritesSo) {
  const struct {
    const char* language;
    const wchar_t *typed, *counted;
  } cases[] = {{"de-DE", L"1,50", L"1.5"},        {"de-DE", L"1.234,50 \u20AC", L"1234.5"},
               {"de-DE", L"1,234", L"1.234"},     {"de-DE", L"1.234", L"1234"},
               {"de-DE", L"1.50", L"1.5"},        {"de-DE", L"0.125", L"0.125"},
               {"fr-FR", L"1 234,50", L"1234.5"}, {"fr-FR", L"1.234", L"1.234"},
               {"de-DE", L"1,234.50", L"1234.5"}, {"en-US", L"1,50", L"0"},
               {"en-US", L"1,234", L"1234"},      {"en-US", L"0,125", L"0"}};
  type({L"table 0,0 2 1"});
  for (const auto& [language, typed, counted] : cases) {
    host.machine.settings.language = language;
    type({L"table write", L"last", L"A1", typed, L"table write", L"last", L"A2", L"=Sum(A1:A1)"});
    EXPECT_EQ(cell(0, 0), typed);
    EXPECT_EQ(cell(1, 0), counted) << language << " " << typed;
    host.machine.settings.language = "en-US";
    type({L"table write", L"last", L"A2", L"=Sum(A1:A1)+0"});
    EXPECT_EQ(cell(1, 0), counted) << "in another session";
  }
}

TEST_F(DecimalCommas, CountInCellsForNumbersToo) {
  host.machine.settings.language = "de-DE";
  type({L"table 0,0 2 1"});
  newest<KxDbTable>(KxDb::kForWrite)->setDataType(0, 0, KxValue::kReal, KxValue::kNoUnit);
  type({L"table write last A1 1.234,50", L"table write last A2 =Sum(A1:A1)"});
  EXPECT_EQ(cell(1, 0), L"1234.5");
}

}  // namespace
