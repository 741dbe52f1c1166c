/*
 * Runs list commands and a mouse drop in an in-place session and compares the contents afterwards
 * with the format codes expected.
 */
#include "tests/kxmd/text/editor/inplace_test.h"

namespace {

using ListsInPlace = InplaceTest;

TEST_F(ListsInPlace, ParagraphsAreCombined) {
  // From the start, two steps down reach the third paragraph, so all three are joined with a blank
  // at each seam. The first one's centring stays for the whole, and the underline stays with b.
  EXPECT_EQ(after(L"\\pxqc;a\\P\\pq*;{\\Lb}\\Pc", {L"!key shift+down", L"!key shift+down", command(64550)}),
            L"\\pxqc;a {\\Lb} c");
  // The selection reaches into the second item but not into the third: label 2 goes with the seam,
  // and c moves up from 3 to 2.
  EXPECT_EQ(after(L"\\pxi-3,l3,t3;1.\ta\\P2.\tb\\P3.\tc",
                  {L"!key shift+down", L"!key shift+right", command(64550)}),
            L"\\pxi-3,l3,t3;1.\ta b\\P2.\tc");
  EXPECT_EQ(after(L"a\\Pb", {L"!key ctrl+a", command(64550), L"!key ctrl+z"}), L"a\\Pb");
}

TEST_F(ListsInPlace, TextStaysThatIsDroppedWhereItStands) {
  const auto drop = [](InplaceSession& session) {
    EXPECT_TRUE(
        session.mouse.dropSelection(std::max(session.model->anchor(), session.model->active()), false));
  };
  for (const wchar_t* text : {L"ab\\Pcd", L"ab\\P\\Pcd"}) {
    EXPECT_EQ(after(text, {L"!key end", L"!key shift+right", drop}), text);
    EXPECT_EQ(after(text, {L"!key shift+end", drop}), text);
  }
}

TEST_F(ListsInPlace, AreSwitchedOffAndOnForTheWholeText) {
  editor.options.promptNumbering = false;
  const wchar_t* list = L"\\pxi-3,l3,t3;1.\ta\\P2.\tb";
  const KxDbObjectId id = addMText(list);
  edit(id, {[](InplaceSession& s) { s.editor.options.promptNumbering = false; }, command(64559),
            [](InplaceSession& s) { EXPECT_FALSE(s.model->paragraphAt(0)->listState.isInList()); },
            command(64559),
            [](InplaceSession& s) { EXPECT_TRUE(s.model->paragraphAt(1)->listState.isInList()); }});
  EXPECT_EQ(contentsOf(id), list);
}

}  // namespace
