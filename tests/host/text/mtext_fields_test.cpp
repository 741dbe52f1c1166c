/*
 * Puts fields into a multiline text and follows them through display, editing, copying and the
 * move into a drawing. In the contents %<\_FldIdx n>% marks the place of field n of the array
 * handed over with them. The fixture adds an evaluator named Say that returns its request, so each
 * test chooses its own values. Fields taken out with openChildren are open for write, and whoever
 * holds them must close them or hand them on, because the base fixture counts open objects at the
 * end.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "kxdb/block.h"
#include "kxdb/field.h"
#include "kxdb/text.h"
#include "tests/host/text/mtext_test.h"

namespace {

class MTextFields : public MTextTest {
 protected:
  MTextFields() {
    host.fieldEvaluators.byName[L"Say"] = [](std::wstring_view request, const KxDbField&) {
      return std::wstring(request);
    };
  }

  // Returns a new, evaluated field that the caller has to pass on. Evaluators and variables must
  // be set up before, and a failed evaluation is let through, as for the unknown code below.
  static KxDbField* field(const wchar_t* code) {
    auto* made = new KxDbField;
    made->setFieldCode(code);
    made->evaluate();
    return made;
  }

  // The children of a text's field, opened as an editor keeps them.
  static std::vector<KxDbObjectPointer<KxDbField>> openChildren(const KxDbObject& object) {
    KxDbObjectId id;
    object.getField(L"TEXT", id);
    const KxDbObjectPointer<KxDbField> textField(id);
    std::vector<KxDbObjectPointer<KxDbField>> children;
    // A text without a field leaves the id null and the pointer empty, so the result is an empty
    // list.
    for (int i = 0; textField && i < textField->childCount(); ++i) {
      KxDbField* child = nullptr;
      textField->getChild(i, child, KxDb::kForWrite);
      children.emplace_back(child);
    }
    return children;
  }

  // One digit for each fragment, in reading order, to compare the kinds at a glance.
  std::wstring kinds() const {
    std::wstring all;
    for (const RecordedFragment* fragment : recorded.fragments())
      all += static_cast<wchar_t>(L'0' + fragment->kind);
    return all;
  }
};

TEST_F(MTextFields, ShowsEachInItsPlace) {
  text.setContents(L"a%<\\_FldIdx 0>%{\\L%<\\_FldIdx 1>%}%<\\_FldIdx 2>%",
                   {field(L"\\Say C:\\{x}"), field(L"\\Say 7"), field(L"\\Unknown thing")});
  EXPECT_EQ(shape(), L"aC:\\{x}7||");
  // The a is 0; the six letters of C:\{x} make a 3 and five 4s; the single 7 is a 2. The unknown
  // field also gives a 2, a fragment without text that holds its place.
  EXPECT_EQ(kinds(), L"034444422");
  EXPECT_TRUE(recorded.fragments()[7]->attributes->isUnderline());
  // Backslashes and braces of a value are escaped, so that reading the contents again can't take
  // them for codes.
  EXPECT_EQ(text.contents(), L"aC:\\\\\\{x\\}{\\L7}");

  // One field may stand in several places. Of the five percent signs in the middle the first
  // closes a marker and the last opens the next, which leaves three as text.
  text.setContents(L"%%%<\\_FldIdx 0>%%%%%<\\_FldIdx 0>%", {field(L"\\Say 7")});
  EXPECT_EQ(shape(), L"%%7%%%7||");

  // The slash in the value 1/2 doesn't divide the stack; only the one between the markers does.
  // The a lies outside the range marked as a field.
  text.setContents(L"\\Sa%<\\_FldIdx 0>%/%<\\_FldIdx 1>%;", {field(L"\\Say 1/2"), field(L"\\Say 3")});
  EXPECT_EQ(shape(), L"[a1/2/3]||");
  EXPECT_EQ(recorded.fragments()[0]->stack->values, L"1/2,3,");

  text.setContents(L"plain");
  EXPECT_FALSE(text.hasFields());
}

TEST_F(MTextFields, AnswersSystemVariables) {
  host.variables.set(L"TEXTSIZE", 3.5);
  text.setContents(L"%<\\_FldIdx 0>%", {field(L"\\AcVar.17.0 TEXTSIZE \\f \"%lu2\"")});
  EXPECT_EQ(shape(), L"3.5000||");
}

// An editor holds the fields open while the text changes around them, and hands them back with it.
TEST_F(MTextFields, StayTheSameWhileTheTextIsEdited) {
  text.setContents(L"%<\\_FldIdx 0>%%<\\_FldIdx 1>%", {field(L"\\Say A"), field(L"\\Say B")});
  std::vector<KxDbObjectPointer<KxDbField>> held;
  // Runs at the end of every layout, so held is filled anew by each setContents below as well.
  recorded.atEnd = [&] { held = openChildren(text); };
  text.explodeFragments([](const KxDbMTextFragment&, void*) { return 1; });
  ASSERT_EQ(held.size(), 2);
  const KxDbObjectId first = held[0]->objectId(), second = held[1]->objectId();

  // The order in this array decides the numbers: B is now field 0, A field 1.
  KxArray<KxDbField*> handed{held[1].release(), held[0].release()};
  text.setContents(L"%<\\_FldIdx 0>%x%<\\_FldIdx 1>%", handed);
  EXPECT_EQ(shape(), L"BxA||");
  ASSERT_EQ(held.size(), 2);
  EXPECT_EQ(held[0]->objectId(), second);
  EXPECT_EQ(held[1]->objectId(), first);

  // The pointer is closed first, then the field is left out of the array handed over, and so it is
  // erased.
  held[1].close();
  text.setContents(L"%<\\_FldIdx 0>%", {held[0].release()});
  EXPECT_TRUE(first.isErased()) << "nothing holds it any more";
  EXPECT_FALSE(second.isErased());
  held.clear();
}

TEST_F(MTextFields, StayWhileTheUserTypes) {
  text.setContents(L"%<\\_FldIdx 0>%", {field(L"\\Say A")});
  // No array is given here: the marker refers to the field that the text already has.
  EXPECT_TRUE(text.updateContents(L"x%<\\_FldIdx 0>%"));
  EXPECT_EQ(shape(), L"xA||");
  EXPECT_EQ(KxDbObjectPointer<KxDbMText>(KxDbMText::cast(text.clone()))->contents(), L"xA");
  recorded.isKeyWaiting = true;
  EXPECT_FALSE(text.updateContents(L"xy%<\\_FldIdx 0>%"));
  EXPECT_EQ(shape(), L"xA||") << "nobody sees it before the next key";
  recorded.isKeyWaiting = false;
  EXPECT_TRUE(text.updateContents(L"xyz%<\\_FldIdx 0>%"));
  EXPECT_EQ(shape(), L"xyzA||");
}

TEST_F(MTextFields, CopiesThoseOfAnotherText) {
  KxDbMText source;
  source.setContents(L"%<\\_FldIdx 0>%", {field(L"\\Say A")});
  text.setContents(L"b%<\\_FldIdx 0>%", {openChildren(source)[0].release()});
  EXPECT_EQ(shape(), L"bA||");
  // The field was released from this text, yet it still reads A, so the other one got a copy.
  EXPECT_EQ(source.contents(), L"A");

  auto* line = new KxDbText;
  KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId(), KxDb::kForWrite)
      ->appendKxDbEntity(line);
  const KxDbObjectPointer<KxDbText> closing(line);
  const KxDbObjectPointer<KxDbField> child = std::move(openChildren(source)[0]);
  // A single-line text takes the same kind of marker, with the field converted for it first.
  EXPECT_EQ(kxdbSetContentsWithFields(line, L"%<\\_FldIdx 0>%!", {kxdbConvertField(child.get())}), Kstx::eOk);
  EXPECT_EQ(line->textString(), L"A!");
}

TEST_F(MTextFields, GoWithTheirTextIntoADrawing) {
  auto* added = new KxDbMText;
  added->setContents(L"%<\\_FldIdx 0>%", {field(L"\\Say A")});
  {
    const KxDbObjectPointer<KxDbMText> closing(added);
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->currentSpaceId(), KxDb::kForWrite);
    ASSERT_EQ(space->appendKxDbEntity(added), Kstx::eOk);
    KxDbObjectId id;
    EXPECT_EQ(added->getField(L"TEXT", id), Kstx::eOk);
    // The field was made outside a database and came into the drawing's along with its text.
    EXPECT_EQ(id.database(), drawing.database.get());
    EXPECT_EQ(added->contents(), L"A");
    // Open for read only, the text must refuse new contents and keep what it has.
    added->downgradeOpen();
    EXPECT_EQ(added->setContents(L"%<\\_FldIdx 0>%", {field(L"\\Say B")}), Kstx::eNotOpenForWrite);
    EXPECT_EQ(added->contents(), L"A");
    added->upgradeOpen();
    EXPECT_EQ(added->removeField(L"TEXT"), Kstx::eOk);
    EXPECT_TRUE(id.isErased());
    EXPECT_EQ(added->contents(), L"A") << "the text stays as it read";
  }
}

}  // namespace
