/*
 * Saves a drawing again and again and checks which table cells without a result the save names,
 * and whether it counts as failed. saves() does one such save and compares the transcript and the
 * failure flag with the lines it is given. The tests alternate edits and saves on one drawing, so
 * each expectation rests on all the commands before it. Between them a circle is often drawn, an
 * unrelated change after which nothing may be told again.
 */
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

namespace {

class LostResults : public CommandTest {
 protected:
  // What a saving says of them, which the exit code tells too.
  void saves(const std::vector<std::wstring>& told) {
    // What earlier commands printed, and their failures, would otherwise count for this save.
    host.machine.transcript.clear();
    host.machine.user.hasFailed = false;
    type({L"qsave"});
    const std::wstring all = shown();
    std::size_t lines = 0;
    for (std::size_t at = all.find(L"Saved without"); at != all.npos; at = all.find(L"Saved without", at + 1))
      ++lines;
    // The count finds lines too many, which the search for each expected line would miss.
    EXPECT_EQ(lines, told.size()) << text::toUtf8(all);
    for (const std::wstring& line : told)
      EXPECT_NE(all.find(L"Saved without a result: " + line), all.npos) << text::toUtf8(line + L" in " + all);
    EXPECT_EQ(host.machine.user.hasFailed, !told.empty());
    host.machine.user.hasFailed = false;
  }
};

TEST_F(LostResults, AreNamedOnceWhenTheyAreSaved) {
  type({L"saveas C:\\parts.dwg", L"", L"table 10,170 5 2", L"table write last B1 =A1*2",
        L"table write last B2 =A2*3", L"table write last B5 =Sum(B1:B4)"});
  saves({});
  type({L"table write last A2 on request", L"table write last A3 =1/0"});
  // A2 has no value until asked, so B2 =A2*3 has none, nor has B5, which sums it. The cells go
  // column by column, A3 before B2.
  saves({L"A3, B2, B5 of the table at 10,170.\n"});
  type({L"circle 0,0 1"});
  saves({});
  // The origin moves by 10, so the table at 10,170 is now told at 0,170. A9 lies outside its five
  // rows. A3 is still =1/0 but was named before, so it isn't again.
  type({L"table write 30,165 A2 4", L"ucs 10,0", L"table write 20,165 B1 =A9", L"table write 20,165 B2 =A9"});
  saves({L"B1:B2, B5 of the table at 0,170.\n"});
  type({L"circle 5,0 1", L"qsave", L"close", L"open C:\\parts.dwg", L"", L"circle 9,0 1"});
  saves({});
  type({L"table write 20,165 B2 7", L"table write 20,165 B1 7", L"table write 20,165 A3 0"});
  saves({});
  type({L"u"});
  // Undoing the last write brings =1/0 back to A3, which counts as a new loss.
  saves({L"A3 of the table at 0,170.\n"});
  type({L"erase 20,165", L"", L"circle 3,3 1"});
  saves({});
}

// A table may be saved before it is filled in.
TEST_F(LostResults, AreNoneWhereCellsAreStillEmpty) {
  type({L"table 10,170 9 2", L"table write last A1 Price", L"table write last B2 =A2/A3",
        L"table write last B1 =Average(A1:A4)", L"table write last B3 =Sum(B1:B2)",
        L"table write last B4 =B3/B2", L"saveas C:\\form.dwg", L""});
  saves({});
  type({L"close", L"open C:\\form.dwg", L"", L"circle 0,0 1"});
  saves({});
  type({L"table write 30,165 A2 on request"});
  saves({L"B2:B4 of the table at 10,170.\n"});
  type({L"table write 30,165 A2 3", L"table write 30,165 A3 2", L"table write 30,165 A5 =1/0"});
  saves({L"A5 of the table at 10,170.\n"});
  type({L"table write 30,165 A3", L""});
  // With A2 at 3 and A3 emptied, B2 =A2/A3 fails, and B3 and B4 follow it. While both were empty,
  // nothing was told.
  saves({L"B2:B4 of the table at 10,170.\n"});
  type({L"table write 30,165 A8 =A9/B9", L"table write 30,165 A9 =A8/B9"});
  saves({L"A8:A9 of the table at 10,170.\n"});
}

TEST_F(LostResults, AreToldWhereverSomebodyHasSeenThem) {
  type({L"table 10,170 5 4", L"table write last C2 7", L"table write last B2 2",
        L"table write last D2 =C2/B2", L"table write last B2", L"", L"saveas C:\\prices.dwg", L""});
  // Here saveas itself tells it, so saves(), which types a qsave of its own, is no use.
  EXPECT_NE(shown().find(L"Saved without a result: D2 of the table at 10,170.\n"), std::wstring::npos);
  type({L"table write 30,165 B2 4", L"table write 30,165 B2", L""});
  // D2 had 7/4 for a moment since the last save and lost it again, which is enough to be told
  // twice.
  saves({L"D2 of the table at 10,170.\n"});
  type({L"circle 0,0 1"});
  saves({});
}

}  // namespace
