#include "tests/support/command_test.h"

namespace {

using About = CommandTest;

TEST_F(About, ShowsTheVersionAndOpensTheDocuments) {
  const std::wstring calls = callsOf({L"about", L"!click 43604", L"!click 43613"});
  EXPECT_NE(calls.find(L"PrivacyPolicy.html"), std::wstring::npos) << calls;
  EXPECT_NE(shown().find(L"KSTX 27"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L"27.0.0"), std::wstring::npos);
}

TEST_F(About, PrintsNamesWithTheirValues) {
  type({L"productinfo"});
  EXPECT_NE(shown().find(L"-\nProduct: Kestrix\nVersion: 27.0.0\n"), std::wstring::npos) << shown();
}

}  // namespace
