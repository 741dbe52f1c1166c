#include "tests/support/command_test.h"

namespace {

using CellEdit = CommandTest;

TEST_F(CellEdit, GoesFromCellToCellAndAddsRows) {
  type({L"table 0,0 2 2"});
  type({L"table edit", L"last", L"A1", L"old", L"!key tab", L"12", L"!key tab", L"a", L"!key tab", L"b",
        L"!key tab", L"c", L"!key shift+tab", L"new b", L"!key ctrl+enter"});
  type({L"table edit", L"last", L"A1", L"!key home", L"very ", L"!key tab", L"!key ctrl+enter"});
  type({L"list last", L""});
  const std::wstring list = shown().substr(shown().rfind(L"TABLE  "));
  EXPECT_NE(list.find(L"  3 rows"), list.npos) << list;
  EXPECT_NE(list.find(L"  A1: very old\n  B1: 12\n  A2: a\n  B2: new b\n  A3: c\n"), list.npos) << list;
  type({L"u", L"list last", L""});
  EXPECT_EQ(shown().find(L"very old", shown().rfind(L"TABLE  ")), std::wstring::npos);
}

}  // namespace
