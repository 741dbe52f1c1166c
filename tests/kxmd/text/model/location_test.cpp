/*
 * Checks the places in a text, each made of a paragraph, a line and a fragment index. The tests
 * step from place to place, turn places into character offsets and back, move them between lines
 * and find them from points. Both sides of a wrap share one offset but are two different places,
 * which is why several tests name the side they expect.
 */
#include "tests/kxmd/text/model/loaded_model.h"

namespace {

class Locations : public LoadedModel {
 protected:
  TextEditorLocation at(int paragraph, int line, int fragment) const {
    return TextEditorLocation(editor, paragraph, line, fragment);
  }
};

TEST_F(Locations, StepThroughTheTextAndBackWithAndWithoutLineEnds) {
  load(L"ab |c/d |e/");
  for (const LineEnds ends : {LineEnds::Stop, LineEnds::Skip}) {
    std::vector<TextEditorLocation> way{editor.startLocation()};
    while (way.back().hasNext()) way.push_back(way.back().next(ends));
    // Nine characters, counting both paragraph ends; Stop also halts at the ends of the two
    // wrapped lines.
    EXPECT_EQ(way.size(), ends == LineEnds::Stop ? 11u : 9u);
    EXPECT_EQ(way.back(), editor.lastParagraphEnd());
    // At either end of the text a step stays where it is, so a walk is bounded by hasNext and not
    // by a failing step.
    EXPECT_EQ(way.back().next(ends), way.back());
    for (std::size_t i = 0; i < way.size(); ++i) {
      EXPECT_TRUE(way[i].isInsideText());
      EXPECT_EQ(way[i].previous(ends), way[i == 0 ? 0 : i - 1]);
    }
  }
}

TEST_F(Locations, KeepTheirPlaceByOffset) {
  load(L"ab |c<12>d/e/");
  // The end of the wrapped line is the same place as the start of the next one.
  EXPECT_EQ(at(0, 0, 3).charOffset(TextSide::Start), 4);
  EXPECT_EQ(at(0, 1, 0).charOffset(TextSide::Start), 4);
  EXPECT_EQ(editor.startLocation().charOffset(TextSide::Start), 1);
  EXPECT_EQ(editor.lastParagraphEnd().charOffset(TextSide::End), 1);
  // The field counts as one character, which makes nine in all. Counted from the end, the last
  // paragraph end is 1, so both offsets of a place add up to 10.
  EXPECT_EQ(editor.startLocation().charOffset(TextSide::End), 9);

  for (TextEditorLocation place = editor.startLocation(); place.hasNext();
       place = place.next(LineEnds::Skip)) {
    // A place inside a field has no offset of its own and could not be found again.
    if (place.getFragment()->kind() == TextEditorFragment::kFieldContinuation) continue;
    for (const TextSide side : {TextSide::Start, TextSide::End}) {
      TextEditorLocation found(editor);
      EXPECT_TRUE(found.setCharOffset(place.charOffset(side), side));
      EXPECT_EQ(found, place);
    }
  }
  for (const int outside : {0, -1, 10}) {
    // Begins away from the start, to show that a refused offset moves the place there.
    TextEditorLocation found = at(1, 0, 1);
    EXPECT_FALSE(found.setCharOffset(outside, TextSide::Start));
    EXPECT_EQ(found, editor.startLocation());
  }
}

TEST_F(Locations, MoveToOtherLinesAtTheSameWidth) {
  load(L"abcd |ef/g/honk/");
  // The line below is shorter, so the place stops before its paragraph end.
  EXPECT_EQ(at(0, 0, 3).lineDown(), at(0, 1, 2));
  EXPECT_EQ(at(0, 1, 1).lineDown(), at(1, 0, 1));
  EXPECT_EQ(at(1, 0, 0).lineUp(), at(0, 1, 0));
  EXPECT_EQ(at(0, 0, 2).lineUp(), at(0, 0, 2));
  EXPECT_EQ(at(2, 0, 2).lineDown(), at(2, 0, 2));
  // The width is kept across the shorter lines between: fragment 2 is reached again although "g"
  // has just one character.
  EXPECT_EQ(at(0, 0, 2).pageDown(), at(2, 0, 2));
  EXPECT_EQ(at(2, 0, 4).pageUp(), at(0, 0, 4));
}

TEST_F(Locations, AreFoundWhereTheUserClicks) {
  load(L"<12 >|c<45>/d/");
  struct {
    double characters;  // to the right, each as wide as the others
    int line;
    TextEditorLocation hit;
  } const clicks[] = {
      {0.4, 1, at(0, 1, 0)},                          // left of a character's middle
      {0.6, 1, at(0, 1, 1)},                          // right of it
      {2.9, 1, at(0, 1, 1)},                          // anywhere in a field
      {9, 0, at(0, 0, 3)},                            // behind a line that ends with a field
      {9, 1, at(0, 1, 3)},                            // before the paragraph's end
      {-3, 1, at(0, 1, 0)},  {1.6, -9, at(0, 0, 0)},  // over the text
      {0.6, 9, at(1, 0, 1)},                          // under it
  };
  const TextEditorLine& first = *editor.paragraphAt(0)->lineAt(0);
  for (const auto& click : clicks) {
    const double x = first.left() + click.characters * first.fragmentAt(0)->advance();
    const auto hit = editor.locationFromPoint(x, first.top() - (click.line + 0.5) * first.height());
    ASSERT_TRUE(hit);
    EXPECT_TRUE(*hit == click.hit) << click.characters << ", line " << click.line;
  }
  // An editor with nothing loaded has no place to offer.
  EXPECT_FALSE(TextEditor().locationFromPoint(0, 0));
}

}  // namespace
