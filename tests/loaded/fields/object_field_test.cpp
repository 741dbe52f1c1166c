/*
 * Places fields that show a property of a drawn object, and checks what they say while the object
 * changes, is erased and comes back. The dialog asks for the object by a click on 40082, after
 * which points answer the prompt. Each step builds on the circle and the text left by the one
 * before.
 */
#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "tests/loaded/fields/field_dialog_test.h"

namespace {

class ObjectFields : public FieldDialogTest {};

TEST_F(ObjectFields, FollowTheirObjectUntilItIsGone) {
  type({L"CIRCLE", L"0,0", L"10"});
  // The first point hits nothing and is asked for again, and 10,0 lies on the circle. Its area is
  // 3.1416 * 10 * 10, shown as 314.2.
  EXPECT_EQ(place(L"对象", L"对象",
                  {L"!click 40082", L"500,500", L"10,0", L"!set 40085 Area", L"!set 40156 小数",
                   L"!set 40157 0.0"}),
            L"314.2");
  EXPECT_NE(shown().find(L"Select object: 500,500\nThere is no object at this point.\nSelect object: 10,0"),
            std::wstring::npos)
      << shown();
  // Changes the circle in the database without a command, so the field has to notice by itself on
  // the next update. The circle is the first entity, as it was drawn before the text.
  const auto change = [&](const std::function<void(KxDbObjectPointer<KxDbCircle>&)>& deed) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->currentSpaceId());
    KxDbObjectPointer<KxDbCircle> circle(space->entityIds()[0], KxDb::kForWrite);
    deed(circle);
  };
  change([](auto& circle) { circle->setRadius(1); });
  type({L"updatefield", L"all", L""});
  EXPECT_EQ(newestText(), L"3.1");
  EXPECT_EQ(edit({L"!set 40085 Diameter"}), L"2.0");
  // Who only looks at a field of an erased object keeps it as it is.
  type({L"erase", L"-1,0", L""});
  EXPECT_EQ(newestText(), L"") << "which is drawn as ----";
  edit({L"ok"});
  EXPECT_NE(shown().find(L"The object referenced by the field has been erased"), std::wstring::npos);
  type({L"oops"});
  EXPECT_EQ(newestText(), L"2.0") << shown();
}

TEST_F(ObjectFields, TellOnASheetHowToReachTheModel) {
  type({L"circle 0,0 10", L"layout Layout1", L"mview 10,10 160,110"});
  // 85,60 is the middle of the viewport from 10,10 to 160,110, and 10,20 lies on its left edge.
  place(L"对象", L"对象", {L"!click 40082", L"85,60", L"10,20"});
  EXPECT_NE(shown().find(L"MSPACE leads to those of the model."), std::wstring::npos) << shown();
}

}  // namespace
