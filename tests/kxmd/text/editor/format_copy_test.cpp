/*
 * Copies the format of a marked text to other places and checks which codes the contents have
 * afterwards. One step marks the source and begins the copying, and each later step marks a target
 * and applies the format. The copying stays active over several targets, until something else such
 * as typing ends it. The tests go from character formats to those of whole paragraphs and to list
 * items, where the numbering changes as well.
 */
#include "tests/kxmd/text/editor/inplace_test.h"

namespace {

class FormatCopy : public InplaceTest {
 protected:
  // Offsets count from 0 here and from 1 in the model. The notice also brings the session's
  // current attributes in line with the selection.
  static void select(InplaceSession& session, int from, int to) {
    TextEditorLocation start(*session.model), end(*session.model);
    start.setCharOffset(from + 1, TextSide::Start);
    end.setCharOffset(to + 1, TextSide::Start);
    session.model->setSelectionRange(start, end, SelectionNotice::RefreshAndSyncAttributes);
  }
  static EditStep copyFrom(int from, int to) {
    return [=](InplaceSession& session) {
      select(session, from, to);
      beginFormatCopy(session);
    };
  }
  static EditStep copyTo(int from, int to) {
    return [=](InplaceSession& session) {
      select(session, from, to);
      applyCopiedFormat(session);
    };
  }
};

TEST_F(FormatCopy, GoesToAllThatIsMarkedUntilSomethingElseIsDone) {
  // The copying is begun once and applied twice: cd and e are both underlined, and f stays plain.
  EXPECT_EQ(after(L"{\\Lab} cd ef", {copyFrom(0, 1), copyTo(3, 5), copyTo(6, 7)}),
            L"{\\Lab} {\\Lcd} {\\Le}f");
  EXPECT_EQ(after(L"{\\Lab} cd", {copyFrom(0, 1), copyTo(3, 5), L"!key ctrl+z"}), L"{\\Lab} cd");
  // An empty selection inside cd stands for the whole word, offsets 3 to 5.
  EXPECT_EQ(after(L"{\\Lab} cd", {copyFrom(0, 1), copyTo(4, 4)}), L"{\\Lab} {\\Lcd}")
      << "a click into a word";
  after(L"{\\Lab} cd", {copyFrom(0, 1), L"x", [](InplaceSession& s) { EXPECT_FALSE(isCopyingFormat(s)); }});
}

TEST_F(FormatCopy, TakesTheParagraphsFormatAlongWithWholeParagraphs) {
  const wchar_t* text = L"\\pxqc;ab\\P\\pq*;cd";
  // In ab\Pcd the break is character 2, so 0 to 2 is the whole first paragraph and 3 to 5 the
  // second. Both have to be whole for the alignment to go along. With 0 to 1 as the source or 3 to
  // 4 as the target, the text stays as it was.
  EXPECT_EQ(after(text, {copyFrom(0, 2), copyTo(3, 5)}), L"\\pxqc;ab\\Pcd");
  EXPECT_EQ(after(text, {copyFrom(0, 1), copyTo(3, 5)}), text);
  EXPECT_EQ(after(text, {copyFrom(0, 2), copyTo(3, 4)}), text);
}

// The source stays at its character when paragraphs above get or lose their label.
TEST_F(FormatCopy, MakesListItems) {
  const wchar_t* list = L"a\\P\\pi-3,l3,t3;1.\tb\\P2.\t{\\Lc}";
  const auto wholeParagraph = [](int paragraph, void (*then)(InplaceSession&)) {
    return [=](InplaceSession& session) {
      // Takes the last fragment of the line in which the paragraph starts, so it covers the whole
      // paragraph as long as that has a single line.
      TextEditorLocation end = session.model->paragraphStartLocation(paragraph);
      end.fragment = end.getLine()->fragmentCount() - 1;
      session.model->setSelectionRange(session.model->paragraphStartLocation(paragraph), end);
      then(session);
    };
  };
  // The source is item 2 at first. When paragraph 0 gets a label, b and c move on to 2 and 3, and
  // the underline must still come from c.
  EXPECT_EQ(after(list, {wholeParagraph(2, beginFormatCopy), wholeParagraph(0, applyCopiedFormat),
                         wholeParagraph(1, applyCopiedFormat)}),
            L"\\pxi-3,l3,t3;1.\t{\\La}\\P2.\t{\\Lb}\\P3.\t{\\Lc}");
  EXPECT_EQ(after(L"\\pxi-3,l3,t3;1.\ta\\P2.\tb\\P\\pi0,l0,tz;c",
                  {wholeParagraph(0, beginFormatCopy), wholeParagraph(2, applyCopiedFormat)}),
            L"\\pxi-3,l3,t3;1.\ta\\P2.\tb\\P3.\tc");
  // A source without a label takes the label away from the target, and the item behind it is
  // counted from 1 again.
  EXPECT_EQ(after(L"a\\P\\pi-3,l3,t3;1.\tb\\P2.\tc",
                  {wholeParagraph(0, beginFormatCopy), wholeParagraph(1, applyCopiedFormat)}),
            L"a\\Pb\\P\\pxi-3,l3,t3;1.\tc");
}

}  // namespace
