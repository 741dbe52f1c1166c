/*
 * Edits the text of a dimension and checks what is stored, where "<>" stands for the measured
 * value and an empty text means the value alone. The constructor draws a dimension of length 100
 * for each test. edited() then stores a text, runs ddedit on that dimension with the given steps,
 * closes it and returns what is stored afterwards. Tests that have to look at the drawing during
 * the edit, or use an outside program, feed the command themselves.
 */
#include <filesystem>
#include <regex>

#include "host/kxcore/command_line.h"
#include "host/kxcore/variables.h"
#include "kxdb/block.h"
#include "kxdb/dimension.h"
#include "kxdb/mtext.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

class DimensionText : public CommandTest {
 protected:
  DimensionText() { type({L"dimaligned", L"10,10", L"110,10", L"60,40"}); }

  static KxDbObjectPointer<KxDbDimension> dimension(KxDb::OpenMode mode = KxDb::kForRead) {
    return newest<KxDbDimension>(mode);
  }

  // The pointer for writing is a temporary and is gone before ddedit opens the dimension.
  // Ctrl+Enter ends the edit, and the empty answer ends ddedit, which asks for another object.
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

// Typed "<>" means the value, which is there only once.
TEST_F(DimensionText, TakesATypedMarkForTheValue) {
  EXPECT_EQ(edited(L"", {L"!type <> H7"}), L"<> H7");
  // The mark typed behind the old one takes its place, so the result isn't "<><> H7".
  EXPECT_EQ(edited(L"", {L"!key end", L"!type <> H7"}), L"<> H7");
  EXPECT_EQ(edited(L"", {L"!type 2 x <> H7", L"!key ctrl+z", L"!key ctrl+y"}), L"2 x <> H7");
  EXPECT_EQ(edited(L"long ", {L"!key end", L"!type <>"}), L"long <>");
}

TEST_F(DimensionText, ReadsTheSameWhenNothingWasTyped) {
  // A lone "<>" comes back empty, as both mean the same.
  for (const wchar_t* text : {L"", L"<>", L"<> mm", L"100%", L"5% <>", L"above <>\\Xbelow", L"{\\C1;<>}"})
    EXPECT_EQ(edited(text, {}), std::wstring_view(text) == L"<>" ? L"" : text);
}

TEST_F(DimensionText, HasTheValueAsTextWhereTheUserWantsIt) {
  // The menu entry turns the chosen mark into the letters 100.00, the length from x = 10 to 110.
  // In the next case the first undo takes back the typed 1 and the second brings the mark back.
  EXPECT_EQ(edited(L"<> mm", {L"!key home", L"!key shift+right", L"!rpress 5 5", L"!click 64595"}),
            L"100.00 mm");
  EXPECT_EQ(edited(L"L=<>", {L"!key end", L"!key shift+left", L"!rpress 5 5", L"!click 64595", L"!type 1",
                             L"!key ctrl+z", L"!key ctrl+z"}),
            L"L=<>");
}

TEST_F(DimensionText, GivesItsDimensionTheHeightThatItGetsWhileItIsEmpty) {
  type({L"setvar MTEXTTOOLBAR 1"});
  EXPECT_EQ(edited(L"<> mm", {L"!key ctrl+a", L"!key delete", L"!set 4002 10", L"!key enter"}), L"");
  // No letter is left to carry the height, so it goes to the dimension itself.
  EXPECT_EQ(dimension()->dimtxt(), 10);
}

TEST_F(DimensionText, IsHiddenWhileItIsEditedButNotItsDimension) {
  const auto visibleTexts = [&] {
    int count = 0;
    const KxDbObjectPointer<KxDbBlockTableRecord> block(dimension()->dimBlockId());
    for (const KxDbObjectId id : block->entityIds())
      if (const KxDbObjectPointer<KxDbMText> text(id); text) count += text->visibility() == KxDb::kVisible;
    return count;
  };
  EXPECT_EQ(visibleTexts(), 1);
  // Taken from the back: Esc leaves the editor, then the empty answer ends ddedit. While both are
  // still there, the editor is open and the drawing can be looked at.
  std::vector<std::wstring> steps{L"", L"!key esc"};
  user({L"ddedit", L"last"});
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    if (steps.size() == 2) {
      EXPECT_EQ(visibleTexts(), 0);
      EXPECT_EQ(dimension()->visibility(), KxDb::kVisible);
    }
    if (steps.empty()) return std::nullopt;
    const std::wstring step = steps.back();
    steps.pop_back();
    return step;
  };
  host.commandLine.run();
  host.machine.user.more = nullptr;
  EXPECT_EQ(visibleTexts(), 1);
}

TEST_F(DimensionText, CanBeChangedByAnotherProgram) {
  // The program gets the path of a file with the text, here "<>", and changes it in place. The
  // file has to be executable to be started.
  host.machine.files.replace(L"C:\\edit", "#!/bin/sh\nsed -i 's/^/L=/' \"$1\"\n");
  std::filesystem::permissions(host.machine.files.real(L"C:\\edit"), std::filesystem::perms::owner_all);
  host.variables.set(L"MTEXTED", std::wstring(L"C:\\edit"));
  host.variables.set(L"MTEXTEDENCODINGTYPE", short{1});
  type({L"ddedit", L"last", L""});
  EXPECT_EQ(dimension()->dimensionText(), L"L=<>");
}

TEST_F(DimensionText, KeepsWhateverStandsInIt) {
  constexpr const wchar_t* kParts[] = {L"a", L"5%", L"\\\\", L" ", L"\\P", L"\\\\X", L"%%c", L"<", L"b"};
  RandomNumbers numbers;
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
    // Behind a percent sign the code would be drawn as a letter.
    const std::wstring shown = std::regex_replace(text, std::wregex(L"%%%c"), L"%\u2205");
    // "5%" before "%%c" makes "5%%%c". An untouched text is returned like that, but once Z is
    // typed it comes back as "5%" and the sign itself.
    EXPECT_EQ(edited(text.c_str(), {L"!key ctrl+home", L"!type Z"}), L"Z" + shown);
  }
}

}  // namespace
