/*
 * Damages the text of a stored drawing by cuts, wrong letters, doubled parts and changed order,
 * and checks how much recoverDrawing gets back. The fixture loads a kept file into the drawing it
 * inherits and stores that drawing as text; a test then alters a copy of the text and looks at the
 * drawing, the lost objects and the missing count that come back. The text is a snapshot, so a
 * test that adds to the drawing has to store it again before it does damage. Several tests also
 * store the recovered drawing, either to compare it with the text or to see that loadDrawing
 * accepts it.
 */
#include "host/kxdb/file/damaged_drawing.h"

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/field.h"
#include "kxdb/layout.h"
#include "kxdb/mtext.h"
#include "kxdb/summary_info.h"
#include "kxdb/text_style.h"
#include "tests/host/kxdb/drawing_test.h"
#include "tests/support/module.h"

namespace {

// What is left of a drawing that has something of everything.
class DamagedDrawingTest : public DrawingTest {
 protected:
  DamagedDrawingTest() {
    loadDrawing(drawing, keptFile("version_1.dwg"));
    // Stored anew from the loaded drawing rather than copied from the file, so that a recovered
    // drawing that is stored the same way can be compared with it letter by letter.
    text = toText(storedDrawing(drawing));
  }

  static int count(KxDbObjectId block) {
    return KxDbObjectPointer<KxDbBlockTableRecord>(block)->entityIds().length();
  }
  // Looks into the named objects dictionary and the layer table alike, so a caller need not know
  // which of the two holds the name.
  static bool has(KxDbDatabase& recovered, const wchar_t* name) {
    const KxDbObjectPointer<KxDbDictionary> named(recovered.namedObjectsDictionaryId());
    const KxDbObjectPointer<KxDbLayerTable> layers(recovered.symbolTableId(KxDbLayerTable::desc()));
    return named->has(name) || layers->has(name);
  }
  // Changes the first place where the old text stands, in a copy. That text must be there: if it
  // is not, the expectation names it, and replace then throws std::out_of_range, as npos lies
  // behind the end. The two texts may differ in length.
  std::string replaced(std::string_view from, std::string_view to) const {
    std::string changed = text;
    const std::size_t place = changed.find(from);
    EXPECT_NE(place, changed.npos) << from;
    return changed.replace(place, from.size(), to);
  }

  std::string text;
};

// Each cut leaves 20 characters more than the one before, and the count of the model space must
// not fall while the text grows. The last cut lacks between 1 and 20 characters at the end, and by
// then the eight entities must be there.
TEST_F(DamagedDrawingTest, KeepsWhatLiesBeforeACut) {
  int least = 0;
  for (std::size_t size = text.find("KxDbLine"); size < text.size(); size += 20) {
    const auto recovered = recoverDrawing(text.substr(0, size)).drawing;
    ASSERT_TRUE(recovered);
    EXPECT_GE(count(recovered->modelSpaceId()), least) << size;
    least = count(recovered->modelSpaceId());
  }
  EXPECT_EQ(least, 8);
}

TEST_F(DamagedDrawingTest, LosesOneObjectWithALostLine) {
  int line = 0;
  for (std::size_t start = 0, end = 0; start < text.size(); start = end) {
    // Relies on a line break at the end of the text: without one, npos + 1 would be 0 and the loop
    // would begin again at the first line.
    end = text.find('\n', start) + 1;
    if (++line % 5 > 0) continue;
    const auto recovered = recoverDrawing(text.substr(0, start) + text.substr(end)).drawing;
    ASSERT_TRUE(recovered) << start;
    EXPECT_GE(count(recovered->modelSpaceId()) + count(recovered->paperSpaceId()), 7) << start;
    // The strict loader is the judge here: what was recovered must be consistent enough to be
    // stored and opened like an undamaged drawing.
    KxDbDatabase again(false);
    EXPECT_EQ(loadDrawing(again, toText(storedDrawing(*recovered))), Kstx::eOk) << start;
  }
  // Text without any trace of a drawing gives a null drawing, which is why the other tests assert
  // the pointer before they use it.
  EXPECT_FALSE(recoverDrawing("no drawing").drawing);
  EXPECT_FALSE(recoverDrawing("").drawing);
}

TEST_F(DamagedDrawingTest, KeepsAllThatReadsWithAChangedLine) {
  std::string otherEnds;
  for (const char c : text) otherEnds += c == '\n' ? std::string("\r\n") : std::string(1, c);
  // Pairs a changed text with the names that must be reported as lost. A misspelt class, block
  // name or group line is made good without a report. An SS before the value that follows 90 does
  // cost an entry, which names the object by its number: the layer table with 5 and 2 ahead of its
  // 90 gives object(2). Even then the entities, the layers and the dictionary entries must be
  // there.
  const struct {
    std::string changed;
    std::vector<std::wstring> lost;
  } cases[] = {{otherEnds, {}},
               {replaced("*Model_Space", "*Model_Spade"), {}},
               {replaced("*Paper_Space", "Paper_Space"), {}},
               {replaced("KxDbHeader", "KxDbHeaver"), {}},
               {replaced("KxDbHeader\n90\n", "KxDbHeader\n90\nSS"), {L"object(1)"}},
               {replaced("KxDbLayerTable\n5\n2\n90", "KxDbLayerTable\n5\n2\nOO"), {}},
               {replaced("KxDbLayerTable\n5\n2\n90\n", "KxDbLayerTable\n5\n2\n90\nSS"), {L"object(2)"}},
               {replaced("KxDbBlockTableRecord\n5\n5\n90\n", "KxDbBlockTableRecord\n5\n5\n90\nSS"),
                {L"BLOCK_RECORD(5)"}},
               {replaced("KxDbBlockTable\n5\n4\n90", "KxDbBlockTable\n5\nx4\n90"), {}}};
  for (const auto& [changed, lost] : cases) {
    const auto recovered = recoverDrawing(changed);
    ASSERT_TRUE(recovered.drawing);
    const int number = static_cast<int>(&lost - &cases[0].lost);
    EXPECT_EQ(count(recovered.drawing->modelSpaceId()), 8) << number;
    EXPECT_EQ(count(recovered.drawing->paperSpaceId()), 1) << number;
    EXPECT_TRUE(has(*recovered.drawing, L"Walls") && has(*recovered.drawing, L"Notes")) << number;
    EXPECT_EQ(recovered.lost, lost) << number;
  }
}

TEST_F(DamagedDrawingTest, GetsAllBackWhereAPartIsThereTwice) {
  constexpr std::size_t kPart = 512;
  // The bound keeps the part of 512 characters inside the text. At place 61, characters 61 to 572
  // come twice in a row, so a part may begin and end in the middle of an object.
  for (std::size_t place = 0; place + kPart < text.size(); place += 61) {
    std::string doubled = text;
    const RecoveredDrawing recovered = recoverDrawing(doubled.insert(place, text, place, kPart));
    ASSERT_TRUE(recovered.drawing) << place;
    // Compared inside EXPECT_TRUE, so a failure shows the place and not two whole drawings.
    EXPECT_TRUE(toText(storedDrawing(*recovered.drawing)) == text) << place;
    EXPECT_EQ(recovered.lost, std::vector<std::wstring>()) << place;
  }
}

TEST_F(DamagedDrawingTest, LeavesEachObjectItsNumberInAnyOrder) {
  // The part between these two places holds the objects; what stands before the header and from
  // END on is not turned round.
  const std::size_t first = text.find("0\nKxDbHeader"), end = text.rfind("0\nEND\n");
  std::string reversed;
  for (std::size_t from = first; from < end;) {
    // The match begins at the line break before an object, so one is added to get to its 0 line.
    // Behind the last object find gives npos; the minimum then picks end - 1, and the piece ends
    // just before END.
    const std::size_t next = std::min(text.find("\n0\nKxDb", from), end - 1) + 1;
    reversed.insert(0, text, from, next - from);
    from = next;
  }
  // Ends with END and leaves out the seal, so the numbers have to come from the objects
  // themselves. Storing puts them back in their old order, which makes the texts equal.
  const RecoveredDrawing recovered = recoverDrawing(text.substr(0, first) + reversed + "0\nEND\n");
  ASSERT_TRUE(recovered.drawing);
  EXPECT_EQ(toText(storedDrawing(*recovered.drawing)), text);
}

TEST_F(DamagedDrawingTest, TellsHowMuchIsMissing) {
  const std::size_t line = text.find("\n0\nKxDbLine\n");
  // Keeps the line break but not the 0 line, so the cut falls exactly between two objects.
  const RecoveredDrawing recovered = recoverDrawing(text.substr(0, line + 1));
  ASSERT_TRUE(recovered.drawing);
  std::size_t behind = 0;
  // Starts at the cut, so the line itself is counted with the objects behind it. That is the upper
  // bound: no more can be reported missing than really stood there.
  for (std::size_t at = line; at != text.npos; at = text.find("\n0\nKxDb", at + 1)) ++behind;
  EXPECT_GE(recovered.missing, 8u);
  EXPECT_LE(recovered.missing, behind);
}

// Any digit would do in the place of another one.
TEST_F(DamagedDrawingTest, GetsEachLetterBackThatTheSealTells) {
  for (std::size_t place = 0; place < text.size(); place += 97) {
    std::string changed = text;
    // Puts a 7, or a 0 where a 7 already stands, so that the text is certain to differ from the
    // original.
    changed[place] = text[place] == '7' ? '0' : '7';
    const RecoveredDrawing recovered = recoverDrawing(changed);
    ASSERT_TRUE(recovered.drawing) << place;
    EXPECT_EQ(toText(storedDrawing(*recovered.drawing)), text) << place;
    EXPECT_FALSE(recovered.isDoubtful) << place;
  }
}

// Unless the seal proves what it was.
TEST_F(DamagedDrawingTest, ResetsANumberThatCantBeRead) {
  // Declared outside the scope, because the handle is needed later, while the pointers to the
  // circle and the block must be gone before the drawing is stored.
  KxDbObjectId id;
  {
    const KxDbObjectPointer<KxDbCircle> circle(new KxDbCircle);
    circle->setRadius(105.5);
    KxDbObjectPointer<KxDbBlockTableRecord>(drawing.modelSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(circle.get());
    id = circle->objectId();
  }
  text = toText(storedDrawing(drawing));
  // Finds the circle by its handle, which is the same in the recovered drawing as in the original.
  const auto radius = [&](const RecoveredDrawing& recovered) {
    return KxDbObjectPointer<KxDbCircle>(recovered.drawing->state().objects[id.handle()])->radius();
  };
  // Each of these differs from 105.5 in one letter, so with the seal the old radius comes back.
  // Without the seal there is no proof: the radius becomes that of a new circle, and the circle is
  // reported as lost although it is still in the drawing.
  for (const char* wrong : {"105_5", "105,5", "105.e"}) {
    const std::string changed = replaced("\n105.5\n", std::string("\n") + wrong + "\n");
    EXPECT_EQ(radius(recoverDrawing(changed)), 105.5) << wrong;
    const RecoveredDrawing unsealed = recoverDrawing(changed.substr(0, changed.rfind("999\n")));
    EXPECT_EQ(radius(unsealed), KxDbCircle().radius()) << wrong;
    EXPECT_EQ(unsealed.lost, std::vector<std::wstring>{shownName(KxDbCircle::desc(), id.handle())}) << wrong;
  }
}

TEST_F(DamagedDrawingTest, IsWorkedWithAsOneThatWasOpened) {
  // Spoils two things at once, the name of the model space and the class of the header. The model
  // space must still be found, and still lead to a layout of the model type.
  std::string changed = replaced("*Model_Space", "*Model_Spade");
  changed.replace(changed.find("KxDbHeader"), 10, "KxDbHeaver");
  const auto recovered = recoverDrawing(changed).drawing;
  ASSERT_TRUE(recovered);
  const KxDbObjectPointer<KxDbBlockTableRecord> space(recovered->modelSpaceId());
  const KxDbObjectPointer<KxDbLayout> layout(space->getLayoutId());
  ASSERT_TRUE(layout);
  EXPECT_TRUE(layout->modelType());
}

// Whatever the letter was.
TEST_F(DamagedDrawingTest, KeepsEachObjectWithOneWrongLetter) {
  for (std::size_t place = text.find("KxDb"); place < text.rfind("END"); place += 61) {
    std::string changed = text;
    changed[place] = 'x';
    const auto recovered = recoverDrawing(changed);
    ASSERT_TRUE(recovered.drawing) << place;
    // Goes through the objects of the original and asks for the same handle and class in the
    // recovered drawing. The members are not compared, so a changed value alone would pass.
    for (const auto& [handle, id] : drawing.state().objects) {
      const auto found = recovered.drawing->state().objects.find(handle);
      ASSERT_TRUE(found != recovered.drawing->state().objects.end() && !found->second.isErased())
          << handle << " after " << text.substr(place - 20, 40);
      EXPECT_EQ(found->second.objectClass(), id.objectClass()) << handle << " at " << place;
    }
  }
}

// Each line is changed in turn to name another class; whatever is then in a block can be drawn.
TEST_F(DamagedDrawingTest, PutsNothingIntoBlocksThatIsNoEntity) {
  for (std::size_t place = text.find("\nKxDb"); place != text.npos; place = text.find("\nKxDb", place + 1)) {
    const std::size_t end = text.find('\n', place + 1);
    // Replaces the whole line that starts with KxDb and keeps its line break: KxDbLine becomes
    // KxDbMaterial, while the number and the members below it stay those of a line.
    const auto recovered = recoverDrawing(text.substr(0, place + 1) + "KxDbMaterial" + text.substr(end));
    ASSERT_TRUE(recovered.drawing) << place;
    const KxDbObjectPointer<KxDbBlockTableRecord> space(recovered.drawing->modelSpaceId());
    // The typed pointer is empty when the object is of another class, so this finds whatever was
    // left in the block without being an entity.
    for (const KxDbObjectId& id : space->entityIds()) EXPECT_TRUE(KxDbObjectPointer<KxDbEntity>(id)) << place;
  }
}

TEST_F(DamagedDrawingTest, KeepsTheAttributesOfAReference) {
  KxDbObjectId id;
  {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockReference> reference(new KxDbBlockReference);
    space->appendKxDbEntity(reference.get());
    id = reference->objectId();
    const KxDbObjectPointer<KxDbAttribute> attribute(new KxDbAttribute);
    reference->appendAttribute(attribute.get());
    attribute->setTextString(L"Room 7");
  }
  text = toText(storedDrawing(drawing));
  // Cuts off the last line. The search starts at size - 2 to pass over the final line break: from
  // "a\nb\n" it leaves "a\n".
  const auto recovered = recoverDrawing(text.substr(0, text.rfind('\n', text.size() - 2) + 1));
  ASSERT_TRUE(recovered.drawing);
  EXPECT_EQ(recovered.lost, std::vector<std::wstring>());
  const KxDbObjectPointer<KxDbBlockReference> reference(recovered.drawing->state().objects[id.handle()]);
  ASSERT_TRUE(reference);
  ASSERT_EQ(reference->attributeIds().length(), 1);
  EXPECT_EQ(KxDbObjectPointer<KxDbAttribute>(reference->attributeIds()[0])->textString(), L"Room 7");
}

TEST_F(DamagedDrawingTest, KeepsItsTitleWithoutItsHeader) {
  KxDbSummaryInfo info;
  info.title = L"North wing";
  kxdbPutSummaryInfo(&drawing, info);
  ASSERT_EQ(drawing.saveAs(L"C:\\north.dwg"), Kstx::eOk);
  text = toText(storedDrawing(drawing));
  // The pattern includes the 11 that follows the 90 of the header, so it has to be adapted when
  // that value changes; otherwise replaced reports that it was not found.
  const auto recovered = recoverDrawing(replaced("KxDbHeader\n90\n11", "KxDbHeader\n90\nSS"));
  EXPECT_EQ(recovered.lost, std::vector<std::wstring>{L"object(1)"});
  kxdbGetSummaryInfo(recovered.drawing.get(), info);
  EXPECT_EQ(info.title, L"North wing");
  EXPECT_EQ(info.lastSavedBy, L"User");
}

// Members that can be read, but not worked with, also when the file looks whole.
TEST_F(DamagedDrawingTest, LetsNothingThroughThatHarms) {
  const StoredDrawing whole = storedDrawing(drawing);
  // Swaps one member value for another in the objects of one class, within a copy, so whole stays
  // as it was. toText seals the result, so it is the contents that loadDrawing has to refuse, not
  // a wrong seal.
  const auto change = [&](const KxRxClass* kind, StoredValue from, StoredValue to) {
    StoredDrawing changed = whole;
    for (auto& [handle, object] : changed.objects)
      if (object.className == kind->name())
        std::replace(object.members.values.begin(), object.members.values.end(), from, to);
    return toText(changed);
  };
  // The kind of reference is part of the value: std::replace finds a member only if both its kind
  // and its handle agree. The handles used below belong to the kept file and would change with it.
  const auto field = [](KxDbHandle handle) {
    return StoredId{KxDbReference::HardOwner, KxDbObjectId(handle)};
  };
  const auto entry = [](KxDbHandle handle) {
    return StoredId{KxDbReference::SoftOwner, KxDbObjectId(handle)};
  };
  // Leaves no room for new numbers: the next handle is the highest value there is, and a copy of
  // the last object stands right below it.
  StoredDrawing last = whole;
  last.nextHandle = ~KxDbHandle{0};
  last.objects[last.nextHandle - 1] = last.objects.rbegin()->second;
  constexpr int kMost = std::numeric_limits<int>::max();
  // Changes the drawing itself, after whole was taken, so these values appear only in the case
  // that stores the drawing again.
  for (const auto& [handle, id] : drawing.state().objects) {
    if (const KxDbObjectPointer<KxDbMText> mtext(id, KxDb::kForWrite); mtext) {
      mtext->setAttachment(kMost);
      mtext->setColumnCount(kMost);
    }
    if (const KxDbObjectPointer<KxDbTextStyleTableRecord> style(id, KxDb::kForWrite); style)
      style->setFamily(kMost);
  }
  const struct {
    std::string text;
    bool opens;
  } cases[] = {{change(KxDbField::desc(), field(0x1b), field(0x1a)), false},
               {change(KxDbDictionary::desc(), entry(0x21), entry(whole.header)), false},
               {toText(last), false},
               {change(KxDbBlockTableRecord::desc(), KxString(kKxDbModelSpace), KxString(L"Other")), false},
               {toText(storedDrawing(drawing)), true}};
  for (const auto& [changed, opens] : cases) {
    KxDbDatabase opened;
    EXPECT_EQ(loadDrawing(opened, changed), opens ? Kstx::eOk : Kstx::eBadDwgFile);
    const auto recovered = recoverDrawing(changed).drawing;
    ASSERT_TRUE(recovered);
    // A refused load must leave opened usable too, so both drawings go through the same work:
    // evaluating fields, measuring texts, adding a line, and being stored and loaded again.
    for (KxDbDatabase* one : {&opened, recovered.get()}) {
      vrdbEvaluateFields(one, 16, true);
      const KxDbObjectPointer<KxDbBlockTableRecord> space(one->modelSpaceId(), KxDb::kForWrite);
      for (const KxDbObjectId& id : space->entityIds())
        if (const KxDbObjectPointer<KxDbMText> mtext(id); mtext) mtext->actualWidth();
      // A new entity needs a number of its own, which is what the case with the highest next
      // handle puts to the test after recovery.
      space->appendKxDbEntity(KxDbObjectPointer<KxDbLine>(new KxDbLine).get());
      KxDbDatabase again(false);
      EXPECT_EQ(loadDrawing(again, toText(storedDrawing(*one))), Kstx::eOk);
    }
  }
}

}  // namespace
