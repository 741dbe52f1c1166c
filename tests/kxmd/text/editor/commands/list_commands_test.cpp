/*
 * Changes numbered lists in place by keys, commands and drops, and compares the MText codes that
 * are left. Items must keep their labels, levels and indents, and the numbers must follow the new
 * order. Places are counted in letters without labels, and drops go straight to the session's
 * mouse handler rather than through pointer steps. Paragraph codes are written as differences from
 * the paragraph before, so an expected text may lack codes that its neighbour already sets.
 */
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/command_numbers.h"

namespace {

class ListsInPlace : public InplaceTest {
 protected:
  // Counts characters without those of labels.
  static TextEditorLocation placeOf(const TextEditor& model, std::size_t letter) {
    TextEditorLocation at = model.paragraphStartLocation(0);
    // A paragraph's end counts as one letter. In "1.\ta\P2.\tb", letter 0 is before a, 1 behind it
    // and 2 before b, since the step into the second label goes on to the start of that
    // paragraph's words.
    for (; letter > 0; --letter) {
      at = at.next(LineEnds::Skip);
      if (model.isInListLabel(at)) at = model.paragraphStartLocation(at.paragraph);
    }
    return at;
  }
  static EditStep drop(std::size_t from, std::size_t end, std::size_t to, bool copies = false) {
    // Runs later, inside the session, so the numbers are captured by value and the places looked
    // up in the model as it is then.
    return [=](InplaceSession& session) {
      session.model->setSelectionRange(placeOf(*session.model, from), placeOf(*session.model, end));
      EXPECT_TRUE(session.mouse.dropSelection(placeOf(*session.model, to), copies));
    };
  }
};

TEST_F(ListsInPlace, ParagraphsAreCombined) {
  EXPECT_EQ(after(L"\\pxqc;a\\P\\pq*;{\\Lb}\\Pc",
                  {L"!key shift+down", L"!key shift+down", command(TextCommand::CombineParagraphs)}),
            L"\\pxqc;a {\\Lb} c");
  // The label of the joined item goes with the paragraph end, and the third item becomes 2.
  EXPECT_EQ(after(L"\\pxi-3,l3,t3;1.\ta\\P2.\tb\\P3.\tc",
                  {L"!key shift+down", L"!key shift+right", command(TextCommand::CombineParagraphs)}),
            L"\\pxi-3,l3,t3;1.\ta b\\P2.\tc");
  EXPECT_EQ(after(L"a\\Pb", {L"!key ctrl+a", command(TextCommand::CombineParagraphs), L"!key ctrl+z"}),
            L"a\\Pb");
}

TEST_F(ListsInPlace, TakeNothingThatStandsBeforeALabel) {
  for (const wchar_t* text : {L"\t1.\tmix", L"  1.\tmix\\P2.\tb"})
    EXPECT_EQ(after(text, {L"!key ctrl+end", L"x"}), text + std::wstring(L"x"));
}

TEST_F(ListsInPlace, LoseTheNumberOfAnItemThatDeleteJoins) {
  const wchar_t* list = L"\\pxi-3,l3,t3;1.\ta\\P2.\tb\\P3.\tc";
  EXPECT_EQ(after(list, {L"!key end", L"!key delete", L"x"}), L"\\pxi-3,l3,t3;1.\taxb\\P2.\tc");
  EXPECT_EQ(after(list, {L"!key end", L"!key delete", L"!key ctrl+z"}), list);
}

// What is deleted takes its own number along, not that of the paragraph behind it.
TEST_F(ListsInPlace, KeepTheOtherParagraphsAsTheyAreWhenWholeOnesGo) {
  const std::wstring item = L"\\pxi-3,l3,t3;", inner = L"\\P\\pi-3,l6,t6;", outer = L"\\P\\pi-3,l3,t3;",
                     plain = L"\\P\\pi0,l0,tz;";
  // In the first text, c follows a once b is gone and has the same indents, so substr(0, 2) leaves
  // just \P of its codes.
  const struct {
    std::wstring text, left;
  } kTexts[] = {
      {item + L"1.\ta" + inner + L"1.1.\tb" + outer + L"2.\tc" + inner + L"2.1.\td",
       item + L"1.\ta" + outer.substr(0, 2) + L"2.\tc" + inner + L"2.1.\td"},
      {item + L"1.\ta\\P2.\tb" + plain + L"c", item + L"1.\ta" + plain + L"c"},
      {L"\\pxqc;a\\Pb\\P\\pi-3,l3,ql,t3;1.\tc\\P2.\td", L"\\pxqc;a\\P\\pi-3,l3,ql,t3;1.\tc\\P2.\td"},
  };
  const auto deleted = [this](const std::wstring& text, std::vector<EditStep> steps) {
    // Shift+Home puts the end of the selection at the start of the third paragraph, so the second
    // is chosen whole, with its end.
    steps.insert(steps.begin(), {L"!key down", L"!key home", L"!key shift+down", L"!key shift+home"});
    return after(text.c_str(), steps);
  };
  for (const auto& [text, left] : kTexts) {
    // The same result by two deletes: the first empties the paragraph, the second removes it.
    EXPECT_EQ(after(text.c_str(), {L"!key down", L"!key shift+end", L"!key delete", L"!key delete"}), left);
    for (const wchar_t* key : {L"!key delete", L"!key backspace", L"!key ctrl+x"}) {
      EXPECT_EQ(deleted(text, {key}), left) << key;
      EXPECT_EQ(deleted(text, {key, L"!key ctrl+z"}), text) << key;
    }
    EXPECT_EQ(deleted(text, {L"!key ctrl+x", L"!key ctrl+v"}), text);
  }
}

// The end of the first item stands alone on a line in the narrow one.
TEST_F(ListsInPlace, AreTheSameHoweverTheirLinesWrap) {
  for (const double width : {200, 20}) {
    const auto afterSteps = [&](const std::vector<EditStep>& steps) {
      const KxDbObjectId id = addMText(L"\\pxi-3,l3,t3;1.\ta\t\\P2.\tb");
      KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(width);
      edit(id, steps);
      return contentsOf(id);
    };
    EXPECT_EQ(afterSteps({L"!key right", L"!key right", L"!key delete", L"x"}), L"\\pxi-3,l3,t3;1.\ta\txb")
        << width;
    // A copy of an item's whole words brings its end along: a and the tab go behind b, and x
    // starts item 3.
    EXPECT_EQ(afterSteps({L"!key right", L"!key right", L"!key shift+left", L"!key shift+left",
                          L"!key ctrl+c", L"!key ctrl+end", L"!key ctrl+v", L"x"}),
              L"\\pxi-3,l3,t3;1.\ta\t\\P2.\tba\t\\P3.\tx")
        << width;
  }
}

TEST_F(ListsInPlace, AreLeftWithTheirIndentsByAllThatTheTextHas) {
  EXPECT_EQ(after(L"\\pxi-3,l3,t3;1.\ta", {L"!key end", L"!key backspace", L"!key delete", L"b"}), L"b");
  EXPECT_EQ(after(L"\\pxi-3,l3,t3;1.\ta\\P2.\tb", {L"!key ctrl+a", L"!key delete", L"c"}), L"c");
}

// Only the model gets such a selection.
TEST_F(ListsInPlace, GoOnWhereASelectionBeganInALabel) {
  // The label stays though the selection starts in it: Enter replaces a alone, leaving item 1
  // empty and putting c before b in item 2.
  EXPECT_EQ(after(L"\\pxi-3,l3,t3;1.\tab", {[](InplaceSession& s) {
                                              s.model->setSelectionRange(s.model->startLocation(),
                                                                         placeOf(*s.model, 1));
                                            },
                                            L"!key enter", L"c"}),
            L"\\pxi-3,l3,t3;1.\t\\P2.\tcb");
}

TEST_F(ListsInPlace, TextStaysThatIsDroppedWhereItStands) {
  // The drop goes to the later end of the selection, whichever way it was made.
  const auto dropThere = [](InplaceSession& session) {
    EXPECT_TRUE(
        session.mouse.dropSelection(std::max(session.model->anchor(), session.model->active()), false));
  };
  const wchar_t* formatted = L"\\pxqc;ab\\P\\pqr;cd";
  EXPECT_EQ(after(formatted, {L"!key shift+down", dropThere}), formatted);
  for (const wchar_t* text : {L"ab\\Pcd", L"ab\\P\\Pcd"}) {
    EXPECT_EQ(after(text, {L"!key end", L"!key shift+right", dropThere}), text);
    EXPECT_EQ(after(text, {L"!key shift+end", dropThere}), text);
  }
}

// Whatever is dragged wherever, items stay items and are numbered in their order.
TEST_F(ListsInPlace, KeepTheirLabelsWhenTextIsDragged) {
  const std::wstring text = L"a\nbcd\nef\ngh";
  const auto listOf = [](const std::wstring& letters) {
    std::wstring contents = L"\\pxi-3,l3,t3;1.\t";
    int number = 1;
    for (const wchar_t c : letters)
      contents += c == L'\n' ? L"\\P" + std::to_wstring(++number) + L".\t" : std::wstring(1, c);
    return contents;
  };
  // The last letter is never in the selection, as end stays below the size. The uneven steps of
  // end and the remainder by 3 thin out the combinations.
  for (std::size_t from = 0; from < text.size(); ++from)
    for (std::size_t end = from + 1; end < text.size(); end += 1 + end % 2)
      for (std::size_t to = 0; to <= text.size(); ++to) {
        // A drop at end itself stays among the cases; when it moves, it has to change nothing.
        if ((to >= from && to < end) || (from + 2 * end + to) % 3 != 0) continue;
        const bool copies = (from + end + to) % 4 == 0;
        std::wstring expected = text;
        expected.insert(to, text.substr(from, end - from));
        // A piece inserted before its old place has pushed that place on by its own length, so it
        // now starts at end. With from 2, end 3 and to 1 the text begins "ab\nbcd", and the b at 3
        // is erased.
        if (!copies) expected.erase(to <= from ? end : from, end - from);
        if (to == text.size() && expected.ends_with(L'\n'))
          expected.pop_back();  // a new item that stays empty
        const std::wstring dropped = after(listOf(text).c_str(), {drop(from, end, to, copies)});
        EXPECT_EQ(dropped, listOf(expected))
            << from << "-" << end << " to " << to << (copies ? " copied" : "");
      }
}

TEST_F(ListsInPlace, KeepTheirLevelsWhenItemsAreDragged) {
  const std::wstring outer = L"\\pxi-3,l3,t3;", inner = L"\\pi-3,l6,t6;";
  const std::wstring list = outer + L"1.\ta\\P" + inner + L"1.1.\tb\\P1.2.\tc\\P\\pi-3,l3,t3;2.\td";
  // The letters a, b, c and d stand at 0, 2, 4 and 6, so each of these three drops puts whole
  // items down right behind themselves.
  EXPECT_EQ(after(list.c_str(), {drop(0, 2, 2)}), list);
  EXPECT_EQ(after(list.c_str(), {drop(2, 6, 6)}), list);
  EXPECT_EQ(after(list.c_str(), {drop(6, 7, 7)}), list);
  // The inner items now follow d and take its number: 1.1 and 1.2 turn into 2.1 and 2.2.
  EXPECT_EQ(after((list + L"\\P3.\te").c_str(), {drop(2, 6, 8)}),
            outer + L"1.\ta\\P2.\td\\P" + inner + L"2.1.\tb\\P2.2.\tc\\P\\pi-3,l3,t3;3.\te");
  EXPECT_EQ(after((list + L"\\P3.\te").c_str(), {drop(0, 6, 8)}),
            outer + L"1.\td\\P2.\ta\\P" + inner + L"2.1.\tb\\P2.2.\tc\\P\\pi-3,l3,t3;3.\te");
}

TEST_F(ListsInPlace, StayAsTheyAreBehindTheChosenLines) {
  const std::wstring list = L"\\P\\pxi-3,l3,t3;1.\ta\\P2.\tb";
  const auto with = [&](unsigned id) {
    return after((L"Head" + list).c_str(), {L"!key shift+down", command(id)});
  };
  // Shift+Down ends at the start of the first item, which must not count as chosen.
  EXPECT_EQ(with(TextCommand::NoList), L"Head" + list);
  EXPECT_EQ(with(TextCommand::ListUpperLetters), L"\\pxi-3,l3,t3;A.\tHead\\P1.\ta\\P2.\tb");
}

TEST_F(ListsInPlace, KeepTheLastItemThatIsDraggedWithOthers) {
  const std::wstring item = L"\\P\\pi-3,l3,t3;", plain = L"\\P\\pi0,l0,tz;";
  const std::wstring text = L"Head\\P\\pxi-3,l3,t3;1.\taaa\\P2.\tbbb\\P3.\tccc" + plain + L"Tail";
  const std::wstring moved = L"Head\\P\\pxi-3,l3,t3;1.\tccc" + plain + L"Tail" + item + L"2.\taaa\\P3.\tbbb";
  // Takes the end of Head, aaa with its end, and bbb without its end, which still becomes an item.
  // The numbers run on past Tail: ccc is 1, aaa 2 and bbb 3.
  EXPECT_EQ(after(text.c_str(), {drop(4, 12, 21)}), moved);
  EXPECT_EQ(after(text.c_str(), {drop(4, 12, 21), L"!key ctrl+z"}), text);
  EXPECT_EQ(after(text.c_str(), {drop(4, 12, 21), L"!key ctrl+z", L"!key ctrl+y"}), moved);
  // A line stays one, unless it comes before the words of an item.
  const std::wstring list = L"\\pxi-3,l3,t3;1.\ta\\P2.\tbc" + plain + L"W\\Px\\Py";
  EXPECT_EQ(after(list.c_str(), {drop(6, 10, 4)}), L"\\pxi-3,l3,t3;1.\ta\\P2.\tbc" + plain + L"x\\Py\\PW");
  // Here y lands before c, the rest of item 2, and makes that line item 3, while x stays plain.
  EXPECT_EQ(after(list.c_str(), {drop(6, 10, 3)}),
            L"\\pxi-3,l3,t3;1.\ta\\P2.\tb" + plain + L"x" + item + L"3.\tyc" + plain + L"W");
}

// As they would when they were pasted there.
TEST_F(ListsInPlace, KeepTheirNumbersWhenSeveralAreDragged) {
  const std::wstring item = L"\\pxi-3,l3,t3;", plain = L"\\P\\pi0,l0,tz;";
  const std::wstring between = plain + L"c\\P\\pi-3,l3,t3;",
                     lists = item + L"1.\ta\\P2.\tb" + between + L"1.\td\\P2.\te";
  const std::wstring text = lists + plain + L"f\\Pg";
  EXPECT_EQ(after(text.c_str(), {drop(0, 10, 12)}), L"f\\P" + lists + plain + L"g");
  // The copied a and b go on from e, which is 2, while the list behind c starts at 1 again.
  EXPECT_EQ(after(text.c_str(), {drop(0, 10, 12, true)}),
            lists + plain + L"f\\P\\pi-3,l3,t3;3.\ta\\P4.\tb" + between + L"1.\td\\P2.\te" + plain + L"g");
}

TEST_F(ListsInPlace, AreSwitchedOffAndOnForTheWholeText) {
  editor.options.promptNumbering = false;
  const wchar_t* list = L"\\pxi-3,l3,t3;1.\ta\\P2.\tb";
  const KxDbObjectId id = addMText(list);
  edit(id, {[](InplaceSession& s) { s.editor.options.promptNumbering = false; },
            command(TextCommand::ToggleLists),
            [](InplaceSession& s) { EXPECT_FALSE(s.model->paragraphAt(0)->listState.isInList()); },
            command(TextCommand::ToggleLists),
            [](InplaceSession& s) { EXPECT_TRUE(s.model->paragraphAt(1)->listState.isInList()); }});
  // The text has to come back with its numbers and indents, not just be in a list again.
  EXPECT_EQ(contentsOf(id), list);
}

}  // namespace
