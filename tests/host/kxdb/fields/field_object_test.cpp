/*
 * Exercises single field objects: how a code is taken apart and put together, what it evaluates
 * to, how fields nest, which object ids they hold and how the innermost code of a text is found.
 * Many checks go through said, which evaluates a field that belongs to no database against the
 * fixture's drawing; post makes a field that lives in a database, for tests with children or with
 * a second drawing. Expected texts depend on what a test has typed, saved or set on the clock
 * before, so the order of the statements within a test matters. The random test near the end
 * expects limits and round trips instead of particular texts.
 */
#include <random>

#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "kxdb/curves.h"
#include "kxdb/field.h"
#include "kxdb/summary_info.h"
#include "kxdb/text.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

class FieldObject : public DocumentTest {
 protected:
  // Hides the shown of DocumentTest, so a test that wants that one has to name the base class.
  static KxString shown(const KxDbField& field) { return field.getFieldCode(KxDbField::kEvaluatedText); }

  // What a field in no drawing says.
  KxString said(const KxString& code) {
    KxDbField field;
    field.setFieldCode(code);
    // The field knows no database of its own, so the drawing to read from is handed over here.
    field.evaluate(32, drawing.database.get());
    return shown(field);
  }

  // The number is the address of the field, so the text holds only while that field lives in the
  // same place. The doubled percent signs come out of text::format as single ones: %<\_FldPtr
  // 123>%.
  static std::wstring nested(const KxDbField& field) {
    return text::format(L"%%<\\_FldPtr %llu>%%", reinterpret_cast<std::uintptr_t>(&field));
  }

  // The field enters the database before it gets its code and is evaluated there, so evaluate
  // needs no arguments. Children are those to which %<\_FldIdx n>% in the code refers, by their
  // place in the array. The field is returned still open.
  static KxDbObjectPointer<KxDbField> post(const KxString& code, KxDbDatabase& where,
                                           const KxArray<KxDbField*>* children = nullptr) {
    KxDbObjectPointer<KxDbField> field(new KxDbField);
    field->postInDatabase(&where);
    field->setFieldCode(code, KxDbField::kFieldCode, children);
    field->evaluate();
    return field;
  }
};

TEST_F(FieldObject, KnowsHowFarTheObjectsReachNow) {
  const auto corner = [&](const wchar_t* name) {
    return std::wstring(said(text::format(L"\\AcVar %s \\f \"%%lu2%%pr0%%pt3\"", name).c_str()).view());
  };
  // What an empty drawing says is kept first, to be met again once the circle is erased.
  const std::wstring none = corner(L"EXTMAX");
  type({L"circle 50,60 10"});
  // A centre of 50,60 and a radius of 10 reach from 40,50 to 60,70; with the radius of 20 below,
  // the upper corner moves to 70,80.
  EXPECT_EQ(corner(L"EXTMIN") + L" " + corner(L"EXTMAX"), L"40,50 60,70");
  // The temporary pointer closes the circle at the end of the statement, before the corner is read
  // again.
  KxDbObjectPointer<KxDbCircle>(newest(), KxDb::kForWrite)->setRadius(20);
  EXPECT_EQ(corner(L"EXTMAX"), L"70,80");
  KxDbObjectPointer<KxDbCircle>(newest(), KxDb::kForWrite)->erase();
  EXPECT_EQ(corner(L"EXTMAX"), none);
}

TEST_F(FieldObject, TakesItsCodeApart) {
  // The key tells where an evaluator keeps its part of the code: AcSm uses one name for a
  // component and another for a property. A version such as .17.0 isn't part of the evaluator's
  // id. A quote inside a format doesn't end it, whether a backslash stands before it or, as in
  // "%.3f"%lw2", none does.
  const struct {
    const wchar_t *code, *evaluator, *format, *key, *data;
  } cases[] = {
      {L"\\AcVar Title \\f \"%tc1\"", L"AcVar", L"%tc1", L"Variable", L"Title"},
      {L"\\AcVar.17.0 Lisp.pi", L"AcVar", L"", L"Variable", L"Lisp.pi"},
      {L"\\AcVar CustomDP.Rev. No \\f \"1\\\" = %lu2\"", L"AcVar", L"1\\\" = %lu2", L"Variable",
       L"CustomDP.Rev. No"},
      {L"\\AcVar \\href \"http://a##b#0\"", L"AcVar", L"", L"Variable", L""},
      {L"\\AcObjProp.16.2 Object(?BlockRefId,1).Rotation \\f \"%.3f\"%lw2\"", L"AcObjProp", L"%.3f\"%lw2",
       L"ObjectPropertyName", L"Rotation"},
      {L"\\AcSm Sheet.Rev. No", L"AcSm", L"", L"SheetSetPropertyName", L"Rev. No"},
      {L"\\AcSm ?View.Title \\f \"%tc2\" \\href \"?href###0\"", L"AcSm", L"%tc2", L"SheetSetCompName",
       L"?View"},
      {L"\\AcSm Database(\"C:\\a.b.dst\").SheetSet(\"1\").Component(\"2\").Rev. No", L"AcSm", L"",
       L"SheetSetPropertyName", L"Rev. No"},
  };
  for (const auto& [code, evaluator, format, key, data] : cases) {
    KxDbField field;
    field.setFieldCode(code);
    EXPECT_EQ(field.evaluatorId(), evaluator) << code;
    EXPECT_EQ(field.getFormat(), format) << code;
    EXPECT_EQ(field.getData(key).value_or(L"").format(), data) << code;
    // Setting the format that is already there has to give back the code letter for letter, also
    // where it has no \f part.
    field.setFormat(field.getFormat());
    EXPECT_EQ(field.getFieldCode(), code);
  }
  KxDbField field;
  // A new format goes in front of \href, and an empty one takes the whole \f part out again, while
  // the link with its # signs stays untouched.
  field.setFieldCode(L"\\AcSm Sheet.Title \\href \"a#,b##1\"");
  field.setFormat(L"%tc1");
  EXPECT_EQ(field.getFieldCode(), L"\\AcSm Sheet.Title \\f \"%tc1\" \\href \"a#,b##1\"");
  field.setFormat({});
  EXPECT_EQ(field.getFieldCode(), L"\\AcSm Sheet.Title \\href \"a#,b##1\"");
}

TEST_F(FieldObject, SaysWhatTheDrawingKnows) {
  // Seconds since 1970 for 2023-11-14 22:13:20 UTC, from which the SaveDate and Date below follow.
  host.machine.clock.startDate = 1'700'000'000;
  // U adds a property of one's own, name first and then value, and the last empty answer ends the
  // command. The name 100%s has to come back as it is, not be read as a format.
  type({L"DOCPROPS", L"Title", L"North wing", L"U", L"100%s", L"full", L"U", L"Rev", L"B", L""});
  // An unsaved drawing still has a name. The save below goes to C:\site.dwg once the .. is
  // resolved, which is the path read back further down.
  EXPECT_EQ(said(L"\\AcVar Filename \\f \"%fn2\""), L"Drawing1");
  ASSERT_EQ(drawing.database->saveAs(L"C:\\plans\\..\\site.dwg"), Kstx::eOk);
  // Unknown properties and evaluators give an empty text, as does a code without its leading
  // backslash. An AcVar that names no variable shows the text of its link, which may hold a # of
  // its own (Sheet #4), and the link's address if that text is empty.
  const std::pair<const wchar_t*, const wchar_t*> cases[] = {
      {L"\\AcVar Title \\f \"%tc1\"", L"NORTH WING"},
      {L"\\AcVar CustomDP.Rev", L"B"},
      {L"\\AcVar CustomDP.100%s", L"full"},
      {L"\\AcVar CustomDP.Revision", L""},
      {L"\\AcVar Filename \\f \"%fn6\"", L"site.dwg"},
      {L"\\AcVar SaveDate \\f \"yyyy-MM-dd HH:mm\"", L"2023-11-14 22:13"},
      {L"\\AcVar Date \\f \"d MMM yy\"", L"14 Nov 23"},
      {L"\\AcVar LastSavedBy", L"User"},
      {L"\\AcVar PlotDate \\f \"yyyy\"", L""},
      {L"\\AcVar PlotOrientation", L"Landscape"},
      {L"\\AcVar PlotScale \\f \"%lu2%pr0%qf2816:1\"", L"1:1"},
      {L"\\AcVar.17.0 Lisp.pi \\f \"%lu2%pr4\"", L"3.1416"},
      {L"\\AcVar TEXTSIZE \\f \"%lu2%pr1\"", L"2.5"},
      {L"\\AcVar \\href \"http://a/#x##Sheet #4#0\"", L"Sheet #4"},
      {L"\\AcVar \\href \"2\\\" pipe###0\"", L"2\" pipe"},
      {L"\\AcVar", L""},
      {L"\\Unknown x", L""},
      {L"AcVar Title", L""},
  };
  for (const auto& [code, value] : cases) EXPECT_EQ(said(code), value) << code;
  // The size depends on how the drawing is written, so it is only checked that the saved file has
  // one.
  EXPECT_NE(said(L"\\AcVar Filesize \\f \"%ld%by1\""), L"0");

  // A second database reads the file, so the properties are checked as they came through it, in
  // the order in which they were typed.
  KxDbDatabase read(false);
  ASSERT_EQ(read.readDwgFile(L"C:\\site.dwg"), Kstx::eOk);
  KxDbSummaryInfo info;
  kxdbGetSummaryInfo(&read, info);
  EXPECT_EQ(info.title, L"North wing");
  EXPECT_EQ(info.custom, (KxArray<KxDbCustomProperty>{{L"100%s", L"full"}, {L"Rev", L"B"}}));
  // The drawing was made with the fixture, before the test moved startDate, so its year is 1970
  // and not 2023. The field is posted to the database that was read, so that it asks that one.
  EXPECT_EQ(post(L"\\AcVar CreateDate \\f \"yyyy\"", read)->value().format(), L"1970");
}

TEST_F(FieldObject, PropertiesStayWhenTheyAreOnlyLookedAt) {
  // The second DOCPROPS answers with empty lines, which keeps both values. It asks for rev in
  // small letters and still meets Rev.
  type({L"DOCPROPS", L"Title", L"North wing", L"U", L"Rev", L"B", L"", L"DOCPROPS", L"Title", L"", L"U",
        L"rev", L"", L""});
  // The prompt offers the present value, which is looked for in the base class's text, as shown
  // here means that of a field.
  EXPECT_NE(DocumentTest::shown().find(L"<North wing>: "), std::wstring::npos);
  EXPECT_EQ(said(L"\\AcVar Title"), L"North wing");
  EXPECT_EQ(said(L"\\AcVar CustomDP.Rev"), L"B");
  // A single point clears a value where an empty answer keeps it. REV meets Rev again, so the list
  // ends up empty instead of gaining an entry.
  type({L"DOCPROPS", L"Title", L".", L"U", L"REV", L".", L""});
  EXPECT_EQ(said(L"\\AcVar Title"), L"");
  KxDbSummaryInfo info;
  kxdbGetSummaryInfo(drawing.database.get(), info);
  EXPECT_TRUE(info.custom.isEmpty());
}

TEST_F(FieldObject, ASavingThatFailsIsNone) {
  ASSERT_EQ(drawing.database->saveAs(L"C:\\a.dwg"), Kstx::eOk);
  const KxString before = said(L"\\AcVar SaveDate");
  // The clock has to move on, or a SaveDate taken from the failed attempt could look like the
  // earlier one. The next write then fails, so the second saveAs can't succeed.
  host.machine.clock.advance(3'600'000);
  host.machine.files.failNth(Files::Operation::Write, 1);
  EXPECT_NE(drawing.database->saveAs(L"C:\\a.dwg"), Kstx::eOk);
  EXPECT_EQ(said(L"\\AcVar SaveDate"), before);
}

TEST_F(FieldObject, ShowsThoseInsideItWhileTheyAreEdited) {
  KxDbField child, parent;
  // The text size of 2.5 is multiplied by 1000, shown with one decimal and given a text in front:
  // about 2500.0.
  child.setFieldCode(L"\\AcVar TEXTSIZE \\f \"%lu2%pr1%ct8[1000]%ps[about ,]\"");
  child.evaluate();
  EXPECT_EQ(shown(child), L"about 2500.0");
  // The parent calculates with the child's number and not with its text, which starts with a word:
  // 2500/2 = 1250.
  parent.setFieldCode(L"\\AcExpr (" + nested(child) + L"/2)");
  EXPECT_EQ(parent.evaluate(), Kstx::eOk);
  EXPECT_EQ(shown(parent), L"1250");

  // A loaded field keeps its value until it is worked out anew.
  const std::unique_ptr<KxDbField> copy(parent.clone());
  copy->setFieldCode(L"\\AcExpr (1)");
  EXPECT_EQ(shown(*copy), L"1250");

  // No number leads anywhere but to a field, and none back to its own.
  for (const std::wstring& inner :
       std::initializer_list<std::wstring>{L"%<\\_FldPtr 8>%", L"%<\\_FldPtr 99999999999999999999999>%",
                                           nested(parent), L"%<\\_FldPtr >%", L"%<\\_FldPtr"}) {
    // The numbers are one that belongs to no field, one too big for 64 bits, the parent's own
    // address and none at all; the last code lacks its end. Each has to make evaluate fail and
    // leave no text, not even the value shown before.
    parent.setFieldCode(L"\\AcExpr (2*" + inner + L")");
    EXPECT_NE(parent.evaluate(), Kstx::eOk) << inner;
    EXPECT_EQ(shown(parent), L"") << inner;
  }
  // Child and parent now name each other. The evaluator gives back the text it gets, so a ring
  // that wasn't cut would add letters in each of the three rounds; at most two may be shown in the
  // end.
  child.setFieldCode(L"\\AcDiesel a" + nested(parent));
  host.fieldEvaluators.byName[L"AcDiesel"] = [](std::wstring_view text, const KxDbField&) {
    return std::wstring(text);
  };
  parent.setFieldCode(L"\\AcDiesel b" + nested(child));
  for (int i = 0; i < 3; ++i) {
    child.evaluate();
    parent.evaluate();
  }
  EXPECT_LE(shown(parent).length(), 2);
}

TEST_F(FieldObject, KeepsItsChildrenInTheirOrder) {
  host.variables.set(L"TEXTSIZE", 4.0);
  KxDbDatabase& home = *drawing.database;
  // release hands the fields over still open, so they are closed by hand below, once the parent
  // has them.
  KxArray<KxDbField*> children{post(L"\\AcVar TEXTSIZE", home).release(),
                               post(L"\\AcVar LUPREC", home).release()};
  // With TEXTSIZE at 4, LUPREC has to be 4 as well: 4*10+4 = 44. Which child has which index is
  // told by getChild further down.
  const auto parent = post(L"\\AcExpr (%<\\_FldIdx 1>%*10+%<\\_FldIdx 0>%)", home, &children);
  for (KxDbField* child : children) child->close();
  parent->evaluate();
  EXPECT_EQ(shown(*parent), L"44");
  KxDbField* second = nullptr;
  ASSERT_EQ(parent->getChild(1, second), Kstx::eOk);
  // getChild gives an open field, which the temporary pointer takes over and closes.
  EXPECT_EQ(KxDbObjectPointer<KxDbField>(second)->getFieldCode(), L"\\AcVar LUPREC");
}

TEST_F(FieldObject, KeepsTheIdsOfItsObjectsApartFromItsCode) {
  const KxDbObjectId layer = drawing.database->layerZero(), style = drawing.database->textstyle();
  KxDbField field;
  // The layer is named within the code, while the style is given beside it, both in the list of
  // ids and as data.
  field.setFieldCode(text::format(L"\\AcExpr (Table(%%<\\_ObjId %llu>%%).A1)", layer.number()));
  kxdbSetFieldObjectIds(&field, {style});
  field.setData(L"ObjectPropertyId", KxDbSoftPointerId(style));
  // The ids given beside the code come first, then those found in it. The style is listed once,
  // though it is held twice.
  EXPECT_EQ(kxdbGetFieldObjectIds(&field), (KxArray<KxDbObjectId>{style, layer}));
  field.setFieldCode(L"\\AcExpr (1)");
  // New code takes the layer's id away with the old one and leaves the style; clearing the data
  // removes the rest, ObjectPropertyId included.
  EXPECT_EQ(kxdbGetFieldObjectIds(&field), KxArray<KxDbObjectId>{style});
  kxdbClearFieldData(&field);
  EXPECT_EQ(kxdbGetFieldObjectIds(&field), KxArray<KxDbObjectId>());
  EXPECT_FALSE(field.getData(L"ObjectPropertyId"));
}

// Whatever somebody types or a drawing holds.
TEST_F(FieldObject, TakesAnyCode) {
  RandomNumbers engine;
  // Pieces of valid codes with unpaired brackets, quotes and backslashes, numbers that overflow
  // and widths of hundreds of millions. Up to twelve are joined, or none, which gives an empty
  // code.
  const std::wstring pieces[] = {L"%<",
                                 L">%",
                                 L"\\AcExpr ",
                                 L"\\AcVar ",
                                 L"\\AcDiesel ",
                                 L"\\AcObjProp Object(",
                                 L"\\AcSm Database(\"",
                                 L"%<\\_ObjId 5>%",
                                 L"%<\\_FldIdx 0>%",
                                 L"%<\\_FldPtr 9>%",
                                 L").Area",
                                 L" \\f \"",
                                 L" \\href \"",
                                 L"%ps[",
                                 L"%ct8[",
                                 L"%lu",
                                 L"%-999999999.999999999f",
                                 L"%n%s",
                                 L"##",
                                 L"#0\"",
                                 L"\"",
                                 L"\\",
                                 L"99999999999",
                                 L"(",
                                 L")",
                                 L"$(",
                                 L"TEXTSIZE",
                                 L"Date",
                                 L"Filename",
                                 L"CustomDP.",
                                 L" ",
                                 L"yyyy"};
  for (int i = 0; i < 5000; ++i) {
    std::wstring code;
    for (int length = std::uniform_int_distribution(0, 12)(engine); length > 0; --length)
      code += pieces[std::uniform_int_distribution<std::size_t>(0, std::size(pieces) - 1)(engine)];
    KxDbField field;
    field.setFieldCode(code);
    field.evaluate();
    // A width or precision from the code must not lead to a text of that size.
    ASSERT_LT(shown(field).length(), 10'000) << code;
    const KxString before = field.getFieldCode();
    // An empty format would take the \f part out, so a code with an empty one is left alone here;
    // any other has to survive being set again.
    if (!field.getFormat().isEmpty()) field.setFormat(field.getFormat());
    ASSERT_EQ(field.getFieldCode(), before) << code;
    for (const wchar_t* name :
         {L"Variable", L"ObjectPropertyName", L"SheetSetCompName", L"SheetSetPropertyName"})
      field.getData(name);
    // With end at -1 the check below also holds for an empty code, whose size is 0; the cast keeps
    // the comparison signed.
    int start = 0, end = -1;
    getPairIndexInCode(code, start, end);
    ASSERT_LT(end, static_cast<int>(code.size())) << code;
  }
}

TEST_F(FieldObject, FindsTheInnermostCodeOfAText) {
  // The end is the place of the last % sign: in the first text the code starts at 2 and its
  // closing >% stands at 16 and 17. Codes that merely point to a field are passed over, so the
  // third text gives the outer code. Without a closing >% nothing is found, and a stray >% or %<
  // in front does no harm.
  const struct {
    const wchar_t* text;
    int start, end;
  } cases[] = {
      {L"a %<\\AcVar Title>%", 2, 17},
      {L"%<\\AcExpr (%<\\AcVar X>%)>%", 11, 22},
      {L"%<\\AcExpr (%<\\_FldPtr 5>%)>%", 0, 27},
      {L"%<\\_FldPtr 5>% %<\\AcVar X", -1, -1},
      {L">% %< %<\\A b>%", 6, 13},
  };
  for (const auto& [text, wantedStart, wantedEnd] : cases) {
    int start = -1, end = -1;
    EXPECT_EQ(getPairIndexInCode(text, start, end), wantedStart >= 0) << text;
    EXPECT_EQ(start, wantedStart) << text;
    EXPECT_EQ(end, wantedEnd) << text;
  }
}

}  // namespace
