/*
 * Copies, cuts and pastes objects that depend on others, such as tables, fields, viewports with
 * outlines, groups and dimensions, and checks what they refer to afterwards. The tests type
 * commands through the fixture and then look at the objects of the open drawing. Their steps build
 * on each other, so the values, the points that pick objects and the number of undone steps hold
 * only in the order given.
 */
#include "host/kxcore/choice.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/dictionary.h"
#include "kxdb/field.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/table.h"
#include "kxdb/viewport.h"
#include "tests/loaded/clipboard/clipboard_test.h"

namespace {

// What was copied refers to something that wasn't.
class LeftBehind : public ClipboardTest {
 protected:
  // A formula in the last table that reads the first one.
  void readFirstTable() {
    // The doubled percent signs come out of format() as single ones, and the id ties the formula
    // to that very table, wherever it stands in the list. At least two tables must be there, or
    // the table would read itself.
    const std::wstring first =
        text::format(L"=Table(%%<\\_ObjId %llu>%%).A1*2", all<KxDbTable>().front()->objectId().number());
    type({(L"table write last A1 " + first).c_str()});
  }
  KxString lastTotal() const { return all<KxDbTable>().back()->textString(0, 0); }
  double lastMeasured() const { return all<KxDbRotatedDimension>().back()->measurement(); }
};

TEST_F(LeftBehind, ATableIsStillReadByThoseThatWereCutAndPasted) {
  type({L"table 0,100 2 2", L"table write last A1 5", L"table 0,60 2 2"});
  readFirstTable();
  // The first table goes from 5 to 7 after the paste, and 7 * 2 = 14 shows that the pasted formula
  // still reads it. In the new drawing there is nothing to read, so the last result has to stay.
  type({L"saveas house", L"", L"cutclip last", L"", L"pasteclip 100,60", L"table write 20,95 A1 7"});
  EXPECT_EQ(lastTotal(), L"14") << shown();
  type({L"cutclip last", L"", L"new", L"pasteclip 0,0", L"updatefield all", L""});
  EXPECT_EQ(lastTotal(), L"14") << "there is no such table here";
  type({L"cutclip last", L"", L"open house", L"", L"pasteclip 100,60", L"table write 20,95 A1 8"});
  EXPECT_EQ(all<KxDbTable>().size(), 2U) << shown();
  EXPECT_EQ(lastTotal(), L"16") << "it has come back";
}

TEST_F(LeftBehind, ATableThatIsCutAndPastedIsReadByTheOthersAgain) {
  type({L"table 0,100 2 2", L"table write last A1 5", L"table 0,60 2 2"});
  readFirstTable();
  // Cutting and pasting changes the order of the tables, so the reading one is known by its text:
  // it shows neither 5 nor 7, the values of the table it reads and of its copies.
  const auto total = [&] {
    for (const KxDbTable* table : all<KxDbTable>())
      if (table->textString(0, 0) != L"5" && table->textString(0, 0) != L"7") return table->textString(0, 0);
    return KxString();
  };
  type({L"cutclip 0,100", L"", L"pasteclip 100,200"});
  EXPECT_EQ(total(), L"10") << shown();
  type({L"pasteclip 200,200", L"table write 120,213 A1 7"});
  EXPECT_EQ(total(), L"14") << "the first one that was pasted";
  // Three steps back undo the written 7 and both pastes, which leaves the first table cut and
  // nothing to read. The fourth undoes the cut, and the two redone steps are the cut and the first
  // paste.
  type({L"u", L"u", L"u"});
  EXPECT_EQ(total(), L"####") << shown();
  type({L"u"});
  EXPECT_EQ(total(), L"10") << shown();
  type({L"redo", L"redo"});
  EXPECT_EQ(total(), L"10") << shown();
  type({L"saveas house", L"", L"cutclip 120,200", L"", L"new", L"pasteclip 0,0", L"cutclip last", L"",
        L"open house", L"", L"pasteclip 0,200"});
  EXPECT_EQ(total(), L"10") << "it was in another drawing meanwhile\n" << shown();
}

// As a list of motors adds up their powers.
TEST_F(LeftBehind, AnAttributeIsCountedForAsLongAsItsBlockIsThere) {
  type({L"circle 0,0 5", L"attdef", L"power", L"", L"750", L"", L"0,0", L"2", L"block", L"motor", L"0,0",
        L"all", L"", L"table 0,100 2 1", L"table write last A2 =Sum(A1:A1)"});
  {
    // The cell's field holds the other as its child, which reads the text of the attribute by its
    // id. Both are put into the database first, since the table is given the id of the cell's
    // field. These pointers end with the braces, before the next command is typed.
    const KxDbObjectId power = all<KxDbBlockReference>().front()->attributeIds()[0];
    const KxDbObjectPointer<KxDbField> shownField(new KxDbField), cell(new KxDbField);
    for (KxDbField* field : {shownField.get(), cell.get()}) field->postInDatabase(&open());
    shownField->setFieldCode(
        text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).TextString", power.number()));
    const KxArray<KxDbField*> children{shownField.get()};
    cell->setFieldCode(L"%<\\_FldIdx 0>%", KxDbField::kFieldCode | KxDbField::kTextField, &children);
    const KxDbObjectPointer<KxDbTable> table(all<KxDbTable>().front()->objectId(), KxDb::kForWrite);
    table->setFieldId(0, 0, 0, cell->objectId(), 0);
  }
  const auto expect = [&](const wchar_t* power, const wchar_t* sum) {
    const KxDbTable* table = all<KxDbTable>().front();
    EXPECT_EQ(table->textString(0, 0), power) << shown();
    EXPECT_EQ(table->textString(1, 0), sum) << shown();
  };
  const auto setPower = [&](const KxDbBlockReference* motor, const wchar_t* power) {
    KxDbObjectPointer<KxDbAttribute>(motor->attributeIds()[0], KxDb::kForWrite)->setTextString(power);
    type({L"regen"});
  };
  type({L"regen"});
  expect(L"750", L"750");
  type({L"erase 5,0", L""});
  expect(L"----", L"####");
  type({L"regen"});
  expect(L"----", L"####");
  type({L"u"});
  expect(L"750", L"750");
  type({L"cutclip 5,0", L""});
  expect(L"----", L"####");
  type({L"pasteclip 200,0"});
  expect(L"750", L"750");
  type({L"pasteclip 300,0", L"copy 205,0", L"", L"0,0 0,50"});
  // Pasted at 200,0 by its lower left corner, the circle of radius 5 has its centre at 205,5, so
  // that is the first pasted motor. It alone gets 900, and a sum of 900 shows that the field
  // follows it and none of the later copies. References without attributes are passed over, since
  // setPower() takes the first one.
  for (const KxDbBlockReference* motor : all<KxDbBlockReference>())
    if (!motor->attributeIds().isEmpty())
      setPower(motor, motor->position().isEqualTo({205, 5, 0}) ? L"900" : L"1");
  expect(L"900", L"900");
  type({L"saveas C:\\motors.dwg", L"", L"erase 205,0", L"", L"qsave", L"close", L"open C:\\motors.dwg", L"",
        L"regen"});
  expect(L"----", L"####");
}

TEST_F(LeftBehind, AWorldStaysTheSameForWhatGoesWhereItWas) {
  for (const wchar_t* copying : {L"copyclip all", L"copylink"}) {
    // Turned by 90 degrees about 5,5, the line from 0,0 to 10,0 runs from 5,5 to 5,15 in the
    // world. It has to come out there whichever axes the receiving drawing uses.
    type({L"new", L"ucs 5,5", L"ucs z 90", L"line 0,0 10,0", L"", copying, L"", L"new", L"pasteorig"});
    EXPECT_EQ(lines(), L"5,5-5,15 ") << text::toUtf8(copying);
    type({L"new", L"ucs 7,1", L"ucs z 30", L"pasteorig"});
    EXPECT_EQ(lines(), L"5,5-5,15 ") << text::toUtf8(copying);
  }
}

TEST_F(LeftBehind, LayersStayFrozenInACopiedViewport) {
  type({L"-layer make Lamps", L"", L"-layer set 0", L"", L"layout Plan", L"mview 10,10 110,60", L"mspace",
        L"-layer vpfreeze Lamps", L"", L"pspace", L"copyclip all", L""});
  for (const wchar_t* place : {L"layout Layout1", L"new"}) {
    type({place, L"layout Layout1", L"pasteclip 0,0"});
    EXPECT_EQ(all<KxDbViewport>().back()->getFrozenLayerList().length(), 1) << text::toUtf8(place);
  }
}

TEST_F(LeftBehind, TheOutlineOfAViewportDoesNotCutItsCopyButAnotherDoes) {
  // The circle's top, 47.5 + 30 = 77.5, is the point that picks it later, so only the outline is
  // chosen and the viewport has to follow by itself.
  type({L"layout Plan", L"mview 10,10 110,85", L"circle 60,47.5 30", L"mview clip object", L"10,20", L"",
        L"60,77.5"});
  for (const auto& steps : {std::initializer_list<const wchar_t*>{L"copy 60,77.5", L"", L"0,0 110,0"},
                            {L"mirror 60,77.5", L"", L"0,0 0,10", L"no"}}) {
    type(steps);
    EXPECT_EQ(all<KxDbViewport>().back()->nonRectClipEntityId(), all<KxDbCircle>().back()->objectId())
        << shown();
  }
  type({L"copy all", L"", L"0,0 0,300"});
  EXPECT_NE(all<KxDbViewport>().back()->nonRectClipEntityId(),
            all<KxDbViewport>().front()->nonRectClipEntityId());
}

TEST_F(LeftBehind, AViewportMovesTogetherWithItsOutline) {
  type({L"layout Plan", L"mview 10,10 110,85", L"circle 60,47.5 30", L"mview clip object", L"10,20", L"",
        L"60,77.5"});
  // Each pick finds the outline where the step before has left it: 170,77.5 turned by 90 degrees
  // is -77.5,170, and twice that is -155,340. The last step has both objects in its selection, and
  // moving one of them twice would pull their centres apart.
  for (const auto& steps : {std::initializer_list<const wchar_t*>{L"move 60,77.5", L"", L"0,0 110,0"},
                            {L"rotate 170,77.5", L"", L"0,0 90"},
                            {L"scale -77.5,170", L"", L"0,0 2"},
                            {L"mirror -155,340", L"", L"0,0 0,10", L"yes"},
                            {L"move all", L"", L"0,0 5,5"}}) {
    type(steps);
    EXPECT_LT(all<KxDbCircle>().front()->center().distanceTo(all<KxDbViewport>().front()->centerPoint()),
              1e-9)
        << shown();
    EXPECT_EQ(shown().find(L"0 found"), std::wstring::npos) << shown();
  }
}

TEST_F(LeftBehind, ATableThatIsCutIsReadWhereverItGoes) {
  type({L"table 0,100 2 2", L"table write last A1 5", L"table 0,60 2 2"});
  readFirstTable();
  const KxDbObjectId reading = all<KxDbTable>().back()->objectId();
  const auto expectTotal = [&](const wchar_t* total) {
    EXPECT_EQ(liveObject<KxDbTable>(reading)->textString(0, 0), total) << shown();
  };
  type({L"cutclip 0,100", L"", L"pasteclip", L"!esc", L"pasteblock 100,200"});
  expectTotal(L"10");
  type({L"u", L"u", L"pasteclip 100,200"});
  expectTotal(L"10");
  type({L"block", L"prices", L"0,0", L"120,200", L""});
  expectTotal(L"10");
  type({L"u", L"u", L"cutclip 120,200", L"", L"new", L"pasteclip 0,100", L"table 0,60 2 2"});
  readFirstTable();
  // The pasted table comes last now, so lastTotal() gives its own 5, and the reading table in
  // front shows 10.
  type({L"cutclip 0,100", L"", L"pasteclip 0,200"});
  EXPECT_EQ(lastTotal(), L"5") << shown();
  EXPECT_EQ(all<KxDbTable>().front()->textString(0, 0), L"10") << "it has come from another drawing before";
}

TEST_F(LeftBehind, GroupsStayTogether) {
  const auto expectTogether = [&](const wchar_t* pasted, const wchar_t* place) {
    type({pasted});
    const std::size_t before = shown().size();
    type({L"select", place, L""});
    EXPECT_NE(shown().find(L"2 found", before), std::wstring::npos) << shown();
    host.selection.choice().clear();
  };
  type({L"line 0,0 0,50", L"", L"line 20,0 20,50", L"", L"named group Oaks", L"all", L"", L"copyclip 0,25",
        L""});
  expectTogether(L"pasteclip 100,0", L"100,25");
  expectTogether(L"pasteclip 200,0", L"200,25");
  const KxDbObjectPointer<KxDbDictionary> groups(namedDictionary(open(), kGroups));
  EXPECT_EQ(groups->numEntries(), 3) << "none is left of what was on the way";
  type({L"saveas C:\\oaks.dwg", L"", L"new"});
  expectTogether(L"pasteorig", L"0,25");
  EXPECT_FALSE(entryOf(namedDictionary(open(), kGroups), L"Oaks").isNull());
  type({L"saveas C:\\wood.dwg", L"", L"new", L"insert wood 0,0", L"erase all", L"",
        L"!carry file C:\\wood.dwg", L"!over 300 300", L"!letgo"});
  type({L"move last", L"", L"0,0 0,0"});
  EXPECT_EQ(withTheirGroups({all<KxDbLine>().back()->objectId()}).size(), 2U);
}

TEST_F(LeftBehind, AViewportIsCutAndErasedTogetherWithItsOutline) {
  type({L"layout Plan", L"mview 10,10 110,85", L"circle 60,47.5 30", L"mview clip object", L"10,20", L"",
        L"60,77.5", L"cutclip 60,77.5", L""});
  EXPECT_EQ(entityCount(), 0);
  type({L"pasteclip 10,10"});
  ASSERT_EQ(all<KxDbViewport>().size(), 1U);
  EXPECT_TRUE(all<KxDbViewport>().front()->isNonRectClipOn());
  EXPECT_EQ(all<KxDbCircle>().size(), 1U);
  // The outline reached from 30,17.5 to 90,77.5. Pasted with that corner at 10,10, its centre
  // comes to 40,40 and its top to 40,70, which is where it is picked.
  type({L"erase 40,70", L""});
  EXPECT_EQ(entityCount(), 0);
  type({L"oops"});
  EXPECT_TRUE(all<KxDbViewport>().front()->isNonRectClipOn());
}

TEST_F(LeftBehind, DimensionsMeasureThePartThatTheDrawingHasNow) {
  // The stretch takes the right end of the part 25 further each time. Measured from the hole at
  // 20, the dimension goes from 80 to 125 - 20 = 105 and then to 150 - 20 = 130.
  const auto lengthen = [&] {
    type({L"-refedit 50,0", L"ok", L"", L"", L"stretch 180,20 90,-9 0,0 25,0", L"refclose", L"",
          L"!click ok"});
  };
  type({L"pline 0,0 100,0 100,12 0,12 close", L"circle 20,6 3", L"block PLATE", L"0,0 all", L"",
        L"dimlinear 0,0 100,0 horizontal 50,-20", L"dimlinear 20,6 100,0 horizontal 50,-30",
        L"copybase 0,0 all", L""});
  lengthen();
  type({L"pasteclip 0,100"});
  EXPECT_EQ(lastMeasured(), 105) << shown();
  lengthen();
  EXPECT_EQ(lastMeasured(), 130) << "it follows the part too";
  // This part has no hole, so the dimension from the hole keeps only one of its points, while the
  // other dimension follows both ends to 70.
  type({L"new", L"pline 0,0 70,0 70,12 0,12 close", L"block PLATE", L"0,0 all", L"", L"pasteclip 0,100"});
  EXPECT_NE(shown().find(L"1 dimensions follow only some of their points"), std::wstring::npos) << shown();
  EXPECT_EQ(all<KxDbRotatedDimension>().front()->measurement(), 70);
  // With nothing to follow, the last dimension keeps the 100 - 20 = 80 that it had when it was
  // copied.
  type({L"new", L"circle 20,6 3", L"block PLATE", L"0,0 all", L"", L"pasteclip 0,100"});
  EXPECT_NE(shown().find(L"2 dimensions follow nothing any more"), std::wstring::npos) << shown();
  EXPECT_EQ(lastMeasured(), 80);
  type({L"new", L"pline 0,0 0,12 100,12 100,0 close", L"block PLATE", L"0,0 all", L"", L"pasteclip 0,100"});
  EXPECT_EQ(all<KxDbRotatedDimension>().front()->measurement(), 100) << "its edge comes last there";
}

}  // namespace
