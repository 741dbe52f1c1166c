/*
 * Uses text models the way a host program does, without an editor on the screen. A model is made
 * from a text, searched and changed through pairs of locations, and its contents are read back
 * from its own text object. Models and locations are given back with release(), so the tests hold
 * them in pointers with a matching deleter or release them by hand.
 */
#include "kxcore/system.h"
#include "kxcore/text_editor.h"
#include "kxdb/mtext.h"
#include "kxdb/text_model.h"
#include "tests/support/command_test.h"

namespace {

using TextModels = CommandTest;

// Lets a unique_ptr call release() in place of delete.
struct Release {
  template <typename Made>
  void operator()(Made* made) const {
    made->release();
  }
};

// As a host does that replaces words in texts nobody has open.
TEST_F(TextModels, AreSearchedAndChangedByTheHost) {
  type({L"-mtext 0,0", L"40,-40", L"Bolt M8 / bolt M10", L""});
  const auto text = newest<KxDbMText>(KxDb::kForWrite);
  const std::unique_ptr<TextEditorInternal, Release> model(
      CVrSystem::instance()->textEditor()->createTextModel(*text));
  // Plain pointers, because findInRange takes them by reference and moves them to the match. The
  // first search fails and must leave them around the whole text for the second.
  TextEditorLocationInternal *start = model->startLocation(), *end = model->endLocation();
  EXPECT_FALSE(model->findInRange(L"BOLT", TextEditorInternal::kMatchCase, start, end));
  ASSERT_TRUE(model->findInRange(L"bolt", TextEditorInternal::kMatchCase, start, end));
  EXPECT_FALSE(start->isEqual(end));
  EXPECT_TRUE(model->setSelection(start, end));
  EXPECT_TRUE(model->deleteSelection());
  model->cursor()->syncInsertionAttributes();
  EXPECT_TRUE(model->cursor()->insertText(L"nut"));
  model->commitContents();
  for (TextEditorLocationInternal* location : {start, end}) location->release();
  EXPECT_TRUE(model->mtext()->contents().view().starts_with(L"Bolt M8 / nut M10"));
  EXPECT_EQ(text->contents(), L"Bolt M8 / bolt M10") << "the model has a copy";
  EXPECT_EQ(model->columns()->count(), 1);

  int characters = 0;
  const std::unique_ptr<TextEditorLocationInternal, Release> last(model->endLocation());
  // The next location is fetched before reset() releases the current one. "Bolt M8 / nut M10" has
  // 17 characters, and the loop ends at the end location without counting it.
  for (std::unique_ptr<TextEditorLocationInternal, Release> at(model->startLocation());
       !at->isEqual(last.get()); at.reset(at->nextLocation())) {
    ASSERT_TRUE(at->line() && at->fragment());
    ++characters;
  }
  EXPECT_EQ(characters, 17);

  // Goes in as the text to search and comes out as what follows the match. Without kMatchCase,
  // "BOLTS" finds "bolts".
  KxString rest = L"two bolts, one nut";
  EXPECT_TRUE(model->findText(rest, L"BOLTS", TextEditorInternal::kWholeWords));
  EXPECT_EQ(rest, L", one nut");
}

// Which a host may have made itself.
TEST_F(TextModels, AreLoadedAnewOnlyWhereTheyComeFromTheEditor) {
  struct HostsOwn final : TextEditorInternal {
    KxDbMText* mtext() const override { return nullptr; }
    TextEditorLocationInternal* startLocation() const override { return nullptr; }
    TextEditorLocationInternal* endLocation() const override { return nullptr; }
    TextEditorColumnsInternal* columns() override { return nullptr; }
    bool findText(KxString&, const wchar_t*, unsigned) const override { return false; }
    bool findInRange(const wchar_t*, unsigned, TextEditorLocationInternal*&,
                     TextEditorLocationInternal*&) const override {
      return false;
    }
    TextEditorCursorInternal* cursor() override { return nullptr; }
    bool deleteSelection() override { return false; }
    bool setSelection(const TextEditorLocationInternal*, const TextEditorLocationInternal*) override {
      return false;
    }
    void commitContents() override {}
    void release() override {}
  } own;
  CVrTextEditor& editor = *CVrSystem::instance()->textEditor();
  KxDbMText text;
  text.setContents(L"Bolt");
  TextEditorInternal* model = &own;
  // The model is passed by reference and replaced if it isn't the editor's own kind. The second
  // load has to keep the object, as made still owns it.
  editor.loadTextModel(model, text);
  ASSERT_NE(model, &own);
  const std::unique_ptr<TextEditorInternal, Release> made(model);
  EXPECT_TRUE(model->mtext()->contents().view().starts_with(L"Bolt"));
  text.setContents(L"Nut");
  editor.loadTextModel(model, text);
  EXPECT_EQ(model, made.get());
  EXPECT_TRUE(model->mtext()->contents().view().starts_with(L"Nut"));
}

TEST_F(TextModels, HaveTheMaskThatTheUserHasSet) {
  TextEditorWipeoutInternal& mask = CVrSystem::instance()->textEditor()->backgroundMaskSettings();
  mask.setScaleFactor(1.5);
  mask.setUseBackground(true);
  EXPECT_EQ(mask.scaleFactor(), 1.5);
  EXPECT_TRUE(mask.useBackground());
  EXPECT_FALSE(mask.useDrawingBackground());
}

}  // namespace
