/*
 * Checks what changes together when a list item moves to another level, and what can be taken
 * back. Tests load a numbered text, call the numbering directly and compare the labels, formats or
 * caret position. Moving an item renumbers those behind it, while formats are shared along a level
 * just by items that had the same before. The last two tests cover states that are kept outside
 * the text: a remembered paragraph format, and list states put back after a reload.
 */
#include "tests/kxmd/text/model/lists/numbered_text.h"

namespace {

using ListLevels = NumberedText;

TEST_F(ListLevels, ChangeWithAllThatFollows) {
  // Going back need not restore the text. An item that is already one level below the one above it
  // stays there when demoted, so promoting it moves it on to 2. A line without a list becomes an
  // item when demoted and stays one when promoted.
  const struct {
    const wchar_t* before;
    int item;
    const wchar_t* deeper;
    const wchar_t* back;
  } cases[] = {
      {L"1.>a/2.>b/3.>c/", 1, L"1.>a/1.1.>b/2.>c/", L"1.>a/2.>b/3.>c/"},
      {L"1.>a/1.1.>b/2.>c/3.>d/", 2, L"1.>a/1.1.>b/1.2.>c/2.>d/", L"1.>a/1.1.>b/2.>c/3.>d/"},
      // Its own items stay on their level.
      {L"1.>a/2.>b/2.1.>c/3.>d/", 1, L"1.>a/1.1.>b/1.2.>c/2.>d/", L"1.>a/2.>b/2.1.>c/3.>d/"},
      {L"1.>a/1.1.>b/2.>c/2.1.>d/", 2, L"1.>a/1.1.>b/1.2.>c/1.3.>d/", L"1.>a/1.1.>b/2.>c/2.1.>d/"},
      {L"1.>a/2.>b/", 0, L"1.1.>a/2.>b/", L"1.>a/2.>b/"},
      {L"1.>a/1.1.>b/", 1, L"1.>a/1.1.>b/", L"1.>a/2.>b/"},
      {L"x/1.>a/", 0, L"1.>x/2.>a/", L"1.>x/2.>a/"},
  };
  for (const auto& one : cases) {
    load(one.before);
    numbering.demoteParagraph(one.item);
    EXPECT_EQ(textOf(editor), one.deeper);
    numbering.promoteParagraph(one.item);
    EXPECT_EQ(textOf(editor), one.back) << text::toUtf8(one.before);
  }
}

TEST_F(ListLevels, ChangeWithTabBehindTheLabelOnly) {
  load(L"1.>a/2.>b/x/");
  // These carets stand behind b, before the label, and in a line without a list. In 2.>b/ the
  // label takes fragments 0 to 2 and b is 3, so 4 is the paragraph's end.
  for (const TextEditorLocation& elsewhere :
       {TextEditorLocation(editor, 1, 0, 4), TextEditorLocation(editor, 1), TextEditorLocation(editor, 2)}) {
    editor.setCaret(elsewhere);
    EXPECT_FALSE(numbering.shiftLevelOnTab(true));
  }
  EXPECT_EQ(textOf(editor), L"1.>a/2.>b/x/");
  goTo(1);
  EXPECT_TRUE(numbering.shiftLevelOnTab(true));
  EXPECT_EQ(textOf(editor), L"1.>a/1.1.>b/x/");
  // The label has grown from three characters to five, and the caret has moved along with its
  // text.
  EXPECT_EQ(editor.anchor(), TextEditorLocation(editor, 1, 0, 5));  // before "b"

  load(L"1.>a/2.>b/3.>c/");
  editor.setSelectionRange(editor.paragraphStartLocation(0).next(LineEnds::Skip),
                           editor.paragraphStartLocation(2));
  EXPECT_TRUE(numbering.shiftLevelOnTab(true));
  // The selection starts behind the a, whose item stays; c moves, although the selection ends
  // right behind its label.
  EXPECT_EQ(textOf(editor), L"1.>a/1.1.>b/1.2.>c/");
}

TEST_F(ListLevels, ShareTheFormatsThatWereTheSame) {
  load(L"1.>a/1.1.>b/2.>c/3.>d/x/");
  const auto leftIndents = [&] {
    std::vector<double> indents;
    for (const auto& paragraph : editor.paragraphs()) indents.push_back(paragraph->format.leftIndent);
    return indents;
  };
  editor.paragraphAt(3)->setLeftIndent(9);
  numbering.setIndentAcrossLevel(2, &TextEditorParagraphFormat::leftIndent, 4);
  // Item c passes its indent on to a, which has the same level and had the same indent. The
  // sub-item b is on another level, and d has a 9 of its own.
  EXPECT_EQ(leftIndents(), (std::vector<double>{4, 0, 4, 9, 0}));
  numbering.setIndentAcrossLevel(4, &TextEditorParagraphFormat::leftIndent, 5);
  EXPECT_EQ(leftIndents(), (std::vector<double>{4, 0, 4, 9, 0}));

  numbering.setTabStopAcrossLevel(0, 20, 1);
  // Until now d shared the tab stop, because its stops were the same even though its indent was
  // not. The extra stop ends that, so the next call passes it by.
  editor.paragraphAt(3)->addTabStop(30, 0);
  numbering.setTabStopAcrossLevel(0, 20, 2);
  EXPECT_EQ(editor.paragraphAt(2)->format.tabStops[0], (TextEditorTabStop{20, 2}));
  EXPECT_EQ(editor.paragraphAt(3)->format.tabStops[0], (TextEditorTabStop{20, 1}));
  EXPECT_EQ(editor.paragraphAt(1)->format.tabStops.count(), 0);
}

TEST_F(ListLevels, GiveAnAutomaticListBackAsItWasTyped) {
  loadPlain(L"1. a>b/");
  TextEditorParagraph* paragraph = editor.paragraphAt(0);
  paragraph->setFirstIndent(1);
  paragraph->addTabStop(20, 0);
  // Keeps the format from before the list; undoAutoList() has to return to this one and not to the
  // one remembered after the tab below.
  editor.rememberParagraphFormat(L" ");
  const TextEditorParagraphFormat typed = paragraph->format;
  ASSERT_TRUE(numbering.detectListAt(0));
  numbering.applyListIndents(0, ListIndents::IndentAndHang);
  const TextEditorParagraphFormat listed = paragraph->format;
  // The text is indented to the tab stop at 20, and the blank behind the label has become a tab.
  EXPECT_EQ(listed.leftIndent, 20);
  EXPECT_EQ(textOf(editor), L"1.>a>b/");
  editor.rememberParagraphFormat(L"\t");  // typed later, in the list

  numbering.unlinkParagraph(0, LabelCharacters::Keep);
  numbering.undoAutoList(0);
  EXPECT_EQ(textOf(editor), L"1. a>b/");
  EXPECT_EQ(paragraph->format.firstIndent, typed.firstIndent);
  EXPECT_EQ(paragraph->format.leftIndent, typed.leftIndent);
  EXPECT_EQ(paragraph->format.tabStops, typed.tabStops);
  // An exchange, not a copy: the format of the list was kept by the undo and comes back here.
  numbering.exchangeRememberedFormat(0);
  EXPECT_EQ(paragraph->format.leftIndent, listed.leftIndent);
}

TEST_F(ListLevels, ComeBackAroundTextThatWasReplaced) {
  load(L"1.>a/2.>b/3.>c/");
  for (int i = 0; i < 3; ++i)
    (i < 1 ? numbering.headStates : numbering.tailStates).push_back(editor.paragraphAt(i)->listState);
  loadPlain(L"1.>a/x/2.>b/3.>c/");
  numbering.restoreStates();
  numbering.restartNumbering();
  EXPECT_EQ(textOf(editor), L"1.>a/x/2.>b/3.>c/");
  // Shows that the states are linked again and not just the text alike: without item 1, the others
  // count down.
  numbering.unlinkParagraph(0, LabelCharacters::Remove);
  EXPECT_EQ(textOf(editor), L"a/x/1.>b/2.>c/");

  loadPlain(L"1.>a/");  // fewer than were kept
  numbering.restoreStates();
  EXPECT_EQ(textOf(editor), L"1.>a/");
}

}  // namespace
