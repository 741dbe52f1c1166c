/*
 * Checks that numbers, labels and the text stay in step through whatever is done to a list. Tests
 * load a text, place the caret or a selection, call the numbering and compare the whole text,
 * often followed by checkLists(), which compares the states with the characters that are really
 * there. The last test has no expected texts: it makes random changes and relies on checkLists()
 * and checkOtherLists() after each step. What an operation touches depends on the caret or
 * selection, so that is set first.
 */
#include <set>

#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "tests/kxmd/text/model/lists/numbered_text.h"
#include "tests/support/random_numbers.h"
#include "text/model/pasted_text.h"

namespace {

class Numbering : public NumberedText {
 protected:
  // Every number follows from the one before it, and every label stands in the text as its state says.
  void checkLists() {
    std::map<int, ListNumberingState> last;
    for (int i = 0; i < editor.paragraphCount(); ++i) {
      const ListNumberingState& state = editor.paragraphAt(i)->listState;
      if (state.isInList()) {
        // The first item of a list may have any number; later ones must follow the item before
        // them in the same list, even when other lists stand between.
        const auto [before, isFirst] = last.try_emplace(state.list, state);
        EXPECT_TRUE(isFirst || state.follows(before->second)) << i;
        before->second = state;
      }
      std::wstring label, shown;
      // A label is made up of the parts of all its levels, as in 1.1. for the second level, and
      // ends in one tab. Outside a list it is empty, so nothing may stand before the start of the
      // text.
      for (int level = 0; level < state.depth; ++level) label += state.labelText(level).view();
      if (state.isInList()) label += L'\t';
      for (const TextEditorLocation& place : placesBefore(editor.paragraphStartLocation(i)))
        shown += place.getFragment()->text().view();
      EXPECT_EQ(shown, label);
    }
  }

  struct Item {
    int list;
    std::wstring label;
  };
  std::vector<Item> items() const {
    std::vector<Item> all;
    for (const auto& paragraph : editor.paragraphs())
      all.push_back({paragraph->listState.list, std::wstring(paragraph->listState.labelText().view())});
    return all;
  }
  // Lists that the paragraphs neither were in nor have come into are as before.
  void checkOtherLists(const std::vector<Item>& before, int first, int last) const {
    // Paragraphs are compared by index, so no paragraph may have been added or removed since
    // before was taken.
    const std::vector<Item> now = items();
    std::set<int> changed;
    for (int i = first; i <= std::min(last, editor.paragraphCount() - 1); ++i)
      changed.insert({before[i].list, now[i].list});
    for (std::size_t i = 0; i < now.size(); ++i)
      if (!changed.contains(before[i].list) && !changed.contains(now[i].list)) {
        EXPECT_EQ(now[i].label, before[i].label);
      }
  }
};

TEST_F(Numbering, TurnsParagraphsIntoListsAndBack) {
  loadPlain(L"a/b//c/");
  select(0, 3);
  numbering.setListType(kDecimal);
  // The empty paragraph gets no label and does not interrupt the count.
  EXPECT_EQ(textOf(editor), L"1.>a/2.>b//3.>c/");
  EXPECT_EQ(editor.paragraphAt(3)->format.leftIndent, 3);
  numbering.setListType(kUpperLetters);
  EXPECT_EQ(textOf(editor), L"A.>a/B.>b//C.>c/");
  checkLists();
  numbering.setListType(kNotNumbered);
  EXPECT_EQ(textOf(editor), L"a/b//c/");
  // Leaving the list takes back the indent of 3 that came with it.
  EXPECT_EQ(editor.paragraphAt(3)->format.leftIndent, 0);
}

// Each with the lines that are chosen, or the one at the caret.
TEST_F(Numbering, ChangesOnlyTheListThatTheLinesJoin) {
  constexpr int kCaret = -1;
  // A line joins the list that touches it, with empty lines not counting as a gap: x between B and
  // a list below becomes its item 1, and c moves on to 2. With plain text on both sides, as in
  // B/x/C, the list above goes on. Where both neighbours have lists, the wanted type decides.
  const struct {
    const wchar_t* before;
    int first, last;
    unsigned type;
    const wchar_t* after;
  } cases[] = {
      {L"A/1.>a/2.>b/x/B/1.>c/2.>d/(1)>e/", 3, kCaret, kDecimal, L"A/1.>a/2.>b/3.>x/B/1.>c/2.>d/(1)>e/"},
      {L"A/1.>a/2.>b/B/x//1.>c/2.>d/", 4, kCaret, kDecimal, L"A/1.>a/2.>b/B/1.>x//2.>c/3.>d/"},
      {L"A/1.>a/2.>b/B/x/y/1.>c/", 4, 5, kDecimal, L"A/1.>a/2.>b/B/1.>x/2.>y/3.>c/"},
      {L"1.>a/B/x/C/1.>c/", 2, kCaret, kDecimal, L"1.>a/B/2.>x/C/1.>c/"},
      {L"1.>a/2.>b//x/", 3, kCaret, kDecimal, L"1.>a/2.>b//3.>x/"},
      {L"1.>a/x/a.>b/b.>c/", 1, kCaret, kLowerLetters, L"1.>a/a.>x/b.>b/c.>c/"},
      {L"1.>a/1.1.>b/x/1.2.>c/2.>d/", 2, kCaret, kDecimal, L"1.>a/1.1.>b/1.2.>x/1.3.>c/2.>d/"},
      {L"1.>a/1.a)>b/x/2.>d/", 2, kCaret, kDecimal, L"1.>a/1.a)>b/2.>x/3.>d/"},
      {L"(1)>a/x/B/(1)>b/", 1, kCaret, kDecimal, L"(1)>a/(2)>x/B/(1)>b/"},
      {L"->a/x/", 1, kCaret, kBullet, L"->a/->x/"},
      {L"(1)>a/x/", 1, kCaret, kBullet, L"(1)>a/\u00B7>x/"},
      // What has the type already stays, unless it is chosen together with what stands above it.
      {L"1.>a/B/1.>b/2.>c/", 2, kCaret, kDecimal, L"1.>a/B/1.>b/2.>c/"},
      {L"1.>a/x/1.>b/2.>c/", 0, 2, kDecimal, L"1.>a/2.>x/3.>b/4.>c/"},
      // Another type begins with its first label, and keeps its separators.
      {L"5.>a/6.>b/", 0, kCaret, kLowerLetters, L"a.>a/b.>b/"},
      {L"(1)>a/(2)>b/(3)>c/", 1, kCaret, kLowerLetters, L"(1)>a/(a)>b/(b)>c/"},
      {L"(1)>a/(1)a.>b/(2)>c/", 0, 2, kBullet, L"\u00B7>a/\u00B7\u00B7>b/\u00B7>c/"},
      {L"1.>a/1.1.>b/1.2.>c/2.>d/", 2, kCaret, kLowerLetters, L"1.>a/1.1.>b/1.a.>c/2.>d/"},
      {L"3.1.>a/4.>b/", 0, kCaret, kLowerLetters, L"3.a.>a/4.>b/"},
      {L"a.>a/B/1.>b/2.>c/", 2, 3, kLowerLetters, L"a.>a/B/a.>b/b.>c/"},
      {L"a.>a/1.>b/2.>c/", 1, 2, kLowerLetters, L"a.>a/b.>b/c.>c/"},
  };
  for (const auto& one : cases) {
    load(one.before);
    // The caret stands for the rest of the list from that line on, a selection for its own lines,
    // so both are needed to cover the cases.
    if (one.last == kCaret)
      goTo(one.first);
    else
      select(one.first, one.last);
    numbering.setListType(one.type);
    EXPECT_EQ(textOf(editor), one.after) << text::toUtf8(one.before);
    checkLists();
  }
}

TEST_F(Numbering, TakesNoFormatsFromLinesWithoutAList) {
  load(L"H/1.>a/2.>b/x/");
  for (int i = 0; i < 4; ++i) editor.paragraphAt(i)->setLeftIndent(7);
  select(0, 3);
  numbering.setListType(kNotNumbered);
  EXPECT_EQ(textOf(editor), L"H/a/b/x/");
  // The first and the last line were selected too, but had no list to leave, so their indent of 7
  // is their own and stays.
  for (int i = 0; i < 4; ++i) EXPECT_EQ(editor.paragraphAt(i)->format.leftIndent, i == 0 || i == 3 ? 7 : 0);
}

TEST_F(Numbering, ChangesTheRestOfTheListFromTheCaretOn) {
  load(L"1.>a/2.>b/3.>c/");
  goTo(1);
  numbering.setListType(kLowerLetters);
  // Item a is above the caret and keeps its number; b starts the letters and c follows it.
  EXPECT_EQ(textOf(editor), L"1.>a/a.>b/b.>c/");
  EXPECT_EQ(editor.anchor(), editor.paragraphStartLocation(1));
  numbering.setListType(kNotNumbered);
  // Removing works on the caret's line alone, unlike the change of type above: c stays in its list
  // and becomes its first item.
  EXPECT_EQ(textOf(editor), L"1.>a/b/a.>c/");
  checkLists();
}

TEST_F(Numbering, NumbersAllThatFollowsAChange) {
  load(L"1.>a/2.>b/2.1.>c/3.>d/");
  goTo(0);
  // Behind the a, so that the break leaves an empty paragraph between a and b for the list to go
  // on in.
  editor.setCaret(editor.anchor().next(LineEnds::Skip));
  editor.cursor().insertParagraphBreak();
  editor.setCaret(TextEditorLocation(editor, 1));
  EXPECT_TRUE(numbering.continueListInNext(0));
  EXPECT_EQ(textOf(editor), L"1.>a/2.>/3.>b/3.1.>c/4.>d/");
  EXPECT_EQ(editor.anchor(), editor.paragraphStartLocation(1));
  goTo(2);
  numbering.restartNumbering();
  // The sub-item is renumbered along with its item: 3.1. becomes 1.1. when 3. becomes 1.
  EXPECT_EQ(textOf(editor), L"1.>a/2.>/1.>b/1.1.>c/2.>d/");
  checkLists();
  numbering.continueNumbering();
  EXPECT_EQ(textOf(editor), L"1.>a/2.>/3.>b/3.1.>c/4.>d/");
  numbering.unlinkParagraph(2, LabelCharacters::Remove);
  // With b out of the list, its sub-item c falls to the empty item 2 above it.
  EXPECT_EQ(textOf(editor), L"1.>a/2.>/b/2.1.>c/3.>d/");
  checkLists();
  // The last paragraph has no next one, and paragraph 2 is no longer in a list, so there is
  // nothing to go on with.
  EXPECT_FALSE(numbering.continueListInNext(4));
  EXPECT_FALSE(numbering.continueListInNext(2));
}

TEST_F(Numbering, KeepsListsOfAnotherTypeBelowTheirItem) {
  load(L"1.>a/1.1.>b/1.2.>c/2.>d/");
  select(1, 2);
  numbering.setListType(kLowerLetters);
  EXPECT_EQ(textOf(editor), L"1.>a/1.a.>b/1.b.>c/2.>d/");
  checkLists();
  const auto beginWithAnItem = [&] {
    // The break comes before the a but behind its label, so an empty item 1 is left and a becomes
    // item 2.
    editor.setCaret(editor.paragraphStartLocation(0));
    editor.cursor().insertParagraphBreak();
    ASSERT_TRUE(numbering.continueListInNext(0));
  };
  beginWithAnItem();
  EXPECT_EQ(textOf(editor), L"1.>/2.>a/2.a.>b/2.b.>c/3.>d/");
  // The letters start at c here. When their item gets a new number they begin anew, so 1.c.
  // becomes 2.a. and 1.d. becomes 2.b.
  load(L"1.>a/1.c.>b/1.d.>c/2.>d/");
  beginWithAnItem();
  EXPECT_EQ(textOf(editor), L"1.>/2.>a/2.a.>b/2.b.>c/3.>d/");
  checkLists();
}

TEST_F(Numbering, GoesOnWithTheListThatHasTheNumberBefore) {
  load(L"1.>a/1.1.>b/1.>c/1.2.>d/");
  editor.setCaret(editor.paragraphStartLocation(0));
  editor.cursor().insertParagraphBreak();
  ASSERT_TRUE(numbering.continueListInNext(0));
  // Item c has a list of its own and keeps its 1. The 1.2. followed 1.1. across it, so it goes on
  // with that list as 2.2.
  EXPECT_EQ(textOf(editor), L"1.>/2.>a/2.1.>b/1.>c/2.2.>d/");
}

TEST_F(Numbering, ContinuesAListWithAllThatIsPasted) {
  load(L"1.>a/1.1.>b/1.2.>c/2.>d/y/");
  select(0, 2);
  const HWND window = host.machine.windows.create({});
  editor.copyToClipboard(window);
  editor.setCaret(TextEditorLocation(editor, 4));
  ASSERT_TRUE(editor.pasteFromClipboard(window, PasteMode::Everything, false));
  // The copied 1. becomes 3. as it goes on with the list above, its sub-items take that number,
  // and y remains a line without a label.
  EXPECT_EQ(textOf(editor), L"1.>a/1.1.>b/1.2.>c/2.>d/3.>a/3.1.>b/3.2.>c/y/");
  checkLists();
}

TEST_F(Numbering, LeavesTheLabelAsTextWhenAsked) {
  load(L"1.>a/2.>b/3.>c/");
  numbering.unlinkParagraph(1, LabelCharacters::Keep);
  // The characters 2. and the tab are now ordinary text, so c counts as the second item although a
  // 2. still stands above it.
  EXPECT_EQ(textOf(editor), L"1.>a/2.>b/2.>c/");
  EXPECT_EQ(numbering.listTypeAt(1), kNotNumbered);
  // The text that was kept is enough to find the label again, and c returns to 3.
  EXPECT_TRUE(numbering.detectListAt(1));
  EXPECT_EQ(textOf(editor), L"1.>a/2.>b/3.>c/");
  checkLists();
}

TEST_F(Numbering, LeavesItemsThatASelectionCovers) {
  load(L"1.>a/2.>b/3.>c/4.>d/");
  // Fragment 4 of the third line is its paragraph end, behind 3, the dot, the tab and c.
  editor.setSelectionRange(editor.paragraphStartLocation(0), TextEditorLocation(editor, 2, 0, 4));
  numbering.unlinkSelectedParagraphs(false);
  EXPECT_EQ(textOf(editor), L"1.>a/b/c/2.>d/");
  // Three label characters went from before the selection's end, so 4 becomes 1.
  EXPECT_EQ(editor.active(), TextEditorLocation(editor, 2, 0, 1));

  load(L"1.>a/2.>b/3.>c/4.>d/");
  // This selection ends behind the label of c and takes in none of its text, so c keeps its label,
  // while a and b lose theirs.
  editor.setSelectionRange(editor.paragraphStartLocation(0), editor.paragraphStartLocation(2));
  numbering.unlinkSelectedParagraphs(false);
  EXPECT_EQ(textOf(editor), L"a/b/1.>c/2.>d/") << "the last stays whole";
}

// Opening a text must not change it.
TEST_F(Numbering, FindsListsWithoutTouchingTheText) {
  loadPlain(L"1.>a/2.>b/x/1.>c/2.>d/5.>e/01.>f/------------>g/3.>h/");
  // Underlines just the 3 of the last label, which is then not taken for one, even though the 5.
  // further up is.
  editor.setSelectionRange(TextEditorLocation(editor, 8), TextEditorLocation(editor, 8, 0, 1));
  editor.selection()->setUnderline(true);
  editor.paragraphAt(3)->setLeftIndent(7);
  KxArray<KxDbField*> fields;
  const KxString before = editor.writeContents(fields, false);
  numbering.detectAllLists(LabelSeparator::Tab);
  EXPECT_EQ(editor.writeContents(fields, false), before);
  std::wstring types;
  for (int i = 0; i < editor.paragraphCount(); ++i) types += std::to_wstring(numbering.listTypeAt(i));
  // The zeros are the x, the label with a leading zero, the long row of dashes and the label that
  // is partly underlined. The indent given to c does not keep it out of a list.
  EXPECT_EQ(types, L"220222000");
  const auto listAt = [&](int item) { return editor.paragraphAt(item)->listState.list; };
  EXPECT_EQ(listAt(4), listAt(3));
  // A 5. does not follow a 2., so it starts another list.
  EXPECT_NE(listAt(5), listAt(4));
  checkLists();
}

TEST_F(Numbering, KeepsTheNumbersOfTextFromElsewhere) {
  const auto detected = [&](const wchar_t* text) {
    loadPlain(text);
    numbering.makeTypedLists(0, editor.paragraphCount() - 1, {});
    checkLists();
    return textOf(editor);
  };
  // A 7. neither follows 2. nor starts a list here, so it stays as typed. Labels that are taken up
  // get a tab for their blank.
  EXPECT_EQ(detected(L"1. a/2. b/x/1. c/2. d/7. e/- f/"), L"1.>a/2.>b/x/1.>c/2.>d/7. e/->f/");
  EXPECT_EQ(detected(L"1. a/2. b/1) c/2. d/1) e/2) f/3) g/3. h/"),
            L"1.>a/2.>b/1)>c/2. d/1)>e/2)>f/3)>g/3.>h/");
}

TEST_F(Numbering, GivesABulletThatBecomesANumberTheFontOfItsText) {
  loadPlain(L"a/");
  // The first fragment of the text belongs to the label once there is one, and to the a before
  // that.
  const auto labelFont = [&] { return editor.startLocation().getFragment()->attributes()->font(); };
  const KxString textFont = labelFont();
  numbering.setListType(kBullet);
  EXPECT_EQ(labelFont(), L"Symbol");
  // Refreshing the label's attributes in between must not make the bullet's font pass for that of
  // the text.
  editor.refreshListLabelAttributes(0);
  numbering.setListType(kLowerLetters);
  EXPECT_EQ(textOf(editor), L"a.>a/");
  EXPECT_EQ(labelFont(), textFont);
}

TEST_F(Numbering, StaysWholeThroughManyChanges) {
  RandomNumbers random;
  const auto any = [&](int count) { return static_cast<int>(random() % count); };
  editor.mtext()->setWidth(0.001);  // each word on a line of its own
  for (int round = 0; round < 40 && !HasFailure(); ++round) {
    loadPlain(L"a b/c/d/e f g/h/i/j/k l/");
    for (int step = 0; step < 40 && !HasFailure(); ++step) {
      const int paragraph = any(editor.paragraphCount());
      // Two steps in three work from the caret, the others from a selection that may reach any
      // later paragraph.
      if (any(3))
        goTo(paragraph);
      else
        select(paragraph, paragraph + any(editor.paragraphCount() - paragraph));
      // Taken before the change: labels before the caret may grow, shrink or vanish, but the caret
      // has to stay at the same fragment.
      const TextEditorFragment* atCaret = editor.anchor().getFragment();
      const bool isCaret = editor.isSelectionEmpty();
      const std::vector<Item> before = items();
      const int first = std::min(editor.anchor().paragraph, editor.active().paragraph),
                last = std::max(editor.anchor().paragraph, editor.active().paragraph) + 1;
      switch (any(9)) {
        case 0:
          numbering.setListType(any(4));
          break;
        case 1:
          numbering.restartNumbering();
          break;
        case 2:
          numbering.continueNumbering();
          break;
        case 3:
          numbering.unlinkParagraph(paragraph, LabelCharacters::Remove);
          break;
        case 4:
          numbering.continueListInNext(paragraph);
          break;
        case 5:
          numbering.linkToPreviousList(paragraph);
          break;
        case 6:
        // Demoting has two of the nine numbers and promoting one, so that lists tend to grow
        // deeper.
        case 7:
          numbering.demoteParagraph(paragraph);
          break;
        case 8:
          numbering.promoteParagraph(paragraph);
          break;
      }
      EXPECT_TRUE(!isCaret || editor.anchor().getFragment() == atCaret);
      checkLists();
      checkOtherLists(before, first, last);
    }
  }
}

}  // namespace
