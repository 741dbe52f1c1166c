/*
 * Works with the layouts of a drawing: going from one to another, making, listing and copying
 * them, and reading them from files that contradict themselves. Most steps are typed as commands
 * and then checked through the layout manager, the CTAB variable or the number of entities in the
 * current space. As each layout has a space of its own, different numbers of circles tell which
 * one is really current.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layout.h"
#include "kxdb/layout_manager.h"
#include "kxdb/services.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"

namespace {

class LayoutsTest : public DocumentTest {
 protected:
  static KxDbLayoutManager& manager() { return *kxdbHostApplicationServices()->layoutManager(); }

  // Joins the names with a blank after each, also after the last, so the expected texts end in
  // one. Without a database it asks for the layouts of the current drawing.
  static std::wstring names(const KxDbDatabase* database = nullptr) {
    std::wstring all;
    for (const KxDbObjectId& id : manager().layouts(database))
      all += std::wstring(KxDbObjectPointer<KxDbLayout>(id)->layoutName().view()) + L" ";
    return all;
  }
  std::wstring tab() const { return std::get<std::wstring>(*host.variables.get(L"CTAB")); }
};

TEST_F(LayoutsTest, EachHasItsOwnSheet) {
  EXPECT_EQ(names(), L"Model Layout1 ");
  // Leaves one circle in the model and two on Plan, then goes to Layout1, which has to be empty.
  // With the three drawn there next, each space has its own number.
  type({L"circle 0,0 1", L"layout Plan", L"circle 0,0 1", L"circle 5,0 1", L"layout layout1"});
  EXPECT_EQ(tab(), L"Layout1");
  EXPECT_EQ(entityCount(), 0);
  type({L"circle 0,0 1", L"circle 5,0 1", L"circle 9,0 1", L"model"});
  EXPECT_EQ(tab(), L"Model");
  EXPECT_EQ(entityCount(), 1);
  // The name is found in any case of letters, and setting the variable switches the space as the
  // command does: Plan has two circles.
  EXPECT_TRUE(host.variables.set(L"CTAB", std::wstring(L"PLAN")));
  EXPECT_EQ(entityCount(), 2);
  // An unknown name is refused and makes no new layout, unlike the command with Plan above.
  EXPECT_FALSE(host.variables.set(L"CTAB", std::wstring(L"Roof")));
  EXPECT_EQ(names(), L"Model Layout1 Plan ");
  type({L"model", L"layout"});
  EXPECT_EQ(tab(), L"Plan") << "the last one";

  ASSERT_EQ(drawing.database->saveAs(L"C:\\sheets.dwg"), Kstx::eOk);
  KxDbDatabase read(false);
  ASSERT_EQ(read.readDwgFile(L"C:\\sheets.dwg"), Kstx::eOk);
  EXPECT_EQ(names(&read), L"Model Layout1 Plan ");
  // The drawing was saved while Plan was active, so the file has to remember that.
  EXPECT_EQ(manager().activeLayout(&read), manager().findLayoutNamed(L"plan", &read));
}

TEST_F(LayoutsTest, AreEnteredOnThePaper) {
  type({L"layout", L"mview 0,0 100,100", L"circle 5,5 1"});
  // Either way, without a name or with one, has to end on the paper and not within the viewport
  // that mspace had entered.
  for (const wchar_t* way : {L"layout", L"layout layout1"}) {
    const int before = entityCount();
    type({L"mspace", L"model", way, L"circle 5,5 1"});
    // The count is that of the paper. A circle that had gone through the viewport into the model
    // wouldn't raise it.
    EXPECT_EQ(entityCount(), before + 1) << shown();
    type({L"mspace", way, L"circle 5,5 1"});
    EXPECT_EQ(entityCount(), before + 2) << shown();
  }
}

TEST_F(LayoutsTest, AreListedAndMadeByANewName) {
  // The first line lists the names, the second has a star, which no name may contain, so nothing
  // is made.
  type({L"layout ?", L"layout a*b"});
  EXPECT_EQ(names(), L"Model Layout1 ");
  EXPECT_NE(shown().find(L"\"Layout1\""), std::wstring::npos) << shown();
  // With a person at the keyboard, an unknown name is asked about first. Enter declines, which
  // catches the typing error Lay0ut1, and only "yes" makes a layout.
  host.machine.user.typist = Typist::Person;
  type({L"layout Lay0ut1", L"", L"layout Plan", L"yes"});
  EXPECT_EQ(names(), L"Model Layout1 Plan ");
}

// One wrong letter in a file is enough for each of these.
TEST_F(LayoutsTest, BelongToTheirBlocksWhateverAFileSays) {
  type({L"circle 0,0 1", L"layout layout1", L"circle 5,5 1", L"circle 6,6 1", L"model"});
  const KxDbObjectId model = manager().findLayoutNamed(L"Model"),
                     sheet = manager().findLayoutNamed(L"Layout1");
  const KxDbObjectId modelSpace = drawing.database->modelSpaceId();
  // The wrong statements are: the model says that it is a sheet, the sheet says that it is the
  // model, and the sheet names the block of the model as its own.
  const struct {
    KxDbObjectId layout;
    bool isModel;
    KxDbObjectId block;
  } cases[] = {{model, false, modelSpace},
               {sheet, true, drawing.database->paperSpaceId()},
               {sheet, false, modelSpace}};
  for (const auto& c : cases) {
    const KxDbObjectPointer<KxDbLayout> layout(c.layout, KxDb::kForWrite);
    const bool isModel = layout->modelType();
    const KxDbObjectId block = layout->blockTableRecordId();
    layout->setModelType(c.isModel);
    layout->setBlockTableRecordId(c.block);
    ASSERT_EQ(writeDrawing(*drawing.database, L"C:\\wrong.dwg"), Kstx::eOk);
    // Puts the drawing right again at once, so the next case starts from a sound one and has a
    // single error.
    layout->setModelType(isModel);
    layout->setBlockTableRecordId(block);

    KxDbDatabase read(false);
    ASSERT_EQ(read.readDwgFile(L"C:\\wrong.dwg"), Kstx::eOk);
    const auto count = [](KxDbObjectId space) {
      const KxDbObjectPointer<KxDbBlockTableRecord> record(space);
      return record->entityIds().length();
    };
    // Goes there, away and back, so that a switch which swapped the contents of the blocks would
    // be noticed. The model has one circle and the sheet two.
    for (const wchar_t* name : {L"Layout1", L"Model", L"Layout1"}) {
      EXPECT_EQ(manager().setCurrentLayout(name, &read), Kstx::eOk);
      EXPECT_EQ(count(read.currentSpaceId()), name[0] == L'M' ? 1 : 2);
    }
    ASSERT_EQ(read.saveAs(L"C:\\again.dwg"), Kstx::eOk);
    KxDbDatabase again(false);
    ASSERT_EQ(again.readDwgFile(L"C:\\again.dwg"), Kstx::eOk);
    // Opened a second time, the model still has its own circle, so the repair on reading has
    // lasted through saving.
    EXPECT_EQ(count(again.modelSpaceId()), 1);
  }
}

TEST_F(LayoutsTest, GoIntoOtherDrawingsWithWhatLiesOnThem) {
  type({L"layout Plan", L"circle 0,0 1", L"circle 5,0 1"});
  KxDbDatabase other;
  const KxDbObjectPointer<KxDbLayout> plan(manager().activeLayout());
  // A new drawing already has a Layout1, so this name is taken.
  EXPECT_EQ(manager().copyLayout(plan.get(), L"Layout1", &other), Kstx::eDuplicateKey);
  EXPECT_EQ(manager().copyLayout(plan.get(), L"Copy", &other), Kstx::eOk);
  EXPECT_EQ(names(&other), L"Model Layout1 Copy ");
  EXPECT_EQ(manager().setCurrentLayout(L"copy", &other), Kstx::eOk);
  // The current layout owns the block that counts as paper space. The switch to the copy therefore
  // had to come first.
  const KxDbObjectPointer<KxDbBlockTableRecord> paper(other.paperSpaceId());
  EXPECT_EQ(paper->entityIds().length(), 2);
  EXPECT_EQ(manager().layouts().length(), 3) << "this drawing has no more than before";
}

// Writes "before" ahead of a switch and the name of the new layout after it, so the text shows
// both the order and the number of messages.
struct Listener : KxDbLayoutManagerReactor {
  std::wstring heard;
  void layoutToBeSwitched(KxDbObjectId, KxDbObjectId) override { heard += L"before "; }
  void layoutSwitched(KxDbObjectId now) override {
    heard += std::wstring(KxDbObjectPointer<KxDbLayout>(now)->layoutName().view()) + L" ";
  }
};

TEST_F(LayoutsTest, TellWhenTheUserGoesToAnother) {
  Listener listener;
  manager().addReactor(&listener);
  // The second "layout" stays where it is and must not be told. The three others give Layout1,
  // Plan and Model.
  type({L"layout", L"layout", L"layout Plan", L"model"});
  // Turning TILEMODE off returns to the sheet used last, Plan, and tells the listener like a
  // command.
  host.variables.set(L"TILEMODE", short{0});
  // The listener lives on the stack, so it has to be taken off before the test ends. The "model"
  // typed after this must not be heard.
  manager().removeReactor(&listener);
  type({L"model"});
  EXPECT_EQ(listener.heard, L"before Layout1 before Plan before Model before Plan ");
}

}  // namespace
