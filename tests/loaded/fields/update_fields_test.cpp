/*
 * Checks when fields are worked out anew, in which order, and what updatefield counts. The fixture
 * adds an evaluator named Now, whose results start with the member now, so a test changes that
 * member and sees which texts have followed. field() makes a field, show() puts it into an object,
 * and textOf() reads what is displayed. Later tests chain fields through tables and other texts,
 * where the order of evaluation decides the result.
 */
#include "host/kxcore/variables.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/services.h"
#include "kxdb/table.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

namespace {

class UpdateFields : public CommandTest {
 protected:
  UpdateFields() {
    // With now at "old ", the code \Now lines gives "old lines". It reads now at each evaluation,
    // so a changed value shows only in fields that were worked out since. The request unknown
    // always fails.
    host.fieldEvaluators.byName[L"Now"] = [this](std::wstring_view request, const KxDbField&) -> FieldResult {
      if (request == L"unknown") return Kstx::eKeyNotFound;
      return now + std::wstring(request);
    };
  }

  // The field is evaluated at once, so it has a value before any command runs. Tests that expect a
  // save or a regen to refresh it set the option to 63 afterwards.
  static KxDbField* field(const wchar_t* code) {
    auto* made = new KxDbField;
    made->setEvaluationOption(32);
    made->setFieldCode(code);
    made->evaluate();
    return made;
  }

  // Gives the object a field.
  static void show(KxDbObjectId id, KxDbField* shownField) {
    const KxDbObjectPointer<KxDbObject> object(id, KxDb::kForWrite);
    // The contents are a placeholder for entry 0 of the list, the one field given here.
    kxdbSetContentsWithFields(object.get(), L"%<\\_FldIdx 0>%", {shownField});
  }

  // Works for multiline texts, single lines and attributes, and gives an empty string for anything
  // else. The text is copied, as the object is open only until the return.
  static std::wstring textOf(KxDbObjectId id) {
    const KxDbObjectPointer<KxDbEntity> object(id);
    if (const auto* text = KxDbMText::cast(object.get())) return std::wstring(text->contents().view());
    const auto* line = KxDbText::cast(object.get());
    return line ? std::wstring(line->textString().view()) : L"";
  }

  // Expects the exit code to fail as soon as one field could not be updated: 0 of 1 fails, 0 of 0
  // doesn't. It clears the flag and the transcript, so that the next count stands alone.
  void expectCounts(int found, int updated) {
    const std::wstring counts =
        L"找到了 " + std::to_wstring(found) + L" 个字段。\n更新了 " + std::to_wstring(updated) + L" 个字段。";
    EXPECT_NE(shown().find(counts), std::wstring::npos) << text::toUtf8(shown());
    EXPECT_EQ(host.machine.user.hasFailed, updated < found) << "for who sees the exit code alone";
    host.machine.user.hasFailed = false;
    host.machine.transcript.clear();
  }

  std::wstring now = L"old ";
};

TEST_F(UpdateFields, ShowTheNewValueInEveryTextUntilThatIsUndone) {
  type({L"-mtext", L"0,0", L"@50,10", L"x", L""});
  const KxDbObjectId lines = newest();
  show(lines, field(L"\\Now lines"));
  type({L"-text", L"0,20", L"2", L"0", L"x"});
  const KxDbObjectId line = newest();
  show(line, field(L"\\Now line"));
  const auto expectBoth = [&](const std::wstring& when) {
    EXPECT_EQ(textOf(lines), when + L"lines");
    EXPECT_EQ(textOf(line), when + L"line");
  };
  now = L"new ";
  // A changed source alone alters no text before updatefield has run.
  expectBoth(L"old ");
  type({L"updatefield", L"all", L""});
  expectCounts(2, 2);
  expectBoth(L"new ");
  // One undo takes back both texts, as one command changed them.
  type({L"u"});
  expectBoth(L"old ");
  type({L"redo"});
  expectBoth(L"new ");
}

TEST_F(UpdateFields, ThatWereDoneByASaveGoWithWhatTheyFollowed) {
  type({L"circle", L"0,0", L"10"});
  // Percent signs are doubled because text::format reads single ones itself.
  KxDbField* radius = field(
      text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).Radius \\f \"%%lu2%%pr0\"", newest().number())
          .c_str());
  radius->setEvaluationOption(63);
  type({L"-text", L"0,20", L"2", L"0", L"x"});
  const KxDbObjectId line = newest();
  show(line, radius);
  // The circle picked at 10,0 grows from radius 10 to 20, and the save has to update the text
  // without an updatefield.
  type({L"scale", L"10,0", L"", L"0,0", L"2", L"saveas", L"!set 1152 C:\\plan.dwg", L"!click ok"});
  EXPECT_EQ(textOf(line), L"20") << shown();
  // The undo of the scaling also has to take back the value that the save wrote, or the text would
  // say 20 beside a circle of radius 10.
  type({L"u"});
  EXPECT_EQ(textOf(line), L"10") << shown();
  type({L"redo"});
  EXPECT_EQ(textOf(line), L"20");
}

TEST_F(UpdateFields, CountOnlyWhatCouldBeWorkedOut) {
  type({L"-mtext", L"0,0", L"@50,10", L"x", L""});
  show(newest(), field(L"\\Now unknown"));
  type({L"updatefield", L"last", L""});
  expectCounts(1, 0);
  // The last object is now the line, which has no field. Finding none is no failure.
  type({L"line", L"0,0", L"1,1", L"", L"updatefield", L"last", L""});
  expectCounts(0, 0);
}

TEST_F(UpdateFields, WorkOutABlocksTextsOnceAndEachReferencesOwn) {
  type(
      {L"attdef", L"name", L"Whose?", L"nobody", L"", L"5,5", L"2", L"-mtext", L"0,0", L"@50,10", L"x", L""});
  const KxDbObjectId inner = newest();
  show(inner, field(L"\\Now block"));
  type({L"qsave", L"part", L"!click ok", L"new"});
  type({L"insert", L"part.dwg", L"20,20", L"me", L"insert", L"part", L"20,80", L"you"});
  const KxDbDatabase& plan = *kxdbHostApplicationServices()->workingDatabase();
  const KxDbObjectPointer<KxDbBlockTableRecord> space(plan.currentSpaceId());
  // Each reference has an attribute of its own, so each gets its own field, unlike the text inside
  // the block, which both share.
  for (const KxDbObjectId& id : space->entityIds())
    show(KxDbObjectPointer<KxDbBlockReference>(id)->attributeIds().first(), field(L"\\Now attribute"));
  now = L"new ";
  host.machine.transcript.clear();
  type({L"updatefield", L"all", L""});
  // One for the text in the block, though it is inserted twice, and one for the attribute of each
  // reference.
  expectCounts(3, 3);
  for (const KxDbObjectId& id : space->entityIds())
    EXPECT_EQ(textOf(KxDbObjectPointer<KxDbBlockReference>(id)->attributeIds().first()), L"new attribute");
}

TEST_F(UpdateFields, WorkOutTheCellsOfATable) {
  type({L"table 0,0 2 2", L"table edit", L"last", L"A1", L"!type 2", L"!key tab", L"!type =A1*3",
        L"!key ctrl+enter"});
  host.machine.transcript.clear();
  type({L"updatefield", L"last", L""});
  // Only B1 =A1*3 counts, since A1 holds a plain 2.
  expectCounts(1, 1);
}

// The first cell doubles what a field in the second one says.
TEST_F(UpdateFields, WorkOutFormulasAfterWhatTheyTakeUp) {
  type({L"table 0,0 2 2", L"table edit", L"last", L"A1", L"!type =B1*2", L"!key tab", L"!key ctrl+f",
        L"!set 40071 其他", L"!set 40072 系统变量", L"!set 40133 textsize", L"!click 40075",
        L"!key ctrl+enter"});
  host.variables.set(L"TEXTSIZE", 5.0);
  host.machine.transcript.clear();
  type({L"updatefield", L"last", L""});
  // The formula in A1 and the field in B1. A1 comes first in the table but needs B1, so going cell
  // by cell would double the old text size.
  expectCounts(2, 2);
  const auto total = [&] { return KxDbObjectPointer<KxDbTable>(newest())->textString(0, 0); };
  EXPECT_EQ(total(), L"10");
  host.variables.set(L"TEXTSIZE", 7.0);
  type({L"regen"});
  EXPECT_EQ(total(), L"14");
}

TEST_F(UpdateFields, ShowTheContentsThatAnotherTextHasThen) {
  type({L"-mtext", L"0,0", L"@50,10", L"x", L""});
  const KxDbObjectId first = newest();
  type({L"-mtext", L"0,50", L"@50,10", L"x", L""});
  show(newest(), field(L"\\Now title"));
  // This text is older than the one it shows, so an update in drawing order would pick up the old
  // title.
  show(first,
       field(text::format(L"\\AcObjProp Object(%%<\\_ObjId %u>%%).TextString", newest().number()).c_str()));
  EXPECT_EQ(textOf(first), L"old title");
  now = L"new ";
  type({L"updatefield", L"all", L""});
  EXPECT_EQ(textOf(first), L"new title");

  // That other text may show a sum, which follows first.
  type({L"table 0,200 2 2", L"table write", L"last", L"A1", L"2"});
  const KxDbObjectId table = newest();
  type({L"-mtext", L"0,80", L"@50,10", L"x", L""});
  const KxDbObjectId sum = newest();
  const auto showAlways = [&](KxDbObjectId text, const std::wstring& code) {
    KxDbField* always = field(code.c_str());
    always->setEvaluationOption(63);
    show(text, always);
  };
  showAlways(sum, text::format(L"\\AcExpr (Table(%%<\\_ObjId %llu>%%).A1*2)", table.number()));
  showAlways(first, text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).TextString", sum.number()));
  // Writes the cell in the database without a command, so nothing but the next updatefield or
  // regen can bring the sum up to date.
  const auto write = [&](const wchar_t* value) {
    KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->setValue(0, 0, 0, value, 4);
  };
  write(L"5");
  type({L"updatefield", L"all", L""});
  // The 5 is doubled to 10 in sum, and first shows what sum says, so both steps have to happen in
  // one update.
  EXPECT_EQ(textOf(first), L"10");
  write(L"6");
  type({L"regen"});
  EXPECT_EQ(textOf(first), L"12");
}

// Each text but the last shows the next one, and those in the middle were drawn first.
TEST_F(UpdateFields, FollowOneAnotherOverSeveralSteps) {
  std::vector<KxDbObjectId> texts;
  for (int i = 0; i < 6; ++i) {
    type({L"-mtext", L"0,0", L"@50,10", L"x", L""});
    texts.push_back(newest());
  }
  const int order[] = {2, 5, 0, 3, 1, 4};
  // Turns a place in the chain into a text: at(0) is the third one drawn, at(1) the last and at(2)
  // the first. Neither drawing order nor its reverse therefore follows the chain.
  const auto at = [&](int i) { return texts[static_cast<std::size_t>(order[i])]; };
  const auto showAlways = [&](int i, const std::wstring& code) {
    KxDbField* always = field(code.c_str());
    always->setEvaluationOption(63);
    show(at(i), always);
  };
  showAlways(5, L"\\Now title");
  // Built from the end, as a field is evaluated when it is made and needs the contents of the text
  // it shows.
  for (int i = 4; i >= 0; --i)
    showAlways(i, text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).TextString", at(i + 1).number()));
  for (const wchar_t* command : {L"updatefield", L"regen"}) {
    // The title differs for each command, so regen can't pass on what updatefield left behind.
    now = std::wstring(command) + L" ";
    host.machine.transcript.clear();
    user({command});
    // Only updatefield asks for a selection.
    if (now == L"updatefield ") user({L"all", L""});
    type({});
    EXPECT_EQ(textOf(at(0)), now + L"title");
    if (now == L"updatefield ") expectCounts(6, 6);
  }
}

}  // namespace
