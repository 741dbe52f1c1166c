/*
 * Follows fields through the life of a drawing: placing, changes to their sources, UPDATEFIELD,
 * undo, saving, reopening and insertion into another drawing. texts() runs its steps first and
 * then joins the MTEXT contents of the current space, so one string shows which fields have
 * changed and which still wait. The tests are long chains in which each expectation rests on the
 * steps before it.
 */
#include "host/kxcore/variables.h"
#include "kxdb/block_reference.h"
#include "kxdb/services.h"
#include "kxdb/table.h"
#include "tests/loaded/fields/field_dialog_test.h"

namespace {

// What people sign off on: the values of fields from their first placing until the drawing is part of
// another.
class FieldStory : public FieldDialogTest {
 protected:
  // Of all texts in a block, in their order.
  static std::wstring textsOf(KxDbObjectId block) {
    // Each text ends with a semicolon. Other entities give a null pointer when opened as MTEXT and
    // are passed over.
    std::wstring all;
    for (const KxDbObjectId& id : KxDbObjectPointer<KxDbBlockTableRecord>(block)->entityIds())
      if (const KxDbObjectPointer<KxDbMText> text(id); text)
        all += std::wstring(text->contents().view()) + L";";
    return all;
  }
  static KxDbObjectId currentSpace() {
    return kxdbHostApplicationServices()->workingDatabase()->currentSpaceId();
  }
  std::wstring texts(std::initializer_list<const wchar_t*> steps = {}) {
    type(steps);
    return textsOf(currentSpace());
  }
};

TEST_F(FieldStory, ValuesFollowTheDrawingAndStayWithIt) {
  type({L"docprops", L"Title", L"Gear", L""});
  type({L"circle", L"100,0", L"2", L"table 0,100 2 2", L"table write", L"last", L"A1", L"2", L"table write",
        L"last", L"A2", L"5"});
  place(L"文档", L"标题");
  place(L"其他", L"系统变量", {L"!set 40133 luprec"});
  // 102,0 lies on the circle of radius 2 around 100,0, whose area is 12.57.
  place(L"对象", L"对象",
        {L"!click 40082", L"102,0", L"!set 40085 Area", L"!set 40156 小数", L"!set 40157 0.00"});
  // The two points span the cells A1 and A2, 2 + 5.
  place(L"对象", L"公式", {L"!click 40142", L"1,99", L"1,90"});
  EXPECT_EQ(texts(), L"Gear;4;12.57;7.0000;");

  host.variables.set(L"FIELDEVAL", short{15});
  type({L"docprops", L"Title", L"Wheel", L""});
  // The table is the second entity, after the circle. A1 becomes 10, so the sum is 15, now with
  // the three decimals of LUPREC.
  KxDbObjectPointer<KxDbTable>(KxDbObjectPointer<KxDbBlockTableRecord>(currentSpace())->entityIds()[1],
                               KxDb::kForWrite)
      ->setValue(0, 0, 0, 10.0);
  host.variables.set(L"LUPREC", short{3});
  type({L"scale", L"102,0", L"", L"100,0", L"2"});
  EXPECT_EQ(texts(), L"Gear;4;12.57;15.000;") << "only formulas don't wait";
  // The radius has doubled to 4, which makes the area 50.27.
  EXPECT_EQ(texts({L"updatefield", L"all", L""}), L"Wheel;3;50.27;15.000;");
  // One U takes back the values of all fields that the command updated, but not the changes to
  // their sources.
  EXPECT_EQ(texts({L"u"}), L"Gear;4;12.57;15.000;");
  EXPECT_EQ(texts({L"redo"}), L"Wheel;3;50.27;15.000;");

  type({L"qsave", L"gear", L"!click ok", L"close", L"open", L"gear.dwg", L"!click ok"});
  EXPECT_EQ(texts(), L"Wheel;3;50.27;15.000;");
  EXPECT_EQ(texts({L"updatefield", L"all", L""}), L"Wheel;3;50.27;15.000;");

  type({L"new", L"docprops", L"Title", L"Plan", L"", L"insert", L"gear.dwg", L"0,0"});
  const auto inserted = [] { return textsOf(newest<KxDbBlockReference>()->blockTableRecord()); };
  // The title and LUPREC come from the new drawing, while the area still follows the circle that
  // came along in the block.
  EXPECT_EQ(inserted(), L"Plan;4;50.27;15.0000;") << "with the precision of this drawing";
}

TEST_F(FieldStory, ChangedCellsBringOnlySumsUpToDateWithFIELDEVAL0) {
  type({L"docprops", L"Title", L"Gear", L"", L"fieldeval 0", L"table 0,100 3 2", L"table write last A1 2",
        L"table write last A2 5"});
  place(L"文档", L"标题");
  place(L"对象", L"公式", {L"!click 40142", L"1,99", L"1,90"});
  ASSERT_EQ(texts(), L"Gear;7.0000;");
  // The title field must go on showing Gear in all the cases below.
  type({L"docprops", L"Title", L"Wheel", L""});
  const struct {
    std::initializer_list<const wchar_t*> steps;
    const wchar_t* texts;
  } changes[] = {
      {{L"!key delete", L"!key esc"}, L"Gear;5.0000;"},
      {{L"!key ctrl+x", L"!key esc"}, L"Gear;5.0000;"},
      {{L"!key ctrl+x", L"!key ctrl+v", L"!key esc"}, L"Gear;7.0000;"},
      {{L"!rpress 20,96", L"!click 65242", L"!key esc"}, L"Gear;####;"},
  };
  for (const auto& [steps, after] : changes) {
    // The mark lets each case start from the same table, with a sum of 7.
    type({L"undo mark", L"!press 20,96", L"!release 20,96"});
    EXPECT_EQ(texts(steps), after) << *steps.begin();
    EXPECT_EQ(texts({L"undo back"}), L"Gear;7.0000;") << *steps.begin();
  }
}

TEST_F(FieldStory, AFieldStaysOneOnALockedLayer) {
  type({L"docprops", L"Title", L"Gear", L"", L"-layer", L"lock", L"0", L""});
  EXPECT_EQ(place(L"文档", L"标题"), L"Gear");
  type({L"docprops", L"Title", L"Wheel", L"", L"updatefield", L"all", L""});
  EXPECT_EQ(newestText(), L"Wheel");
  // The three steps taken back are UPDATEFIELD, the new title and the placing of the field.
  EXPECT_EQ(texts({L"u", L"u", L"u"}), L"");
}

TEST_F(FieldStory, TheFilesNameIsThatOfTheFile) {
  type({L"qsave", L"first", L"!click ok"});
  place(L"文档", L"文件名", {L"!click 40117"});
  const std::wstring first = texts();
  type({L"saveas", L"second", L"!click ok", L"close", L"open", L"second.dwg", L"!click ok"});
  const std::wstring second = texts();
  EXPECT_NE(second.find(L"second"), std::wstring::npos) << second << first;
  // With evaluation off, opening the third file leaves the name of the second in the text.
  host.variables.set(L"FIELDEVAL", short{0});
  type({L"saveas", L"third", L"!click ok", L"close", L"open", L"third.dwg", L"!click ok"});
  EXPECT_EQ(texts(), second);
}

}  // namespace
