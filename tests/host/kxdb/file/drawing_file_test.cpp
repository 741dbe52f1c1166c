/*
 * Checks that a stored drawing comes back as it was, and that loadDrawing refuses damaged text
 * without touching its target. The fixture makes a small drawing and its text, and load wraps
 * loadDrawing with checks on the target before and after. Some tests edit the text and seal it
 * again, others edit the members of a StoredDrawing and write it with toText; both ways get wrong
 * contents past the seal. The rest go through saveAs and readDwgFile and look at the modified
 * state and at what was left out.
 */
#include "host/kxdb/file/drawing_file.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/dimension.h"
#include "kxdb/field.h"
#include "kxdb/view_records.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/host/kxdb/drawing_test.h"
#include "tests/support/contents.h"
#include "tests/support/module.h"

namespace {

class DrawingFileTest : public DrawingTest {
 protected:
  DrawingFileTest() {
    // 0.1 and 1.0 / 3 have no exact binary value and -1e300 is very large, so the text must carry
    // numbers in full.
    addLine({0.1, 1.0 / 3, -1e300}, addLayer(L"Walls"));
    text = toText(storedDrawing(drawing));
  }

  // The answer, and that the drawing is whole whatever it was.
  Kstx::ErrorStatus load(std::string_view changed) {
    KxDbDatabase target;
    // An unusual size makes the target differ from a new database, so a refused load that had
    // reset it would show in the comparison below.
    target.setTextsize(77);
    const std::string before = toText(storedDrawing(target));
    const Kstx::ErrorStatus status = loadDrawing(target, changed);
    if (status != Kstx::eOk) {
      EXPECT_EQ(toText(storedDrawing(target)), before);
    } else {
      target.setClayer(target.layerZero());
      // Contents that load may still leave no model space that can be opened for writing, so the
      // pointer is tested first.
      if (const KxDbObjectPointer<KxDbBlockTableRecord> space(target.modelSpaceId(), KxDb::kForWrite); space)
        space->appendKxDbEntity(KxDbObjectPointer<KxDbLine>(new KxDbLine).get());
      // The result is not needed; what counts is that storing runs through after the drawing was
      // worked with.
      toText(storedDrawing(target));
    }
    return status;
  }

  std::string text;
};

TEST_F(DrawingFileTest, RefusesACutOrChangedFile) {
  EXPECT_EQ(load(text), Kstx::eOk);
  for (std::size_t at = 0; at < text.size(); at += 7) {
    EXPECT_EQ(load(text.substr(0, at)), Kstx::eBadDwgFile) << at;
    std::string changed = text;
    // Turns the lowest bit over, so the letter is certain to change: a 4 becomes a 5. The answer
    // is left open except for eOk, because a change in the version line may well be answered with
    // eFileVersion.
    changed[at] ^= 1;
    EXPECT_NE(load(changed), Kstx::eOk) << at;
  }
  EXPECT_EQ(load(text + "0\n"), Kstx::eBadDwgFile);
  // The version is judged before the rest: the text breaks off after it, and the answer is still
  // not eBadDwgFile.
  EXPECT_EQ(load("0\nDRAWING\n90\n3\n"), Kstx::eFileVersion);
}

// A file that was made to look whole: any answer will do, but none that harms.
TEST_F(DrawingFileTest, SurvivesWrongContents) {
  // Without the old seal, so that sealed can put a fitting one under each changed body.
  const std::string body = text.substr(0, text.rfind("999\n"));
  int refused = 0;
  // Puts four different contents in place of each line in turn. The body must end with a line
  // break, or npos + 1 would send the loop back to the start.
  for (std::size_t start = 0; start < body.size(); start = body.find('\n', start) + 1) {
    const std::size_t end = body.find('\n', start);
    for (const char* line : {"1", "2000000000", "KxDbEntity", "\\"})
      refused += load(sealed(body.substr(0, start) + line + body.substr(end))) != Kstx::eOk;
  }
  // Shows that the contents are checked too, since the seal is right in each of these files.
  EXPECT_GT(refused, 300);
}

TEST_F(DrawingFileTest, ObjectsMayStandInAnyOrderAndSomeWithoutAnOwner) {
  // The header reaches from first to second, where the next object begins; it is moved behind the
  // other objects, just before END.
  const std::size_t first = text.find("0\nKxDbHeader"), second = text.find("\n0\nKxDb", first) + 1,
                    end = text.rfind("0\nEND\n");
  const std::string header = text.substr(first, second - first);
  const std::string contents = contentsOf(drawing);
  StoredDrawing stored = storedDrawing(drawing);
  // Added after stored was taken, so the model space in stored does not list this line. Its record
  // is then copied in alone, with the next handle raised past it: an object without an owner,
  // which loading has to leave out.
  const KxDbHandle line = addLine({}).handle();
  stored.objects[line] = storedDrawing(drawing).objects[line];
  stored.nextHandle = line + 1;
  for (const std::string& file :
       {sealed(text.substr(0, first) + text.substr(second, end - second) + header + "0\nEND\n"),
        toText(stored)}) {
    KxDbDatabase read(false);
    ASSERT_EQ(loadDrawing(read, file), Kstx::eOk);
    EXPECT_EQ(contentsOf(read), contents);
    KxDbObjectId left;
    EXPECT_EQ(read.getKxDbObjectId(left, line), Kstx::eKeyNotFound);
  }
}

TEST_F(DrawingFileTest, FieldsInsideEachOtherEndBeforeTheyAreTooMany) {
  constexpr std::size_t kTextField = 3;  // among the members of any object
  StoredDrawing stored = storedDrawing(drawing);
  KxDbHandle holder = drawing.layerZero().handle();
  for (int i = 0; i < 150; ++i) {
    const KxDbHandle field = stored.nextHandle++;
    stored.objects[field] = {KxDbField::desc()->name(), ObjectRecord(KxDbField())};
    // Hangs the new field on the previous holder, so layer zero leads to the first field, that to
    // the second, and so on for 150.
    std::get<StoredId>(stored.objects[holder].members.values[kTextField]).id = KxDbObjectId(field);
    holder = field;
  }
  KxDbDatabase read(false);
  ASSERT_EQ(loadDrawing(read, toText(stored)), Kstx::eOk);
  const StoredDrawing kept = storedDrawing(read);
  // The load succeeds, but the chain ends after 100 fields and the other 50 are dropped.
  EXPECT_EQ(kept.objects.size(), storedDrawing(drawing).objects.size() + 100);
}

TEST_F(DrawingFileTest, ADrawingFromBeforeATableGetsIt) {
  StoredDrawing stored = storedDrawing(drawing);
  const KxDbHandle viewports = drawing.symbolTableId(KxDbViewportTable::desc()).handle();
  stored.objects.erase(viewports);
  stored.objects.erase(kxdbGetCurVportTableRecordId(&drawing).handle());
  for (auto& [handle, object] : stored.objects)
    object.members.translate([&](const StoredId& reference) {
      // References to the removed table become null, as if the file had never known it.
      return reference.id.number() == viewports ? KxDbObjectId() : reference.id;
    });
  ASSERT_EQ(load(toText(stored)), Kstx::eOk);
  KxDbDatabase read(false);
  // Loaded a second time, because the target inside load is gone when it returns.
  loadDrawing(read, toText(stored));
  EXPECT_FALSE(kxdbGetCurVportTableRecordId(&read).isErased());
  // Adding the table while loading must not count as a change by the user.
  EXPECT_EQ(kxdbGetDbmod(&read), 0);
}

// New members of a class go to the end of its list.
TEST_F(DrawingFileTest, ADrawingFromBeforeNewMembersOpens) {
  ASSERT_EQ(loadDrawing(drawing, keptFile("version_2.dwg")), Kstx::eOk);
  EXPECT_EQ(Host::current().variables.get(L"DIMASSOC", &drawing), Variables::Value(short{1}));
  EXPECT_EQ(drawing.pucsxdir(), KxGeVector3d::kXAxis);
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId());
  ASSERT_EQ(space->entityIds().length(), 2);
  const KxDbObjectPointer<KxDbDimension> dimension(space->entityIds()[1]);
  EXPECT_EQ(dimension->textPosition(), (KxGePoint3d{5, 5, 0}));
}

TEST_F(DrawingFileTest, OnlyAGoodSaveClearsTheModifiedState) {
  EXPECT_NE(kxdbGetDbmod(&drawing), 0);
  ASSERT_EQ(drawing.saveAs(L"C:\\plan.dwg"), Kstx::eOk);
  EXPECT_EQ(kxdbGetDbmod(&drawing), 0);
  EXPECT_EQ(drawing.getFilename(), L"C:\\plan.dwg");
  // The undo goes back behind the save, so the drawing no longer equals its file.
  drawing.state().journal.undo();
  EXPECT_NE(kxdbGetDbmod(&drawing), 0);

  drawing.setTextsize(9);
  // Lets the next rename fail. The file from the first save must survive that, so it is read with
  // text size 2.5 and not 9, and the drawing stays modified.
  host.machine.files.failNth(Files::Operation::Rename, 1);
  EXPECT_EQ(drawing.saveAs(L"C:\\plan.dwg"), Kstx::eFileWrite);
  EXPECT_NE(kxdbGetDbmod(&drawing), 0);
  KxDbDatabase read(false);
  EXPECT_EQ(read.readDwgFile(L"C:\\plan.dwg"), Kstx::eOk);
  EXPECT_EQ(read.textsize(), 2.5);
  EXPECT_EQ(kxdbGetDbmod(&read), 0);
  EXPECT_EQ(read.readDwgFile(L"C:\\none.dwg"), Kstx::eFileNotFound);
}

TEST_F(DrawingFileTest, ErasedObjectsStayBehind) {
  // The variable walls holds the layer Doors; the fixture has already added one called Walls.
  const KxDbObjectId walls = addLayer(L"Doors"), erased = addLine({}), kept = addLine({}, walls);
  KxDbObjectPointer<KxDbLine>(erased, KxDb::kForWrite)->erase();
  drawing.saveAs(L"C:\\plan.dwg");
  KxDbDatabase read(false);
  ASSERT_EQ(read.readDwgFile(L"C:\\plan.dwg"), Kstx::eOk);
  KxDbObjectId id;
  EXPECT_EQ(read.getKxDbObjectId(id, erased.handle()), Kstx::eKeyNotFound);
  ASSERT_EQ(read.getKxDbObjectId(id, kept.handle()), Kstx::eOk);
  const KxDbObjectPointer<KxDbLine> line(id);
  EXPECT_EQ(KxDbObjectPointer<KxDbLayerTableRecord>(line->layerId())->getName(), L"Doors");
  // The line of the fixture and the kept one; the erased line is not listed either.
  EXPECT_EQ(KxDbObjectPointer<KxDbBlockTableRecord>(read.modelSpaceId())->entityIds().length(), 2);
}

}  // namespace
