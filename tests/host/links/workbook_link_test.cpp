#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"
#include "tests/support/module.h"

namespace {

class WorkbookLinks : public DocumentTest {};

TEST_F(WorkbookLinks, BringTheTextsThatTheSpreadsheetShows) {
  host.machine.files.replace(L"C:\\prices.xlsx", keptFile("prices.xlsx"));
  type({L"table 0,0 2 2"});
  type({L"table link", L"last", L"A1:B2", L"Prices", L"C:\\prices.xlsx!prices!C3:D4"});
  type({L"datalinkupdate _u", L"_k"});
  {
    const auto table = newest<KxDbTable>();
    EXPECT_EQ(table->textString(0, 0), L"1,234.50");
    EXPECT_EQ(table->textString(0, 1), L"5/6/2024");
    EXPECT_EQ(table->textString(1, 1), L"007");
  }
  type({L"datalinkupdate _w", L"_k"});
  EXPECT_NE(shown().find(L"can't be written here"), std::wstring::npos);
  host.machine.files.replace(L"C:\\prices.xlsx", "no spreadsheet");
  type({L"datalinkupdate _u", L"_k"});
  EXPECT_NE(shown().find(L"failed, the file can't be read"), std::wstring::npos);
  EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"1,234.50");
}

}  // namespace
