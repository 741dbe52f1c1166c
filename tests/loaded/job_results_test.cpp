/*
 * Runs whole jobs through a fresh host and checks that its verdict is good only when none of their
 * work was lost. run() rebuilds a folder that serves as drive C, feeds the lines in as a file, a
 * pipe or a script, and joins the user's failure mark with the recorded faults. Tests also look
 * into the folder, often by counting circles in saved drawings, since a verdict doesn't show where
 * the work went. The next run wipes that folder, so results must be read before it. The last test
 * stops a job by signals instead.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "host/files/recovery.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/module.h"
#include "tests/support/print.h"
#include "tests/support/random_numbers.h"
#include "tests/support/terminal.h"

namespace {

// Lines that lose or skip something, and the same work without a loss.
struct Loss {
  const char* what;
  const char* lines;
  const char* wholeLines;
};

constexpr Loss kLosses[] = {
    {"a mistyped command", "circel 7,7 1\n", "circle 7,7 1\n"},
    {"a point beside everything", "circle 7,7 1\nerase 900,900\n\n", "circle 7,7 1\nerase 8,7\n\n"},
    {"a file that isn't replaced", "circle 7,7 1\nsaveas\nC:\\old.dwg\nno\n",
     "circle 7,7 1\nsaveas\nC:\\old.dwg\nyes\n"},
    {"an export that isn't replaced", "circle 7,7 1\ndxfout\nC:\\old.dxf\n\n",
     "circle 7,7 1\ndxfout\nC:\\old.dxf\nyes\n"},
    {"a slide in place of something else", "mslide\nC:\\notes.sld\nno\n", "mslide\nC:\\notes.sld\nyes\n"},
    {"a sheet that isn't replaced", "layout A\nexportlayout\nC:\\old.dwg\nno\nmodel\n",
     "layout A\nexportlayout\nC:\\old.dwg\nyes\nno\nmodel\n"},
    {"a missing drawing", "open\nC:\\missing.dwg\n", "open\nC:\\old.dwg\n"},
    {"a damaged drawing", "open\nC:\\damaged.dwg\n", "open\nC:\\old.dwg\n"},
    {"a protected drawing", "open\nC:\\protected.dwg\ncircle 7,7 1\nqsave\n",
     "open\nC:\\old.dwg\ncircle 7,7 1\nqsave\n"},
    {"another drawing that is never saved", "circle 7,7 1\nnew\n", "circle 7,7 1\nsaveas\nC:\\first\nnew\n"},
    {"a text without an end", "mtext 0,0 90,-50\nTitle\n", "mtext 0,0 90,-50\nTitle\n!key ctrl+enter\n"},
    {"a line without an end", "line 0,0 5,0\n", "line 0,0 5,0\n\n"},
    {"a word that is no option", "-layer\nfrieze\n0\n\n", "-layer\nlock\n0\nunlock\n0\n\n"},
    {"a layer that isn't there", "-layer\nset\nWalls\n\n", "-layer\nmake\nWalls\n\n"},
    {"an object on a locked layer", "circle 7,7 1\n-layer\nlock\n0\n\nerase last\n\n",
     "circle 7,7 1\nerase last\n\n"},
    {"a missing title", "insert C:\\missing\n3,3\n", "insert C:\\old\n3,3\n"},
    {"a missing reference", "xattach\nC:\\missing.dwg\n", "xattach\nC:\\old.dwg\n3,3\n"},
    {"a circle without a size", "circle 7,7 0\n", "circle 7,7 1\n"},
    {"a variable that only tells something", "setvar\nCDATE\n5\n", "setvar\nOSMODE\n0\n"},
    {"a list that is longer than its cells", "table 0,50 2 1\ntable link\nlast\nA1:A2\nList\nC:\\list.csv\n",
     "table 0,50 3 1\ntable link\nlast\nA1:A3\nList\nC:\\list.csv\n"},
    {"work behind the end", "quit\n", ""},
    {"a command in place of a name", "circle 7,7 1\nqsave\nzoom e\n",
     "circle 7,7 1\nqsave\nC:\\first\nzoom e\n"},
    {"a comment in place of a name", "circle 7,7 1\nqsave\n; next\n",
     "circle 7,7 1\nqsave\nC:\\first\n; next\n"},
    {"an answer to the wrong question", "layout A\nexportlayout\nC:\\new.dwg\nyes\nno\n",
     "layout A\nexportlayout\nC:\\new.dwg\nno\nno\n"},
    {"a total that is gone", "table 0,50 3 1\ntable write last A1 on request\ntable write last A2 =A1*2\n",
     "table 0,50 3 1\ntable write last A2 =A1*2\ntable write last A1 3\n"},
    {"nothing to paste", "pasteclip\n30,30\n", "circle 7,7 1\ncopyclip last\n\npasteclip\n30,30\n"},
};

// File hands over the lines before the command line starts, Pipe gives one out when it is asked
// for, and Script puts them into job.scr and types only the command that starts it.
enum class By { File, Pipe, Script };

// What somebody leaves to the program at night. In the morning its exit code is all that he looks at.
class JobResults : public testing::Test {
 protected:
  // The process id keeps test programs that run at the same time out of each other's folder. The
  // folder itself is made by run().
  JobResults() : home_(std::filesystem::path(testing::TempDir()) / ("jobs" + std::to_string(getpid()))) {}
  ~JobResults() override { std::filesystem::remove_all(home_); }

  // Answers whether all went well. He may break it off after some of its steps.
  bool run(By by, bool hasDialogs, const std::string& lines, int mostSteps = 1'000'000) {
    // Wiped at the start and not at the end, so that a test can still look at the files after
    // run() has returned.
    std::filesystem::remove_all(home_);
    std::filesystem::create_directories(home_);
    Host host;
    host.machine.files.setDriveC(home_);
    host.spareFolder = L"C:\\Spare";
    const LoadedModule module(host, kModulePath);
    makeFiles(host.machine.files);
    host.variables.set(L"FILEDIA", static_cast<short>(hasDialogs));
    host.documents.create();
    User& user = host.machine.user;
    user.typist = by == By::Pipe ? Typist::Pipe : Typist::File;
    // Counts how often it is asked and says yes from call mostSteps + 1 on: with 3, the fourth
    // call is the first to answer true. The count lives in the lambda, which is why it is mutable.
    user.hasLeft = [steps = 0, mostSteps]() mutable { return ++steps > mostSteps; };
    std::istringstream all(by == By::Script ? "script C:\\job.scr\n" : lines);
    if (by == By::Script) {
      // Off for a script whatever hasDialogs says, as its file names stand in its lines.
      // StopWhereADrawingIsNotTheOneThatTheyWereFor also asks for a script with dialogs.
      host.variables.set(L"FILEDIA", short{0});
      host.machine.files.replace(L"C:\\job.scr", lines);
    }
    // An empty line comes back as an empty text, which is an Enter; only the end of the stream
    // gives nullopt.
    const auto next = [&]() -> std::optional<User::Given> {
      std::string line;
      return std::getline(all, line) ? std::optional<User::Given>(text::fromUtf8(line)) : std::nullopt;
    };
    if (by == By::Pipe) {
      user.more = next;
      // Shares the stream with next, so it takes what next has not handed out yet and leaves
      // nothing for it.
      user.sentMore = [&] { return text::fromUtf8(std::string(std::istreambuf_iterator<char>(all), {})); };
    } else {
      while (const auto line = next()) user.does(std::get<std::wstring>(*line));
    }
    host.commandLine.run();
    // Comes before the verdict, so that a failure it reports would still count, and while the host
    // still exists.
    keepUnsavedDrawings();
    shown_ = host.machine.transcript.text();
    return !user.hasFailed && host.machine.faults.all().empty();
  }

  // Counts in model space only, by the class that the id tells. A drawing that can't be read
  // counts as 0, so a 0 says that no circle was saved there, not that the file exists.
  int circlesIn(const wchar_t* path) const {
    Host host;
    host.machine.files.setDriveC(home_);
    KxDbDatabase drawing(false);
    if (drawing.readDwgFile(path) != Kstx::eOk) return 0;
    int circles = 0;
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId());
    for (const KxDbObjectId& id : space->entityIds()) circles += id.objectClass() == KxDbCircle::desc();
    return circles;
  }

  const std::filesystem::path home_;
  std::wstring shown_;

 private:
  static void makeFiles(Files& files) {
    KxDbDatabase drawing;
    for (const wchar_t* name : {L"C:\\old.dwg", L"C:\\next.dwg", L"C:\\protected.dwg", L"C:\\old.dxf"})
      ASSERT_EQ(drawing.saveAs(name), Kstx::eOk);
    // Reading works and writing doesn't, so the protected drawing opens well and its circle is
    // lost only at QSAVE. The folder stays writable, so remove_all() can still delete the file.
    std::filesystem::permissions(files.real(L"C:\\protected.dwg"), std::filesystem::perms::owner_read);
    files.replace(L"C:\\damaged.dwg", "no drawing");
    files.replace(L"C:\\notes.sld", "no slide");
    // Three lines: they fit A1:A3 of the whole job, but not A1:A2 of the one that loses something.
    files.replace(L"C:\\list.csv", "Bolt\nNut\nWasher\n");
    files.replace(L"C:\\end.scr", "quit\n");
    files.replace(L"C:\\next.scr", "; the next one\n\nopen C:\\next\ncircle 7,7 1\nqsave\n");
  }
};

TEST_F(JobResults, TellOfEveryLossAndOfNothingElse) {
  RandomNumbers random;
  // Ends with a save and QUIT, so that a whole job leaves nothing unsaved and a bad verdict points
  // to the loss. The empty choice puts SAVEAS right behind the lines.
  const auto moreWork = [&]() -> std::string {
    constexpr const char* kWork[] = {"circle 50,50 3\n", "line 40,40 60,60\n\n", "-text 40,70 2 0 Notes\n",
                                     "list all\n\n", ""};
    return std::string(kWork[random() % std::size(kWork)]) + "saveas\nC:\\done\nquit\n";
  };
  constexpr struct {
    By by;
    bool hasDialogs;
  } kWays[] = {{By::File, true}, {By::File, false}, {By::Pipe, true}, {By::Pipe, false}, {By::Script, false}};
  for (const Loss& loss : kLosses) {
    for (const auto& [by, hasDialogs] : kWays)
      EXPECT_FALSE(run(by, hasDialogs, loss.lines + moreWork())) << loss.what << shown_;
    const auto& [by, hasDialogs] = kWays[random() % std::size(kWays)];
    EXPECT_TRUE(run(by, hasDialogs, loss.wholeLines + moreWork())) << "without " << loss.what << shown_;
  }
}

// A zoom isn't missed the next day, but the scale of a viewport is.
TEST_F(JobResults, TellNothingOfAViewThatIsNotSaved) {
  const std::string opened =
      "open\nC:\\old.dwg\nlayout Layout1\nmview 0,0 90,90\nmodel\ncircle 5,5 1\nqsave\n";
  // An undone circle leaves just the zoom behind it and isn't missed. A circle between two zooms
  // is, and so is a zoom within the viewport, which changes its scale.
  const struct {
    const char* lines;
    bool isMissed;
  } kChanges[] = {{"zoom 0,0 50,50\n", false},
                  {"layout Layout1\nlist all\n\n", false},
                  {"layout Layout1\nzoom 0,0 50,50\nmodel\n", false},
                  {"layout Layout1\nmspace\nlist all\n\n", false},
                  {"circle 7,7 1\nu\nzoom 0,0 50,50\n", false},
                  {"layout Layout1\nmspace\nzoom 2x\n", true},
                  {"layout New\n", true},
                  {"-view save Left\n", true},
                  {"ucs x 90\n", true},
                  {"textsize 7\n", true},
                  {"zoom 0,0 50,50\ncircle 7,7 1\nzoom 0,0 70,70\n", true}};
  for (const auto& [lines, isMissed] : kChanges)
    for (const auto& [by, end] : {std::pair(By::File, ""), {By::Pipe, "quit\n"}, {By::Script, "close\n"}}) {
      EXPECT_EQ(run(by, by != By::Script, opened + lines + end), !isMissed) << lines << end << shown_;
      EXPECT_EQ(std::filesystem::exists(home_ / "Recovered"), isMissed) << lines << end;
    }
}

// What follows CLOSE was written for another drawing.
TEST_F(JobResults, AskForNoViewUnlessAnAnswerFollows) {
  const std::string begin = "open\nC:\\old.dwg\nzoom 0,0 50,50\nmslide\nC:\\s\n",
                    next = "open\nC:\\next.dwg\ncircle 7,7 1\nqsave\n";
  // Only the zoom of old.dwg is unsaved here. An empty line, a comment or an Enter is no yes, so
  // the view is dropped; a yes behind them, typed or clicked, saves it.
  const struct {
    const char* lines;
    bool savesView = false;
  } kClosing[] = {{"close\n"},
                  {"close\n\n; the next one\n"},
                  {"closeall\n"},
                  {"close\nno\n"},
                  {"close\n!key enter\n"},
                  {"closeall\n!enter\n"},
                  {"close\n; its view\n!click yes\n", true},
                  {"closeall\ny\n", true}};
  for (const auto& [lines, savesView] : kClosing)
    for (const By by : {By::File, By::Pipe, By::Script}) {
      EXPECT_TRUE(run(by, by != By::Script, begin + lines + next)) << lines << shown_;
      EXPECT_EQ(circlesIn(L"C:\\next.dwg"), 1) << lines << shown_;
      // A backup appears when a drawing is saved over its earlier file, so old.bak shows that
      // CLOSE saved the view.
      EXPECT_EQ(std::filesystem::exists(home_ / "old.bak"), savesView) << lines << shown_;
    }
  EXPECT_TRUE(run(By::Script, false, begin + "close no open C:\\next.dwg\ncircle 7,7 1\nqsave\n")) << shown_;
  EXPECT_EQ(circlesIn(L"C:\\next.dwg"), 1) << shown_;
  EXPECT_FALSE(run(By::File, true, begin + "circle 7,7 1\nclose\n" + next)) << "it isn't only the view";
  // Only the file counts here, not the verdict. The unsaved circle belongs to next.dwg, while
  // old.dwg is the current drawing, and the lines behind CLOSEALL must not save that circle.
  run(By::File, true, "open\nC:\\next.dwg\ncircle 7,7 1\n" + begin + "closeall\n!key enter\nno\n");
  EXPECT_EQ(circlesIn(L"C:\\next.dwg"), 0) << "the answer is for the other drawing" << shown_;
}

TEST_F(JobResults, AskForNoViewBeforeFILEOPEN) {
  const std::string begin = "circle 1,1 1\nsaveas\nC:\\a\nzoom 0,0 50,50\n", next = "\ncircle 7,7 1\nqsave\n";
  for (const By by : {By::File, By::Pipe, By::Script}) {
    const bool hasDialogs = by != By::Script;
    // A script is asked whether it gives the changes up.
    const std::string saving = by == By::Script ? "no" : "yes", dropping = by == By::Script ? "yes" : "no";
    // The same word means opposite things: a script that says no keeps its changes, so they are
    // saved, while typed lines say yes for that.
    const std::pair<std::string, bool> kOpening[] = {{"fileopen C:\\next", false},
                                                     {"fileopen\n; the next one\nC:\\next.dwg", false},
                                                     {"fileopen\n!key enter\nC:\\next", false},
                                                     {"fileopen " + dropping + " C:\\next", false},
                                                     {"fileopen\n" + dropping + "\nC:\\next", false},
                                                     {"fileopen " + saving + " C:\\next", true}};
    for (const auto& [lines, savesView] : kOpening) {
      EXPECT_TRUE(run(by, hasDialogs, begin + lines + next)) << lines << shown_;
      EXPECT_EQ(circlesIn(L"C:\\next.dwg"), 1) << lines << shown_;
      EXPECT_EQ(std::filesystem::exists(home_ / "a.bak"), savesView) << lines << shown_;
    }
    EXPECT_FALSE(run(by, hasDialogs, begin + "circle 5,5 1\nfileopen C:\\next" + next)) << shown_;
    EXPECT_EQ(circlesIn(L"C:\\next.dwg"), 0) << "it isn't only the view" << shown_;
    // a.dwg is attached at 100,100, and its circle around 1,1 with radius 1 passes through
    // 102,101, where REFEDIT picks it. QSAVE comes while the reference is still being edited, so
    // FILEOPEN must not go on to next.dwg.
    EXPECT_FALSE(run(
        by, hasDialogs,
        "circle 1,1 1\nsaveas\nC:\\a\nnew\ncloseothers\nxattach\nC:\\a.dwg\n100,100\nsaveas\nC:\\b\nrefedit "
        "102,101\nok\ncircle 105,105 "
        "1\nqsave\nfileopen C:\\next" +
            next))
        << shown_;
    EXPECT_EQ(circlesIn(L"C:\\next.dwg"), 0) << "an attached drawing is being edited" << shown_;
  }
}

TEST_F(JobResults, MissNothingButWorkBehindQUIT) {
  constexpr struct {
    const char* lines;
    bool isFine = true;
  } kEnds[] = {{"quit\nquit\n"},
               {"script\nC:\\end\nquit\n"},
               {"zoom 0,0 50,50\nquit\n_QUIT no\n\n; done\n"},
               {"zoom 0,0 50,50\nquit\n!key enter\n!type\n"},
               {"quit\ncircle 7,7 1\nquit\n", false},
               {"script\nC:\\end\nopen\nC:\\old\n", false}};
  for (const auto& [lines, isFine] : kEnds)
    for (const By by : {By::File, By::Pipe, By::Script})
      EXPECT_EQ(run(by, by != By::Script, lines), isFine) << lines << shown_;
}

TEST_F(JobResults, TellNothingOfWhatWasNotThere) {
  // In the last job the circle around 9,9 with radius 5 is attached at 100,100, so REFEDIT finds
  // it at 114,109: 100 + 9 + 5 and 100 + 9.
  for (const std::string lines :
       {"externalreferences *\n", "externalreferences\n*\n",
        "table 10,170 3 3\n!press 15,165\n!release 15,165\n!press 300,20\n!release 300,20\n",
        "circle 9,9 5\nsaveas\nC:\\hole\nnew\nxattach\nC:\\hole.dwg\n100,100\nrefedit 114,109\nok\ncircle "
        "105,105 1\nrefclose save\nok\n"})
    for (const By by : {By::File, By::Pipe, By::Script})
      EXPECT_TRUE(run(by, by != By::Script, lines + "saveas\nC:\\done\n")) << lines << shown_;
  // The same click is fine above, where it follows one into the table; alone it hits nothing and
  // counts as a failure.
  EXPECT_FALSE(run(By::File, true, "!press 300,20\n!release 300,20\n"))
      << "a click that was meant for something";
}

// A job that was written for the second night also has to do in the first one.
TEST_F(JobResults, TellNothingOfAnswersThatNothingAsksFor) {
  for (const std::string answer : {"yes", "N", "_no", "!click no", "no\n", "否", "ok"})
    for (const auto& [by, lines] : {std::pair(By::File, std::string("circle 7,7 1\nsaveas\nC:\\done\n")),
                                    {By::Pipe, "open\nC:\\old.dwg\nclose\n"},
                                    {By::Script, "quit\n"}})
      EXPECT_TRUE(run(by, by != By::Script, lines + answer + "\n")) << lines << answer << shown_;
  EXPECT_FALSE(run(By::File, true, "yes\n")) << "behind nothing";
  // TEXT takes line after line until an empty one, so No and the SAVEAS behind it are text here
  // and not answers left over.
  EXPECT_FALSE(run(By::Script, false, "text 0,50 2 0\nLift\nNo\nsaveas\nC:\\done\n")) << "a text";
}

TEST_F(JobResults, HaveOneTextOnTheLineOfItsCommand) {
  for (const By by : {By::File, By::Pipe, By::Script}) {
    EXPECT_TRUE(run(by, by != By::Script, "text 0,50 2 0 Lift\ncircle\t7,7\t1\nsaveas\nC:\\done\n"))
        << shown_;
    EXPECT_EQ(circlesIn(L"C:\\done.dwg"), 1) << shown_;
  }
}

// They part its steps, and end its file.
TEST_F(JobResults, LoseNothingBehindEmptyLines) {
  constexpr struct {
    const char* lines;
    int circles = 0;
  } kBefore[] = {{"open\nC:\\old\n"},
                 {"saveas\nC:\\a\n"},
                 {"mslide\nC:\\d\n"},
                 {"circle 5,5 1\n", 1},
                 {"circle 5,5 1\ncopyclip last\n\nsaveas\nC:\\a\nnew\npasteorig\n", 1}};
  for (const std::string enter : {"\n", "!key enter\n", "!enter\n", "!type\n"})
    for (const auto& [before, circles] : kBefore)
      for (const By by : {By::File, By::Pipe, By::Script}) {
        // An Enter at an empty prompt commonly repeats the last command, which here could swallow
        // the next line or draw twice. The count below would then differ from circles + 1.
        const std::string more = enter + "circle 7,7 1\nsaveas\nC:\\done\n" + enter + "list all\n\n" + enter;
        EXPECT_TRUE(run(by, by != By::Script, before + more)) << before << shown_;
        EXPECT_EQ(circlesIn(L"C:\\done.dwg"), circles + 1) << before << shown_;
      }
  for (const By by : {By::File, By::Pipe, By::Script}) {
    const bool hasDialogs = by != By::Script;
    EXPECT_TRUE(run(by, hasDialogs, "circle 1,1 1\nsaveas\nC:\\done\nscript\nC:\\next\n")) << shown_;
    // Both counts in one number: 1 + 10 * 1 = 11 means one circle in each drawing.
    EXPECT_EQ(circlesIn(L"C:\\done.dwg") + 10 * circlesIn(L"C:\\next.dwg"), 11) << shown_;
    // Of three circles U takes one. If the empty line repeated it, 1 would be left instead of 2.
    EXPECT_TRUE(run(by, hasDialogs, "circle 1,1 1\ncircle 5,5 1\ncircle 9,9 1\nu\n\nsaveas\nC:\\done\n"))
        << shown_;
    EXPECT_EQ(circlesIn(L"C:\\done.dwg"), 2) << shown_;
    // If the empty line repeated CLOSE, b.dwg would be closed too and the circle would miss it.
    EXPECT_TRUE(run(by, hasDialogs, "saveas\nC:\\a\nnew\nsaveas\nC:\\b\nnew\nclose\n\ncircle 7,7 1\nqsave\n"))
        << shown_;
    EXPECT_EQ(circlesIn(L"C:\\b.dwg"), 1) << shown_;
  }
}

TEST_F(JobResults, TellNothingOfObjectsThatAreNotThere) {
  // The selections are empty, so the points and angles behind them answer no question. They must
  // neither count as a loss nor keep the circle from being drawn.
  for (const char* lines :
       {"move\nall\n\n0,0 5,5\n", "copy\nwindow 0,0 9,9\n\n0,0\n5,5\n", "rotate\nall\n\n0,0\n45\n",
        "scale\nall\n\n0,0 2\n", "mirror\nall\n\n0,0 0,5\nyes\n", "stretch\n9,9 0,0\n0,0 5,5\n",
        "draworder\nall\n\nfront\n"})
    for (const By by : {By::File, By::Script})
      EXPECT_TRUE(run(by, false, lines + std::string("circle 7,7 1\nsaveas\nC:\\done\n"))) << lines << shown_;
}

TEST_F(JobResults, TellThatSomebodyHasBrokenThemOff) {
  for (const By by : {By::File, By::Pipe, By::Script})
    for (int steps = 1; steps < 12; ++steps) {
      const bool isFine = run(by, false, "circle 0,0 5\nsaveas\nC:\\done\ncircle 0,0 7\nqsave\n", steps);
      const std::wstring shown = shown_;
      // The file holds 1 circle after SAVEAS and 2 after QSAVE, so a good verdict is right only
      // with 2. Breaking off between the two must be reported.
      EXPECT_EQ(isFine, circlesIn(L"C:\\done.dwg") == 2) << steps << shown;
    }
}

TEST_F(JobResults, StopWhereADrawingIsNotTheOneThatTheyWereFor) {
  for (const By by : {By::File, By::Pipe, By::Script})
    for (const bool hasDialogs : {true, false})
      for (const std::string answer : {"", "no", "circle 0,0 3"}) {
        EXPECT_FALSE(
            run(by, hasDialogs, "saveas\nC:\\title\nsaveas\nC:\\old\n" + answer + "\ncircle 0,0 5\nqsave\n"));
        const std::wstring shown = shown_;
        // With old.dwg not replaced, the drawing still belongs to title.dwg, and a QSAVE that went
        // on would put the circle there. A line taken for a file name would show as a drawing
        // called after it.
        EXPECT_EQ(circlesIn(L"C:\\title.dwg"), 0) << answer << shown;
        EXPECT_EQ(circlesIn(L"C:\\old.dwg"), 0) << answer << shown;
        EXPECT_FALSE(std::filesystem::exists(home_ / "circle 0,0 5.dwg"));
      }
}

using StoppedJob = TerminalTest;

// While it changes nothing, so that only the lines are lost.
TEST_F(StoppedJob, FailsWithWhatIsLeftOfItsLines) {
  std::ofstream lines(home_ / "lines.txt");
  // So many rounds that the job is still busy when the signal comes.
  for (int i = 0; i < 20'000; ++i) lines << "list all\n\n";
  lines.close();
  for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
    start("lines.txt");
    // Waits until the job is at work, so that the signal doesn't meet a program that is still
    // starting.
    sees("0 found");
    EXPECT_EQ(end(signal), 1);
  }
}

}  // namespace
