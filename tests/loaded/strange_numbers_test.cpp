/*
 * Checks that numbers too large or not finite stay out of a drawing, whether they come from
 * commands, from scaled block references or from a file. shownBy clears the transcript before its
 * steps, so each check sees the answer to those steps alone.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/file/drawing_text.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

namespace {

class StrangeNumbers : public CommandTest {
 protected:
  StrangeNumbers() { host.machine.user.typist = Typist::File; }

  std::wstring shownBy(std::initializer_list<const wchar_t*> steps) {
    host.machine.transcript.clear();
    type(steps);
    return shown();
  }
};

TEST_F(StrangeNumbers, AreNotMadeByCommands) {
  type({L"line 0,0 1.7e308,0", L""});
  // A double ends near 1.8e308, and the line already reaches 1.7e308: four times that, or as much
  // again, would be infinite. A refused copy must not add an object either.
  for (const auto& steps : {std::initializer_list<const wchar_t*>{L"scale last", L"", L"0,0 4"},
                            {L"move last", L"", L"0,0 1.7e308,0"},
                            {L"copy last", L"", L"0,0 1.7e308,0"}}) {
    EXPECT_NE(shownBy(steps).find(L"too large"), std::wstring::npos) << shown();
    EXPECT_EQ(entityCount(), 1);
  }
  EXPECT_NE(shownBy({L"select c", L"-1,-1 1,1", L""}).find(L" found"), std::wstring::npos) << shown();
}

TEST_F(StrangeNumbers, AreNotMadeOfReferences) {
  type({L"circle 0,0 5", L"block", L"Dot", L"0,0", L"last", L"", L"scale last", L"", L"0,0 1e100"});
  const std::wstring before = shownBy({L"list last", L""});
  EXPECT_NE(before.find(L"scale X=1000"), std::wstring::npos) << before;
  // The factor would become 1e200, which a double can still hold, so the refusal comes well before
  // an overflow. The list must then read as it did.
  EXPECT_NE(shownBy({L"scale last", L"", L"0,0 1e100"}).find(L"too large"), std::wstring::npos) << shown();
  EXPECT_EQ(shownBy({L"list last", L""}), before);
}

// Earlier programs have saved them, also among the variables of the drawing.
TEST_F(StrangeNumbers, OfAFileAreReplacedAndNamed) {
  type({L"line 3,0 5,0", L"", L"circle 0,0 2.5", L"saveas", L"C:\\odd.dwg", L"close"});
  std::string text;
  host.machine.files.read(L"C:\\odd.dwg", text);
  // Cuts the old ending off, so that sealed gets the changed text without it. If a number below
  // isn't found, replace throws and the test fails.
  text.resize(text.rfind("999\n"));
  text.replace(text.find("\n2.5\n"), 5, "\nnan\n");
  text.replace(text.find("\n5\n20\n0\n"), 8, "\ninf\n20\n0\n");
  host.machine.files.replace(L"C:\\odd.dwg", sealed(text));
  type({L"new"});
  for (const wchar_t* command : {L"insert", L"xattach", L"open"}) {
    // Each of the three commands has to report the failure itself.
    host.machine.user.hasFailed = false;
    const std::wstring told = shownBy({command, L"C:\\odd.dwg", L"!esc"});
    EXPECT_NE(told.find(L"Reset, since their numbers were none: object(1), LINE("), told.npos) << told;
    EXPECT_TRUE(host.machine.user.hasFailed) << command;
  }
  // Both objects are still there: their numbers were replaced, not the objects dropped.
  EXPECT_NE(shownBy({L"zoom extents", L"select c", L"-9,-9 9,9", L""}).find(L"2 found"), std::wstring::npos)
      << shown();
}

TEST_F(StrangeNumbers, AndDamageAreNotAttached) {
  host.machine.files.replace(L"C:\\broken.dwg", "nothing");
  for (const wchar_t* command : {L"open", L"xattach", L"insert"}) {
    EXPECT_NE(shownBy({command, L"C:\\broken.dwg"}).find(L"can't be opened"), std::wstring::npos) << shown();
    EXPECT_EQ(entityCount(), 0);
  }
}

}  // namespace
