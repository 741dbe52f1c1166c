/*
 * Copies a whole drawing, or a reference to a block, and checks what a paste brings along and what
 * it refuses.
 */
#include "host/clipboard/clip_manager.h"
#include "host/kxcore/edited_block.h"
#include "host/kxcore/variables.h"
#include "kxdb/block_reference.h"
#include "kxdb/layout_manager.h"
#include "tests/loaded/clipboard/clipboard_test.h"

namespace {

class WholeDrawings : public ClipboardTest {};

TEST_F(WholeDrawings, AreCopiedWithoutTakingTheCopysName) {
  type({L"line 10,10 20,10", L"", L"saveas", L"C:\\plan.dwg", L"", L"copylink"});
  EXPECT_EQ(open().getFilename(), L"C:\\plan.dwg");
  type({L"new", L"", L"pasteclip", L"50,50"});
  // The whole drawing is placed by its origin: 10,10 pasted at 50,50 comes to 60,60.
  EXPECT_EQ(lines(), L"60,60-70,60 ");
}

TEST_F(WholeDrawings, GiveTheirLayoutsOnce) {
  KxDbLayoutManager& layouts = *kxdbHostApplicationServices()->layoutManager();
  KxDbObjectId made;
  type({L"line 10,10 20,10", L""});
  layouts.createLayout(L"Ground floor", made);
  type({L"copylink", L"new", L""});
  // Set after the copying, so the choice of layouts alone is made by the paste.
  host.part<HostClipManager>().contentKind = ClipDrawing::kLayouts;
  type({L"pasteclip"});
  EXPECT_FALSE(layouts.findLayoutNamed(L"Ground floor").isNull());
  // Counted after the first paste, which may add layouts; the second must add none.
  const int count = layouts.layouts().length();
  type({L"pasteclip"});
  EXPECT_EQ(layouts.layouts().length(), count);
  EXPECT_EQ(lines(), L"") << "only layouts were copied";
}

TEST_F(WholeDrawings, NeverHoldTheBlockThatIsEdited) {
  type({L"line 10,10 20,10", L"", L"block", L"sign", L"0,0", L"all", L"", L"copyclip", L"all", L""});
  // Makes the copied block the one being edited, so that pasting its reference would put it inside
  // itself.
  host.part<EditedBlock>().id = all<KxDbBlockReference>().at(0)->blockTableRecord();
  host.variables.set(L"BLOCKEDITOR", short{1});
  type({L"pasteclip"});
  EXPECT_NE(shown().find(L"Block sign references itself"), std::wstring::npos);
  // The reference that was there stays alone.
  EXPECT_EQ(entityCount(), 1);
}

}  // namespace
