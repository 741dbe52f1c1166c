/*
 * Text styles and heights are changed through a running in-place session, then checked in the
 * stored text or on the undo stack. The fixture puts extra styles into the drawing, which the
 * tests then choose by name. Callbacks in the list given to edit run between the keys, so their
 * place in the list decides which selection they work on.
 */
#include "kxdb/text_style.h"
#include "access/annotation.h"
#include "host/kxcore/documents.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/annotative.h"
#include "text/editor/formatting.h"
#include "text/editor/text_style.h"

namespace {

class StyleInPlace : public InplaceTest {
 protected:
  KxDbObjectId addStyle(const wchar_t* name, const std::function<void(KxDbTextStyleTableRecord&)>& change) {
    const KxDbObjectPointer<KxDbTextStyleTable> table(
        drawing.database->symbolTableId(KxDbTextStyleTable::desc()), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbTextStyleTableRecord> style(new KxDbTextStyleTableRecord);
    style->setName(name);
    // The caller fills in the record before it joins the table; the id is asked for only after
    // that.
    change(*style);
    table->add(style.get());
    return style->objectId();
  }
};

TEST_F(StyleInPlace, ChangesAllCharacters) {
  const KxDbObjectId narrow = addStyle(L"Narrow", [](KxDbTextStyleTableRecord& style) {
    style.setTypeface(L"Arial");
    style.setXScale(0.5);
    style.setTextSize(4);
  });
  const KxDbObjectId id = addMText(L"a{\\H2x;\\Lb}");
  edit(id, {L"!key ctrl+a", [](InplaceSession& s) {
              EXPECT_FALSE(setTextStyle(s, L"none"));
              EXPECT_FALSE(s.undoStack->canUndo());
              EXPECT_TRUE(setTextStyle(s, L"Narrow"));
            }});
  const KxDbObjectPointer<KxDbMText> text(id);
  // The style's height of 4 replaces the relative height of b, while its underline stays.
  EXPECT_EQ(text->contents(), L"a{\\Lb}");
  EXPECT_EQ(text->textHeight(), 4);
  EXPECT_EQ(text->textStyle(), narrow);
}

TEST_F(StyleInPlace, AsksBeforeItGoesBeyondTheSelection) {
  addStyle(L"Other", [](KxDbTextStyleTableRecord& style) { style.setTypeface(L"Arial"); });
  const auto change = [](bool isChanged) {
    return [=](InplaceSession& s) { EXPECT_EQ(setTextStyle(s, L"Other"), isChanged); };
  };
  const KxDbObjectId id = addMText(L"text");
  // Each click stands behind the call whose question it answers: the same change returns false
  // with no and true with yes. The last change goes through with no click after it.
  edit(id, {L"!key shift+right", change(false), L"!click no",
            [](InplaceSession& s) { EXPECT_FALSE(s.undoStack->canUndo()); }, change(true), L"!click 1000",
            L"!click yes", L"!key shift+right", change(true)});
}

// A height that the user types is that on paper, whatever the text was a moment ago.
TEST_F(StyleInPlace, HeightsOnPaperSurviveUndo) {
  drawing.database->setCannoscale(L"1:50");
  const KxDbObjectId id = addMText(L"text");
  {
    const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    setAnnotative(text.get(), true);
  }
  // The text is no longer annotative when 2.5 is first typed, so it is stored as it is. Two undos
  // take back the height and the switch, and at 1:50 the same input then gives 2.5 * 50 = 125.
  edit(id, {L"!key ctrl+a", [](InplaceSession& s) { makeTextAnnotative(s, false); },
            [](InplaceSession& s) { InplaceFormatting(s).setTextHeight(L"2.5"); },
            [](InplaceSession& s) { EXPECT_EQ(s.model->mtext()->textHeight(), 2.5); }, L"!key ctrl+z",
            L"!key ctrl+z", [](InplaceSession& s) { InplaceFormatting(s).setTextHeight(L"2.5"); }});
  EXPECT_NEAR(KxDbObjectPointer<KxDbMText>(id)->textHeight(), 125, 1e-9);
}

}  // namespace
