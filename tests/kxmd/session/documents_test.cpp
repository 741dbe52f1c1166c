/*
 * Plays whole sessions of typed commands that create, open, save and close drawings, then checks
 * the open documents, the files on the machine and the messages. File names go through dialogs
 * while FILEDIA is 1, where a further empty entry confirms the name, and through the command line
 * while it is 0. Much depends on order, since later input in a test relies on the files, changes
 * and current document left by earlier input. The fixture's drawing is the first document, which
 * need not be the current one.
 */
#include "host/kxcore/documents.h"

#include <algorithm>
#include <filesystem>
#include <map>

#include "host/kxcore/command_line.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/references/shown_drawings.h"
#include "host/view/drawing_view.h"
#include "kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/services.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"

namespace {

class DocumentCommands : public CommandTest {
 protected:
  std::vector<std::wstring> openNames() const {
    std::vector<std::wstring> names;
    for (const auto& document : host.documents.all()) names.push_back(document->name);
    return names;
  }
  // Counts in the current document, which after OPEN or NEW is another one than the fixture's
  // drawing.
  int drawnInCurrent() const {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(host.documents.current()->database->modelSpaceId());
    return space->entityIds().length();
  }
  std::string contents(const wchar_t* file) {
    std::string text;
    host.machine.files.read(file, text);
    return text;
  }
  // Forgets the transcript after looking, so each call sees only what was printed since the last
  // one, and a second text from the same output can't be asked for.
  bool says(std::wstring_view text) {
    const bool found = shown().find(text) != std::wstring::npos;
    host.machine.transcript.clear();
    return found;
  }
};
using Names = std::vector<std::wstring>;

TEST_F(DocumentCommands, SaveOpenAndCloseDrawings) {
  type({L"circle 1,1 1", L"qsave", L"plan", L"", L"new", L"circle 2,2 1", L"circle 3,3 1", L"qsave", L"roof",
        L""});
  EXPECT_EQ(openNames(), (Names{L"C:\\plan.dwg", L"C:\\roof.dwg"}));
  type({L"close", L"close"});
  EXPECT_EQ(openNames(), Names());
  // With the last drawing closed, no working database may be left pointing to it.
  EXPECT_FALSE(kxdbHostApplicationServices()->workingDatabase());
  // There is no drawing for these to work on, and each of them still has to come to an end.
  for (const wchar_t* command :
       {L"qsave", L"saveas", L"dxfout", L"close", L"closeall", L"closeothers", L"multiple"})
    type({command});

  // The third name differs from the open C:\roof.dwg only in its capitals, so it leads back to
  // that document instead of opening another.
  type({L"open", L"roof", L"", L"open", L"plan.dwg", L"", L"open", L"ROOF", L""});
  EXPECT_EQ(openNames(), (Names{L"C:\\roof.dwg", L"C:\\plan.dwg"}));
  EXPECT_EQ(host.documents.current()->name, L"C:\\roof.dwg") << "was open already";
  EXPECT_TRUE(says(L"C:\\roof.dwg is open already, and has no unsaved changes."));
  // OPEN left roof current, so the circle goes there and the message about the open file changes.
  type({L"circle 4,4 1", L"open", L"roof", L""});
  EXPECT_TRUE(says(L"C:\\roof.dwg is open already, with changes that aren't saved."));
  // Agreeing to replace the file isn't enough here, because plan.dwg is open in another document.
  type({L"saveas", L"plan", L"", L"yes"});
  EXPECT_TRUE(says(L"Another open drawing has this name."));
}

TEST_F(DocumentCommands, SaveCopiesUnderOtherNames) {
  // The second circle comes after QSAVE, so plan.dwg lacks it while both copies must have it. The
  // empty answer to DXFOUT takes the offered name, plan.dxf.
  type({
      L"circle 1,1 1",
      L"qsave",
      L"plan",
      L"",
      L"circle 2,2 1",
      L"save",
      L"copied",
      L"",
      L"dxfout",
      L"",
  });
  EXPECT_EQ(drawing.name, L"C:\\plan.dwg");
  // SAVE and DXFOUT write copies only: the drawing keeps its name and still counts as unsaved.
  EXPECT_TRUE(drawing.isModified());
  KxDbDatabase copy(false), exported(false);
  EXPECT_EQ(copy.readDwgFile(L"C:\\copied.dwg"), Kstx::eOk);
  EXPECT_EQ(exported.readDwgFile(L"C:\\plan.dxf"), Kstx::eOk);
  EXPECT_EQ(toText(storedDrawing(copy)), toText(storedDrawing(*drawing.database)));

  // NEW makes another document current, so SAVEALL has to reach the drawing behind it.
  type({L"new", L"saveall"});
  EXPECT_FALSE(drawing.isModified());
}

TEST_F(DocumentCommands, AskOnTheCommandLineWithoutFileDialogs) {
  host.variables.set(L"FILEDIA", short{0});
  // Names are typed without the confirming entry of the dialog, and may contain spaces. After the
  // unknown name the command is over, so OPEN is typed again.
  type({L"qsave", L"my plan", L"close", L"open", L"nothing", L"open", L"my plan", L"saveas", L"", L"n",
        L"save", L"", L"y"});
  EXPECT_TRUE(says(L"File not found."));
  EXPECT_EQ(openNames(), Names{L"C:\\my plan.dwg"});
  // A tilde asks for the dialog even though FILEDIA is 0.
  type({L"open", L"~", L"!click cancel"});
  host.variables.set(L"FILEDIA", short{1});
}

TEST_F(DocumentCommands, TakeTheSameNamesInTheDialogAndOnTheCommandLine) {
  // A null in saved means that the name is refused and the drawing stays unnamed. The ending is
  // added unless it is there in any capitals: plan.v2 becomes plan.v2.dwg, while plan.DWG stays.
  // Something that reads as a command, such as zoom 0.5x, is refused, but with the ending or a
  // folder, as in table 4.dwg and C:\quit, it is taken for a file.
  const struct {
    const wchar_t *typed, *saved;
    // Refusals without a text of their own only have to begin like this.
    const wchar_t* told = L"\nThis is ";
  } cases[] = {{L"plan.v2", L"C:\\plan.v2.dwg"},
               {L"plan.DWG", L"C:\\plan.DWG"},
               {L"zoom 0.5x", nullptr, L"ZOOM is a command. Type zoom 0.5x.dwg for a file of that name."},
               {L"table 4.dwg", L"C:\\table 4.dwg"},
               {L"C:\\quit", L"C:\\quit.dwg"},
               {L"textsize", L"C:\\textsize.dwg"},
               {L"a*b", nullptr},
               {L"a\tb", nullptr},
               {L"ab:c", nullptr},
               {L"work\\.", nullptr},
               {L".dwg", nullptr}};
  host.machine.files.makeFolder(L"C:\\work");
  for (const short dialogs : {1, 0})
    for (const auto& c : cases) {
      host.variables.set(L"FILEDIA", dialogs);
      user({L"new", L"saveas", c.typed});
      // The dialog needs one entry more to confirm the name and, since a refusal leaves it open,
      // two more to get out of it. The empty type() below then plays all that was queued.
      if (dialogs) user({L""});
      if (dialogs && !c.saved) user({L"", L"!esc"});
      type({});
      const std::wstring name = host.documents.current()->name;
      if (c.saved)
        EXPECT_EQ(name, c.saved);
      else
        EXPECT_TRUE(says(c.told) && name.starts_with(L"Drawing")) << c.typed << name << dialogs;
      type({L"close"});
      // Removed so that the round without dialogs doesn't find the file there and ask about
      // replacing it.
      if (c.saved) host.machine.files.remove(c.saved);
    }
  // Only the folder work is left, so no refused name has produced a file.
  EXPECT_EQ(host.machine.files.list(L"C:\\").size(), 1u);
  host.variables.set(L"FILEDIA", short{1});
}

TEST_F(DocumentCommands, SaveADrawingIntoItsOwnFileWithoutAQuestion) {
  type({L"circle 1,1 1", L"qsave", L"plan", L""});
  for (const short dialogs : {1, 0}) {
    host.variables.set(L"FILEDIA", dialogs);
    type({L"circle 2,2 1", L"save", L""});
    EXPECT_FALSE(drawing.isModified()) << shown();
    const std::string saved = contents(L"C:\\plan.dwg");
    // One added byte stands for a change by somebody else since the last save.
    host.machine.files.replace(L"C:\\plan.dwg", saved + "\n");
    // The last empty answer goes to the question whether to replace the file. It must count as no,
    // so the foreign contents stay.
    type({L"circle 2,2 1", L"save", L"", L""});
    EXPECT_TRUE(says(L"plan.dwg was changed by somebody else")) << dialogs;
    EXPECT_EQ(contents(L"C:\\plan.dwg"), saved + "\n");
    // Puts back what the drawing itself wrote, so that the first save of the next round goes
    // through without a question.
    host.machine.files.replace(L"C:\\plan.dwg", saved);
  }
}

TEST_F(DocumentCommands, SayThatADrawingOpensOnItsSheet) {
  // Saved while Layout1 is current, so that the file opens on that sheet.
  type({L"circle 1,1 1", L"layout Layout1", L"qsave", L"plan", L"", L"close"});
  host.machine.transcript.clear();
  type({L"open", L"plan", L""});
  EXPECT_TRUE(says(L" on its sheet Layout1. MODEL leads to the model.")) << shown();
  // Saving again from the model takes the sheet out of the file, and with it the message.
  type({L"model", L"qsave", L"close", L"open", L"plan", L""});
  EXPECT_FALSE(says(L"sheet"));
}

TEST_F(DocumentCommands, KeepWhatASaveReplaces) {
  type({L"circle 1,1 1", L"qsave", L"plan", L""});
  EXPECT_FALSE(host.machine.files.exists(L"C:\\plan.bak")) << "nothing was replaced";
  // The rows work on the same files one after another. The first save as copied makes a new file
  // and so no backup; the second finds that file, needs a yes and keeps it in copied.bak. DXFOUT
  // then makes a new file too, and must leave that backup alone.
  const struct {
    std::vector<const wchar_t*> steps;
    const wchar_t *file, *backup;
    bool keeps;
  } cases[] = {{{L"qsave"}, L"C:\\plan.dwg", L"C:\\plan.bak", true},
               {{L"save", L"copied", L""}, L"C:\\copied.dwg", L"C:\\copied.bak", false},
               {{L"save", L"copied", L"", L"yes"}, L"C:\\copied.dwg", L"C:\\copied.bak", true},
               {{L"dxfout", L"copied", L""}, L"C:\\copied.dxf", L"C:\\copied.bak", false}};
  for (const auto& c : cases) {
    // Both are read before the change. A backup that was made must equal the replaced file, and
    // otherwise it must be what it was.
    const std::string before = contents(c.file), earlier = contents(c.backup);
    type({L"circle 2,2 1"});
    for (const wchar_t* step : c.steps) host.machine.user.does(step);
    type({});
    EXPECT_NE(contents(c.file), before);
    EXPECT_EQ(contents(c.backup), c.keeps ? before : earlier) << c.file;
  }
  const std::string kept = contents(L"C:\\plan.bak");
  // With ISAVEBAK at 0 the file is replaced and the older backup stays untouched.
  host.variables.set(L"ISAVEBAK", short{0});
  type({L"circle 3,3 1", L"qsave"});
  EXPECT_EQ(contents(L"C:\\plan.bak"), kept);
}

TEST_F(DocumentCommands, KeepNothingWhereSomebodyWorks) {
  // Leaves plan.dwg, its backup plan.bak and plan.dxf behind, with no drawing open.
  type({L"circle 1,1 1", L"saveas plan", L"", L"circle 2,2 1", L"qsave", L"dxfout", L"", L"close"});
  // The order of the rows matters. Once plan.bak was opened and saved as a drawing, plan.dwg may
  // no longer use it and turns to plan (2).bak. In the same way plan.dxf first uses plan.dxf.bak,
  // but after that file was worked in it takes plan.dxf (2).bak.
  const struct {
    const wchar_t *opened, *backup;
  } cases[] = {{L"C:\\plan.bak", L"C:\\plan.bak.bak"},
               {L"C:\\plan.dxf", L"C:\\plan.dxf.bak"},
               {L"C:\\plan.dwg", L"C:\\plan (2).bak"},
               {L"C:\\plan.dxf.bak", L"C:\\plan.dxf.bak.bak"},
               {L"C:\\plan.dxf", L"C:\\plan.dxf (2).bak"}};
  std::map<std::wstring, std::string> worked;
  for (const auto& c : cases) {
    host.documents.openDocumentFile(c.opened);
    // Two saves in a row: the second must replace the backup made by the first rather than go on
    // to a further name.
    for (const wchar_t* change : {L"circle 3,3 1", L"circle 4,4 1"}) {
      const std::string before = contents(c.opened);
      type({change, L"qsave"});
      EXPECT_NE(contents(c.opened), before) << c.opened;
      EXPECT_EQ(contents(c.backup), before) << c.opened;
    }
    type({L"close"});
    EXPECT_EQ(openNames(), Names()) << "all is saved";
    worked[c.opened] = contents(c.opened);
    // Looks at all files worked in so far, because a later save could destroy an earlier file by
    // using it for its backup.
    for (const auto& [file, saved] : worked) EXPECT_EQ(contents(file.c_str()), saved) << file;
  }
  for (const wchar_t* file : {L"C:\\plan.bak.bak", L"C:\\plan (2).bak"}) host.machine.files.remove(file);
  // Here plan.bak is open in a document while plan.dwg is saved, so its contents must not change.
  host.documents.openDocumentFile(L"C:\\plan.bak");
  const std::string open = contents(L"C:\\plan.bak");
  host.documents.openDocumentFile(L"C:\\plan.dwg");
  type({L"circle 5,5 1", L"qsave"});
  EXPECT_EQ(contents(L"C:\\plan.bak"), open);
}

TEST_F(DocumentCommands, OpenTwoThatDifferInCapitalsOnly) {
  type({L"circle 1,1 1", L"saveas Plan", L"", L"circle 2,2 1", L"saveas two", L"", L"close"});
  const std::filesystem::path folder = host.machine.files.real(L"C:\\");
  // Copies on the real disk to get plan.dwg beside Plan.dwg, which needs a file system that tells
  // capitals apart. Plan.dwg has one circle and plan.dwg two, so the count tells which was opened.
  std::filesystem::copy(folder / "two.dwg", folder / "plan.dwg");
  int circles = 0;
  for (const wchar_t* name : {L"Plan", L"plan"}) {
    type({L"open", name, L""});
    EXPECT_EQ(drawnInCurrent(), ++circles) << name;
  }
  // Fits neither name exactly, so one of the two open drawings is taken and no third document
  // appears.
  type({L"open", L"PLAN", L""});
  EXPECT_EQ(openNames().size(), 2u) << "either is meant";
  type({L"new", L"xattach", L"Plan", L"", L"0,0", L"xattach", L"plan", L"", L"0,0"});
  std::vector<int> shown;
  for (const KxDbObjectId& id : externalBlocks(*host.documents.current()->database)) {
    const KxDbDatabase* file = KxDbObjectPointer<KxDbBlockTableRecord>(id)->xrefDatabase(true);
    ASSERT_TRUE(file);
    shown.push_back(KxDbObjectPointer<KxDbBlockTableRecord>(file->modelSpaceId())->entityIds().length());
  }
  // Sorted because the order of the references doesn't matter. Finding 1 and 2 shows that each
  // reference reached its own file.
  std::sort(shown.begin(), shown.end());
  EXPECT_EQ(shown, (std::vector<int>{1, 2}));

  const std::string first = contents(L"C:\\Plan.dwg"), second = contents(L"C:\\plan.dwg");
  for (const wchar_t* name : {L"Plan", L"plan"}) type({L"open", name, L"", L"circle 3,3 1", L"qsave"});
  // Both drawings would call their backup plan.bak but for the capitals, so the one saved second
  // has to move to another name.
  EXPECT_EQ(contents(L"C:\\Plan.bak"), first);
  EXPECT_EQ(contents(L"C:\\plan (2).bak"), second);
}

TEST_F(DocumentCommands, ProtectWhatWasOpenedReadOnly) {
  // The click in the open dialog makes the drawing read-only, so QSAVE refuses to write the circle
  // to its file.
  type({L"qsave", L"plan", L"", L"close", L"open", L"plan", L"!click 1040", L"", L"circle 1,1 1", L"qsave"});
  EXPECT_TRUE(says(L"It was opened read-only."));
  // The refusal takes another wording when a script started the command.
  host.commandLine.startedBy = StartedBy::Script;
  type({L"end", L""});
  EXPECT_TRUE(says(L"File is write-protected."));
  host.commandLine.startedBy = StartedBy::User;
  // Saving under another name ends the protection, so the QSAVE that follows can write the second
  // circle.
  type({L"saveas", L"other", L"", L"circle 2,2 1", L"qsave"});
  EXPECT_FALSE(host.documents.current()->isModified());
}

TEST_F(DocumentCommands, BeginWithTheTemplateOfTheProfile) {
  // Without a template in the profile, QNEW starts a drawing that has no file name.
  type({L"circle 1,1 1", L"qsave", L"template", L"", L"qnew"});
  EXPECT_EQ(host.documents.current()->database->getFilename(), L"");
  host.system.profileValues.writeString(L"General", L"QnewTemplate", L"C:\\template.dwg");
  const auto circles = [&] {
    type({L"qnew"});
    return drawnInCurrent();
  };
  EXPECT_EQ(circles(), 1);
  // A template that has disappeared leads to an empty drawing instead of an error.
  host.machine.files.remove(L"C:\\template.dwg");
  EXPECT_EQ(circles(), 0);
  // The template's own drawing and three made by QNEW.
  EXPECT_EQ(openNames().size(), 4u);
}

TEST_F(DocumentCommands, CloseSeveralUntilOneStaysOpen) {
  // Only the third drawing has changes, so it alone brings up the question that is cancelled
  // below.
  type({L"new", L"new", L"circle 1,1 1"});
  host.documents.activate(&drawing);
  const Names all{L"Drawing1.dwg", L"Drawing2.dwg", L"Drawing3.dwg"};
  type({L"closeothers", L"cancel"});
  EXPECT_EQ(openNames(), all);
  EXPECT_EQ(host.documents.current(), &drawing);
  // Now two drawings have changes. The No for one is dropped when the other is cancelled, and the
  // circle after it shows that commands still run, which gives the first drawing its second
  // entity.
  type({L"circle 1,1 1", L"quit", L"no", L"cancel", L"circle 1,1 1"});
  EXPECT_EQ(openNames(), all) << "a No is only meant when all agree";
  EXPECT_EQ(entityCount(), 2);
  EXPECT_EQ(host.documents.stateFlags(), 0);
  // A folder of this name makes saving as taken.dwg fail.
  host.machine.files.makeFolder(L"C:\\taken.dwg");
  type({L"closeall", L"no", L"yes", L"taken", L"", L"", L"!esc"});
  EXPECT_EQ(openNames(), all) << "one couldn't be saved";
  type({L"closeothers", L"no"});
  EXPECT_EQ(openNames(), Names{L"Drawing1.dwg"});
  type({L"quit", L"no", L"never done"});
  EXPECT_TRUE(openNames().empty());
  // QUIT ends the session, so the input after it must still be waiting unread.
  EXPECT_EQ(host.machine.user.next()->argument, L"never done");
}

TEST_F(DocumentCommands, WaitForTheCommandWhereTheViewAsksForIt) {
  drawing.view.acceptsApplication = false;
  // Set so that the saved state can be recognised in the profile after the last drawing has
  // closed.
  host.system.mainWindow.setCleanScreen(true);
  type({L"circle 1,1 1", L"quit", L"cancel", L"circle 1,1 1", L"closeall", L"no"});
  EXPECT_TRUE(openNames().empty());
  // Starts at 0, so the 1 below can only come from the profile.
  int state = 0;
  EXPECT_TRUE(host.system.profileValues.readInt(L"General", L"CLEANSCREENSTATE", state));
  EXPECT_EQ(state, 1);
}

TEST_F(DocumentCommands, TakeASecondQuitForTheFirst) {
  type({L"circle 1,1 1"});
  // Static so that the lambda can use it without a capture, and set to 0 apart from that because a
  // static keeps its value when the test is repeated.
  static int calls;
  calls = 0;
  const auto quitAgain = [] {
    // Counts only the idle moments in which a command is active, and starts the second QUIT in the
    // first of them.
    if (Host::current().commandLine.isCommandActive() && ++calls == 1)
      Host::current().commandLine.runCommand(L"quit");
  };
  host.machine.pump.idleHandlers.add(quitAgain);
  type({L"quit", L"no"});
  host.machine.pump.idleHandlers.remove(quitAgain);
  // If the handler had never run during a command, the test would prove nothing.
  EXPECT_GT(calls, 0);
  EXPECT_TRUE(openNames().empty());
}

TEST_F(DocumentCommands, RefuseWhatASingleDocumentCannotDo) {
  host.variables.set(L"SDI", short{1});
  type({L"close"});
  EXPECT_TRUE(says(L"\nCommand _CLOSE is not available under SDI mode."));
  type({L"closeall"});
  EXPECT_TRUE(says(L"\nCommand _CLOSEALL is not available under SDI mode."));
  type({L"end"});
  EXPECT_TRUE(says(L"\nDiscontinued command. Use the QUIT command to exit Kestrix."));
  // NEW opens a second drawing, and with two open the single document mode that FILEOPEN needs
  // can't be established.
  type({L"new", L"fileopen"});
  EXPECT_TRUE(says(L"\nCannot run FILEOPEN if SDI mode cannot be established."));
  EXPECT_EQ(openNames().size(), 2u);
}

TEST_F(DocumentCommands, ReplaceTheDrawingWithFileopen) {
  // The No gives up the second circle, and plan is read again from its file.
  type({L"circle 1,1 1", L"qsave", L"plan", L"", L"circle 2,2 1", L"fileopen", L"no", L"plan"});
  EXPECT_EQ(openNames(), Names{L"C:\\plan.dwg"});
  EXPECT_FALSE(host.documents.current()->isModified()) << "as it was saved";
  type({L"qsave", L"fileopen", L"!esc"});
  host.machine.files.replace(L"C:\\bad.dwg", "no drawing");
  // After the file that is no drawing, the command asks again and takes plan as the next answer.
  type({L"fileopen", L"bad", L"plan"});
  EXPECT_TRUE(says(L"C:\\bad.dwg can't be opened."));
}

TEST_F(DocumentCommands, ReplaceADrawingOnlyWhenTheUserAgrees) {
  struct SilentFrame : FrameServices {
    // MessageBox returns 0 when it fails, which is neither a yes nor a no.
    int messageBox(const wchar_t*, const wchar_t*, UINT) override { return 0; }
  } silent;
  type({L"qsave", L"other", L"", L"saveas", L"plan", L"", L"circle 1,1 1"});
  host.system.frameServicesPart = &silent;
  type({L"fileopen"});
  host.system.frameServicesPart = &host.system.frameServices;
  EXPECT_EQ(host.documents.current(), &drawing) << "the question was never shown";

  host.machine.files.replace(L"C:\\do.scr", "fileopen\n");
  type({L"script", L"do", L"", L"!status -5001"});
  EXPECT_EQ(host.documents.current(), &drawing) << "the question failed";
  // The lines after the file name must reach the newly opened drawing, although the one in which
  // the script began is gone.
  host.machine.files.replace(L"C:\\do.scr", "fileopen\nyes\nother\ncircle 2,2 1\ncircle 3,3 1\n");
  type({L"script", L"do", L""});
  EXPECT_EQ(openNames(), Names{L"C:\\other.dwg"});
  EXPECT_EQ(drawnInCurrent(), 2) << "the script goes on in it";
}

TEST_F(DocumentCommands, SayWhichDrawingIsMeant) {
  // Messages name the file twice, as the drawing knows it and by its place on the real disk.
  const std::wstring place = L" (" + text::fromUtf8(host.machine.files.real(L"C:\\plan.dwg")) + L").\n";
  type({L"qsave", L"plan", L""});
  EXPECT_TRUE(shown().ends_with(L"Saved C:\\plan.dwg" + place + L"Command: ")) << shown();
  type({L"new", L"circle 1,1 1"});
  EXPECT_TRUE(says(L"The drawing is Drawing2.dwg, which has no file yet.\n"));
  // The list marks the current drawing with an arrow, and the answer 1 then switches to the first.
  type({L"windowmanager", L"1"});
  EXPECT_TRUE(says(L"   1  C:\\plan.dwg\n>  2  Drawing2.dwg, with unsaved changes\n"));
  EXPECT_EQ(host.documents.current(), &drawing);
  type({L"closeall", L"no"});
  EXPECT_TRUE(says(L"No drawing is open.\n"));
  for (const wchar_t* command : {L"line", L"qsave", L"zoom", L"undo"}) {
    type({command});
    EXPECT_TRUE(says(L" needs an open drawing.")) << command;
  }
  // SETVAR runs without a drawing, so LAYER, called from within its prompt, has to refuse by
  // itself. The 4 then answers SETVAR.
  type({L"setvar pickbox", L"'layer ?", L"4"});
  EXPECT_TRUE(says(L"LAYER needs an open drawing."));
  type({L"open", L"plan", L""});
  EXPECT_TRUE(says(L"The drawing is C:\\plan.dwg" + place));
}

TEST_F(DocumentCommands, RepeatACommandUntilItIsCancelled) {
  // MULTIPLE starts CIRCLE again after each circle. Cancelling ends that, so the last entry runs
  // as a command of its own and makes the third.
  type({L"multiple", L"circle", L"1,1", L"1", L"2,2", L"1", L"!esc", L"circle 3,3 1"});
  EXPECT_EQ(entityCount(), 3);
}

// Writes down each notice with the number of its document, so that a test can compare the whole
// sequence as one string. Once a document is destroyed only its name is passed, as there is no
// object left to ask.
struct Witness : KxApDocManagerReactor {
  void documentCreated(KxApDocument* document) override { add(L"created", document->documentName()); }
  void documentToBeDestroyed(KxApDocument* document) override { add(L"going", document->documentName()); }
  void documentDestroyed(const wchar_t* name) override { add(L"gone", name); }
  void documentToBeDeactivated(KxApDocument* document) override { add(L"left", document->documentName()); }
  void documentActivated(KxApDocument* document) override { add(L"entered", document->documentName()); }

  // Index 7 is the digit in a name like Drawing2.dwg, so this works only for names of at least
  // eight characters.
  void add(const wchar_t* what, const wchar_t* name) { seen += text::format(L"%s %c, ", what, name[7]); }

  std::wstring seen;
};

TEST_F(DocumentCommands, AreToldToReactors) {
  Witness witness;
  host.documents.addReactor(&witness);
  type({L"new", L"close"});
  // Removed before the last NEW, which therefore must not appear in the string.
  host.documents.removeReactor(&witness);
  type({L"new"});
  EXPECT_EQ(witness.seen, L"created 2, left 1, entered 2, going 2, left 2, gone 2, entered 1, ");
}

}  // namespace
