/*
 * Draws a masked text turned by half a circle into a Picture and checks the shape, color and place
 * of the elements.
 */
#include "host/kxcore/documents.h"
#include "host/kxgi/picture.h"
#include "host/view/drawing_view.h"
#include "tests/host/text/mtext_test.h"

namespace {

TEST_F(MTextTest, DrawsWhatItsLinesHold) {
  text.setLocation({10, 0, 0});
  text.setRotation(3.141592653589793);
  text.setBackgroundFill(true);
  text.setBackgroundFillColor({KxCmEntityColor::kByACI, 2});
  text.setContents(L"A \\C1;\\LB\\l;\\S1/;");
  Picture picture(drawing.view.surface.views.ofModel());
  picture.draw(text);

  std::wstring drawn;
  // The shape picks its letter from "-oXc", so shape 2 in color 2 reads 2X.
  for (const Picture::Element& element : picture.elements())
    drawn += text::format(L"%d%c ", element.color.colorIndex(), L"-oXc"[element.shape]);
  EXPECT_EQ(drawn, L"2X 7c 1c 1c 1c 1- 1- ") << "the mask, four characters, the lines under the B and the 1";
  const auto& elements = picture.elements();
  // Before the turn this corner lies at (-1, -3), a margin of 1 outside the text.
  EXPECT_TRUE(elements[0].points[0].isEqualTo({10 + 1, 2 + 1, 0}, {1e-9, 1e-9}));
  EXPECT_TRUE(elements[2].points[0].isEqualTo({10 - 2.5, 2, 0}, {1e-9, 1e-9})) << "turned round its place";
}

}  // namespace
