#include <random>

#include "kxdb/dimension.h"
#include "tests/support/command_test.h"

namespace {

class DimensionText : public CommandTest {
 protected:
  DimensionText() { type({L"dimaligned", L"10,10", L"110,10", L"60,40"}); }

  KxDbObjectPointer<KxDbDimension> dimension(KxDb::OpenMode mode = KxDb::kForRead) const {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->currentSpaceId());
    return KxDbObjectPointer<KxDbDimension>(space->entityIds().last(), mode);
  }

  std::wstring edited(const wchar_t* text, std::initializer_list<const wchar_t*> steps) {
    dimension(KxDb::kForWrite)->setDimensionText(text);
    user({L"ddedit", L"last"});
    user(steps);
    type({L"!key ctrl+enter", L""});
    EXPECT_EQ(dimension()->visibility(), KxDb::kVisible);
    return std::wstring(dimension()->dimensionText().view());
  }
};

TEST_F(DimensionText, StandsAroundTheMeasuredValue) {
  EXPECT_EQ(edited(L"", {L"!key end", L"!type mm"}), L"<>mm");
  EXPECT_EQ(edited(L"", {L"!key home", L"!type L="}), L"L=<>");
  EXPECT_EQ(edited(L"about <>", {L"!key end", L"!key backspace"}), L"about ");
  EXPECT_EQ(edited(L"5% <>", {L"!key end", L"!type !"}), L"5% <>!");
  EXPECT_EQ(edited(L"above\\Xbelow", {L"!key home", L"!type <"}), L"<above\\Xbelow");
  EXPECT_EQ(edited(L"C:\\\\Plan <>\\Xx", {L"!key ctrl+end", L"!type y"}), L"C:\\\\Plan <>\\Xxy");
}

TEST_F(DimensionText, ReadsTheSameWhenNothingWasTyped) {
  for (const wchar_t* text : {L"", L"<>", L"<> mm", L"100%", L"5% <>", L"above <>\\Xbelow", L"{\\C1;<>}"})
    EXPECT_EQ(edited(text, {}), std::wstring_view(text) == L"<>" ? L"" : text);
}

TEST_F(DimensionText, KeepsWhateverStandsInIt) {
  constexpr const wchar_t* kParts[] = {L"a", L"5%", L"\\\\", L" ", L"\\P", L"\\\\X", L"%%c", L"<", L"b"};
  std::mt19937 numbers;
  const auto random = [&](unsigned count) { return static_cast<unsigned>(numbers() >> 8) % count; };
  for (int round = 0; round < 60; ++round) {
    std::wstring text = L"x";
    const unsigned value = random(6), line = 6 + random(6);
    for (unsigned i = 0; i < 10; ++i) {
      if (i == value) text += L"<>";
      if (i == line) text += L"\\X";
      text += kParts[random(std::size(kParts))];
    }
    text += L"y";
    EXPECT_EQ(edited(text.c_str(), {}), text);
    EXPECT_EQ(edited(text.c_str(), {L"!key ctrl+home", L"!type Z"}), L"Z" + text);
  }
}

}  // namespace
