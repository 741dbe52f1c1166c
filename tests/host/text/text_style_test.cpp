/*
 * Measures short texts with a style and compares the boxes with each other, then takes font files
 * away to see which font steps in. Each test changes its one style step by step, so what is
 * expected depends on the settings made above it.
 */
#include "kxdb/text_style.h"
#include "host/kxcore/documents.h"
#include "kxcore/fonts.h"
#include "kxgi/context.h"
#include "kxgi/text_style.h"
#include "tests/support/host_test.h"

namespace {

class TextStyle : public DocumentTest {
 protected:
  void measure(const wchar_t* text) {
    KxGiContextForDbDatabase().textExtentsBox(style, text, -1, 0, minimum, maximum, &end);
  }

  KxGiTextStyle style;
  KxGePoint3d minimum, maximum, end;
};

TEST_F(TextStyle, MeasuresOneLine) {
  style.setTextSize(2);
  measure(L"AV");
  const double width = end.x;
  EXPECT_DOUBLE_EQ(maximum.y, 2);
  EXPECT_DOUBLE_EQ(minimum.y, 0);
  EXPECT_GT(minimum.x, 0);
  EXPECT_LT(maximum.x, width);

  measure(L"%%uA%%uV");
  EXPECT_DOUBLE_EQ(end.x, width) << "a line under the text takes no room";
  measure(L"%%c%%065");
  EXPECT_DOUBLE_EQ(end.x, width) << "a code is one character";
  // The j reaches left of the start, the g hangs below the baseline, and the blank moves only the
  // end.
  measure(L"jg ");
  EXPECT_LT(minimum.x, 0);
  EXPECT_LT(minimum.y, 0);
  EXPECT_GT(end.x - maximum.x, 1) << "a blank has room but no ink";

  style.setXScale(0.5);
  measure(L"AV");
  EXPECT_DOUBLE_EQ(end.x, width / 2);
  style.setObliquingAngle(0.3);
  // Copied here because the next measure() overwrites maximum.
  const double upright = maximum.x;
  measure(L"AV");
  EXPECT_GT(maximum.x, upright);
}

TEST_F(TextStyle, DrawsWithAnotherFontWhenItsOwnIsMissing) {
  const KxDbObjectId standard = drawing.database->textstyle();
  ASSERT_EQ(giFromDbTextStyle(style, standard), Kstx::eOk);
  EXPECT_EQ(style.getFont()->fontName, L"txt.shx");
  EXPECT_FALSE(kxdbHasCharacter(nullptr, style, L'墙'));
  style.setBigFontFileName(L"hztxt");
  EXPECT_TRUE(kxdbHasCharacter(nullptr, style, L'墙'));

  kxdbSetFontTableData(L"HZTXT", L"hztxt.shx");
  // The big font set above still stands, and its file now steps in where txt.shx did before.
  style.setFileName(L"nowhere.shx");
  EXPECT_EQ(style.getFont()->fontName, L"hztxt.shx");
  style.setFileName(L"symbol");
  EXPECT_EQ(style.loadStyleRec(nullptr), Kstx::eOk);
  EXPECT_TRUE(style.isTtfFont());
}

}  // namespace
