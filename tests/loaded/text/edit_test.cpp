#include "tests/support/command_test.h"

namespace {

using TextEdit = CommandTest;

TEST_F(TextEdit, IsOneStepOfTheDrawingsHistory) {
  type({L"newmtext 10,10 2", L"first", L"!key ctrl+enter"});
  type({L"edittext last", L"!key end", L" and last", L"!key ctrl+enter"});
  type({L"list last", L""});
  EXPECT_NE(shown().find(L"contents: first and last\n"), std::wstring::npos);
  type({L"u", L"list last", L""});
  EXPECT_NE(shown().find(L"contents: first\n"), std::wstring::npos);
  type({L"u"});
  EXPECT_EQ(entityCount(), 0);
}

TEST_F(TextEdit, IsKeptWhenTheInputEnds) {
  type({L"newmtext 10,10 2", L"kept"});
  EXPECT_EQ(entityCount(), 1);
}

}  // namespace
