/*
 * Checks for the classes of objects found at run time that no member gets lost when an object is
 * saved and read, cloned, or undone and redone. Objects are filled by a FillingFiler through their
 * own dwgIn and compared as an ObjectRecord, a list of stored values, so a new class is covered
 * without a change here. Ids differ between drawings and are therefore translated before two
 * records are compared. One test reads a kept file of the first version and looks for its lines in
 * what is written today.
 */
#include <regex>

#include "host/kxbase/rx.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/file/object_record.h"
#include "kxdb/clone.h"
#include "kxdb/data_link.h"
#include "kxdb/hatch.h"
#include "kxdb/linetype.h"
#include "kxdb/table.h"
#include "tests/host/kxdb/drawing_test.h"
#include "tests/host/kxdb/filling_filer.h"
#include "tests/support/module.h"

namespace {

// All classes of objects that a drawing can hold, each with all of its fields away from their defaults. Those
// of a table have to fit together, which it is tested with by itself.
class FieldsTest : public DrawingTest {
 protected:
  static std::vector<KxRxClass*> classes() {
    std::vector<KxRxClass*> found;
    for (KxRxClass* record : kxrxClassDictionary()) {
      // Creates each class once on trial. Those that don't derive from KxDbObject or whose create
      // gives nothing are left out.
      const KxDbObjectPointer<KxDbObject> object(record->isDerivedFrom(KxDbObject::desc()) &&
                                                         record != KxDbTable::desc()
                                                     ? static_cast<KxDbObject*>(record->create())
                                                     : nullptr);
      if (object) found.push_back(record);
    }
    return found;
  }

  // The object is put into a dictionary first, so it has an id before its members are filled. Flag
  // chooses between two sets of values, and the function passed to the filler makes an object in
  // the drawing wherever one has to be owned.
  KxDbObjectId addFilled(KxRxClass* record, bool flag) {
    const KxDbObjectPointer<KxDbObject> object(static_cast<KxDbObject*>(record->create()));
    {
      const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId(), KxDb::kForWrite);
      EXPECT_EQ(named->setAt(record->name(), object.get()), Kstx::eOk);
    }
    FillingFiler filler(flag, drawing.layerZero(), [&] {
      const KxDbObjectPointer<KxDbObject> owned(new KxDbDictionary);
      drawing.addKxDbObject(owned.get());
      return owned->objectId();
    });
    EXPECT_EQ(object->dwgIn(&filler), Kstx::eOk);
    // Filling may have overwritten the owner too, so it is set to the dictionary in which the
    // object really stands.
    object->setOwnerId(drawing.namedObjectsDictionaryId());
    return object->objectId();
  }

  // Without the reactors and the tables of a link, which a clone elsewhere doesn't have.
  KxDbObjectId addAlone(KxRxClass* record) {
    const KxDbObjectId id = addFilled(record, true);
    const KxDbObjectPointer<KxDbObject> object(id, KxDb::kForWrite);
    while (object->removePersistentReactor(drawing.layerZero()) == Kstx::eOk) continue;
    if (auto* hatch = KxDbHatch::cast(object.get())) hatch->leaveOutlines();
    if (auto* link = KxDbDataLink::cast(object.get()))
      while (link->removeTable(drawing.layerZero()) == Kstx::eOk) continue;
    return id;
  }

  // Through a file's text, though each object stands in a dictionary, where no other drawing has all of them.
  static Kstx::ErrorStatus load(KxDbDatabase& database, const StoredDrawing& saved) {
    StoredDrawing read;
    const Kstx::ErrorStatus status = fromText(toText(saved), read);
    return status == Kstx::eOk ? loadDrawing(database, std::move(read)) : status;
  }

  static ObjectRecord fieldsOf(KxDbObjectId id) {
    const KxDbObjectPointer<KxDbObject> object(id);
    // An object that can't be opened gives an empty record, so the comparison fails instead of the
    // test breaking off.
    return object ? ObjectRecord(*object) : ObjectRecord();
  }
};

TEST_F(FieldsTest, SavingAndReadingGivesEqualObjects) {
  // With both sets of values, a member that is lost can't hide behind a default that happens to
  // equal one of them.
  for (const bool flag : {false, true})
    for (KxRxClass* record : classes()) {
      const KxDbObjectId id = addFilled(record, flag);
      const KxDbHandle handle = id.handle();
      ObjectRecord before = fieldsOf(id);
      // An id belongs to one database. Reduced to its handle, which saving keeps, it can be
      // compared with the one in the copy.
      before.translate([](const StoredId& reference) { return KxDbObjectId(reference.id.handle()); });

      KxDbDatabase copy(false);
      ASSERT_EQ(load(copy, storedDrawing(drawing)), Kstx::eOk);
      KxDbObjectId read;
      ASSERT_EQ(copy.getKxDbObjectId(read, handle), Kstx::eOk) << record->name();
      ObjectRecord after = fieldsOf(read);
      after.translate([](const StoredId& reference) { return KxDbObjectId(reference.id.handle()); });
      EXPECT_EQ(read.objectClass(), record);
      EXPECT_TRUE(before == after) << record->name();
    }
}

// A class may have had other members when a drawing was saved.
TEST_F(FieldsTest, ReadsWithMoreAndWithFewerMembers) {
  // A plain value and a whole structure, so a reader has to skip a single value as well as a
  // nested group.
  const std::vector<StoredValue> surplus{1, KxDbStructMark::Start, KxString(L"new"), KxDbStructMark::End};
  for (KxRxClass* record : classes()) {
    const KxDbObjectId id = addFilled(record, true);
    const StoredDrawing saved = storedDrawing(drawing);
    const std::vector<StoredValue>& values = saved.objects.at(id.handle()).members.values;
    std::vector<StoredValue> more, fewer, wanted;
    for (const StoredValue& value : values) {
      // A class marker ends the part of the class before it, so the surplus goes in front of each
      // one but the first. It also goes before the end of each structure and, after the loop,
      // behind the last class.
      const bool endsClass = std::holds_alternative<const KxRxClass*>(value) && !more.empty();
      if (endsClass || value == StoredValue(KxDbStructMark::End))
        more.insert(more.end(), surplus.begin(), surplus.end());
      more.push_back(value);
    }
    more.insert(more.end(), surplus.begin(), surplus.end());

    const KxDbObjectPointer<KxDbObject> fresh(static_cast<KxDbObject*>(record->create()));
    const std::vector<StoredValue> initial = ObjectRecord(*fresh).values;
    // Base turns the reverse iterator into one just behind the last class marker, where that
    // class's own members begin.
    const auto lastClass = [](const std::vector<StoredValue>& all) {
      return std::find_if(
                 all.rbegin(), all.rend(),
                 [](const StoredValue& value) { return std::holds_alternative<const KxRxClass*>(value); })
          .base();
    };
    // The stored values stop right after the last class marker, as if that class had had no
    // members then. What is missing has to come from a new object's defaults, which are joined on
    // here.
    fewer.assign(values.begin(), lastClass(values));
    wanted = fewer;
    wanted.insert(wanted.end(), lastClass(initial), initial.end());

    // Surplus values have to vanish without a trace, and missing ones have to be filled in.
    for (const auto& [stored, expected] : {std::pair(more, values), std::pair(fewer, wanted)}) {
      StoredDrawing changed = saved;
      changed.objects.at(id.handle()).members.values = stored;
      KxDbDatabase read(false);
      ASSERT_EQ(load(read, changed), Kstx::eOk) << record->name();
      EXPECT_TRUE(storedDrawing(read).objects.at(id.handle()).members.values == expected) << record->name();
    }
  }
}

TEST_F(FieldsTest, OpensADrawingOfVersion1WithAllItsObjects) {
  const std::string file = keptFile("version_1.dwg");
  ASSERT_EQ(loadDrawing(drawing, file), Kstx::eOk);
  const std::string read = toText(storedDrawing(drawing));
  // Linetypes, which stand behind the two names of a colour, aren't named any more, and some lists are
  // longer.
  const std::string text =
      std::regex_replace(std::regex_replace(file, std::regex("(\n1\n.*\n1\n.*)\n1\n.*(\n40\n)"), "$1$2"),
                         std::regex("(\nKxDb(LayerTable|Dictionary)\n(.*\n){8})90\n2\n"), "$1");
  // All other lines are still there in their order, whatever came between them since.
  std::size_t place = 0;
  // Runs from the header to the end mark, line by line, including the newline of each.
  for (std::size_t start = text.find("0\nKxDbHeader"); start < text.find("0\nEND");
       start = text.find('\n', start) + 1) {
    const std::string line = text.substr(start, text.find('\n', start) + 1 - start);
    // The newline in front makes sure that a whole line matches, and the search goes on from the
    // last match, which keeps the order. Moving on by the size of the line ends on its own
    // newline, which then serves as the one in front of the next.
    place = read.find("\n" + line, place);
    ASSERT_NE(place, read.npos) << text.substr(start, 60);
    place += line.size();
  }
  // The names of linetypes were taken out of the comparison above, so one of them is checked by
  // the circle that uses it.
  KxDbObjectId dashed;
  KxDbObjectPointer<KxDbSymbolTable>(drawing.symbolTableId(KxDbLinetypeTable::desc()))
      ->getIdAt(L"Dashed", dashed);
  EXPECT_FALSE(dashed.isNull());
  int circles = 0;
  for (const KxDbObjectId& id :
       KxDbObjectPointer<KxDbBlockTableRecord>(drawing.modelSpaceId())->entityIds()) {
    const KxDbObjectPointer<KxDbCircle> circle(id);
    // Entities of other classes leave the pointer empty and count as 0.
    circles += circle && circle->linetypeId() == dashed;
  }
  EXPECT_EQ(circles, 1);
}

TEST_F(FieldsTest, CloningGivesEqualObjects) {
  for (KxRxClass* record : classes()) {
    const KxDbObjectId id = addAlone(record);
    KxDbDatabase other;
    KxDbIdMapping mapping;
    ASSERT_EQ(kxdbDeepCloneObjects({id}, other.namedObjectsDictionaryId(), mapping), Kstx::eOk);
    const KxDbIdPair pair = mapping.compute(id);
    ASSERT_TRUE(pair.isCloned && pair.isPrimary) << record->name();
    EXPECT_EQ(pair.value.database(), &other);
    // Layer 0 is there already, and so takes the place of a copy.
    ObjectRecord wanted = fieldsOf(id);
    // References of the source are replaced by what the mapping gives for them, so both records
    // speak of objects in the other drawing.
    wanted.translate([&](const StoredId& reference) { return mapping.compute(reference.id).value; });
    ObjectRecord clone = fieldsOf(pair.value);
    std::get<StoredId>(wanted.values[1]).id = std::get<StoredId>(clone.values[1]).id;  // the owner
    // What didn't come along leaves the lists it stood in.
    const KxDbObjectPointer<KxDbObject> same(static_cast<KxDbObject*>(record->create()));
    // A round through a new object lets the class drop the references that have become null, as it
    // does in the clone.
    wanted.writeTo(*same);
    EXPECT_TRUE(ObjectRecord(*same) == clone) << record->name();
  }
}

TEST_F(FieldsTest, ACloneAloneOwnsNothing) {
  for (KxRxClass* record : classes()) {
    if (!record->isDerivedFrom(KxDbEntity::desc())) continue;
    const KxDbObjectPointer<KxDbObject> source(addAlone(record));
    const KxDbObjectPointer<KxDbObject> clone(source->clone());
    ASSERT_TRUE(clone);
    EXPECT_EQ(clone->database(), nullptr);
    EXPECT_TRUE(clone->ownerId().isNull() && clone->extensionDictionary().isNull() && !clone->hasFields());
    ObjectRecord wanted(*source);
    const KxDbObjectId owner = source->ownerId();
    wanted.translate([&](const StoredId& reference) {
      // Pointers to other objects stay as they are in a lone clone. References that own something
      // become null, and so does a pointer to the source's owner.
      const bool isPointer =
          reference.kind == KxDbReference::HardPointer || reference.kind == KxDbReference::SoftPointer;
      return isPointer && reference.id != owner ? reference.id : KxDbObjectId();
    });
    const KxDbObjectPointer<KxDbObject> expected(static_cast<KxDbObject*>(record->create()));
    wanted.writeTo(*expected);  // which leaves what isn't there out of its lists
    EXPECT_TRUE(ObjectRecord(*expected) == ObjectRecord(*clone)) << record->name();
  }
}

TEST_F(FieldsTest, UndoAndRedoGiveEqualObjects) {
  Journal& journal = drawing.state().journal;
  for (KxRxClass* record : classes()) {
    // Filled before the step begins, so undo goes back to these values and not to an empty object.
    const KxDbObjectId id = addFilled(record, false);
    const ObjectRecord before = fieldsOf(id);
    journal.beginStep(L"fill");
    {
      const KxDbObjectPointer<KxDbObject> object(id, KxDb::kForWrite);
      // The other flag, another id to refer to and no owned objects make the new values differ
      // from the first ones.
      FillingFiler filler(true, drawing.modelSpaceId(), [] { return KxDbObjectId(); });
      auto* link = KxDbDataLink::cast(object.get());
      const KxDbFileChanges written = link ? link->fileChanges() : KxDbFileChanges();
      object->dwgIn(&filler);
      if (link) link->setFileChanges(written);  // which undo leaves as they are
    }
    journal.endStep();
    const ObjectRecord after = fieldsOf(id);
    // Without a difference here, the comparisons after undo and redo would prove nothing.
    EXPECT_FALSE(before == after) << record->name();
    journal.undo();
    EXPECT_TRUE(fieldsOf(id) == before) << record->name();
    journal.redo();
    EXPECT_TRUE(fieldsOf(id) == after) << record->name();
  }
}

}  // namespace
