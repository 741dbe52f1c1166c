#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/options.h"

namespace {

using DialogsInPlace = InplaceTest;

// Opened and left with OK, each leaves the text as it was to the last digit.
TEST_F(DialogsInPlace, KeepWhatTheUserDidNotChange) {
  const wchar_t* contents =
      L"\\pxi0.12345,l1.23456,r0.54321,b0.3,a0.31,se1.2345,qc,t3.14159,c4.4,r5.5;"
      L"{\\H0.71234x;\\S1\\;/\\\\;}\\Px";
  for (const unsigned id : {64488u, 64518u, 64519u, 64451u, 64543u, 64544u}) {
    const KxDbObjectId text = addMText(contents);
    {
      const KxDbObjectPointer<KxDbMText> changed(text, KxDb::kForWrite);
      changed->setWidth(123.456789);
      changed->setHeight(98.7654321);
    }
    edit(text, {L"!key shift+right", command(id), L"!click ok"});
    EXPECT_EQ(contentsOf(text), contents) << id;
    const KxDbObjectPointer<KxDbMText> read(text);
    EXPECT_EQ(read->width(), 123.456789) << id;
    EXPECT_EQ(read->height(), 98.7654321) << id;
    EXPECT_EQ(read->getColumnType(), KxDbMText::kNoColumns);
  }
}

TEST_F(DialogsInPlace, ChangeParagraphs) {
  const auto changed = [&](const wchar_t* contents, std::vector<EditStep> steps) {
    steps.insert(steps.begin(), {L"!key ctrl+a", command(64488)});
    steps.push_back(L"!click ok");
    return after(contents, steps);
  };
  EXPECT_EQ(changed(L"a\\Pb", {L"!set 40312 30", L"!click 40314", L"!click 40317"}), L"\\pxi-3,l3,qr;a\\Pb");
  EXPECT_EQ(changed(L"a", {L"!click 40303", L"!set 40306 20", L"!click 40307", L"!click 40305",
                           L"!set 40306 10", L"!click 40307"}),
            L"\\pxtD.1,r2;a");
  EXPECT_EQ(changed(L"\\pxt1,2;a", {L"!click 40309"}), L"\\pxt2;a");
  EXPECT_EQ(changed(L"a", {L"!click 40323", L"!set 40324 多个", L"!set 40325 2x"}), L"\\pxsm2;a");
  EXPECT_EQ(changed(L"a", {L"!set 40312 -1", L"!click ok", L"!click ok"}), L"a");
  EXPECT_NE(shown().find(L"within the range of"), std::wstring::npos);
}

TEST_F(DialogsInPlace, ChangeAStack) {
  const KxDbObjectId id = addMText(L"{\\H0.7x;\\S1/2;}");
  edit(id, {L"!key ctrl+a", command(64519), L"!set 40361 a;b", L"!set 40363 公差", L"!set 40365 24",
            L"!click ok", L"!click ok", L"!set 40365 50%", L"!click ok"});
  EXPECT_EQ(contentsOf(id), L"{\\H0.5x;\\Sa\\;b^2;}");
  EXPECT_NE(shown().find(L"25 and 125"), std::wstring::npos);
}

// A new text starts with what the last one got.
TEST_F(DialogsInPlace, ChangeTheBackground) {
  const KxDbObjectId first = addMText(L"a"), second = addMText(L"b");
  edit(first, {command(64518), L"!click 40342", L"!set 40341 9", L"!click ok", L"!click ok", L"!set 40341 2",
               L"!set 40343 绿", L"!click ok"});
  edit(second, {command(64518), L"!click ok"});
  for (const KxDbObjectId& id : {first, second}) {
    const KxDbObjectPointer<KxDbMText> text(id);
    EXPECT_TRUE(text->backgroundFillOn());
    EXPECT_EQ(text->getBackgroundScaleFactor(), 2);
    EXPECT_EQ(text->getBackgroundFillColor().colorIndex(), 3);
  }
}

TEST_F(DialogsInPlace, ChangeColumnsAndSizes) {
  const KxDbObjectId id = addMText(L"text");
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(100);
  edit(id, {command(64451), L"!click 40412", L"!set 40416 4", L"!set 40419 4", L"!click ok"});
  {
    const KxDbObjectPointer<KxDbMText> text(id);
    EXPECT_EQ(text->getColumnCount(), 4);
    EXPECT_EQ(text->getColumnGutterWidth(), 4);
    EXPECT_NEAR(text->width(), 4 * text->getColumnWidth() + 12, 1e-9);
  }
  edit(id, {command(64443), command(64441), command(64544), L"!set 40371 -5", L"!click ok", L"!click ok",
            L"!set 40371 55", L"!click ok"});
  EXPECT_EQ(KxDbObjectPointer<KxDbMText>(id)->height(), 55);
}

}  // namespace
