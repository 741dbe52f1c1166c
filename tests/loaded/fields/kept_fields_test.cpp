/*
 * Puts fields with ready-made codes into texts and table cells and checks what is left of them
 * after the drawing was edited, purged, inserted, exported or moved between spaces. Two kinds of
 * comparison run through it: describe() turns a field with its data and children into one string,
 * which must not change, and other tests compare the values that are shown. Tests with objects
 * update the fields first, since a changed object shows in its fields only afterwards. Those that
 * export check that the new drawing is the current one, or they would compare the old one with
 * itself.
 */
#include "host/kxcore/documents.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/services.h"
#include "kxdb/summary_info.h"
#include "kxdb/table.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/loaded/fields/field_dialog_test.h"
#include "tests/support/house_sheets.h"

namespace {

// Texts with fields that somebody else has made.
class KeptFields : public FieldDialogTest {
 protected:
  // Data under any other name isn't compared, so a test that sets more has to add its name here.
  static constexpr const wchar_t* kDataNames[] = {L"Note", L"SheetSetFile", L"SheetSetDwgFileDate"};

  // All that a field and those within it were made of.
  static std::wstring describe(const KxDbField& field) {
    // Code, evaluation option, data, object ids and then the children in their order, each
    // described in the same way. Two fields give the same string only if all of these agree.
    std::wstring all = field.getFieldCode().kszPtr() + text::format(L" %d", field.evaluationOption());
    for (const wchar_t* name : kDataNames)
      if (const auto data = field.getData(name)) all += std::wstring(L" ") + name + data->format().kszPtr();
    for (const KxDbObjectId& id : kxdbGetFieldObjectIds(&field)) all += text::format(L" #%d", id.number());
    for (int i = 0; i < field.childCount(); ++i) {
      KxDbField* child = nullptr;
      field.getChild(i, child);
      const KxDbObjectPointer<KxDbField> open(child);
      // A child that doesn't open leaves a word behind, so that its loss shows in the comparison.
      all += L"\n  " + (open ? describe(*open) : L"missing");
    }
    return all;
  }

  // Goes through the field for the whole text to its first child, the one that a test has made.
  // Gives "none" if either is absent, so that a failed comparison can say so.
  static std::wstring fieldOf(KxDbObjectId text) {
    KxDbObjectId id;
    KxDbObjectPointer<KxDbMText>(text)->getField(L"TEXT", id);
    const KxDbObjectPointer<KxDbField> whole(id);
    KxDbField* field = nullptr;
    if (!whole || whole->getChild(0, field) != Kstx::eOk) return L"none";
    return describe(*KxDbObjectPointer<KxDbField>(field));
  }
};

TEST_F(KeptFields, ArePurgedWithNoTextThatWaitsForItsValue) {
  place(L"文档", L"标题");
  // Makes sure that the text is there to begin with; otherwise the count after the purge would say
  // nothing.
  ASSERT_EQ(entityCount(), 1);
  type({L"-purge", L"all", L"*", L"no"});
  EXPECT_EQ(entityCount(), 1);
}

TEST_F(KeptFields, StayAsTheyAreWhenNothingIsChanged) {
  writeHouseSheets(host.machine.files);
  type({L"line", L"0,0", L"1,1", L"", L"circle", L"0,0", L"2"});
  // Read before the line is erased, so that its id can still be written into a code.
  const KxArray<KxDbObjectId> objects =
      KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId())->entityIds();
  const std::wstring line = text::format(L"%d", objects[0].number()),
                     circle = text::format(L"%d", objects[1].number());
  // The point lies on the line and well inside the circle of radius 2, so only the line is picked.
  // It leaves a code that names an object which is gone.
  type({L"erase", L"0.5,0.5", L""});
  ASSERT_TRUE(objects[0].isErased());
  const std::wstring sheets = L"\\AcSm.16.2 Database(\"C:\\house\\House.dst\").SheetSet(\"house\").";
  const struct {
    std::wstring code;
    // Children by index. The formula with two uses number 1 before number 0, so putting them in
    // order of appearance would exchange them.
    std::vector<std::wstring> inner = {};
    // Set where opening the field first brings a message that has to be answered.
    bool warns = false;
  } cases[] = {
      {L"\\Unknown.9 whatever it says \\f \"%xy7\""},
      {L"\\AcVar Title \\f \"%tc9\""},
      {L"\\AcVar PlotDate \\f \"yy # \\\"M\\\"\""},
      {L"\\AcVar PlotScale \\f \"%lu2%qf2816 to 1\""},
      {L"\\AcVar Filename \\f \"%fn5\""},
      {L"\\AcVar.16.2 textsize \\f \"%lu2%pr7%zs1%ct3%ds59%ps[a%,%]\""},
      {L"\\AcVar dimaso \\f \"%bl1\""},
      {L"\\AcVar CustomDP.Gone \\f \"%tc1\""},
      {L"\\AcVar NoSuchVariable"},
      {L"\\AcVar.17.0 Lisp.mine \\f \"%tc1\""},
      {L"\\AcVar \\href \"C:\\a.pdf\""},
      {L"\\AcDiesel says nothing but itself"},
      {L"\\AcObjProp Object(%<\\_ObjId " + line + L">%).Length \\f \"%lu2%pr1\"", {}, true},
      {L"\\AcObjProp Object(%<\\_ObjId " + circle + L">%).Area \\f \"%lu2%pr1%ct4%qf1 SQ. FT.\""},
      {L"\\AcObjProp Object(%<\\_ObjId " + circle + L">%).Nothing"},
      {L"\\AcObjProp.16.2 Object(?BlockRefId,1).Parameter(3).Width \\f \"%lu6\""},
      {L"\\AcExpr (%<\\_FldIdx 1>%*2+%<\\_FldIdx 0>%) \\f \"%lu1%pr3\"",
       {L"\\AcVar textsize \\f \"%lu2\"", L"\\Unknown 7"}},
      {L"\\AcSm.16.2 Database(\"C:\\gone.dst\").SheetSet(\"a\").Component(\"b\").Title \\f \"%tc1\" "
       L"\\href \"a#,b##1\""},
      {sheets + L"Component(\"gone\").Title"},
      {sheets + L"Component(\"a1\").Rev. No \\f \"%tc7\""},
      {L"\\AcSm ?View.ViewportScale \\f \"%lu2:1\""},
      {L"\\AcSm Elsewhere.Title"},
  };
  for (const auto& c : cases) {
    std::vector<KxDbObjectPointer<KxDbField>> inner;
    for (const std::wstring& each : c.inner) inner.push_back(makeField(each));
    KxDbObjectPointer<KxDbField> field = makeField(c.code, std::move(inner));
    // Data and an object id that the code itself may not call for. They must survive along with
    // it.
    field->setData(L"Note", L"kept");
    field->setData(L"SheetSetFile", L"C:\\old.dst");
    field->setData(L"SheetSetDwgFileDate", std::int64_t{123'456'789'012});
    kxdbSetFieldObjectIds(field.get(), {objects[1]});
    const KxDbObjectId text = addText(L"<%<\\_FldIdx 0>%>", std::move(field));
    // Described once it is part of the text, so that only what the dialog does can make a
    // difference.
    const std::wstring before = fieldOf(text);
    host.machine.transcript.clear();
    // One step right passes the "<", and the next one selects the field as a single character.
    user({L"ddedit", L"last", L"!key home", L"!key right", L"!key shift+right", L"!key ctrl+f"});
    if (c.warns) user({L""});
    // The x makes a real change to the text, so the contents are written anew and the field with
    // them.
    type({kOk, L"!key end", L"!type x", L"!key ctrl+enter", L""});
    // If the dialog never opened, the comparison below would hold without having tested anything.
    EXPECT_NE(code(), L"") << text::toUtf8(c.code) << " was not opened" << text::toUtf8(shown());
    EXPECT_EQ(fieldOf(text), before);
    EXPECT_TRUE(newestText().ends_with(L">x")) << text::toUtf8(newestText());
  }
}

// Names that begin like others, or mean something in a format.
TEST_F(KeptFields, KeepTheirPropertyWhenTheyAreChanged) {
  // Revision stands before Rev, so a search for the beginning of a name would find the wrong one,
  // and rev differs from Rev only in case. The others have percent signs, quotes and a backslash,
  // which mean something in formats and codes.
  KxDbSummaryInfo properties;
  properties.title = L"built in";
  for (const wchar_t* name :
       {L"Revision", L"Rev", L"rev", L"标题", L"100%s%n", L"Discount%", L"a \"b\" \\ c"})
    properties.custom.append({name, KxString(name) + L" Value"});
  kxdbPutSummaryInfo(drawing.database.get(), properties);
  for (const KxDbCustomProperty& property : properties.custom) {
    const std::wstring start = std::wstring(L"\\AcVar CustomDP.") + property.name.kszPtr();
    const KxDbObjectId text = addText(L"%<\\_FldIdx 0>%", makeField(start));
    // Choosing capitals adds the format %tc1 and nothing else. Rev then shows REV VALUE, and its
    // code still names Rev.
    edit({L"!set 40094 大写"});
    EXPECT_EQ(code(), L"%<" + start + L" \\f \"%tc1\">%");
    EXPECT_EQ(seen(40092), text::upper((property.name + L" Value").view()));
    EXPECT_TRUE(fieldOf(text).starts_with(start + L" \\f")) << text::toUtf8(fieldOf(text));
  }
}

// A drawing that is inserted into another one.
TEST_F(KeptFields, MeanTheSameObjectsInACopy) {
  type({L"circle", L"0,0", L"1", L"circle", L"9,9", L"2"});
  // The second circle, with radius 2 and so an area of 12.57. The first one, of radius 1, would
  // give 3.14.
  const KxDbObjectId circle = newest();
  const std::wstring area = text::format(L"\\AcObjProp Object(%%<\\_ObjId %u>%%).Area", circle.number());
  std::vector<KxDbObjectPointer<KxDbField>> inner;
  inner.push_back(makeField(area));
  addText(L"%<\\_FldIdx 0>%", makeField(area + L" \\f \"%lu2%pr2\""));
  addText(L"%<\\_FldIdx 0>%", makeField(L"\\AcExpr (2*%<\\_FldIdx 0>%) \\f \"%lu2%pr2\"", std::move(inner)));
  addText(L"%<\\_FldIdx 0>%", makeField(L"\\AcVar Title"));
  // The new drawing gets a circle of its own before the insertion. A field that took it for the
  // old one would show 153.94, the area for radius 7.
  type({L"updatefield", L"all", L"", L"qsave", L"part", L"!click ok", L"close", L"new", L"circle", L"5,5",
        L"7", L"insert", L"part.dwg", L"20,20"});

  KxDbDatabase& plan = *kxdbHostApplicationServices()->workingDatabase();
  KxDbSummaryInfo properties;
  properties.title = L"plan";
  kxdbPutSummaryInfo(&plan, properties);
  const auto part = newest<KxDbBlockReference>();
  ASSERT_TRUE(part);
  // In the order in which they were made: two circles, then the texts with the area, the doubled
  // area and the title.
  const KxArray<KxDbObjectId> copies =
      KxDbObjectPointer<KxDbBlockTableRecord>(part->blockTableRecord())->entityIds();
  ASSERT_EQ(copies.length(), 5);
  const auto textOf = [&](int i) { return KxDbObjectPointer<KxDbMText>(copies[i])->contents(); };
  EXPECT_EQ(textOf(2), L"12.57");
  // Changes the circle within the block. Only if the copied fields point at the copied circle do
  // they follow: 314.16, and twice that in the formula.
  KxDbObjectPointer<KxDbCircle>(copies[1], KxDb::kForWrite)->setRadius(10);
  type({L"updatefield", L"all", L""});
  EXPECT_EQ(textOf(2), L"314.16");
  EXPECT_EQ(textOf(3), L"628.32");
  // The title is a matter of the drawing that the text is in now, not of the one it came from.
  EXPECT_EQ(textOf(4), L"plan");
}

// Also those that speak of what a viewport shows smaller.
TEST_F(KeptFields, SayWhatTheyDidInAnExportedLayout) {
  type({L"docprops title", L"House", L"", L"circle 30,30 10"});
  const std::wstring area =
      text::format(L"\\AcObjProp Object(%%<\\_ObjId %u>%%).Area \\f \"%%lu2%%pr2\"", newest().number());
  const KxDbObjectId inModel = addText(L"%<\\_FldIdx 0>%", makeField(area));
  KxDbObjectPointer<KxDbMText>(inModel, KxDb::kForWrite)->setTextHeight(3);
  // The text is moved to the circle so that the viewport shows both, at half size. Measured at
  // that size, the area would be 78.54 instead of 314.16.
  type({L"move last", L"", L"0,0 30,30", L"layout", L"mview 10,10 110,60", L"mspace", L"zoom", L"0.5xp",
        L"pspace"});
  for (const std::wstring& code : {area, std::wstring(L"\\AcVar Title"), std::wstring(L"\\AcVar Filename"),
                                   std::wstring(L"\\AcVar ctab")})
    addText(L"%<\\_FldIdx 0>%", makeField(code));
  // Saved before the texts are read, as the file name is one of them.
  type({L"saveas", L"plan", L"", L"regen"});
  // Opens whichever drawing is current when it is called, so it serves for the original and for
  // the exported one. Paper comes before model: four texts there, then the one that was moved.
  const auto texts = [&] {
    std::vector<std::wstring> all;
    const KxDbDatabase& open = *host.documents.current()->database;
    for (const KxDbObjectId& space : {open.paperSpaceId(), open.modelSpaceId()}) {
      const KxDbObjectPointer<KxDbBlockTableRecord> block(space);
      for (const KxDbObjectId& id : block->entityIds())
        if (const KxDbObjectPointer<KxDbMText> text(id); text) all.emplace_back(text->contents().view());
    }
    return all;
  };
  const std::vector<std::wstring> before = texts();
  EXPECT_EQ(before,
            (std::vector<std::wstring>{L"314.16", L"House", L"C:\\\\plan.dwg", L"Layout1", L"314.16"}));
  // The objects are on a locked layer during the export. It is unlocked afterwards in the new
  // drawing, so that the update can reach them.
  type({L"-layer lock 0", L"", L"exportlayout", L"out", L"", L"!click yes"});
  ASSERT_EQ(host.documents.current()->name, L"C:\\out.dwg") << shown();
  type({L"-layer unlock 0", L"", L"updatefield all", L"", L"regen"});
  EXPECT_EQ(texts(), before);
  // Title, file name and layout name have to stay what they were, so even a new title in this
  // drawing changes none of them.
  type({L"docprops title", L"Barn", L"", L"updatefield all", L""});
  EXPECT_EQ(texts(), before) << "the sheet says what it said";
}

// A number stays one there, with which the formulas of the table go on.
TEST_F(KeptFields, StayNumbersInTheTablesOfAnExportedLayout) {
  type({L"circle 30,30 10"});
  const std::wstring area =
      text::format(L"\\AcObjProp Object(%%<\\_ObjId %u>%%).Area \\f \"%%lu2%%pr2\"", newest().number());
  type({L"table 0,0 3 1", L"table write", L"last", L"A2", L"=A1*2"});
  {
    // A cell has a field for its whole text with the real one as its child, as texts do. Both are
    // open until the block ends, which must be before the commands that update them.
    const KxDbObjectPointer<KxDbField> shownField = makeField(area), whole = makeField(L"");
    const KxArray<KxDbField*> children{shownField.get()};
    whole->setFieldCode(L"%<\\_FldIdx 0>%", KxDbField::kFieldCode | KxDbField::kTextField, &children);
    newest<KxDbTable>(KxDb::kForWrite)->setFieldId(0, 0, 0, whole->objectId(), 0);
  }
  type({L"updatefield all", L"", L"layout", L"mview 0,0 200,200", L"mspace", L"zoom", L"0.5xp", L"pspace",
        L"exportlayout", L"out", L"", L"!click yes", L"updatefield all", L"", L"regen"});
  ASSERT_EQ(host.documents.current()->name, L"C:\\out.dwg") << shown();
  const auto textAt = [&](int row) { return newest<KxDbTable>()->textString(row, 0); };
  EXPECT_EQ(textAt(0), L"314.16");
  // Twice 100 pi in full. Had only the shown text 314.16 been kept, this would be 628.32.
  EXPECT_EQ(textAt(1), L"628.31853072");
  // The formula must still be one, and not just its last result: 5 * 2 = 10.
  type({L"table write", L"last", L"A1", L"5"});
  EXPECT_EQ(textAt(1), L"10");
}

// Cells whose numbers come from texts, as those of a list of motors do from attributes.
TEST_F(KeptFields, CountAsMuchInTheTablesOfAnExportedLayout) {
  // What each text says, and the code of the cell that shows it. Leading and trailing zeros, a
  // negative and a very small number must all count, with or without formatting around them; the
  // path doesn't.
  const std::pair<const wchar_t*, const wchar_t*> cells[] = {
      {L"750", L"%<\\_FldIdx 0>%"},     {L"12.5", L"%<\\_FldIdx 0>%"},
      {L"01", L"%<\\_FldIdx 0>%"},      {L"7.50", L"{\\L%<\\_FldIdx 0>%}"},
      {L"1.250", L"%<\\_FldIdx 0>%"},   {L"-3", L"%<\\_FldIdx 0>%"},
      {L"0.00005", L"%<\\_FldIdx 0>%"}, {L"C:\\plan", L"{\\LFile: }%<\\_FldIdx 0>%"},
      {L"40", L"%<\\_FldIdx 0>%"}};
  // The last row, with the 40, is the one that becomes a text cell below.
  constexpr int kCount = static_cast<int>(std::size(cells)), kText = kCount - 1;
  std::vector<KxDbObjectId> texts;
  for (const auto& [shownText, code] : cells) {
    type({L"-text 300,10 5 0", shownText});
    texts.push_back(newest());
  }
  type({L"table 0,90 10 1", L"table write", L"last", L"A10", L"=Sum(A1:A9)"});
  for (int row = 0; row < kCount; ++row) {
    const KxDbObjectPointer<KxDbField> text = makeField(
                                           text::format(L"\\AcObjProp Object(%%<\\_ObjId %u>%%).TextString",
                                                        texts[row].number())),
                                       whole = makeField(L"");
    const KxArray<KxDbField*> children{text.get()};
    whole->setFieldCode(cells[row].second, KxDbField::kFieldCode | KxDbField::kTextField, &children);
    newest<KxDbTable>(KxDb::kForWrite)->setFieldId(row, 0, 0, whole->objectId(), 0);
  }
  // Takes the 40 out of the sum, though it looks like a number. The rest gives 750 + 12.5 + 1 +
  // 7.5 + 1.25 - 3 + 0.00005 = 769.25005.
  newest<KxDbTable>(KxDb::kForWrite)->setDataType(kText, 0, KxValue::kText, KxValue::kNoUnit);
  type({L"updatefield all", L"", L"regen"});
  const auto seen = [&] {
    std::wstring all;
    // Goes one row past the cells with fields, to include the sum in A10.
    for (int row = 0; row <= kCount; ++row) all += newest<KxDbTable>()->textString(row, 0) + L" / ";
    return all;
  };
  const std::wstring before = seen();
  EXPECT_EQ(before, L"750 / 12.5 / 01 / 7.50 / 1.250 / -3 / 0.00005 / File: C:\\plan / 40 / 769.25005 / ");
  type({L"layout", L"mview 0,0 200,200", L"mspace", L"zoom", L"e", L"pspace", L"exportlayout", L"out", L"",
        L"!click yes", L"updatefield all", L"", L"regen"});
  ASSERT_EQ(host.documents.current()->name, L"C:\\out.dwg") << shown();
  EXPECT_EQ(seen(), before);
  // The text shown leaves out the formatting, so the value itself is compared to see that the
  // underline and the escaped backslash are kept.
  const KxValue file = newest<KxDbTable>()->value(7, 0);
  EXPECT_EQ(*file.get<KxString>(), L"{\\LFile: }C:\\\\plan");
}

// On the paper it is drawn at another size, and still the same parcel.
TEST_F(KeptFields, MeasureTheSameWhenTheirObjectGoesToThePaperAndBack) {
  type({L"circle 30,30 10"});
  const std::wstring circle = text::format(L"\\AcObjProp Object(%%<\\_ObjId %u>%%).", newest().number());
  // Values that depend on size in different ways, and the layer, which doesn't depend on it. With
  // the factor 0.01 the area is 3.1416.
  const std::pair<const wchar_t*, const wchar_t*> fields[] = {{L"Area \\f \"%lu2%pr2\"", L"314.16"},
                                                              {L"Area \\f \"%lu2%pr4%ct8[0.01]\"", L"3.1416"},
                                                              {L"Radius", L"10.0000"},
                                                              {L"Layer", L"0"}};
  std::vector<KxDbObjectId> texts;
  for (const auto& [asked, value] : fields)
    texts.push_back(addText(L"%<\\_FldIdx 0>%", makeField(circle + asked)));
  // Updates first, or the texts would still show the values from before the move.
  const auto expectSame = [&](const char* when) {
    type({L"regen", L"updatefield all", L""});
    for (std::size_t i = 0; i < texts.size(); ++i)
      EXPECT_EQ(KxDbObjectPointer<KxDbMText>(texts[i])->contents(), fields[i].second) << when;
  };
  expectSame("before");
  // Kept from before the first move, for the comparison at the end.
  const std::wstring code = fieldOf(texts[0]);
  // The point 40,30 lies on the circle, 10 to the right of its centre. At half scale it is drawn
  // on the paper with radius 5, and a plain measurement would give 78.54.
  type({L"layout", L"mview 0,0 200,200", L"mspace", L"zoom", L"0.5xp", L"chspace 40,30", L"", L"model"});
  expectSame("on the paper");
  type({L"layout Layout1", L"pspace", L"chspace all", L"", L"model"});
  expectSame("back");
  // Equal values aren't enough: nothing that allowed for the scale on the paper may be left in the
  // code.
  EXPECT_EQ(fieldOf(texts[0]), code);
}

}  // namespace
