/*
 * Checks which files a drawing reads, writes and reports once its attached drawings, linked tables
 * and linked objects are no longer where it was saved with them: copied, moved, deleted, late, or
 * shadowed by a file of the same name. The tests build a project with drawProject, shift its files
 * through host.machine and then type commands as a user would. The outcome is read back from the
 * files, from the transcript through shown(), and from the open database through prices() and the
 * external blocks. The transcript and the hasFailed flag carry over from one command to the next,
 * so tests reset them before a step whose messages must stand alone.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/references/shown_drawings.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/data_link.h"
#include "kxdb/external_references.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

namespace {

// Projects lie in folders of their own, each with a house that shows a part and a price.
class ProjectFolders : public CommandTest {
 protected:
  // With FILEDIA at 0 the file commands ask for a name at the prompt instead of in a dialog, so
  // the scripts can type their paths.
  ProjectFolders() { host.variables.set(L"FILEDIA", short{0}); }

  // Looks up the current document at every call and needs one to be open. Opening, closing or
  // making a drawing changes the answer, so the reference must not be kept across such commands.
  KxDbDatabase& open() { return *host.documents.current()->database; }
  std::string read(const std::wstring& file) {
    std::string contents;
    host.machine.files.read(file, contents);
    return contents;
  }
  // Replaces the whole file. A failure marks the test as failed but lets it go on.
  void write(const std::wstring& file, const std::string& contents) {
    EXPECT_EQ(host.machine.files.replace(file, contents), FileStatus::Ok);
  }
  void openDrawing(const std::wstring& file) { type({L"open", file.c_str()}); }

  // Leaves house.dwg open and current; a test that wants it closed has to type that itself. The
  // price is the whole text of the list, one value without a heading, and ends up in cell A2.
  void drawProject(const std::wstring& folder, const char* price) {
    host.machine.files.makeFolder(folder + L"\\refs");
    write(folder + L"\\prices.csv", price);
    const std::wstring part = folder + L"\\refs\\part.dwg", csv = folder + L"\\prices.csv",
                       house = folder + L"\\house.dwg";
    // The part is saved first because the house attaches it from disk. Its circle has radius 1
    // around 0,0 and is attached at 0,0, so it runs through 1,0, the point that later tests pick
    // to edit or list the part. The table stands at 10,10.
    type({L"new", L"circle 0,0 1", L"saveas", part.c_str(), L"close", L"new", L"xattach", part.c_str(),
          L"0,0", L"table 10,10 2 2", L"table link", L"last", L"A2:A2", L"Prices", csv.c_str(),
          L"datalinkupdate u", L"last", L"saveas", house.c_str()});
    // This leaves the helper alone, not the test that called it, which goes on with whatever is
    // open.
    ASSERT_EQ(open().getFilename(), house.c_str()) << shown();
  }
  // Takes the three files that drawProject makes and nothing else, so notes and namesakes are up
  // to the test. The house is copied byte for byte: what it recorded about its files still dates
  // from the old folder.
  void copyFolder(const std::wstring& from, const std::wstring& to) {
    host.machine.files.makeFolder(to + L"\\refs");
    for (const std::wstring file : {L"\\house.dwg", L"\\prices.csv", L"\\refs\\part.dwg"})
      write(to + file, read(from + file));
  }
  // What the tables of the present space show in their second rows.
  std::wstring prices() {
    std::wstring all;
    const KxDbObjectPointer<KxDbBlockTableRecord> space(open().currentSpaceId());
    // Row 1, column 0 is cell A2. Every table adds its text and a space in the order of the
    // entities, so one table gives "2 " and three give "1 2 2 ". Tables inside blocks are not
    // entities of the space and don't count.
    for (const KxDbObjectId& id : space->entityIds())
      if (const KxDbObjectPointer<KxDbTable> table(id); table)
        all += std::wstring(table->textString(1, 0).view()) + L" ";
    return all;
  }
};

TEST_F(ProjectFolders, ThatAreCopiedLeaveTheFilesOfTheOldOne) {
  drawProject(L"C:\\old", "1");
  type({L"close"});
  copyFolder(L"C:\\old", L"C:\\jobs\\new");
  // The old folder stays in place throughout, so the copy has to prefer its own files although the
  // old ones could still be found.
  const std::string part = read(L"C:\\old\\refs\\part.dwg");

  openDrawing(L"C:\\jobs\\new\\house.dwg");
  // Writes back along both routes: the edited part goes to its file on refclose, and the 7 typed
  // into A2 goes to the list with the data link. Both have to land in the copied folder.
  type({L"-refedit 1,0", L"ok", L"", L"", L"circle 5,0 1", L"refclose", L"save", L"!click ok", L"table write",
        L"last", L"A2", L"7", L"datalinkupdate w", L"last"});
  EXPECT_EQ(read(L"C:\\old\\refs\\part.dwg"), part);
  EXPECT_NE(read(L"C:\\jobs\\new\\refs\\part.dwg"), part) << shown();
  EXPECT_EQ(read(L"C:\\old\\prices.csv"), "1");
  EXPECT_EQ(read(L"C:\\jobs\\new\\prices.csv"), "7") << shown();

  // The house alone goes elsewhere, and its files are still those.
  host.machine.files.makeFolder(L"C:\\sent");
  // A decoy. If the house took the list beside it, the last check would show 9 instead of 7.
  write(L"C:\\sent\\prices.csv", "9");
  // Closing without saving drops the update made after saveas, so the next opening starts from
  // what saveas wrote.
  type({L"saveas", L"C:\\sent\\house.dwg", L"u", L"datalinkupdate u", L"last", L"close", L"no"});
  openDrawing(L"C:\\sent\\house.dwg");
  type({L"datalinkupdate u", L"last"});
  EXPECT_EQ(prices(), L"7 ");
  const KxDbObjectPointer<KxDbBlockTableRecord> shownPart(externalBlocks(open()).front());
  EXPECT_EQ(fileShownBy(*shownPart), L"C:\\jobs\\new\\refs\\part.dwg");
}

TEST_F(ProjectFolders, ThatAreCopiedTakeTheirLinkedObjectsAlong) {
  host.machine.files.makeFolder(L"C:\\old\\refs");
  write(L"C:\\old\\refs\\notes.txt", "old");
  write(L"C:\\far.txt", "far");
  // One object lies inside the project folder and one outside. The first should follow the copy,
  // the second should keep its path.
  for (const wchar_t* file : {L"!set 104 C:\\old\\refs\\notes.txt", L"!set 104 C:\\far.txt"})
    type({L"insertobj", L"!click 102", file, L"!click 105", L"!click ok"});
  type({L"saveas", L"C:\\old\\house.dwg", L"close"});
  host.machine.files.makeFolder(L"C:\\new\\refs");
  write(L"C:\\new\\house.dwg", read(L"C:\\old\\house.dwg"));
  write(L"C:\\new\\refs\\notes.txt", "new");
  openDrawing(L"C:\\new\\house.dwg");
  // Without this, messages from opening could satisfy the searches that are meant for the listing.
  host.machine.transcript.clear();
  type({L"list all", L""});
  EXPECT_NE(shown().find(L"Linked to: C:\\new\\refs\\notes.txt"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L"Linked to: C:\\far.txt"), std::wstring::npos) << shown();
  // Finding the files in the new folder is no change by the user, so closing must not ask to save.
  EXPECT_FALSE(host.documents.current()->isModified());
}

TEST_F(ProjectFolders, ThatAreCopiedWaitForFilesThatComeLater) {
  drawProject(L"C:\\old", "1");
  write(L"C:\\old\\notes.txt", "old");
  type({L"insertobj", L"!click 102", L"!set 104 C:\\old\\notes.txt", L"!click 105", L"!click ok", L"qsave",
        L"close"});
  host.machine.files.makeFolder(L"C:\\new\\refs");
  write(L"C:\\new\\house.dwg", read(L"C:\\old\\house.dwg"));
  const std::string part = read(L"C:\\old\\refs\\part.dwg");
  // The first night ends with a save while the old files stand in. The second expects the very
  // same messages, which shows that the save didn't make the old paths the drawing's own.
  for (int night = 0; night < 2; ++night) {
    host.machine.transcript.clear();
    // The flag is still set from the first night; only a fresh start shows that this opening
    // raises it.
    host.machine.user.hasFailed = false;
    openDrawing(L"C:\\new\\house.dwg");
    for (const wchar_t* missing : {L"refs\\part.dwg", L"prices.csv", L"notes.txt"})
      EXPECT_NE(shown().find(text::format(L"C:\\new\\%s isn't there. C:\\old\\%s is used in its place",
                                          missing, missing)),
                std::wstring::npos)
          << shown();
    EXPECT_TRUE(host.machine.user.hasFailed);
    type({L"list 1,0", L""});
    EXPECT_NE(
        shown().find(L"file: C:\\new\\refs\\part.dwg, which isn't there, shown from C:\\old\\refs\\part.dwg"),
        std::wstring::npos)
        << shown();
    type({L"-refedit 1,0", L"ok", L"", L""});
    EXPECT_NE(shown().find(L"only stands in for it"), std::wstring::npos) << shown();
    type({L"table write", L"all", L"A2", L"7", L"datalinkupdate w", L"k", L"circle 50,0 1", L"qsave",
          L"close"});
  }
  EXPECT_EQ(read(L"C:\\old\\prices.csv"), "1");

  // The new part starts as an exact copy of the old one, so a difference at the end can only come
  // from the edit below. The list and the notes differ from the old ones to show which are read.
  write(L"C:\\new\\refs\\part.dwg", part);
  write(L"C:\\new\\prices.csv", "2");
  write(L"C:\\new\\notes.txt", "new");
  host.machine.transcript.clear();
  openDrawing(L"C:\\new\\house.dwg");
  EXPECT_EQ(shown().find(L"in its place"), std::wstring::npos) << shown();
  // The same edit that was turned down before now has to go through, into the new part and not the
  // old one.
  type({L"list all", L"", L"datalinkupdate u", L"k", L"-refedit 1,0", L"ok", L"", L"", L"circle 5,0 1",
        L"refclose", L"save", L"!click ok"});
  EXPECT_NE(shown().find(L"Linked to: C:\\new\\notes.txt"), std::wstring::npos) << shown();
  EXPECT_EQ(prices(), L"2 ");
  EXPECT_EQ(read(L"C:\\old\\refs\\part.dwg"), part);
  EXPECT_NE(read(L"C:\\new\\refs\\part.dwg"), part) << shown();
}

// It stands where it always stood, outside of what was copied.
TEST_F(ProjectFolders, ThatAreCopiedGoOnWithTheListOfTheOffice) {
  for (const std::wstring folder : {L"C:\\office", L"C:\\jobs\\old", L"C:\\jobs\\new", L"C:\\else"})
    host.machine.files.makeFolder(folder);
  write(L"C:\\office\\prices.csv", "1");
  type({L"table 10,10 2 2", L"table link", L"last", L"A2:A2", L"Prices", L"C:\\office\\prices.csv", L"saveas",
        L"C:\\jobs\\old\\house.dwg", L"close"});
  // One folder is a neighbour of the original and the other lies at a different depth, so a path
  // counted from the drawing's own folder would lead to the office from the first but not from the
  // second.
  for (const std::wstring folder : {L"C:\\jobs\\new", L"C:\\else"}) {
    write(folder + L"\\house.dwg", read(L"C:\\jobs\\old\\house.dwg"));
    // Puts the 1 back, so that the second round can't pass on the 7 that the first one wrote.
    write(L"C:\\office\\prices.csv", "1");
    openDrawing(folder + L"\\house.dwg");
    type({L"table write", L"last", L"A2", L"7", L"datalinkupdate w", L"last"});
    EXPECT_EQ(shown().find(L"isn't there"), std::wstring::npos) << shown();
    EXPECT_EQ(read(L"C:\\office\\prices.csv"), "7") << shown();
  }
}

TEST_F(ProjectFolders, SayWhichListsAndLinkedObjectsAreGone) {
  drawProject(L"C:\\old", "1");
  write(L"C:\\old\\notes.txt", "old");
  type({L"insertobj", L"!click 102", L"!set 104 C:\\old\\notes.txt", L"!click 105", L"!click ok", L"qsave",
        L"close"});
  // One file is taken away at a time while the other stays, so each message is tied to its own
  // file.
  for (const std::wstring file : {L"C:\\old\\prices.csv", L"C:\\old\\notes.txt"}) {
    const std::string contents = read(file);
    for (const bool isThere : {false, true}) {
      // The cast gives both branches the type void, as write returns nothing. The first pass
      // removes the file and the second restores it from the contents read above, which leaves the
      // project whole for the next file.
      isThere ? write(file, contents) : static_cast<void>(host.machine.files.remove(file));
      host.machine.transcript.clear();
      host.machine.user.hasFailed = false;
      openDrawing(L"C:\\old\\house.dwg");
      // True on both sides when the file is there and nothing is said, false on both when it is
      // gone and reported.
      EXPECT_EQ(shown().find(file + L" isn't there. What shows it stays as it was.") == std::wstring::npos,
                isThere)
          << shown();
      EXPECT_EQ(host.machine.user.hasFailed, !isThere);
      type({L"close", L"no"});
    }
  }
}

// Wherever that one stands.
TEST_F(ProjectFolders, WaitForTheSameFilesWhenTheyArePastedIntoAnotherDrawing) {
  drawProject(L"C:\\old", "1");
  type({L"close"});
  for (const std::wstring folder : {L"C:\\new\\refs", L"C:\\else\\refs"})
    host.machine.files.makeFolder(folder);
  write(L"C:\\new\\house.dwg", read(L"C:\\old\\house.dwg"));
  openDrawing(L"C:\\new\\house.dwg");
  // The house is copied while its files are missing and the old ones stand in. What is pasted
  // keeps waiting for the files in C:\new, the folder of the drawing it came from, not for files
  // beside the copy in C:\else.
  type({L"copyclip all", L"", L"new", L"pasteclip", L"0,0", L"saveas", L"C:\\else\\copy.dwg", L"close"});
  host.machine.transcript.clear();
  openDrawing(L"C:\\else\\copy.dwg");
  for (const wchar_t* missing : {L"refs\\part.dwg", L"prices.csv"})
    EXPECT_NE(shown().find(text::format(L"C:\\new\\%s isn't there. C:\\old\\%s is used in its place", missing,
                                        missing)),
              std::wstring::npos)
        << shown();
  type({L"close", L"no"});
  write(L"C:\\new\\refs\\part.dwg", read(L"C:\\old\\refs\\part.dwg"));
  write(L"C:\\new\\prices.csv", "2");
  openDrawing(L"C:\\else\\copy.dwg");
  type({L"datalinkupdate u", L"k"});
  EXPECT_EQ(prices(), L"2 ") << shown();
  EXPECT_EQ(fileShownBy(*KxDbObjectPointer<KxDbBlockTableRecord>(externalBlocks(open()).front())),
            L"C:\\new\\refs\\part.dwg");
}

TEST_F(ProjectFolders, ThatADrawingHasLeftAloneAreMissedUntilItsUserChoosesTheirFiles) {
  drawProject(L"C:\\old", "1");
  type({L"close"});
  host.machine.files.makeFolder(L"C:\\sent");
  write(L"C:\\sent\\house.dwg", read(L"C:\\old\\house.dwg"));
  openDrawing(L"C:\\sent\\house.dwg");
  // Asks for the open drawing anew at each call, since the test closes and reopens it between
  // counts.
  const auto count = [&] {
    return KxDbObjectPointer<KxDbBlockTableRecord>(open().modelSpaceId())->entityIds().length();
  };
  const int before = count();
  EXPECT_NE(shown().find(L"part.dwg isn't there"), std::wstring::npos) << shown();
  // No insertion point is typed. Attaching the file that stands in settles the reference already
  // there, so the count stays the same after reopening and the message is gone.
  type({L"xattach", L"C:\\old\\refs\\part.dwg", L"qsave", L"close"});
  host.machine.transcript.clear();
  openDrawing(L"C:\\sent\\house.dwg");
  EXPECT_EQ(shown().find(L"part.dwg isn't there"), std::wstring::npos) << shown();
  EXPECT_EQ(count(), before);
  // With the choice made, the same command inserts as usual and takes a point, which adds one
  // entity.
  type({L"xattach", L"C:\\old\\refs\\part.dwg", L"5,5"});
  EXPECT_EQ(count(), before + 1) << shown();
}

TEST_F(ProjectFolders, ThatAreCopiedDontTakeANamesakeForWhatIsMissing) {
  drawProject(L"C:\\old", "1");
  type({L"close"});
  // Puts a file of the same name beside the house and removes the real part, so the house falls
  // back on the namesake.
  write(L"C:\\old\\part.dwg", read(L"C:\\old\\refs\\part.dwg"));
  host.machine.files.remove(L"C:\\old\\refs\\part.dwg");
  openDrawing(L"C:\\old\\house.dwg");
  EXPECT_NE(shown().find(L"C:\\old\\part.dwg is used in its place"), std::wstring::npos) << shown();
  // Saving with the namesake shown must not turn it into the part that the house asks for.
  type({L"circle 50,0 1", L"qsave", L"close"});
  host.machine.files.makeFolder(L"C:\\new");
  // The copy has a namesake of its own but no refs folder. The message must still name
  // refs\part.dwg as missing.
  for (const std::wstring file : {L"\\house.dwg", L"\\prices.csv", L"\\part.dwg"})
    write(L"C:\\new" + file, read(L"C:\\old" + file));
  openDrawing(L"C:\\new\\house.dwg");
  EXPECT_NE(shown().find(L"C:\\new\\refs\\part.dwg isn't there"), std::wstring::npos) << shown();
}

TEST_F(ProjectFolders, CanBeMovedWhileTheirDrawingsAreOpen) {
  drawProject(L"C:\\old", "1");
  copyFolder(L"C:\\old", L"C:\\new");
  // Files go before the folders that hold them; the empty name at the end stands for the project
  // folder itself.
  for (const std::wstring file : {L"\\house.dwg", L"\\prices.csv", L"\\refs\\part.dwg", L"\\refs", L""})
    host.machine.files.remove(L"C:\\old" + file);
  // The open house still belongs to the deleted folder. The yes answers for the copy that is
  // already there.
  type({L"saveas", L"C:\\new\\house.dwg", L"yes"});
  write(L"C:\\new\\prices.csv", "2");
  // The same must hold right after the move and after reopening. The update is thrown away on
  // closing, so the second round has to read the list again.
  for (const bool isReopened : {false, true}) {
    if (isReopened) {
      type({L"close", L"no"});
      openDrawing(L"C:\\new\\house.dwg");
    }
    type({L"datalinkupdate u", L"k"});
    EXPECT_EQ(prices(), L"2 ") << shown();
    EXPECT_TRUE(missingFilesOf(externalBlocks(open()).front()).isEmpty()) << shown();
  }
}

TEST_F(ProjectFolders, CanBeMovedWhileADrawingIsOpenThatMissesAFile) {
  drawProject(L"C:\\old", "1");
  copyFolder(L"C:\\old", L"C:\\new");
  const std::string part = read(L"C:\\new\\refs\\part.dwg");
  for (const std::wstring file : {L"\\house.dwg", L"\\prices.csv", L"\\refs\\part.dwg", L"\\refs", L""})
    host.machine.files.remove(L"C:\\old" + file);
  // When the house is saved, neither folder has the part. It is put back only after closing, and
  // the house must then find it in the new folder.
  host.machine.files.remove(L"C:\\new\\refs\\part.dwg");
  type({L"saveas", L"C:\\new\\house.dwg", L"yes", L"close"});
  write(L"C:\\new\\refs\\part.dwg", part);
  openDrawing(L"C:\\new\\house.dwg");
  EXPECT_TRUE(missingFilesOf(externalBlocks(open()).front()).isEmpty()) << shown();
}

TEST_F(ProjectFolders, KeepTheirLinksApartWhenTablesAreCopied) {
  drawProject(L"C:\\one", "1");
  drawProject(L"C:\\two", "2");
  // Copies the table of the second project, the drawing made last, before closing it.
  type({L"copyclip last", L"", L"close", L"no"});
  openDrawing(L"C:\\one\\house.dwg");
  // The second house comes in once as a block and its table twice from the clipboard. The block's
  // table isn't counted, so prices() sees the first project's 1 and two pasted 2s.
  type({L"insert", L"C:\\two\\house.dwg", L"0,50", L"pasteclip", L"50,50", L"pasteclip", L"90,90",
        L"datalinkupdate u", L"k"});
  EXPECT_EQ(prices(), L"1 2 2 ") << shown();
  type({L"table write", L"last", L"A2", L"5", L"datalinkupdate w", L"last"});
  EXPECT_EQ(read(L"C:\\one\\prices.csv"), "1");
  EXPECT_EQ(read(L"C:\\two\\prices.csv"), "5") << shown();
  host.machine.transcript.clear();
  type({L"datalink"});
  // Both links are called Prices, so the newcomer is renamed. Ending the search text with the
  // prompt proves that the insertion and both pastes share one link instead of adding a third.
  EXPECT_NE(shown().find(L"Prices: C:\\one\\prices.csv\nPrices (2): C:\\two\\prices.csv\nCommand"),
            std::wstring::npos)
      << shown();
}

TEST_F(ProjectFolders, KeepTheirLinksWhenOneIsEditedInAnother) {
  drawProject(L"C:\\two", "2");
  type({L"close"});
  drawProject(L"C:\\one", "1");
  // The house is attached at 100,0 and its table starts at 10,10, hence the pick at 110,10. The
  // host has a link called Prices too, and the edited house must come back with neither that
  // link's file nor a numbered name.
  type({L"xattach", L"C:\\two\\house.dwg", L"100,0", L"-refedit 110,10", L"ok", L"", L"", L"datalinkupdate u",
        L"k", L"refclose", L"save", L"!click ok", L"close", L"no"});
  openDrawing(L"C:\\two\\house.dwg");
  type({L"datalinkupdate u", L"k"});
  EXPECT_EQ(prices(), L"2 ") << shown();
  host.machine.transcript.clear();
  type({L"datalink"});
  EXPECT_EQ(shown().find(L"(2)"), std::wstring::npos) << shown();
}

TEST_F(ProjectFolders, CanShowDrawingsOfOneNameTogether) {
  drawProject(L"C:\\one", "1");
  drawProject(L"C:\\two", "2");
  // The second path differs from the first in case alone. The copied insertion is the second one,
  // yet its file is reported below in the first spelling, so both share one definition.
  type({L"xattach", L"C:\\one\\refs\\part.dwg", L"20,0", L"xattach", L"C:\\ONE\\refs\\part.dwg", L"30,0",
        L"copyclip last", L"", L"new", L"xattach", L"C:\\two\\refs\\part.dwg", L"0,0", L"pasteclip", L"9,9"});
  std::vector<std::wstring> files;
  for (const KxDbObjectId& id : externalBlocks(open()))
    files.push_back(fileShownBy(*KxDbObjectPointer<KxDbBlockTableRecord>(id)));
  EXPECT_EQ(files, (std::vector<std::wstring>{L"C:\\two\\refs\\part.dwg", L"C:\\one\\refs\\part.dwg"}))
      << shown();
}

// Found by its bare name, it may be anybody's.
TEST_F(ProjectFolders, DontWriteIntoANamesakeOfAFileThatIsGone) {
  drawProject(L"C:\\one", "1");
  host.machine.files.remove(L"C:\\one\\prices.csv");
  host.machine.files.makeFolder(L"C:\\else");
  write(L"C:\\else\\prices.csv", "3");
  // The update meets a list with the right name in the wrong folder. Writing the 4 there must be
  // refused, so that file keeps its 3.
  type({L"saveas", L"C:\\else\\house.dwg", L"datalinkupdate u", L"last", L"table write", L"last", L"A2", L"4",
        L"datalinkupdate w", L"last"});
  EXPECT_EQ(read(L"C:\\else\\prices.csv"), "3");
  EXPECT_NE(shown().find(L"only has the same name"), std::wstring::npos) << shown();
  // Reading again must not replace the unwritten 4 with the namesake's 3.
  type({L"datalinkupdate u", L"last"});
  EXPECT_EQ(prices(), L"4 ") << "it stays until it can be written";
}

TEST_F(ProjectFolders, SayWhenANamesakeIsShownAndKeepItAsItIs) {
  drawProject(L"C:\\old", "1");
  // The namesake has a circle of radius 5 and the real part one of radius 1, so a pick at 5,0 hits
  // the namesake. The gate attaches the part and the floor attaches the gate, which makes the part
  // nested one level deeper there.
  type({L"close",  L"new",          L"circle 0,0 5",
        L"saveas", L"C:\\part.dwg", L"close",
        L"new",    L"xattach",      L"C:\\old\\refs\\part.dwg",
        L"0,0",    L"saveas",       L"C:\\gate.dwg",
        L"new",    L"xattach",      L"C:\\gate.dwg",
        L"0,0",    L"saveas",       L"C:\\floor.dwg",
        L"close",  L"close"});
  const std::string part = read(L"C:\\old\\refs\\part.dwg"), namesake = read(L"C:\\part.dwg");
  host.machine.files.remove(L"C:\\old\\refs\\part.dwg");
  for (const wchar_t* file : {L"C:\\gate.dwg", L"C:\\floor.dwg"}) {
    host.machine.transcript.clear();
    host.machine.user.hasFailed = false;
    openDrawing(file);
    EXPECT_NE(shown().find(L"C:\\old\\refs\\part.dwg isn't there. C:\\part.dwg is used in its place"),
              std::wstring::npos)
        << shown();
    EXPECT_TRUE(host.machine.user.hasFailed);
    // Tries both ways to the file, editing in place and opening it from the reference, followed by
    // a change and a save. Neither may alter the namesake.
    type({L"-refedit 5,0", L"ok", L"", L"", L"xopen 5,0", L"circle 0,0 9", L"qsave", L"close", L"no"});
    EXPECT_EQ(read(L"C:\\part.dwg"), namesake) << shown();
    type({L"close", L"no"});
  }
  openDrawing(L"C:\\gate.dwg");
  // Saved while the namesake is shown; once the real part is back, the gate must return to it.
  type({L"qsave", L"close"});
  write(L"C:\\old\\refs\\part.dwg", part);
  openDrawing(L"C:\\gate.dwg");
  EXPECT_EQ(fileShownBy(*KxDbObjectPointer<KxDbBlockTableRecord>(externalBlocks(open()).front())),
            L"C:\\old\\refs\\part.dwg");
}

// What the other file holds has nothing to do with the geometry that a dimension follows.
TEST_F(ProjectFolders, KeepTheirDimensionsWhileAnotherFileStandsInForTheMeasuredOne) {
  for (const std::wstring folder : {L"C:\\old", L"C:\\new"}) host.machine.files.makeFolder(folder);
  // The first dimension measures the line in the attached joint, 60 units from 0,0 to 60,0.
  type({L"new", L"line 0,0 60,0", L"", L"saveas", L"C:\\old\\joint.dwg", L"close", L"new", L"xattach",
        L"C:\\old\\joint.dwg", L"0,0", L"dimlinear 0,0 60,0 0,-20", L"saveas", L"C:\\old\\house.dwg",
        L"close"});
  write(L"C:\\new\\house.dwg", read(L"C:\\old\\house.dwg"));
  // Kept before the old joint is redrawn, so that the new folder can later get the geometry that
  // was measured.
  const std::string joint = read(L"C:\\old\\joint.dwg");
  openDrawing(L"C:\\old\\joint.dwg");
  type({L"erase all", L"", L"line 5,5 95,5", L"", L"qsave", L"close"});

  openDrawing(L"C:\\new\\house.dwg");
  type({L"dimlinear 5,5 95,5 0,-40", L"qsave", L"close"});
  EXPECT_NE(shown().find(L"The dimension follows nothing with points 1 2."), std::wstring::npos) << shown();
  write(L"C:\\new\\joint.dwg", joint);
  openDrawing(L"C:\\new\\joint.dwg");
  // Doubles the original line. The first dimension still follows it and shows 60 times 2, or
  // 120.00, while the second stays at 90.00.
  type({L"scale all", L"", L"0,0 2", L"qsave", L"close"});
  openDrawing(L"C:\\new\\house.dwg");
  host.machine.transcript.clear();
  type({L"list all", L""});
  EXPECT_NE(shown().find(L"measured value 120.00"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L"measured value 90.00"), std::wstring::npos) << shown();
}

TEST_F(ProjectFolders, NeverTakeADrawingForTheNamesakeThatItMisses) {
  drawProject(L"C:\\old", "1");
  // This drawing has the same file name as the part it attaches. With the part gone, a search by
  // bare name would find the drawing itself and make it contain itself, so the part has to be
  // reported as unreadable.
  type({L"new", L"xattach", L"C:\\old\\refs\\part.dwg", L"0,0", L"saveas", L"C:\\part.dwg", L"close"});
  host.machine.files.remove(L"C:\\old\\refs\\part.dwg");
  openDrawing(L"C:\\part.dwg");
  EXPECT_NE(shown().find(L"part needs a drawing that can't be read: C:\\old\\refs\\part.dwg"),
            std::wstring::npos)
      << shown();
}

// It was looked at, or kept, where none of its files are.
TEST_F(ProjectFolders, TakeADrawingBackThatWasOpenedElsewhere) {
  host.machine.files.makeFolder(L"C:\\old\\house");
  drawProject(L"C:\\old", "1");
  // The house is saved one folder below the others, so its part and list lie a level up from it.
  type({L"saveas", L"C:\\old\\house\\house.dwg", L"close"});
  host.machine.files.makeFolder(L"C:\\sent");
  write(L"C:\\sent\\house.dwg", read(L"C:\\old\\house\\house.dwg"));
  copyFolder(L"C:\\old", L"C:\\new");
  host.machine.files.makeFolder(L"C:\\new\\house");
  for (const std::wstring file : {L"\\house\\house.dwg", L"\\house.dwg", L"\\prices.csv", L"\\refs\\part.dwg",
                                  L"\\refs", L"\\house", L""})
    host.machine.files.remove(L"C:\\old" + file);
  // Nothing the house needs can be found from here. Saving it into the new project must still keep
  // how its files lay around it in the old one.
  openDrawing(L"C:\\sent\\house.dwg");
  type({L"saveas", L"C:\\new\\house\\house.dwg", L"close"});
  // Differs from the copied 1, so a table that merely kept its old value would fail the check.
  write(L"C:\\new\\prices.csv", "2");
  host.machine.transcript.clear();
  openDrawing(L"C:\\new\\house\\house.dwg");
  EXPECT_EQ(shown().find(L"part.dwg"), std::wstring::npos) << shown();
  type({L"datalinkupdate u", L"k"});
  EXPECT_EQ(prices(), L"2 ") << shown();
}

TEST_F(ProjectFolders, AreKnownToADrawingThatWasCutOff) {
  drawProject(L"C:\\old", "1");
  type({L"close"});
  copyFolder(L"C:\\old", L"C:\\new");
  constexpr std::size_t kCut = 60;
  std::string text = read(L"C:\\new\\house.dwg");
  // Takes the last 60 bytes off, so the folder must be found without the end of the file. The text
  // has to be longer than that, or the unsigned subtraction would wrap round. The old part still
  // exists and would be the wrong answer.
  text.resize(text.size() - kCut);
  write(L"C:\\new\\house.dwg", text);
  type({L"recover", L"C:\\new\\house.dwg"});
  EXPECT_EQ(fileShownBy(*KxDbObjectPointer<KxDbBlockTableRecord>(externalBlocks(open()).front())),
            L"C:\\new\\refs\\part.dwg");
}

TEST_F(ProjectFolders, MayHaveDotsAndExclamationMarksInTheirNames) {
  drawProject(L"C:\\old", "1");
  type({L"close"});
  // The dots, the space and the exclamation mark must pass as plain parts of the path, both when
  // typed and when the house looks for its files.
  copyFolder(L"C:\\old", L"C:\\12.3. new!");
  write(L"C:\\12.3. new!\\prices.csv", "2");
  openDrawing(L"C:\\12.3. new!\\house.dwg");
  type({L"datalinkupdate u", L"k"});
  EXPECT_EQ(prices(), L"2 ") << shown();
}

TEST_F(ProjectFolders, ShowTheNewNumbersOfTheirSheetsInsideOthers) {
  // Rewrites the whole sheet set with a new number for the one sheet, whose drawing is the gate.
  const auto writeNumber = [&](const char* number) {
    write(L"C:\\set.dst", std::string(R"({"Id": "s", "Name": "S", "Sheets": [{"Id": "a", "Number": ")") +
                              number +
                              R"(", "Title": "Gate", "Drawing": "gate.dwg", "Layout": "Layout1"}]})");
  };
  // Opens the reference dialog at 5,0, on the gate's circle of radius 5, and closes it again.
  // Clearing first keeps numbers from earlier looks out of the result.
  const auto look = [&] {
    host.machine.transcript.clear();
    type({L"refedit 5,0", L"!close"});
    return shown();
  };
  writeNumber("A-01");
  type({L"circle 0,0 5", L"saveas", L"C:\\gate.dwg", L"field", L"图纸集", L"ok", L"0,0", L"qsave", L"new",
        L"xattach", L"C:\\gate.dwg", L"0,0", L"saveas", L"C:\\floor.dwg", L"close"});
  // The gate was saved with A-01 and isn't opened again, so B-07 has to come from the sheet set
  // while the floor is loaded.
  writeNumber("B-07");
  openDrawing(L"C:\\floor.dwg");
  EXPECT_NE(look().find(L"B-07"), std::wstring::npos) << shown();
  writeNumber("C-09");
  // The floor stays open this time, so a regen alone has to bring the number up to date inside the
  // attached gate.
  type({L"regen"});
  EXPECT_NE(look().find(L"C-09"), std::wstring::npos) << shown();
}

}  // namespace
