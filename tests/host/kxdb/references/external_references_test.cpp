/*
 * Checks what a house drawing shows of the drawings attached to it when their files are changed,
 * moved, damaged or deleted. The fixture saves a chain of files on drive C, then attaches the plan
 * to the current drawing, and the tests change those files from other documents or on the disk
 * directly. What was read stays in memory until a reload, so several tests compare the ids in the
 * plan's model space before and after one.
 */
#include "kxdb/external_references.h"

#include <utility>

#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/references/shown_drawings.h"
#include "kxcore/system.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"

namespace {

// A house that shows a plan, which shows a detail.
class ExternalReferences : public DocumentTest {
 protected:
  // The detail has to exist before the plan can attach it, and the plan before the house can. The
  // plan ends up with three entities in this order: line, circle, reference to the detail.
  ExternalReferences() {
    save(L"detail", {L"line 0,0 1,0", L""});
    save(L"plan", {L"line 0,0 5,0", L"", L"circle 0,0 3", L"xattach detail", L"", L"0,0"});
    type({L"xattach plan", L"", L"0,0"});
  }

  // As somebody else does it.
  void save(const wchar_t* name, std::initializer_list<const wchar_t*> commands) {
    Document& other = host.documents.create();
    const std::wstring file = L"C:\\" + std::wstring(name) + L".dwg";
    // An existing file is read first, so the commands edit what it holds; a new name starts from
    // an empty drawing.
    if (host.machine.files.exists(file)) other.database->readDwgFile(file);
    type(commands);
    EXPECT_EQ(other.database->saveAs(file), Kstx::eOk);
    host.documents.appContextCloseDocument(&other);
    // Typed commands go to the current document, which was the other one until now.
    host.documents.activate(&drawing);
  }

  // Needs at least one external block, as an empty list has no front.
  KxDbObjectId plan() const { return externalBlocks(*drawing.database).front(); }
  std::vector<KxDbObjectId> shownOfPlan() const {
    const KxDbDatabase* shown = KxDbObjectPointer<KxDbBlockTableRecord>(plan())->xrefDatabase(true);
    if (!shown) return {};
    const KxArray<KxDbObjectId> ids =
        KxDbObjectPointer<KxDbBlockTableRecord>(shown->modelSpaceId())->entityIds();
    return {ids.begin(), ids.end()};
  }
  // The call has to return true here, which it also does when there are references but none has
  // changed.
  int changedCount() const {
    KxArray<KxDbObjectId> changed;
    EXPECT_TRUE(kxdbGetXrefNeedReloadList(nullptr, changed));
    return changed.length();
  }
};

TEST_F(ExternalReferences, ComeUpToDateAndKeepWhatIsStillThere) {
  const std::vector<KxDbObjectId> before = shownOfPlan();
  ASSERT_EQ(before.size(), 3u);
  EXPECT_EQ(changedCount(), 0);
  // The point 5,0 picks the line and 3,0 the circle of radius 3. One entity goes and one comes, so
  // the count alone wouldn't show a difference.
  save(L"plan", {L"move", L"5,0", L"", L"0,0", L"7,7", L"line 0,0 2,2", L"", L"erase 3,0", L""});
  EXPECT_EQ(changedCount(), 1);
  // Saving the plan changes nothing in the house yet; that takes the command below.
  EXPECT_EQ(shownOfPlan(), before);

  type({L"externalreferences", L"PLAN"});
  EXPECT_NE(shown().find(L"plan: C:\\plan.dwg, has changed\n"), std::wstring::npos);
  EXPECT_EQ(changedCount(), 0);
  const std::vector<KxDbObjectId> after = shownOfPlan();
  ASSERT_EQ(after.size(), 3u);
  EXPECT_EQ(after[0], before[0]);
  // With the circle gone, the reference to the detail moves up from index 2 to 1 and the new line
  // comes last.
  EXPECT_EQ(after[1], before[2]);
  EXPECT_TRUE(before[1].isErased());
  EXPECT_TRUE(KxDbObjectPointer<KxDbLine>(after[0])->startPoint() == KxGePoint3d(7, 7, 0));

  // A change one level further down counts as well, and reloading the plan settles it.
  save(L"detail", {L"line 1,1 2,1", L""});
  EXPECT_EQ(changedCount(), 1);
  const auto service =
      static_cast<CVrXrefService*>(CVrSystem::instance()->vrNamedObjects()->get(CVrXrefService::kName));
  service->reload({plan()});
  EXPECT_EQ(changedCount(), 0);
}

TEST_F(ExternalReferences, AreUpToDateWhenTheyAreAttachedAgain) {
  type({L"erase all", L""});
  save(L"plan", {L"line 0,0 2,2", L""});
  type({L"xattach plan", L"", L"0,0"});
  // The three entities from before and the new line: attaching again reads the file again, though
  // the drawing had loaded it already.
  EXPECT_EQ(shownOfPlan().size(), 4u);
}

TEST_F(ExternalReferences, AreFoundWhenTheirFolderWasMoved) {
  ASSERT_EQ(drawing.database->saveAs(L"C:\\house.dwg"), Kstx::eOk);
  host.machine.files.makeFolder(L"C:\\Archive");
  for (const std::wstring file : {L"house", L"plan", L"detail"})
    host.machine.files.move(L"C:\\" + file + L".dwg", L"C:\\Archive\\" + file + L".dwg");
  KxDbDatabase moved(false);
  ASSERT_EQ(moved.readDwgFile(L"C:\\Archive\\house.dwg"), Kstx::eOk);
  const KxDbObjectPointer<KxDbBlockTableRecord> plan(externalBlocks(moved).front());
  const KxDbDatabase* shown = plan->xrefDatabase(true);
  ASSERT_TRUE(shown);
  // The plan lay elsewhere when the house was saved, so it has to be found beside the moved house.
  // The same goes for the detail one level down.
  EXPECT_EQ(shown->getFilename(), L"C:\\Archive\\plan.dwg");
  EXPECT_TRUE(KxDbObjectPointer<KxDbBlockTableRecord>(externalBlocks(*shown).front())->xrefDatabase(true));
}

TEST_F(ExternalReferences, StayAsTheyWereWhenTheirFileCantBeRead) {
  const std::vector<KxDbObjectId> before = shownOfPlan();
  std::string whole;
  host.machine.files.read(L"C:\\plan.dwg", whole);
  // One text that is no drawing at all and one drawing that breaks off halfway, so that reading
  // fails at different points.
  for (const std::string& damaged : {std::string("no drawing"), whole.substr(0, whole.size() / 2)}) {
    host.machine.files.replace(L"C:\\plan.dwg", damaged);
    EXPECT_EQ(changedCount(), 1);
    EXPECT_NE(kxdbReloadXrefs({plan()}, false), Kstx::eOk);
    EXPECT_EQ(shownOfPlan(), before);
    EXPECT_TRUE(KxDbObjectPointer<KxDbLine>(before[0]));
  }
  EXPECT_NE(shown().find(L"plan can't be read; it stays as it was.\n"), std::wstring::npos);
  host.machine.files.remove(L"C:\\plan.dwg");
  // A missing file isn't a changed one, and the whole file put back equals what was read, so
  // neither calls for a reload.
  EXPECT_EQ(changedCount(), 0);
  host.machine.files.replace(L"C:\\plan.dwg", whole);
  EXPECT_EQ(changedCount(), 0);

  type({L"erase all", L""});
  host.documents.create();
  KxArray<KxDbObjectId> changed;
  // False means that there is nothing to check, unlike true with an empty list.
  EXPECT_FALSE(kxdbGetXrefNeedReloadList(nullptr, changed));
}

// Also one that only an attached drawing shows.
TEST_F(ExternalReferences, AreToldWhenTheyAreMissing) {
  ASSERT_EQ(drawing.database->saveAs(L"C:\\house.dwg"), Kstx::eOk);
  // From here on drawing is closed, so plan() and shownOfPlan(), which go through it, can't be
  // used.
  host.documents.closeDocument(&drawing);
  host.machine.files.move(L"C:\\detail.dwg", L"C:\\hidden.dwg");
  host.documents.openDocumentFile(L"C:\\house.dwg");
  EXPECT_NE(shown().find(L"plan needs a drawing that can't be read: C:\\detail.dwg\n"), std::wstring::npos)
      << shown();
  // Reset here, so that the check after the command sees a failure of the command and not this
  // one.
  EXPECT_TRUE(std::exchange(host.machine.user.hasFailed, false));
  EXPECT_EQ(changedCount(), 1);
  type({L"externalreferences", L"*"});
  EXPECT_TRUE(host.machine.user.hasFailed);
  EXPECT_NE(shown().find(L"plan: C:\\plan.dwg, not complete\n  missing or damaged: C:\\detail.dwg\n"),
            std::wstring::npos)
      << shown();
  host.machine.files.move(L"C:\\hidden.dwg", L"C:\\detail.dwg");
  EXPECT_EQ(changedCount(), 0);
}

// What an inserted drawing shows isn't seen any more when that is erased, and may be again.
TEST_F(ExternalReferences, OfAnErasedBlockAreMissedAsSoonAsItIsShownAgain) {
  Document& house = host.documents.create();
  // Inserting brings the plan's contents into the house, so the detail becomes a reference of the
  // house itself. That is why the message at the end names detail and not plan.
  type({L"-insert plan", L"0,0", L"erase last", L""});
  EXPECT_TRUE(externalBlocks(*house.database).empty());
  ASSERT_EQ(house.database->saveAs(L"C:\\house.dwg"), Kstx::eOk);
  host.documents.closeDocument(&house);
  host.machine.files.remove(L"C:\\detail.dwg");
  host.machine.transcript.clear();
  host.documents.openDocumentFile(L"C:\\house.dwg");
  EXPECT_EQ(shown().find(L"can't be read"), std::wstring::npos) << shown();
  EXPECT_FALSE(host.machine.user.hasFailed);
  type({L"-insert plan", L"0,0"});
  EXPECT_NE(shown().find(L"detail needs a drawing that can't be read: C:\\detail.dwg\n"), std::wstring::npos)
      << shown();
}

TEST_F(ExternalReferences, AreToldWhenTheyLeadBack) {
  ASSERT_EQ(drawing.database->saveAs(L"C:\\house.dwg"), Kstx::eOk);
  host.documents.closeDocument(&drawing);
  host.documents.openDocumentFile(L"C:\\plan.dwg");
  constexpr const wchar_t* kToldOnce = L"plan leads back to this drawing, which isn't shown in itself.\n";
  // The house shows the very drawing it is inserted into here, which closes the circle. The user
  // is told, but it doesn't count as a failure.
  type({L"-insert house", L"0,0"});
  EXPECT_NE(shown().find(kToldOnce), std::wstring::npos) << shown();
  host.machine.transcript.clear();
  type({L"externalreferences", L"*"});
  EXPECT_NE(shown().find(L"plan: C:\\plan.dwg, leads back to this drawing\n"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(kToldOnce), std::wstring::npos) << shown();
  EXPECT_FALSE(host.machine.user.hasFailed);
}

TEST_F(ExternalReferences, GoWithTheirLastReference) {
  ASSERT_EQ(shownOfPlan().size(), 3U);
  type({L"erase all", L""});
  ASSERT_EQ(drawing.database->saveAs(L"C:\\house.dwg"), Kstx::eOk);
  host.machine.files.remove(L"C:\\plan.dwg");
  host.machine.transcript.clear();
  type({L"externalreferences"});
  EXPECT_NE(shown().find(L"The drawing shows no others."), std::wstring::npos) << shown();
  KxDbDatabase saved(false);
  ASSERT_EQ(saved.readDwgFile(L"C:\\house.dwg"), Kstx::eOk);
  EXPECT_TRUE(attachedBlocks(saved).empty());

  drawing.database->state().journal.undo();
  ASSERT_EQ(externalBlocks(*drawing.database).size(), 1U);
  // The contents come back with the undo although plan.dwg has been removed, so they can't depend
  // on reading it again.
  EXPECT_EQ(shownOfPlan().size(), 3U);
  ASSERT_EQ(drawing.database->saveAs(L"C:\\house.dwg"), Kstx::eOk);
  ASSERT_EQ(saved.readDwgFile(L"C:\\house.dwg"), Kstx::eOk);
  EXPECT_EQ(attachedBlocks(saved).size(), 1U);
}

}  // namespace
