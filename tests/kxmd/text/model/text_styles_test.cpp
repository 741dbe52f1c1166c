/*
 * Checks how text commands deal with text styles: the banner with the current settings, the
 * prompts for style, height and rotation, and the scale of annotative texts. A case adds styles to
 * the drawing or sets variables, queues the user's answers, and only then calls the prompt, which
 * reads them in turn. Results are checked through the returned value, the argument that was passed
 * in, and what was newly shown to the user.
 */
#include <cmath>

#include "access/annotation.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/mtext.h"
#include "tests/support/host_test.h"
#include "text/model/text_banners.h"
#include "text/model/text_prompts.h"
#include "text/model/text_settings.h"
#include "text/model/text_style_list.h"
#include "text/model/text_styles.h"

namespace {

constexpr double kDegree = M_PI / 180;

class TextStyles : public DocumentTest {
 protected:
  // Members left out stand for a plain style, so a case names just what matters to it. The oblique
  // angle is in degrees here and is turned into radians for the record.
  struct Style {
    const wchar_t* name;
    const wchar_t* file = L"txt";
    double height = 0;
    bool annotative = false;
    double oblique = 0;
    int flags = 0;
    double width = 1;
  };

  void add(const Style& style) {
    KxDbTextStyleTable* table = nullptr;
    ASSERT_EQ(drawing.database->getSymbolTable(table, KxDb::kForWrite), Kstx::eOk);
    const KxDbObjectPointer<KxDbTextStyleTable> closing(table);
    const OpenTextStyle record(new KxDbTextStyleTableRecord);
    record->setName(style.name);
    record->setFileName(style.file);
    record->setTextSize(style.height);
    record->setObliquingAngle(style.oblique * kDegree);
    record->setFlagBits(style.flags);
    record->setXScale(style.width);
    ASSERT_EQ(table->add(record.get()), Kstx::eOk);
    setAnnotative(record.get(), style.annotative);
  }

  void set(const wchar_t* name, const Variables::Value& value) {
    ASSERT_TRUE(host.variables.set(name, value)) << name;
  }

  // What was shown since the last look.
  std::wstring news() {
    const std::wstring all = shown();
    std::wstring result = all.substr(seen_);
    seen_ = all.size();
    return result;
  }
  // Uses up the news even if the text isn't in it.
  bool isNews(std::wstring_view text) { return news().find(text) != std::wstring::npos; }

 private:
  std::size_t seen_ = 0;
};

TEST_F(TextStyles, ShowsTheHeightThatNewTextWillHave) {
  // A height of 5 on paper becomes 50 in model space at 1:10. In paper space the same style shows
  // 5. The height shown for Standard comes from TEXTSIZE.
  add({.name = L"Plan", .height = 5, .annotative = true});
  setCurrentTextStyleName(L"plan");
  set(L"CANNOSCALE", std::wstring(L"1:10"));
  showTextBanner(L"Plan", L"Left");
  EXPECT_TRUE(isNews(L"Current text style:  Plan  Text height:  50.0000  Annotative:  Yes  Justify:  Left"));
  set(L"TILEMODE", short{0});
  ASSERT_FALSE(isModelSpaceCurrent());
  showMTextBanner();
  EXPECT_TRUE(isNews(L"“Plan”  文字高度:  5.0000  注释性:  是"));
  set(L"TEXTSIZE", 3.5);
  showTextBanner(L"Standard", L"Left");
  EXPECT_TRUE(isNews(L"3.5000"));
}

TEST_F(TextStyles, TakesTheStyleThatTheUserNames) {
  // The percent sign shows that style names are printed as they are and not read as a format.
  add({.name = L"50%s"});
  add({.name = L"Lost", .file = L"gone"});
  // An accepted name is trimmed but keeps the user's spelling, as in 50%S for the style 50%s. An
  // empty answer keeps the name passed in. A style whose font file can't be found is refused by
  // text commands only.
  const struct {
    const wchar_t* answer;
    bool isTextCommand;
    StyleAnswer result;
    const wchar_t *name, *says;
  } cases[] = {
      {L" 50%S ", true, StyleAnswer::Accepted, L"50%S", L"Current text style:  Standard"},
      {L"", true, StyleAnswer::Accepted, L"Standard", L"Justify:  Left"},
      {L"", false, StyleAnswer::Accepted, L"Standard", L""},
      {L"A,B", true, StyleAnswer::AskAgain, L"Standard", L"文字样式名无效。"},
      {L"A,B", false, StyleAnswer::AskAgain, L"Standard", L"样式名无效"},
      {L"5%s%n", true, StyleAnswer::AskAgain, L"Standard", L"找不到文字样式“5%s%n”。"},
      {L"Lost", true, StyleAnswer::AskAgain, L"Standard", L"Unknown or invalid text style name."},
      {L"Lost", false, StyleAnswer::Accepted, L"Lost", L""},
      {L"!esc", true, StyleAnswer::Cancelled, L"Standard", L""},
  };
  for (const auto& one : cases) {
    // Serves both as the default and as the result, and must stay Standard unless another name is
    // accepted.
    KxString name = L"Standard";
    user({one.answer});
    EXPECT_EQ(promptTextStyleName({.isTextCommand = one.isTextCommand, .justification = L"Left"}, name),
              one.result);
    EXPECT_EQ(name, one.name);
    EXPECT_TRUE(isNews(one.says)) << one.answer;
  }
}

TEST_F(TextStyles, ListsStylesInFullForATextCommandOnly) {
  add({.name = L"slanted", .height = 2, .oblique = 345, .flags = 6, .width = 0.85});
  add({.name = L"50%s"});
  KxString name = L"Standard";
  // The filter ignores case, so S* finds both "slanted" and "Standard", and the order of the list
  // ignores it too.
  user({L"?", L"S*"});
  // After the list a text command goes on with the name it had, while other callers are told to
  // ask again.
  EXPECT_EQ(promptTextStyleName({.isTextCommand = true}, name), StyleAnswer::Accepted);
  std::wstring list = news();
  EXPECT_NE(
      list.find(L"样式名: \"slanted\"  字体文件: txt\n    高度: 2.0000  宽度因子: 0.8500  倾斜角度: -15\n"
                L"    生成: 反向 倒置 "),
      std::wstring::npos)
      << list;
  EXPECT_LT(list.find(L"\"slanted\""), list.find(L"\"Standard\""));
  EXPECT_EQ(list.find(L"50%s"), std::wstring::npos);

  // An empty filter lists all styles. Outside text commands the angle stays at 345, which a text
  // command shows as 345 - 360 = -15.
  user({L"?", L""});
  EXPECT_EQ(promptTextStyleName({}, name), StyleAnswer::AskAgain);
  list = news();
  EXPECT_NE(list.find(L"倾斜角度: 345"), std::wstring::npos) << list;
  EXPECT_NE(list.find(L"样式名: \"50%s\""), std::wstring::npos);
  EXPECT_NE(list.find(L"当前文字样式:\"Standard\""), std::wstring::npos);

  set(L"LUNITS", short{4});
  user({L"?", L"slanted"});
  promptTextStyleName({}, name);
  // The height follows the drawing's units; the width factor is a plain ratio and stays decimal.
  EXPECT_TRUE(isNews(L"高度: 2\"  宽度因子: 0.8500  "));

  user({L"?", L"none"});
  promptTextStyleName({}, name);
  EXPECT_TRUE(isNews(L"未找到匹配的文字样式。"));
}

TEST_F(TextStyles, AsksForHeightAndRotation) {
  double height = 2.5;
  // Zero and negative heights are refused and asked for again within the same call, until 4 is
  // accepted.
  user({L"0", L"-1", L"4"});
  EXPECT_TRUE(promptTextHeight(L"Standard", {}, height));
  EXPECT_EQ(height, 4);
  user({L""});
  EXPECT_TRUE(promptTextHeight(L"Standard", {}, height));
  EXPECT_EQ(height, 4);
  user({L"!esc"});
  EXPECT_FALSE(promptTextHeight(L"Standard", {}, height));

  double angle = 0;
  set(L"ANGBASE", 350 * kDegree);
  user({L"30"});
  EXPECT_TRUE(promptTextRotation(L"\nRotation <%s>: ", {1, 1, 0}, angle));
  // Typed angles count from ANGBASE: 30 + 350 is 380, which is 20 degrees. The next prompt turns
  // this back and offers 30.
  EXPECT_NEAR(angle, 20 * kDegree, 1e-9);
  news();
  user({L""});
  EXPECT_TRUE(promptTextRotation(L"\nRotation <%s>: ", {}, angle));
  EXPECT_TRUE(isNews(L"Rotation <30>"));
  user({L"1,2"});
  EXPECT_TRUE(promptTextRotation(L"\nRotation <%s>: ", {1, 1, 0}, angle));
  // A point gives the direction from the base point as it is, here straight up, without ANGBASE
  // being added.
  EXPECT_NEAR(angle, 90 * kDegree, 1e-9);
}

TEST_F(TextStyles, KnowsTheScaleOfAnAnnotativeText) {
  set(L"CANNOSCALE", std::wstring(L"1:50"));
  // An unknown scale is refused, and 1:50 stays current for the text below.
  EXPECT_FALSE(host.variables.set(L"CANNOSCALE", std::wstring(L"1:7")));
  KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->currentSpaceId(), KxDb::kForWrite);
  const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
  EXPECT_FALSE(getObjectAnnotationScale(text.get())) << "in no drawing";
  space->appendKxDbEntity(text.get());
  EXPECT_FALSE(getObjectAnnotationScale(text.get()));
  // Takes on the scale that is current at this moment. The later change to 1:2 doesn't alter it,
  // so the text still answers 1:50.
  setAnnotative(text.get(), true);
  EXPECT_TRUE(isAnnotative(text.get()));
  set(L"CANNOSCALE", std::wstring(L"1:2"));
  EXPECT_EQ(getObjectAnnotationScale(text.get()), 1 / 50.0) << "not shown for the current scale";
  EXPECT_EQ(currentAnnotationScale(), 0.5);
  EXPECT_FALSE(isAnnotative(space.get()));
}

TEST(BracketOptions, AreReadWithoutTheirKeys) {
  // The keys in round brackets fall away, and an option without a key is kept whole. Brackets in
  // the wrong order give no options at all.
  EXPECT_EQ(splitBracketOptions(L"Pick [Left(L)/Right/对齐(J)] <L>: "),
            (KxArray<KxString>{L"Left", L"Right", L"对齐"}));
  EXPECT_TRUE(splitBracketOptions(L"Pick ]a/b[: ").isEmpty());
}

}  // namespace
