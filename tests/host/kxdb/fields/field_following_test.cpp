/*
 * Puts fields into texts, attributes, dimensions and leaders, changes what the fields refer to,
 * and checks the text each object then shows. The helpers build a text whose outer field holds a
 * child, and a test evaluates either that child alone or the whole database. Other tests take
 * fields through undo, saving, cloning and very deep nesting. The last two look at hyperlinks and
 * at the list of system variables.
 */
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/edit_services.h"
#include "host/kxcore/variable_names.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxcore/edit_services.h"
#include "kxcore/variables.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/clone.h"
#include "kxdb/field.h"
#include "kxdb/leader.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/mtext.h"
#include "kxdb/summary_info.h"
#include "tests/support/host_test.h"

namespace {

class FieldFollowing : public DocumentTest {
 protected:
  // The outer angle brackets are plain text and stay around the value; the inner code stands for
  // field 0 of the list passed along.
  template <typename Class>
  KxDbObjectId addWithTitle() {
    const KxDbObjectPointer<Class> text(new Class);
    KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(text.get());
    auto* field = new KxDbField;
    field->setFieldCode(L"\\AcVar Title");
    field->evaluate();
    EXPECT_EQ(kxdbSetContentsWithFields(text.get(), L"<%<\\_FldIdx 0>%>", {field}), Kstx::eOk);
    return text->objectId();
  }

  // Starts from a title text and replaces its contents with a radius field. The circle must have
  // radius 2, as the check below expects that value.
  KxDbObjectId addWithRadius(KxDbObjectId circle) {
    const KxDbObjectId text = addWithTitle<KxDbText>();
    const KxDbObjectPointer<KxDbText> open(text, KxDb::kForWrite);
    auto* field = new KxDbField;
    // Each doubled percent sign comes out of format as a single one, so the code ends in %lu2%pr0
    // and the radius is written without decimals.
    field->setFieldCode(KxString().format(
        L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).Radius \\f \"%%lu2%%pr0\"", circle.number()));
    field->evaluate();
    kxdbSetContentsWithFields(open.get(), L"%<\\_FldIdx 0>%", {field});
    EXPECT_EQ(open->textString(), L"2");
    return text;
  }

  void setTitle(const wchar_t* title) {
    KxDbSummaryInfo info;
    info.title = title;
    kxdbPutSummaryInfo(drawing.database.get(), info);
  }

  // As whoever brings fields up to date does it: the texts themselves stay closed.
  static void updateChild(KxDbObjectId text) {
    KxDbObjectId id;
    // This is the field of the whole text; the one that holds the value is its first child.
    KxDbObjectPointer<KxDbObject>(text)->getField(L"TEXT", id);
    const KxDbObjectPointer<KxDbField> field(id, KxDb::kForWrite);
    KxDbField* child = nullptr;
    ASSERT_EQ(field->getChild(0, child, KxDb::kForWrite), Kstx::eOk);
    EXPECT_EQ(child->evaluate(), Kstx::eOk);
    // getChild handed it over open for writing, and it would stay open otherwise.
    child->close();
  }
};

TEST_F(FieldFollowing, TextsShowWhatTheirFieldsSay) {
  const KxDbObjectId line = addWithTitle<KxDbText>(), lines = addWithTitle<KxDbMText>(),
                     dimension = addWithTitle<KxDbAlignedDimension>(), leader = addWithTitle<KxDbMLeader>();
  const auto all = [&] {
    return std::wstring(KxDbObjectPointer<KxDbText>(line)->textString().view()) + L" " +
           std::wstring(KxDbObjectPointer<KxDbMText>(lines)->contents().view()) + L" " +
           std::wstring(KxDbObjectPointer<KxDbDimension>(dimension)->dimensionText().view()) + L" " +
           std::wstring(KxDbObjectPointer<KxDbMLeader>(leader)->textContents().view());
  };
  // With no title set, the mtext has nothing between its brackets where the other three show
  // dashes.
  EXPECT_EQ(all(), L"<----> <> <----> <---->");
  setTitle(L"A");
  Journal& journal = drawing.database->state().journal;
  // The four updates form one step, so a single undo takes all of them back.
  journal.beginStep(L"update");
  for (const KxDbObjectId& id : {line, lines, dimension, leader}) updateChild(id);
  journal.endStep();
  EXPECT_EQ(all(), L"<A> <A> <A> <A>");
  // A clone that is in no database has to show the value as well.
  EXPECT_EQ(
      KxDbObjectPointer<KxDbMText>(KxDbMText::cast(KxDbObjectPointer<KxDbMText>(lines)->clone()))->contents(),
      L"<A>");
  journal.undo();
  EXPECT_EQ(all(), L"<----> <> <----> <---->");
  journal.redo();
  EXPECT_EQ(all(), L"<A> <A> <A> <A>");

  setTitle(L"B");
  // Opened before the update and kept open across it, so the new text must reach an object that is
  // being read.
  const KxDbObjectPointer<KxDbText> read(line);
  updateChild(line);
  EXPECT_EQ(read->textString(), L"<B>") << "also while somebody reads it";

  setTitle(L"C:\\Plan {x}");
  for (const KxDbObjectId& id : {lines, dimension, leader}) updateChild(id);
  // In these three a backslash or a brace would begin a format code, so each gets a backslash in
  // front. The plain text isn't updated here and still shows B.
  const std::wstring escaped = L"<C:\\\\Plan \\{x\\}>";
  EXPECT_EQ(all(), L"<B> " + escaped + L" " + escaped + L" " + escaped);
}

TEST_F(FieldFollowing, AnAttributeShowsItsReference) {
  {
    KxDbDatabase sign;
    const KxDbObjectPointer<KxDbAttributeDefinition> text(new KxDbAttributeDefinition);
    KxDbObjectPointer<KxDbBlockTableRecord>(sign.modelSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(text.get());
    text->setTag(L"BLOCK");
    auto* field = new KxDbField;
    field->setFieldCode(L"\\AcObjProp.16.2 Object(?BlockRefId,1).EffectiveName \\f \"%tc2\"");
    field->evaluate();
    kxdbSetContentsWithFields(text.get(), L"%<\\_FldIdx 0>%", {field});
    // A definition belongs to no block reference yet, so the field has no value to show.
    EXPECT_EQ(text->textString(), L"----");
    ASSERT_EQ(sign.saveAs(L"C:\\SIGN.dwg"), Kstx::eOk);
  }
  // Inserting the file makes a block named after it, and the attribute's field now finds its own
  // reference.
  type({L"INSERT", L"C:\\SIGN.dwg", L"10,10", L""});
  const auto reference = newest<KxDbBlockReference>();
  ASSERT_TRUE(reference) << shown();
  ASSERT_EQ(reference->attributeIds().length(), 1);
  // The name is SIGN, and the field's format turns it into small letters.
  EXPECT_EQ(KxDbObjectPointer<KxDbAttribute>(reference->attributeIds()[0])->textString(), L"sign");
}

TEST_F(FieldFollowing, TheLinesOfAnAttributeFollowToo) {
  KxDbObjectPointer<KxDbAttributeDefinition> text(new KxDbAttributeDefinition);
  KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId(), KxDb::kForWrite)
      ->appendKxDbEntity(text.get());
  const KxDbObjectId id = text->objectId();
  KxDbMText lines;
  lines.setContents(L"x");
  text->setMTextAttributeDefinition(lines);
  auto* field = new KxDbField;
  field->setFieldCode(L"\\AcVar Title");
  kxdbSetContentsWithFields(text.get(), L"a\\P%<\\_FldIdx 0>%", {field});
  // updateChild is meant to work while the text is closed.
  text.close();
  setTitle(L"b");
  updateChild(id);
  text = KxDbObjectPointer<KxDbAttributeDefinition>(id);
  // The plain string has a space where the line breaks; the mtext keeps the break code.
  EXPECT_EQ(text->textString(), L"a b");
  EXPECT_EQ(text->getMTextAttributeDefinition()->contents(), L"a\\Pb");
}

// What a field code names by its number is the same object after saving and in a copy elsewhere.
TEST_F(FieldFollowing, KeepsItsObjectWhereverItGoes) {
  // Two circles, so that a field which ended up at the wrong one would show another radius.
  type({L"CIRCLE", L"5,5", L"1", L"CIRCLE", L"9,9", L"2"});
  const KxArray<KxDbObjectId> circles =
      KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId())->entityIds();
  const KxDbObjectId text = addWithRadius(circles[1]);
  KxDbDatabase other;
  KxDbIdMapping mapping;
  // The copies keep the order of this list, which is why index 1 below is the circle and index 2
  // the text.
  ASSERT_EQ(kxdbDeepCloneObjects({circles[0], circles[1], text}, other.modelSpaceId(), mapping), Kstx::eOk);
  ASSERT_EQ(other.saveAs(L"C:\\copy.dwg"), Kstx::eOk);
  KxDbDatabase read(false);
  ASSERT_EQ(read.readDwgFile(L"C:\\copy.dwg"), Kstx::eOk);
  const KxArray<KxDbObjectId> ids = KxDbObjectPointer<KxDbBlockTableRecord>(read.modelSpaceId())->entityIds();
  // Changed only in the file that was read, so a 7 can come from no other circle.
  KxDbObjectPointer<KxDbCircle>(ids[1], KxDb::kForWrite)->setRadius(7);
  vrdbEvaluateFields(&read, 32, true);
  EXPECT_EQ(KxDbObjectPointer<KxDbText>(ids[2])->textString(), L"7");
}

TEST_F(FieldFollowing, ALastValueStaysWhereTheObjectCantBeSeen) {
  type({L"CIRCLE", L"5,5", L"2"});
  const KxDbObjectId circle = newest(), text = addWithRadius(circle);
  KxDbDatabase other;
  KxDbIdMapping mapping;
  // The text goes alone; its circle has no counterpart in the other database.
  ASSERT_EQ(kxdbDeepCloneObjects({text}, other.modelSpaceId(), mapping), Kstx::eOk);
  // Saved twice, as the first save mustn't spoil the value for the second.
  for (int times = 0; times < 2; ++times) {
    ASSERT_EQ(other.saveAs(L"C:\\copy.dwg"), Kstx::eOk);
    const KxArray<KxDbObjectId> copies =
        KxDbObjectPointer<KxDbBlockTableRecord>(other.modelSpaceId())->entityIds();
    EXPECT_EQ(KxDbObjectPointer<KxDbText>(copies[0])->textString(), L"2");
  }
  // In its own drawing the field can tell that the circle is erased, and the last value gives way
  // to dashes.
  KxDbObjectPointer<KxDbCircle>(circle, KxDb::kForWrite)->erase();
  vrdbEvaluateFields(drawing.database.get(), 32, true);
  EXPECT_EQ(KxDbObjectPointer<KxDbText>(text)->textString(), L"----") << "it is gone";
}

// Though what a save works out belongs to no step.
TEST_F(FieldFollowing, UndoAfterASaveBringsEarlierValues) {
  type({L"CIRCLE", L"5,5", L"2"});
  const KxDbObjectId circle = newest(), text = addWithRadius(circle);
  Journal& journal = drawing.database->state().journal;
  const auto shows = [&](const wchar_t* radius) {
    // Undo and redo bring back the radius, and the text follows once fields are evaluated.
    bringFieldsUpToDate(*drawing.database);
    EXPECT_EQ(KxDbObjectPointer<KxDbText>(text)->textString(), radius);
  };
  journal.beginStep(L"radius");
  KxDbObjectPointer<KxDbCircle>(circle, KxDb::kForWrite)->setRadius(4);
  journal.endStep();
  journal.placeMark();
  ASSERT_EQ(drawing.database->saveAs(L"C:\\plan.dwg"), Kstx::eOk);
  shows(L"4");
  // Evaluating fields after the save doesn't count as a change to the drawing.
  EXPECT_EQ(drawing.database->state().dbmod, 0);
  for (int times = 0; times < 2; ++times) {
    journal.undo();
    // The mark lies on top of the radius step, so the first round undoes twice. Its single redo
    // brings back only the radius, and the second round needs one undo.
    if (times == 0) journal.undo();  // the mark
    shows(L"2");
    journal.redo();
    shows(L"4");
  }
}

TEST_F(FieldFollowing, AFileCantNestFieldsWithoutEnd) {
  auto* outermost = new KxDbField;
  outermost->postInDatabase(drawing.database.get());
  // Each round wraps the field made so far in a new one, which leaves 10,000 levels around the
  // innermost.
  for (int i = 0; i < 10'000; ++i) {
    const KxArray<KxDbField*> inner{outermost};
    outermost = new KxDbField;
    outermost->postInDatabase(drawing.database.get());
    ASSERT_EQ(outermost->setFieldCode(L"\\AcDiesel %<\\_FldIdx 0>%", 1, &inner), Kstx::eOk);
    // The inner field is done with once it is a child; only the newest stays open.
    inner[0]->close();
  }
  const KxDbObjectPointer<KxDbText> text(new KxDbText);
  KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId(), KxDb::kForWrite)
      ->appendKxDbEntity(text.get());
  kxdbSetContentsWithFields(text.get(), L"%<\\_FldIdx 0>%", {outermost});
  KxDbDatabase read(false);
  ASSERT_EQ(loadDrawing(read, storedDrawing(*drawing.database)), Kstx::eOk);
  // Loading and evaluating both have to get through this depth and report success.
  EXPECT_EQ(vrdbEvaluateFields(&read, 32, true), Kstx::eOk);
}

TEST_F(FieldFollowing, ALinkStaysWithItsObject) {
  type({L"CIRCLE", L"5,5", L"1"});
  auto* service = dynamic_cast<CVrEditInteractive*>(
      CVrSystem::instance()->vrNamedObjects()->get(CVrEditInteractive::kName));
  ASSERT_TRUE(service);
  service->setHyperlink(
      L"maker", L"http://a/",
      KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId())->entityIds()[0]);
  // The point lies on the circle, one unit above its centre, so the pick finds it.
  type({L"LIST", L"5,6", L""});
  EXPECT_NE(shown().find(L"hyperlink: maker (http://a/)"), std::wstring::npos);
}

TEST_F(FieldFollowing, AllVariablesAreListed) {
  auto* names = KxRxDictionary::cast(kxrxSysRegistry()->at(L"KXDB_SYSVARDICT"));
  ASSERT_TRUE(names);
  EXPECT_GT(names->entries().size(), 100);
  for (const auto& [name, nothing] : names->entries()) {
    KxResBuf value;
    EXPECT_EQ(kxedGetVar(name.c_str(), &value), RTNORM) << name;
    // A string value comes in a buffer that the caller has to free.
    if (value.type == RTSTR) kxutDelBuffer(value.text);
  }
}

}  // namespace
