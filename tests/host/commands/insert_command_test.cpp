/*
 * These tests insert blocks and drawing files, and open, save and link files by the names a user
 * would type. Drawings are saved into the machine's files first and then found again from another
 * document or another start folder. Commands go to the current document, so creating, activating
 * and closing documents decides where each step lands. The results are read from the newest block
 * reference, the block table, the names of documents and the transcript.
 */
#include "host/commands/block_commands.h"
#include "host/files/named_file.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxcore/coordinates.h"
#include "kxcore/ucs.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/contents.h"
#include "tests/support/host_test.h"

namespace {

TEST_F(DocumentTest, InsertsABlockOnTheUsersPlane) {
  {
    // The block may stay empty, since only its placement is looked at. The scope closes the table
    // before INSERT has to read it.
    const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.database->symbolTableId(KxDbBlockTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockTableRecord> part(new KxDbBlockTableRecord);
    part->setName(L"part");
    blocks->add(part.get());
  }
  // The user's x and y axes stand upright in the world and are tilted, and the origin is moved. A
  // transform that mixed up axes or left out the origin could not pass by chance.
  kxedSetCurrentUCS(KxGeMatrix3d::alignment({100, 20, 0}, {0, 0.6, 0.8}, {0, -0.8, 0.6}, {1, 0, 0}));
  type({L"INSERT", L"part", L"5,7"});
  const KxGeMatrix3d placed = newest<KxDbBlockReference>()->blockTransform();
  // The origin and one point on each axis settle the whole transform. Each must land where the
  // user's plane has the same point moved by 5,7.
  for (const KxGePoint3d& point :
       {KxGePoint3d{}, KxGePoint3d{1, 0, 0}, KxGePoint3d{0, 2, 0}, KxGePoint3d{0, 0, 3}})
    EXPECT_TRUE((placed * point).isEqualTo(kxdbUcs2Wcs(point + KxGeVector3d{5, 7, 0}), {1e-9, 1e-9}));
}

TEST_F(DocumentTest, DoesNotInsertTheModelIntoItself) {
  // The model is found among the blocks by this name too, but placed in itself it would contain
  // itself without end. Only the circle may be left.
  type({L"circle 0,0 1", L"INSERT", L"*Model_Space"});
  EXPECT_EQ(entityCount(), 1);
  EXPECT_NE(shown().find(L"neither a block nor a drawing"), std::wstring::npos);
}

TEST_F(DocumentTest, InsertProposesOnlyABlockThatIsThere) {
  // The variable names a block that the drawing doesn't have, so the question must not offer it.
  host.variables.set(L"INSNAME", std::wstring(L"pasted$1"));
  type({L"INSERT", L""});
  EXPECT_EQ(shown().find(L"pasted$1"), std::wstring::npos) << shown();
  // The blank behind the name is dropped, as the proposal shows. The circle turns into a reference
  // when the block is made, and two are inserted, the second by taking the proposal: three
  // entities.
  type({L"circle 0,0 1", L"block", L"part ", L"0,0", L"last", L"", L"INSERT", L"part", L"5,7", L"INSERT", L"",
        L"9,9"});
  EXPECT_NE(shown().find(L"<part>: "), std::wstring::npos) << shown();
  EXPECT_EQ(entityCount(), 3);
}

TEST_F(DocumentTest, TellsWhatIsMissingInTheFileOfAnOpenDrawing) {
  // Clearing the transcript makes each call answer only for what was said since the one before.
  const auto isTold = [&] {
    const bool isShown = shown().find(L"C:\\eye.dwg is open here with unsaved changes") != std::wstring::npos;
    host.machine.transcript.clear();
    return isShown;
  };
  ASSERT_EQ(drawing.database->saveAs(L"C:\\eye.dwg"), Kstx::eOk);
  // The circle is drawn after saving, so the file lacks it while the drawing is still open. That
  // is what the other document has to be told, whether it inserts, attaches or lists.
  type({L"circle 0,0 1"});
  host.documents.create();
  type({L"insert", L"eye.dwg", L"0,0"});
  EXPECT_TRUE(isTold());
  type({L"xattach", L"eye", L"", L"10,0"});
  EXPECT_TRUE(isTold());
  type({L"externalreferences", L"*"});
  EXPECT_TRUE(isTold());
  host.documents.activate(&drawing);
  // Now the file holds all that the drawing does, and inserting it must say nothing.
  ASSERT_EQ(drawing.database->saveAs(L"C:\\eye.dwg"), Kstx::eOk);
  host.documents.create();
  type({L"insert", L"eye.dwg", L"0,0"});
  EXPECT_FALSE(isTold());
}

TEST_F(DocumentTest, SavesANewDrawingFromWhereTheUserIs) {
  host.machine.files.makeFolder(L"C:\\start\\house");
  host.machine.files.makeFolder(L"C:\\Documents\\garden");
  host.machine.files.startFolder = L"C:\\start";
  // A name with a folder or a dot is taken from the start folder, whereas a plain one goes to the
  // usual folder, here the root.
  const std::pair<const wchar_t*, const wchar_t*> cases[] = {{L"house/plan", L"C:\\start\\house\\plan.dwg"},
                                                             {L"./plan", L"C:\\start\\plan.dwg"},
                                                             {L"plan", L"C:\\plan.dwg"}};
  for (const bool hasDialogs : {true, false}) {
    host.variables.set(L"FILEDIA", static_cast<short>(hasDialogs));
    for (const auto& [typed, file] : cases) {
      Document& made = host.documents.create();
      user({typed});
      // With dialogs there is a second question, which takes an empty answer.
      if (hasDialogs) user({L""});
      EXPECT_EQ(host.documents.saveDocument(&made, KxAp::kSaveAs), Kstx::eOk) << typed << shown();
      EXPECT_EQ(made.name, file);
      // The same three names come again in the second round, so neither the document nor its file
      // may be left.
      host.documents.close(made);
      host.machine.files.remove(file);
    }
  }
}

TEST_F(DocumentTest, LinksCellsToAFileFromWhereTheUserIs) {
  Files& files = host.machine.files;
  files.makeFolder(L"C:\\start");
  files.replace(L"C:\\start\\parts.csv", "Bolt,4\r\n");
  host.machine.files.startFolder = L"C:\\start";
  // What stands before the two exclamation marks is the path, and behind them are the cells. The
  // link keeps the full path, so it no longer depends on the start folder.
  type({L"table 0,50 2 2", L"table link", L"last", L"A1:B1", L"Parts", L"./parts.csv!!A1:B1", L"list last",
        L""});
  EXPECT_NE(shown().find(L"Parts, C:\\start\\parts.csv!!A1:B1"), std::wstring::npos) << shown();
}

TEST_F(DocumentTest, FindsADrawingFromWhereTheUserIs) {
  type({L"circle 0,0 1"});
  host.machine.files.makeFolder(L"C:\\projects\\house");
  ASSERT_EQ(drawing.database->saveAs(L"C:\\projects\\house\\plan.dwg"), Kstx::eOk);
  // The drawing is closed so that the name can lead only to the file. The block then takes the
  // file's name without its folder.
  host.documents.close(drawing);
  host.documents.create();
  host.machine.files.startFolder = L"C:\\projects";
  type({L"INSERT", L"house/plan", L"5,7"});
  ASSERT_TRUE(newest<KxDbBlockReference>());
  type({L"list last", L""});
  for (const wchar_t* line :
       {L"block name: \"plan\"", L"insertion point X=5.0000 Y=7.0000", L"scale X=1.0000"})
    EXPECT_NE(shown().find(line), std::wstring::npos) << line;
  user({L"house/plan", L""});
  EXPECT_EQ(host.documents.openDocument(), Kstx::eOk);
  EXPECT_EQ(host.documents.current()->name, L"C:\\projects\\house\\plan.dwg");
  // A plain name for a drawing that has a file goes beside that file, not to the start folder or
  // the root.
  user({L"copied", L""});
  EXPECT_EQ(host.documents.saveDocument(host.documents.current(), KxAp::kSaveAs), Kstx::eOk);
  EXPECT_TRUE(host.machine.files.exists(L"C:\\projects\\house\\copied.dwg")) << "beside it";
}

TEST_F(DocumentTest, ADotMeansTheUsersFolderThoughTheUsualOneHasTheName) {
  // Three files share one name, so only the folder in the result tells which of them was opened.
  for (const wchar_t* folder : {L"C:\\start\\house", L"C:\\start", L"C:"}) {
    host.machine.files.makeFolder(folder);
    ASSERT_EQ(drawing.database->saveAs((folder + std::wstring(L"\\plan.dwg")).c_str()), Kstx::eOk);
  }
  host.documents.close(drawing);
  host.machine.files.startFolder = L"C:\\start\\house";
  const auto opened = [&](const wchar_t* typed, bool hasDialogs) -> std::wstring {
    host.variables.set(L"FILEDIA", static_cast<short>(hasDialogs));
    Document& empty = host.documents.create();
    user({typed});
    if (hasDialogs) user({L""});
    const std::wstring name =
        host.documents.openDocument() == Kstx::eOk ? host.documents.current()->name : L"none";
    // If nothing was opened, the empty document is still the current one and must be closed just
    // once, below.
    if (host.documents.current() != &empty) host.documents.close(*host.documents.current());
    host.documents.close(empty);
    return name;
  };
  for (const bool hasDialogs : {true, false}) {
    EXPECT_EQ(opened(L"./plan", hasDialogs), L"C:\\start\\house\\plan.dwg");
    EXPECT_EQ(opened(L"..\\plan.dwg", hasDialogs), L"C:\\start\\plan.dwg");
    EXPECT_EQ(opened(L"plan", hasDialogs), L"C:\\plan.dwg");
  }
  // With its file gone the name must find nothing, though a plan.dwg still lies in the parent and
  // in the usual folder.
  host.machine.files.remove(L"C:\\start\\house\\plan.dwg");
  EXPECT_EQ(opened(L"./plan", false), L"none") << shown();
}

TEST_F(DocumentTest, AttributesAreTurnedOverLikeTheirDefinition) {
  type({L"attdef", L"name", L"Whose?", L"me", L"", L"0,0", L"2"});
  // The definition is turned over before it goes into the block, so the attribute can have this
  // only from there.
  newest<KxDbAttributeDefinition>(KxDb::kForWrite)->setMirroredInX(true);
  type({L"block", L"a|b", L"block", L"part", L"0,0", L"last", L"", L"insert", L"part", L"5,7", L""});
  EXPECT_NE(shown().find(L"A block can't have this name."), std::wstring::npos);
  const auto reference = newest<KxDbBlockReference>();
  // The check must stop the test here, because the next line takes the first attribute.
  ASSERT_EQ(reference->attributeIds().length(), 1);
  EXPECT_TRUE(KxDbObjectPointer<KxDbAttribute>(reference->attributeIds()[0])->isMirroredInX());
}

TEST_F(DocumentTest, WhatBecomesABlockKeepsItsAttributes) {
  // The value is never asked for while the block is made; the definition's own "me" has to reach
  // the reference that takes its place.
  type({L"attdef", L"name", L"Whose?", L"me", L"", L"0,0", L"2", L"block", L"part", L"0,0", L"last", L"",
        L"list last", L""});
  EXPECT_NE(shown().find(L"NAME: me"), std::wstring::npos) << shown();
}

TEST_F(DocumentTest, AReferenceLooksLikeWhateverElseIsDrawnNow) {
  type({L"circle 0,0 1", L"block", L"part", L"0,0", L"last", L""});
  // The circle was drawn before these were set. Only the reference can show them, so they don't
  // come from what the block holds.
  host.variables.set(L"CECOLOR", std::wstring(L"1"));
  host.variables.set(L"CELWEIGHT", short{30});
  type({L"insert", L"part", L"5,7"});
  EXPECT_EQ(newest<KxDbBlockReference>()->color().colorIndex(), 1);
  EXPECT_EQ(newest<KxDbBlockReference>()->lineWeight(), 30);
}

TEST_F(DocumentTest, InsertAsksFirstAndLeavesNothingWhenTheUserGivesUp) {
  type({L"attdef", L"name", L"Whose?", L"me", L"", L"0,0", L"2"});
  // The same attribute is reached in two ways, from a file called plate and from the block part,
  // since a file brings a block along that giving up must also take away.
  ASSERT_EQ(drawing.database->saveAs(L"C:\\plate.dwg"), Kstx::eOk);
  type({L"block", L"part", L"0,0", L"last", L""});
  const std::string before = contentsOf(*drawing.database);
  for (const wchar_t* name : {L"part", L"plate"}) {
    // The user gives up once at the question for the attribute and once at the one for the point.
    // The contents must be the same after both, without even a block that nothing shows.
    type({L"insert", name, L"5,7", L"!esc", L"insert", name, L"!esc"});
    EXPECT_EQ(contentsOf(*drawing.database), before) << name;
  }
  const auto value = [] {
    const auto reference = newest<KxDbBlockReference>();
    return KxDbObjectPointer<KxDbAttribute>(reference->attributeIds()[0])->textString();
  };
  for (const wchar_t* name : {L"part", L"plate"}) {
    type({L"insert", name, L"5,7", L"you"});
    EXPECT_EQ(value(), L"you") << name;
  }
  // No value is asked for now, so the next line must run as a command. If it were asked, "circle
  // 0,0 1" would become the value.
  host.variables.set(L"ATTREQ", short{0});
  type({L"insert", L"part", L"5,7", L"circle 0,0 1", L"erase last", L""});
  EXPECT_EQ(value(), L"me") << shown();
}

class ChangedStamp : public DocumentTest {
 protected:
  // A drawing that shows a block of its own, which is changed with it.
  void saveStamp(const wchar_t* radius) {
    Document& stamp = host.documents.create();
    // The circle becomes a reference to logo when the block is made, so the first entity of the
    // stamp is one already.
    type({(L"circle 0,0 " + std::wstring(radius)).c_str(), L"block", L"logo", L"0,0", L"last", L"", L"insert",
          L"logo", L"0,0"});
    ASSERT_EQ(stamp.database->saveAs(L"C:\\stamp.dwg"), Kstx::eOk);
    host.documents.close(stamp);
    // Later commands must go to the drawing under test again, not to what is current after
    // closing.
    host.documents.activate(&drawing);
  }
};

// Blocks of its name, and of the names inside it, may hold what the file held earlier.
TEST_F(ChangedStamp, GivesWhatTheNamedFileHolds) {
  const auto inserted = [] { return newest<KxDbBlockReference>()->blockTableRecord(); };
  // The way goes from the stamp to its first entity, a logo, and through that one's block to the
  // circle. A new stamp with an old logo inside would therefore give the old radius.
  const auto radius = [](KxDbObjectId block) {
    const KxDbObjectPointer<KxDbBlockTableRecord> stamp(block);
    const KxDbObjectPointer<KxDbBlockReference> logo(stamp->entityIds()[0]);
    const KxDbObjectPointer<KxDbBlockTableRecord> inner(logo->blockTableRecord());
    return KxDbObjectPointer<KxDbCircle>(inner->entityIds()[0])->radius();
  };
  saveStamp(L"5");
  type({L"insert", L"C:\\stamp.dwg", L"0,0", L"insert", L"C:\\stamp.dwg", L"9,9"});
  const KxDbObjectId first = inserted();
  EXPECT_EQ(findBlock(*drawing.database, L"stamp"), first) << shown();
  saveStamp(L"7");
  // The new content takes the name stamp, while the first block lives on under another with its
  // radius of 5.
  type({L"erase all", L"", L"insert", L"C:\\stamp.dwg", L"0,0"});
  EXPECT_EQ(radius(inserted()), 7) << shown();
  EXPECT_EQ(findBlock(*drawing.database, L"stamp"), inserted());
  EXPECT_EQ(radius(first), 5) << "whose references may come back";
  // A logo that the drawing shows itself stays, also for what comes.
  type({L"insert", L"logo", L"0,0"});
  saveStamp(L"8");
  type({L"insert", L"C:\\stamp.dwg", L"0,0"});
  const KxDbObjectId mixed = inserted();
  // The file didn't change in between, so the same block must serve again, even with a logo that
  // may not be the file's.
  type({L"insert", L"C:\\stamp.dwg", L"0,0"});
  EXPECT_EQ(inserted(), mixed) << shown();

  // The attached drawing has the same name, but inserting must give a block of the drawing's own,
  // not the reference to the file.
  type({L"xattach", L"C:\\stamp.dwg", L"", L"0,0", L"erase all", L"", L"insert", L"C:\\stamp.dwg", L"0,0"});
  const KxDbObjectPointer<KxDbBlockTableRecord> block(inserted());
  EXPECT_FALSE(block->isFromExternalReference()) << shown();
}

// Each change of the file would leave one more unused block otherwise.
TEST_F(ChangedStamp, ReplacesWhatTheFileBroughtEarlier) {
  const auto change = [&](const wchar_t* radius) {
    saveStamp(radius);
    type({L"erase all", L"", L"insert", L"C:\\stamp.dwg", L"0,0"});
  };
  // Blocks that belong to a layout are left out, so the list holds only those that were made or
  // brought.
  const auto names = [&] {
    std::wstring all;
    const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.database->symbolTableId(KxDbBlockTable::desc()));
    for (const KxDbObjectId& id : blocks->recordIds())
      if (const KxDbObjectPointer<KxDbBlockTableRecord> block(id); block && block->getLayoutId().isNull())
        all += std::wstring(block->getName().view()) + L";";
    return all;
  };
  change(L"5");
  EXPECT_EQ(names(), L"stamp;logo;");
  change(L"6");
  const std::wstring withEarlier = names();
  EXPECT_NE(withEarlier.find(L"stamp (2)"), std::wstring::npos) << "OOPS may bring back what shows it";
  change(L"7");
  // The stamp of the third change takes the place of one that is no longer needed, so the list
  // must not grow. Comparing lengths leaves the order of the names open.
  EXPECT_EQ(names().size(), withEarlier.size()) << names();
  // These take back the insertion and the erasing. Drawing the stamp happened in another document
  // and isn't among the steps of this one.
  type({L"u", L"u"});
  EXPECT_EQ(names(), withEarlier);
}

}  // namespace
