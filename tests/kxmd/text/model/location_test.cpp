#include "tests/kxmd/text/model/filled_model.h"

namespace {

class Locations : public FilledModel {
 protected:
  TextEditorLocation at(int paragraph, int line, int fragment) const {
    return TextEditorLocation(editor, paragraph, line, fragment);
  }

  TextEditor editor;
};

TEST_F(Locations, StepThroughTheTextAndBackWithAndWithoutLineEnds) {
  fill(editor, L"ab|c/d|e/");
  for (const LineEnds ends : {LineEnds::Stop, LineEnds::Skip}) {
    std::vector<TextEditorLocation> way{editor.startLocation()};
    while (way.back().hasNext()) way.push_back(way.back().next(ends));
    EXPECT_EQ(way.size(), ends == LineEnds::Stop ? 9u : 7u);
    EXPECT_EQ(way.back(), editor.lastParagraphEnd());
    EXPECT_EQ(way.back().next(ends), way.back());
    for (std::size_t i = 0; i < way.size(); ++i) {
      EXPECT_TRUE(way[i].isInsideText());
      EXPECT_EQ(way[i].previous(ends), way[i == 0 ? 0 : i - 1]);
    }
  }
}

TEST_F(Locations, KeepTheirPlaceByOffset) {
  fill(editor, L"ab|c<12>d/e/");
  // The end of the wrapped line is the same place as the start of the next one.
  EXPECT_EQ(at(0, 0, 2).charOffset(TextSide::Start), 3);
  EXPECT_EQ(at(0, 1, 0).charOffset(TextSide::Start), 3);
  EXPECT_EQ(editor.startLocation().charOffset(TextSide::Start), 1);
  EXPECT_EQ(editor.lastParagraphEnd().charOffset(TextSide::End), 1);
  EXPECT_EQ(editor.startLocation().charOffset(TextSide::End), 8);

  for (TextEditorLocation place = editor.startLocation(); place.hasNext();
       place = place.next(LineEnds::Skip)) {
    if (place.getFragment()->kind() == TextEditorFragment::kFieldContinuation) continue;
    for (const TextSide side : {TextSide::Start, TextSide::End}) {
      TextEditorLocation found(editor);
      EXPECT_TRUE(found.setCharOffset(place.charOffset(side), side));
      EXPECT_EQ(found, place);
    }
  }
  for (const int outside : {0, -1, 9}) {
    TextEditorLocation found = at(1, 0, 1);
    EXPECT_FALSE(found.setCharOffset(outside, TextSide::Start));
    EXPECT_EQ(found, editor.startLocation());
  }
}

TEST_F(Locations, MoveToOtherLinesAtTheSameWidth) {
  fill(editor, L"abcd|ef/g/hijk/");
  EXPECT_EQ(at(0, 0, 3).lineDown(), at(0, 1, 2));
  EXPECT_EQ(at(0, 1, 1).lineDown(), at(1, 0, 1));
  EXPECT_EQ(at(1, 0, 0).lineUp(), at(0, 1, 0));
  EXPECT_EQ(at(0, 0, 2).lineUp(), at(0, 0, 2));
  EXPECT_EQ(at(2, 0, 2).lineDown(), at(2, 0, 2));
  EXPECT_EQ(at(0, 0, 2).pageDown(), at(2, 0, 2));
  EXPECT_EQ(at(2, 0, 4).pageUp(), at(0, 0, 4));
}

TEST_F(Locations, AreFoundWhereTheUserClicks) {
  fill(editor, L"ab<12>|c<45>/d/");
  struct {
    double x, y;
    TextEditorLocation hit;
  } const clicks[] = {
      {0.4, -0.5, at(0, 0, 0)},                         // left of a character's middle
      {0.6, -0.5, at(0, 0, 1)},                         // right of it
      {3.9, -0.5, at(0, 0, 2)},                         // anywhere in a field
      {9, -0.5, at(0, 0, 5)},                           // behind a line that ends with a field
      {9, -1.5, at(0, 1, 4)},                           // before the paragraph's end
      {-3, -1.5, at(0, 1, 0)},  {0.6, 7, at(0, 0, 1)},  // over the text
      {0.6, -9, at(1, 0, 1)},                           // under it
  };
  for (const auto& click : clicks) {
    const std::optional<TextEditorLocation> hit = editor.locationFromPoint(click.x, click.y);
    ASSERT_TRUE(hit);
    EXPECT_EQ(*hit, click.hit) << click.x << ", " << click.y;
  }
  EXPECT_FALSE(TextEditor().locationFromPoint(0, 0));
}

}  // namespace
