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
        const auto [before, isFirst] = last.try_emplace(state.list, state);
        EXPECT_TRUE(isFirst || state.follows(before->second)) << i;
        before->second = state;
      }
      std::wstring label, shown;
      for (int level = 0; level < state.depth; ++level) label += state.labelText(level).view();
      if (state.isInList()) label += L'\t';
      for (const TextEditorLocation& place : placesBefore(editor.paragraphStartLocation(i)))
        shown += place.getFragment()->text().view();
      EXPECT_EQ(shown, label);
    }
  }
};

TEST_F(Numbering, TurnsParagraphsIntoListsAndBack) {
  loadPlain(L"a/b//c/");
  select(0, 3);
  numbering.setListType(kDecimal);
  EXPECT_EQ(textOf(editor), L"1.>a/2.>b//3.>c/");
  EXPECT_EQ(editor.paragraphAt(3)->format.leftIndent, 3);
  numbering.setListType(kUpperLetters);
  EXPECT_EQ(textOf(editor), L"A.>a/B.>b//C.>c/");
  checkLists();
  numbering.setListType(kNotNumbered);
  EXPECT_EQ(textOf(editor), L"a/b//c/");
  EXPECT_EQ(editor.paragraphAt(3)->format.leftIndent, 0);
}

TEST_F(Numbering, ChangesTheRestOfTheListFromTheCaretOn) {
  load(L"1.>a/2.>b/3.>c/");
  goTo(1);
  numbering.setListType(kLowerLetters);
  EXPECT_EQ(textOf(editor), L"1.>a/a.>b/b.>c/");
  EXPECT_EQ(editor.anchor(), editor.paragraphStartLocation(1));
  numbering.setListType(kNotNumbered);
  EXPECT_EQ(textOf(editor), L"1.>a/b/a.>c/");
  checkLists();
}

TEST_F(Numbering, NumbersAllThatFollowsAChange) {
  load(L"1.>a/2.>b/2.1.>c/3.>d/");
  goTo(0);
  editor.setCaret(editor.anchor().next(LineEnds::Skip));
  editor.cursor().insertParagraphBreak();
  editor.setCaret(TextEditorLocation(editor, 1));
  EXPECT_TRUE(numbering.continueListInNext(0));
  EXPECT_EQ(textOf(editor), L"1.>a/2.>/3.>b/3.1.>c/4.>d/");
  EXPECT_EQ(editor.anchor(), editor.paragraphStartLocation(1));
  goTo(2);
  numbering.restartNumbering();
  EXPECT_EQ(textOf(editor), L"1.>a/2.>/1.>b/1.1.>c/2.>d/");
  checkLists();
  numbering.continueNumbering();
  EXPECT_EQ(textOf(editor), L"1.>a/2.>/3.>b/3.1.>c/4.>d/");
  numbering.unlinkParagraph(2, LabelCharacters::Remove);
  EXPECT_EQ(textOf(editor), L"1.>a/2.>/b/2.1.>c/3.>d/");
  checkLists();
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
    editor.setCaret(editor.paragraphStartLocation(0));
    editor.cursor().insertParagraphBreak();
    ASSERT_TRUE(numbering.continueListInNext(0));
  };
  beginWithAnItem();
  EXPECT_EQ(textOf(editor), L"1.>/2.>a/2.a.>b/2.b.>c/3.>d/");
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
  EXPECT_EQ(textOf(editor), L"1.>/2.>a/2.1.>b/1.>c/2.2.>d/");
}

TEST_F(Numbering, ContinuesAListWithAllThatIsPasted) {
  load(L"1.>a/1.1.>b/1.2.>c/2.>d/y/");
  select(0, 2);
  const HWND window = host.machine.windows.create({});
  editor.copyToClipboard(window);
  editor.setCaret(TextEditorLocation(editor, 4));
  ASSERT_TRUE(editor.pasteFromClipboard(window, PasteMode::Everything, false));
  EXPECT_EQ(textOf(editor), L"1.>a/1.1.>b/1.2.>c/2.>d/3.>a/3.1.>b/3.2.>c/y/");
  checkLists();
}

TEST_F(Numbering, LeavesTheLabelAsTextWhenAsked) {
  load(L"1.>a/2.>b/3.>c/");
  numbering.unlinkParagraph(1, LabelCharacters::Keep);
  EXPECT_EQ(textOf(editor), L"1.>a/2.>b/2.>c/");
  EXPECT_EQ(numbering.listTypeAt(1), kNotNumbered);
  EXPECT_TRUE(numbering.detectListAt(1));
  EXPECT_EQ(textOf(editor), L"1.>a/2.>b/3.>c/");
  checkLists();
}

TEST_F(Numbering, LeavesItemsThatASelectionCovers) {
  load(L"1.>a/2.>b/3.>c/4.>d/");
  editor.setSelectionRange(editor.paragraphStartLocation(0), TextEditorLocation(editor, 2, 0, 4));
  numbering.unlinkSelectedParagraphs(false);
  EXPECT_EQ(textOf(editor), L"1.>a/b/c/2.>d/");
  EXPECT_EQ(editor.active(), TextEditorLocation(editor, 2, 0, 1));

  load(L"1.>a/2.>b/3.>c/4.>d/");
  editor.setSelectionRange(editor.paragraphStartLocation(0), editor.paragraphStartLocation(2));
  numbering.unlinkSelectedParagraphs(false);
  EXPECT_EQ(textOf(editor), L"a/b/1.>c/2.>d/") << "the last stays whole";
}

// Opening a text must not change it.
TEST_F(Numbering, FindsListsWithoutTouchingTheText) {
  loadPlain(L"1.>a/2.>b/x/1.>c/2.>d/5.>e/01.>f/------------>g/3.>h/");
  editor.setSelectionRange(TextEditorLocation(editor, 8), TextEditorLocation(editor, 8, 0, 1));
  editor.selection()->setUnderline(true);
  editor.paragraphAt(3)->setLeftIndent(7);
  KxArray<KxDbField*> fields;
  const KxString before = editor.writeContents(fields, false);
  numbering.detectAllLists(LabelSeparator::Tab);
  EXPECT_EQ(editor.writeContents(fields, false), before);
  std::wstring types;
  for (int i = 0; i < editor.paragraphCount(); ++i) types += std::to_wstring(numbering.listTypeAt(i));
  EXPECT_EQ(types, L"220222000");
  const auto listAt = [&](int item) { return editor.paragraphAt(item)->listState.list; };
  EXPECT_EQ(listAt(4), listAt(3));
  EXPECT_NE(listAt(5), listAt(4));
  checkLists();
}

TEST_F(Numbering, KeepsTheNumbersOfTextFromElsewhere) {
  const auto detected = [&](const wchar_t* text) {
    loadPlain(text);
    numbering.makeTypedLists(0, editor.paragraphCount() - 1, true);
    checkLists();
    return textOf(editor);
  };
  EXPECT_EQ(detected(L"1. a/2. b/x/1. c/2. d/7. e/- f/"), L"1.>a/2.>b/x/1.>c/2.>d/7. e/->f/");
  EXPECT_EQ(detected(L"1. a/2. b/1) c/2. d/1) e/2) f/3) g/3. h/"),
            L"1.>a/2.>b/1)>c/2. d/1)>e/2)>f/3)>g/3.>h/");
}

TEST_F(Numbering, GivesABulletThatBecomesANumberTheFontOfItsText) {
  loadPlain(L"a/");
  const auto labelFont = [&] { return editor.startLocation().getFragment()->attributes()->font(); };
  const KxString textFont = labelFont();
  numbering.setListType(kBullet);
  EXPECT_EQ(labelFont(), L"Symbol");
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
      if (any(3))
        goTo(paragraph);
      else
        select(paragraph, paragraph + any(editor.paragraphCount() - paragraph));
      const TextEditorFragment* atCaret = editor.anchor().getFragment();
      const bool isCaret = editor.isSelectionEmpty();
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
        case 7:
          numbering.demoteParagraph(paragraph);
          break;
        case 8:
          numbering.promoteParagraph(paragraph);
          break;
      }
      EXPECT_TRUE(!isCaret || editor.anchor().getFragment() == atCaret);
      checkLists();
    }
  }
}

}  // namespace
