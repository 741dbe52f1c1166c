/*
 * Checks the rules for opening drawing objects and for hearing of their changes: who may read or
 * write at once, which status explains a refusal, and when reactors are told. Objects are opened
 * through KxDbObjectPointer, which closes them when it goes out of scope, so the nested blocks and
 * the temporaries in these tests decide when an object is free again and when its changes are
 * announced. Where the ledger's count of open objects is checked, it shows that nothing was left
 * open.
 */
#include "kxdb/open.h"
#include "host/kxdb/drawings.h"
#include "kxdb/clone.h"
#include "kxdb/entity_name.h"
#include "kxdb/eval_watcher.h"
#include "kxdb/field.h"
#include "kxdb/reactor.h"
#include "kxdb/xrecord.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "tests/host/kxdb/drawing_test.h"

namespace {

using OpenTest = DrawingTest;

TEST_F(OpenTest, ManyReadersOrOneWriter) {
  const KxDbObjectId id = addLine({1, 2, 3});
  KxDbObjectPointer<KxDbLine> first(id), second(id);
  EXPECT_EQ(second->endPoint(), (KxGePoint3d{1, 2, 3}));
  EXPECT_EQ(first->setEndPoint({}), Kstx::eNotOpenForWrite);
  EXPECT_EQ(KxDbObjectPointer<KxDbLine>(id, KxDb::kForWrite).status(), Kstx::eWasOpenForRead);
  // Upgrading needs the object to itself: with second still reading it is refused, and after
  // second.close() it goes through.
  EXPECT_EQ(first->upgradeOpen(), Kstx::eWasOpenForRead);
  second.close();

  EXPECT_EQ(kxdbUpgradeOpen(first.get()), Kstx::eOk);
  EXPECT_EQ(first->setEndPoint({}), Kstx::eOk);
  EXPECT_EQ(KxDbObjectPointer<KxDbLine>(id).status(), Kstx::eWasOpenForWrite);
  EXPECT_EQ(first->downgradeOpen(), Kstx::eOk);
  EXPECT_EQ(KxDbObjectPointer<KxDbLine>(id)->endPoint(), KxGePoint3d());
  first.close();
  EXPECT_EQ(host.machine.ledger.count(L"open object"), 0);
}

TEST_F(OpenTest, AnswersWhyAnObjectDoesNotOpen) {
  const KxDbObjectId line = addLine({});
  const KxDbObjectId erased = addLine({});
  KxDbObjectPointer<KxDbLine>(erased, KxDb::kForWrite)->erase();
  KxDbObjectId gone;
  {
    const KxDbDatabase other;
    // The database is destroyed at the end of this block, so the id outlives the object it named.
    gone = other.layerZero();
  }
  EXPECT_EQ(KxDbObjectPointer<KxDbCircle>(line).status(), Kstx::eNotThatKindOfClass);
  EXPECT_EQ(KxDbObjectPointer<KxDbCurve>(line).status(), Kstx::eOk);
  EXPECT_EQ(KxDbObjectPointer<KxDbLine>(KxDbObjectId()).status(), Kstx::eNullObjectId);
  EXPECT_EQ(KxDbObjectPointer<KxDbLine>(KxDbObjectId(123456789)).status(), Kstx::eInvalidInput);
  EXPECT_EQ(KxDbObjectPointer<KxDbObject>(gone).status(), Kstx::eInvalidInput);
  EXPECT_EQ(KxDbObjectPointer<KxDbLine>(erased).status(), Kstx::eWasErased);
  // The third argument lets an erased object be opened.
  EXPECT_TRUE(KxDbObjectPointer<KxDbLine>(erased, KxDb::kForRead, true));
  EXPECT_EQ(host.machine.ledger.count(L"open object"), 0);
}

TEST_F(OpenTest, LockedLayersKeepTheirEntities) {
  const KxDbObjectId layer = addLayer(L"Walls");
  const KxDbObjectId line = addLine({}, layer);
  KxDbObjectPointer<KxDbLayerTableRecord>(layer, KxDb::kForWrite)->setIsLocked(true);
  EXPECT_EQ(KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite).status(), Kstx::eOnLockedLayer);
  EXPECT_EQ(KxDbObjectPointer<KxDbLine>(line)->upgradeOpen(), Kstx::eOnLockedLayer);
  // While this object lives, entities on locked layers open for writing.
  const LockedLayersOpen open;
  EXPECT_TRUE(KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite));
}

TEST_F(OpenTest, AFieldCanBeReadWhileItIsWritten) {
  const KxDbObjectPointer<KxDbField> field(new KxDbField);
  drawing.addKxDbObject(field.get());
  field->setFieldCode(L"\\AcVar Date");
  {
    const KxDbObjectPointer<KxDbField> child(new KxDbField);
    EXPECT_EQ(field->addChild(child.get()), Kstx::eOk);
  }
  {
    // Unlike a line, which refuses readers during a write, a field open for writing lets a reader
    // in; a second writer is still refused.
    const KxDbObjectPointer<KxDbField> reader(field->objectId());
    ASSERT_TRUE(reader);
    EXPECT_EQ(reader->getFieldCode(), L"\\AcVar Date");
    KxDbField* child = nullptr;
    EXPECT_EQ(reader->getChild(0, child, KxDb::kForWrite), Kstx::eOk);
    // getChild hands over the child already open, so it must be closed by hand.
    child->close();
    EXPECT_EQ(reader->getChild(1, child), Kstx::eOutOfRange);
  }
  EXPECT_EQ(KxDbObjectPointer<KxDbField>(field->objectId(), KxDb::kForWrite).status(),
            Kstx::eWasOpenForWrite);
  EXPECT_EQ(field->setFieldCode(L"x"), Kstx::eOk);
}

TEST_F(OpenTest, EntitiesNeedNoDrawing) {
  struct Preview : KxDbEntity {
  } preview;
  // Made on the stack and in no database, it still takes property changes; erase and close are
  // refused.
  EXPECT_EQ(preview.setVisibility(KxDb::kInvisible), Kstx::eOk);
  EXPECT_EQ(preview.visibility(), KxDb::kInvisible);
  EXPECT_EQ(preview.clone(), nullptr);
  EXPECT_EQ(preview.erase(), Kstx::eNotInDatabase);
  EXPECT_EQ(preview.close(), Kstx::eNotInDatabase);
}

// Writes down what it hears, and moves the line that changed when it is told to.
struct Listener : KxDbDatabaseReactor {
  void objectAppended(const KxDbDatabase*, const KxDbObject* object) override { hear(L"appended", object); }
  void objectErased(const KxDbDatabase*, const KxDbObject* object, bool erased) override {
    hear(erased ? L"erased" : L"unerased", object);
  }
  void objectModified(const KxDbDatabase*, const KxDbObject* object) override {
    hear(L"modified", object);
    if (!moves) return;
    // Cleared before the line is touched, because the change made here is announced through this
    // same method and would otherwise set off another without end.
    moves = false;
    // A direct open for writing is refused during the notice, but reading first and then upgrading
    // works.
    direct = KxDbObjectPointer<KxDbLine>(object->objectId(), KxDb::kForWrite).status();
    const KxDbObjectPointer<KxDbLine> line(object->objectId());
    upgraded = line->upgradeOpen();
    line->setStartPoint({7, 7, 7});
  }
  void headerSysVarChanged(const KxDbDatabase*, const wchar_t* name) override {
    heard += std::wstring(name) + L" ";
  }
  void hear(const wchar_t* what, const KxDbObject* object) {
    heard += text::format(L"%s %s ", what, object->isA()->dxfName());
  }

  std::wstring heard;
  bool moves = false;
  Kstx::ErrorStatus direct = Kstx::eOk;
  Kstx::ErrorStatus upgraded = Kstx::eOk;
};

TEST_F(OpenTest, ReactorsHearOfChangesAtClose) {
  const KxDbObjectId line = addLine({});
  Listener listener;
  drawing.addReactor(&listener);
  {
    const KxDbObjectPointer<KxDbLine> open(line, KxDb::kForWrite);
    open->setEndPoint({1, 0, 0});
    EXPECT_EQ(listener.heard, L"");
  }
  // Opened for writing but not changed, so nothing is heard of it.
  KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite);
  // Erasing and bringing back are heard as erased and unerased alone, with no modified beside
  // them.
  KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite)->erase();
  KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite, true)->erase(false);
  drawing.setTextsize(5);
  addLayer(L"Walls");
  EXPECT_EQ(listener.heard,
            L"modified LINE erased LINE unerased LINE TEXTSIZE appended LAYER modified LAYER modified  ");

  listener.moves = true;
  KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite)->setEndPoint({2, 0, 0});
  EXPECT_EQ(listener.direct, Kstx::eWasNotifying);
  EXPECT_EQ(listener.upgraded, Kstx::eOk);
  EXPECT_EQ(KxDbObjectPointer<KxDbLine>(line)->startPoint(), (KxGePoint3d{7, 7, 7}));
  // The listener is a local and the drawing outlives it, so it must be taken off first.
  drawing.removeReactor(&listener);
}

// Notes in the watching object how the other looks.
class Follower : public KxDbEvalWatcherPE {
 public:
  void modified(KxDbObject* watching, const KxDbObject* notifying) override {
    // Writing the items changes the record itself, so a notice about the record's own change must
    // not lead to another write.
    if (watching == notifying) return;
    const KxString state = notifying->isErased() ? L"erased" : L"changed";
    static_cast<KxDbXrecord*>(watching)->setItems({{1, state}});
  }
};

TEST_F(OpenTest, ObjectsFollowOthers) {
  Follower follower;
  // The follower is tied to the record class, which makes the cast in modified valid. The
  // registration would outlast this test's local object, so delX at the end has to undo it.
  KxDbXrecord::desc()->addX(KxDbEvalWatcherPE::desc(), &follower);
  const KxDbObjectId line = addLine({});
  KxDbObjectId note;
  {
    const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbXrecord> record(new KxDbXrecord);
    named->setAt(L"Note", record.get());
    note = record->objectId();
  }
  const auto noted = [](KxDbObjectId id) { return KxDbObjectPointer<KxDbXrecord>(id)->items(); };
  const KxDbObjectPointer<KxDbLine> open(line, KxDb::kForWrite);
  ASSERT_EQ(open->addPersistentReactor(note), Kstx::eOk);
  EXPECT_EQ(open->addPersistentReactor(note), Kstx::eDuplicateKey);
  // Adding the reactor is itself a change of the line, and ending the write announces it: the note
  // then says changed.
  open->downgradeOpen();
  EXPECT_EQ(noted(note), (KxArray<KxDbXrecordItem>{{1, KxString(L"changed")}}));

  // Also when the drawing was saved and opened again. A copy elsewhere is on its own.
  drawing.saveAs(L"C:\\plan.dwg");
  KxDbDatabase read(false), other;
  read.readDwgFile(L"C:\\plan.dwg");
  KxDbObjectId readLine, readNote;
  // Ids differ from database to database, but handles are kept in the file, so the handle leads to
  // the objects that were read.
  read.getKxDbObjectId(readLine, line.handle());
  read.getKxDbObjectId(readNote, note.handle());
  KxDbObjectPointer<KxDbLine>(readLine, KxDb::kForWrite)->erase();
  EXPECT_EQ(noted(readNote), (KxArray<KxDbXrecordItem>{{1, KxString(L"erased")}}));
  KxDbIdMapping mapping;
  // The line is copied without its note, and the copy has no reactors.
  kxdbDeepCloneObjects({line}, other.modelSpaceId(), mapping);
  EXPECT_TRUE(KxDbObjectPointer<KxDbLine>(mapping.compute(line).value)->persistentReactors().isEmpty());
  KxDbXrecord::desc()->delX(KxDbEvalWatcherPE::desc());
}

TEST_F(OpenTest, NamesAreUniqueInAnyCase) {
  const KxDbObjectId walls = addLayer(L"Walls");
  const KxDbObjectPointer<KxDbLayerTable> layers(drawing.symbolTableId(KxDbLayerTable::desc()),
                                                 KxDb::kForWrite);
  const KxDbObjectPointer<KxDbLayerTableRecord> other(new KxDbLayerTableRecord);
  // other is in no table yet, so it may take the name; the clash shows when it is added. Once
  // walls is erased its name is free.
  other->setName(L"WALLS");
  EXPECT_EQ(layers->add(other.get()), Kstx::eDuplicateKey);
  KxDbObjectPointer<KxDbLayerTableRecord>(walls, KxDb::kForWrite)->erase();
  EXPECT_EQ(layers->add(other.get()), Kstx::eOk);
  KxDbObjectId id;
  EXPECT_EQ(layers->getIdAt(L"walls", id), Kstx::eOk);
  EXPECT_EQ(id, other->objectId());
  EXPECT_EQ(other->setName(L"0"), Kstx::eDuplicateKey);
}

TEST_F(OpenTest, EntityNamesLeadBackToTheObject) {
  const KxDbObjectId line = addLine({});
  KxGdsName name;
  ASSERT_EQ(kxdbGetGdsName(name, line), Kstx::eOk);
  KxDbObjectId id;
  EXPECT_EQ(kxdbGetObjectId(id, name), Kstx::eOk);
  EXPECT_EQ(id, line);
  // Neither a made-up name nor a null id is accepted.
  EXPECT_EQ(kxdbGetObjectId(id, {{-1, 0}}), Kstx::eInvalidInput);
  EXPECT_EQ(kxdbGetGdsName(name, {}), Kstx::eInvalidInput);
}

}  // namespace
