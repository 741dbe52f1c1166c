/*
 * Brings other files into a session, by DXFIN from an exchange file and by XOPEN from an external
 * reference. The fixture's constructor writes the files first and then starts a new drawing, so
 * the tests look at the current document and not at the fixture's drawing. Circle centres show
 * what was imported, while document names show what was opened.
 */
#include "host/kxcore/choice.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "host/view/picking.h"
#include "kxcore/coordinates.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"

namespace {

// A drawing in a file, with a circle at 1,2 and a coordinate system of its own.
class Import : public CommandTest {
 protected:
  Import() {
    type({L"circle 1,2 3", L"save", L"part", L"", L"dxfout", L"", L"new"});
    host.machine.transcript.clear();
  }

  std::vector<KxGePoint3d> centers() {
    const KxDbDatabase& current = *host.documents.current()->database;
    std::vector<KxGePoint3d> found;
    const KxDbObjectPointer<KxDbBlockTableRecord> space(current.modelSpaceId());
    // Opening an entity that is no circle gives an empty pointer, so other kinds are passed over.
    for (const KxDbObjectId id : space->entityIds())
      if (const KxDbObjectPointer<KxDbCircle> circle(id); circle) found.push_back(circle->center());
    return found;
  }
  bool says(std::wstring_view text) {
    const bool found = shown().find(text) != std::wstring::npos;
    host.machine.transcript.clear();
    return found;
  }
};

TEST_F(Import, OpensAnExchangeFileAsANewDrawing) {
  type({L"dxfin", L"part", L""});
  EXPECT_EQ(host.documents.current()->database->getFilename(), L"");
  EXPECT_EQ(centers(), (std::vector<KxGePoint3d>{{1, 2, 0}}));
}

TEST_F(Import, InsertsAnExchangeFileForAProgram) {
  // Moves the origin of the file's coordinate system by 10 and turns its axes by 90 degrees. The
  // centre must still arrive as 1,2, so this system has no effect on the inserted entities.
  drawing.database->setUcsorg({10, 0, 0});
  drawing.database->setUcsxdir(KxGeVector3d::kYAxis);
  drawing.database->setUcsydir(-KxGeVector3d::kXAxis);
  ASSERT_EQ(drawing.database->saveAs(L"C:\\my part.dxf"), Kstx::eOk);
  host.commandLine.startedBy = StartedBy::Lisp;
  // The empty name is refused and asked for again. The second is accepted with its quotes, and its
  // .dwg leads to the .dxf file that was saved above.
  type({L"dxfin", L"", L"\"C:\\my part.dwg\""});
  EXPECT_TRUE(says(L"Name cannot be null\n"));
  EXPECT_EQ(centers(), (std::vector<KxGePoint3d>{{1, 2, 0}}));
  type({L"dxfin", L"~", L"dxfin", L"!esc"});
  for (const wchar_t* missing : {L"..", L"\".\"", L"none"}) {
    type({L"dxfin", missing, L""});
    EXPECT_TRUE(says(L"Cannot find the specified drawing file.")) << missing;
  }
  // One name has a character that Windows doesn't allow in file names, the other is too long for a
  // path.
  for (const std::wstring& invalid : {std::wstring(L"a|b"), std::wstring(260, L'x')}) {
    type({L"dxfin", invalid.c_str(), L""});
    EXPECT_TRUE(says(L"Invalid file name.")) << invalid;
  }
  // Still the one circle, so none of the failed or cancelled attempts has inserted anything.
  EXPECT_EQ(centers().size(), 1u);
}

TEST_F(Import, OpensTheDrawingOfAnExternalReference) {
  // The circle of part, at 1,2 with radius 3, is shown 10 to the right, so 11,5 is its topmost
  // point. The picks before it hit nothing and then the line, and XOPEN goes on asking after both.
  type({L"saveas", L"house", L"", L"xattach", L"part", L"", L"10,0", L"insert", L"part.dwg", L"!esc",
        L"line 0,0 1,0", L"", L"xopen", L"50,50", L"0.5,0", L"11,5"});
  EXPECT_TRUE(says(L"\nNo Xref selected\n"));
  EXPECT_EQ(host.documents.current()->name, L"C:\\part.dwg");

  host.documents.activate(host.documents.findFile(L"C:\\house.dwg"));
  // With the reference chosen beforehand, XOPEN needs no pick.
  host.selection.choice().set({entityAt(*host.documents.current()->database, {11, 5, 0})});
  type({L"xopen"});
  EXPECT_EQ(host.documents.current()->name, L"C:\\part.dwg");
  host.documents.activate(host.documents.findFile(L"C:\\house.dwg"));
  // The choice is emptied so that the command has to ask again. Started from Lisp, it must leave
  // house current even after the pick at 11,5.
  host.selection.choice().clear();
  host.commandLine.startedBy = StartedBy::Lisp;
  type({L"xopen", L"11,5", L"xopen", L""});
  EXPECT_EQ(host.documents.current()->name, L"C:\\house.dwg");
}

TEST_F(Import, NamesTheFileOfAReferenceThatIsMissing) {
  type({L"xattach", L"part", L"", L"10,0", L"saveas", L"house", L"", L"closeall"});
  // Removed while no drawing is open, so that house is read with its reference already missing.
  host.machine.files.remove(L"C:\\part.dwg");
  type({L"open", L"house", L""});
  {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(host.documents.current()->database->modelSpaceId());
    // The reference is the only entity in house, so it is chosen by its id instead of by a pick.
    host.selection.choice().set({space->entityIds()[0]});
  }
  type({L"xopen"});
  EXPECT_TRUE(says(L"C:\\part.dwg can't be opened. There is no such file."));
}

}  // namespace
