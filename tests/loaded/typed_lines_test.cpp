/*
 * Runs the kstx program as a child process and judges it by its output and exit code. Input is
 * written to a file in a temporary home folder and handed over either as an argument or through
 * standard input, as the two may be treated differently after a failure. The folder lasts for one
 * test, so a later session in it finds the drawings and settings of earlier ones; several tests
 * depend on that order.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <fstream>
#include <regex>

#include "tests/support/module.h"
#include "tests/support/patience.h"
#include "tests/support/random_numbers.h"

namespace {

// Sessions without a terminal: their lines come from a file or a pipe.
class TypedLines : public testing::Test {
 protected:
  struct Answer {
    std::string shown;
    int code;
  };

  // The process number keeps test programs that run at the same time out of each other's folders.
  // Sessions see this folder as C:\, so a file saved there can be looked for under home_.
  TypedLines() : home_(std::filesystem::path(testing::TempDir()) / ("typed" + std::to_string(getpid()))) {
    std::filesystem::create_directories(home_);
  }
  ~TypedLines() override { std::filesystem::remove_all(home_); }

  Answer fromFile(const std::string& lines, const std::string& more = "") {
    // The stream is a temporary, so the file is closed and complete before the program starts.
    // Each call overwrites the lines of the one before.
    std::ofstream(home_ / "lines.txt") << lines;
    // What is in more comes before the program's name, where the shell takes LANG=... as a setting
    // for this one command.
    return run(more + " " + kProgram + " lines.txt");
  }
  Answer fromPipe(const std::string& lines, const std::string& more = "") {
    std::ofstream(home_ / "lines.txt") << lines;
    return run(more + " " + kProgram + " < lines.txt");
  }
  Answer run(const std::string& command) {
    const std::string line =
        "cd " + home_.string() + " && export KSTX_HOME=" + home_.string() + " && " + command;
    // The redirection belongs to the last command of the line, which is the program also when
    // something is piped into it. Its errors so arrive among its output.
    std::FILE* output = popen((line + " 2>&1").c_str(), "r");
    Answer answer;
    char bytes[4096];
    while (const std::size_t count = std::fread(bytes, 1, sizeof bytes, output))
      answer.shown.append(bytes, count);
    const int status = pclose(output);
    // -1 can't be mistaken for an exit code, as those are 0 to 255.
    answer.code = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    return answer;
  }

  const std::string kProgram = std::filesystem::path(kModulePath).parent_path() / "kstx";
  const std::filesystem::path home_;
};

bool has(const std::string& text, const std::string& part) { return text.find(part) != std::string::npos; }

TEST_F(TypedLines, AreCommentsBehindASemicolonExceptInTexts) {
  const std::string lines =
      "circle 1,1 1\n; erase all\nmtext 0,0 90,-50\n!Attention\n;note\n!key ctrl+enter\nlist "
      "all\n\nquit\nno\n";
  for (const Answer& answer : {fromFile(lines), fromPipe(lines)}) {
    // The circle and the text: had the line behind the semicolon been carried out, the circle
    // would be gone. Inside the text both the semicolon and an exclamation mark that begins no
    // known step are kept.
    EXPECT_TRUE(has(answer.shown, "2 found")) << answer.shown;
    EXPECT_TRUE(has(answer.shown, "contents: !Attention\\P;note")) << answer.shown;
    EXPECT_EQ(answer.code, 0);
  }
}

// The patterns are applied one after the other, each to the result of the one before, so their
// order can matter.
std::string replaced(std::string text, std::initializer_list<std::pair<const char*, const char*>> codes) {
  for (const auto& [code, now] : codes) text = std::regex_replace(text, std::regex(code), now);
  return text;
}

// Marks that the list would give them would stand in front of their own.
TEST_F(TypedLines, OfTextsStandAsTheyAreWritten) {
  std::vector<std::string> notes{"1. Walls of brick,\n   200 thick\n2. Doors",
                                 "A. General\n1. Walls\nB. Site",
                                 "1. General\n1.1 Scope\n1.2 Aim\n2. Concrete", "- 0.15 screed\n+ 3.00 slab"};
  RandomNumbers random;
  const auto oneOf = [&](const auto& all) { return std::string(all[random() % std::size(all)]); };
  for (int i = 0; i < 40; ++i) {
    constexpr const char *kMarks[] = {"1", "2", "3", "a", "b", "-", "*"}, *kEnds[] = {". ", ") ", ".1 ", " "},
                         *kTexts[] = {"dry",      "2. floor", "1.1 m",     "- 5 mm",
                                      "a) or b)", "(2) pcs",  "2. 3. 2027"};
    // The reference stays valid while the lines are added, because nothing else is put into notes
    // until the next round.
    std::string& note = notes.emplace_back("1. Shell");
    for (int line = 0; line < 5; ++line) note += "\n" + oneOf(kMarks) + oneOf(kEnds) + oneOf(kTexts);
  }
  std::string lines;
  // All 44 notes are typed in one session, each ended and listed before the next begins.
  for (const std::string& note : notes)
    lines += "mtext 0,0 900,-50\n" + note + "\n!key ctrl+enter\nlist last\n\n";
  for (const Answer& answer : {fromFile(lines), fromPipe(lines)}) {
    // Takes out the paragraph codes and turns tabs and paragraph ends back into blanks and line
    // ends, so that the contents can be compared with the note as it was typed.
    const std::string shown = replaced(answer.shown, {{R"(\\p[^;]*;)", ""}, {"\t", " "}, {R"(\\P)", "\n"}});
    for (const std::string& note : notes) EXPECT_TRUE(has(shown, "contents: " + note + "\n")) << note;
  }
}

TEST_F(TypedLines, OfListsCanBeTypedAgain) {
  const std::string list = "1. Wals\n2. Doors\n3. Roof\n", first = "!key ctrl+home\n!key shift+end\n";
  // The expected contents have ">" for a tab and no paragraph codes. In the first case the undo
  // takes back the mistyped second line, and the new "2." must become an item of the same list.
  const struct {
    std::string typed, contents;
  } cases[] = {
      {"1. Walls\n2. Dors\n!key ctrl+z\n2. 1/2\" pipe", R"(1.>Walls\P2.>{\H0.7x;\S1/2;}" pipe)"},
      {list + "x\ny\n!key ctrl+z\nz", R"(1.>Wals\P2.>Doors\P3.>Roof\Px\Pz)"},
      {list + first + "!type 1. Walls", R"(1.>Walls\P2.>Doors\P3.>Roof)"},
      {"Guests:\n1. Ann\n2. \n3. ", R"(Guests:\P1.>Ann\P2.>\P3.>)"},
      {"1. Ann\n2. \n!key ctrl+enter\nddedit last\n!key ctrl+end\n\n3. Dora", R"(1.>Ann\P2.>\P3.>Dora)"},
      {"Old\n!key ctrl+enter\nddedit last\n1. Walls\n2. Doors", R"(1.>Walls\P2.>Doors\POld)"},
      {"- a\n-- b\n+/- 0.00\n- c", R"(->a\P-->b\P+/- 0.00\P->c)"},
  };
  const Answer clauses =
      fromFile("mtext 0,0 900,-50\n1. A\nfor all\n1.1. B\n- C\n!key ctrl+enter\nlist last\n\n");
  EXPECT_TRUE(has(clauses.shown, "\\pi-5,l7,t7;1.1.\tB\\P-\tC\n")) << "further in" << clauses.shown;

  std::string lines, expected;
  for (const auto& [typed, contents] : cases) {
    lines += "mtext 0,0 900,-50\n" + typed + "\n!key ctrl+enter\n";
    // Cases with ddedit need one more empty line to leave the command before the list.
    lines += (has(typed, "ddedit") ? "\n" : "") + std::string("list last\n\n");
    expected += contents + "\n";
  }
  const std::string all = replaced(fromFile(lines).shown, {{R"(\\p[^;]*;|\\A1;)", ""}, {"\t", ">"}});
  // The dot matches no line end, so each match is the contents of one text. They are joined and
  // compared in one go, which also checks their order and number.
  const std::regex contents("contents: (.*\n)");
  std::string shown;
  for (std::sregex_iterator at(all.begin(), all.end(), contents), end; at != end; ++at) shown += at->str(1);
  EXPECT_EQ(shown, expected);
}

TEST_F(TypedLines, TellByTheExitCodeThatACommandFailed) {
  EXPECT_EQ(fromPipe("circle 1,1 1\nquit\nno\n").code, 0);
  // The input ends with a changed drawing and no answer about it, unlike above, where "no" gives
  // it up on purpose.
  EXPECT_EQ(fromPipe("circle 1,1 1\n").code, 1) << "nobody has saved it";
  for (const char* lines :
       {"nonsense\n", "!click 99\n", "!copycells C:\\none.xlsx!Prices\n", "circle 1,1 wide\n2\n",
        "vslide none\n\n!esc\n", "filedia 0\nvslide none\n\n", "filedia 0\nscript none\n",
        "layer set none\n\n", "layout Layout1\nfiledia 0\nexportlayout C:\\none\\sheet\n"}) {
    EXPECT_EQ(fromPipe(lines).code, 1) << lines;
    EXPECT_EQ(fromFile(lines).code, 1) << lines;
  }
  // After the failed open, the erase and the save would hit the wrong drawing. Neither may run,
  // and the erase may not even be echoed.
  const Answer stopped = fromFile("circle 1,1 1\nopen\nmissing.dwg\nerase all\n\nqsave\nplan\n");
  EXPECT_EQ(stopped.code, 1);
  EXPECT_TRUE(has(stopped.shown, "The rest of the file was not done.")) << stopped.shown;
  EXPECT_FALSE(has(stopped.shown, "erase"));
  EXPECT_FALSE(std::filesystem::exists(home_ / "plan.dwg"));
}

TEST_F(TypedLines, ShowTheLinesOfAMessage) {
  const std::string shown = fromFile(
                                "table 0,100 4 3\n!press 3,97\n!release 83,97\n!key ctrl+c\n!press 43,71\n"
                                "!release 43,71\n!key ctrl+v\n!click ok\n!key esc\n")
                                .shown;
  EXPECT_TRUE(has(shown, "target range.\n\nWhen you select")) << shown;
}

// Layers and files would get wrong names.
TEST_F(TypedLines, StopWhereTheirLettersAreThoseOfAnotherCountry) {
  // The byte FC alone is no valid UTF-8. With a Japanese setting the session has to stop there,
  // after the first circle and before the second; with a German one the same lines run through.
  const char* lines = "circle 1,1 1\n-layer make T\xFCren\n\ncircle 2,2 2\nquit\nno\n";
  const Answer stopped = fromPipe(lines, "LANG=ja_JP.UTF-8");
  EXPECT_EQ(stopped.code, 1);
  EXPECT_TRUE(has(stopped.shown, "1,1")) << stopped.shown;
  EXPECT_TRUE(has(stopped.shown, "another country's encoding")) << stopped.shown;
  EXPECT_FALSE(has(stopped.shown, "2,2")) << stopped.shown;
  EXPECT_EQ(fromPipe(lines, "LANG=de_DE.UTF-8").code, 0);
}

TEST_F(TypedLines, StopWhereTheDrawingTheyAreMeantForIsntThere) {
  ASSERT_EQ(fromPipe("circle 1,1 1\nsaveas plan\n").code, 0);
  std::ofstream(home_ / "damaged.dwg") << "nothing";
  for (const char* failure :
       {"open damaged\n", "open none\n", "filedia 0\nopen none\n", "saveas /none/plan\n",
        "filedia 0\nsaveas /none/plan\n", "fileopen damaged\n", "exportlayout sheet\n"}) {
    const std::string lines = std::string("open plan\n") + failure, others = "erase all\n\nqsave\n";
    // Two separate printf calls, so that the remaining lines may arrive only after the failure.
    // They have to be dropped then too.
    const Answer late = run("(printf '" + lines + "'; printf '" + others + "') | " + kProgram);
    for (const Answer& answer : {fromPipe(lines + others), late}) {
      EXPECT_TRUE(has(answer.shown, "The rest of the input was not done.")) << answer.shown;
      EXPECT_EQ(answer.code, 1);
    }
    // The circle is still in the file, so neither the erase nor the save behind the failure was
    // done to the plan.
    EXPECT_TRUE(has(fromPipe("open plan\nlist all\n\n").shown, "1 found")) << failure;
  }
  EXPECT_TRUE(has(fromPipe("nonsense\ncircle 1,1 1\nlist all\n\n").shown, "1 found"))
      << "other failures stop no pipe";
}

TEST_F(TypedLines, AreNoTextsWhereTheyWereRefusedAsSteps) {
  const Answer answer = fromPipe(
      "table 10,170 4 3\n!dblclick 15,165\n7\n!press 700,165\n!check the wall\n!key ctrl+enter\nlist "
      "last\n\nmtext 0,0 90,-50\n!press 700,165\n!click here\n!key ctrl+enter\nlist last\n\n");
  EXPECT_TRUE(has(answer.shown, "\"!press 700,165\" can't be done here.")) << answer.shown;
  // The refused step leaves the cell open with its 7, and the next line goes in as text although
  // it begins with an exclamation mark.
  EXPECT_TRUE(has(answer.shown, "A1: 7\n")) << answer.shown;
  EXPECT_TRUE(has(answer.shown, "!check the wall\n")) << answer.shown;
  EXPECT_TRUE(has(answer.shown, "contents: !click here\n")) << answer.shown;
}

TEST_F(TypedLines, AnswerNothingElseWhenTheyWereRefused) {
  const struct {
    const char* lines;
    // A refused word takes the rest of its line with it. In the first case "2o" is no height, so
    // "45 7" is dropped and the next lines give the height 5, the angle 0 and the text. Otherwise
    // 45 would become the height.
    const char* shown;  // of what is there then
  } kRefused[] = {
      {"-text 5,5 2o 45 7\n5\n0\nHello\n", "text: Hello"},
      {"circle 5,5 x 7\n3\n", "radius 3.0000"},
      {"circle 5,5 3\nerase lasst 5,8\n\n", "radius 3.0000"},
      {"circle 5,5 3\nersae erase all\n\n", "radius 3.0000"},
      {"table 10,170 4 3\ntable write last A4 Washer\ntable write last A5 U 100\n", "A4: Washer"},
      {"script none\ncircle 5,5 3\n", "radius 3.0000"},
      {"circle 5,5 3\ncircle 50,50 3\nerase last\n\nmvoe last\n\n5,8 7,7\n\n", "radius 3.0000"},
  };
  for (const auto& [lines, shown] : kRefused) {
    const Answer answer = fromPipe(std::string(lines) + "list all\n\n");
    EXPECT_TRUE(has(answer.shown, shown)) << lines << answer.shown;
    EXPECT_EQ(answer.code, 1) << lines;
  }
  ASSERT_EQ(fromPipe("circle 1,1 1\nsaveas plan\n").code, 0);
  // Closing the changed drawing asks whether to save it, and "open other" is no answer to that.
  // The plan must keep its single circle.
  fromPipe("open plan\ncircle 5,5 3\nclose\nopen other\nlist all\n\n");
  EXPECT_TRUE(has(fromPipe("open plan\nlist all\n\n").shown, "1 found"))
      << "nobody has said that it is saved";
}

TEST_F(TypedLines, DoTheSameInAFileAndAScript) {
  const struct {
    const char* lines;
    const char* shown;
  } kLines[] = {
      // Blanks around words are no answers.
      {"circle 1,1 1\nsaveas plan\nerase all \n \nclose \nno \nopen \nplan\nlist all\n\n", "1 found"},
      {"circle 1,1 2\ncircle 1,1 3\nu \nlist all\n\n", "2 found"},
      {"  line 0,0  5,5 \n 9,9\n \nlist all\n\n", "4 found"},
      {"-text\n0,50 \n50\n0\nFront  view\nlist last\n\n", "text: Front  view"},
      // Texts and dialogs take the lines that come.
      {"ddedit last\n!key ctrl+a\nIssued 2026\n\nlist last\n\n", "text: Issued 2026"},
      {"mtext 0,0 90,-50\nHi\n!key ctrl+enter\nlist last\n\n", "contents: Hi\n"},
      {"table 10,170 4 3\n!dblclick 15,165\nBolt\n!key tab\n7\n!key ctrl+enter\nlist last\n\n", "B2: 7\n"},
      {"table 10,170 4 4\ntable edit last A1\nBolt\t12\t0.35\nNut\t\t!esc\n\t9\n!key ctrl+enter\nlist "
       "last\n\n",
       "C1: 0.35\n  A2: Nut\n  C2: !esc\n  B3: 9\n"},
      {"options\nprofiles\ncancel\ncircle 1,1 77\nlist last\n\nquit\nno\n", "radius 77"},
  };
  std::string all;
  // The entries run as one session and build on each other. "4 found", for example, is the circle
  // from the plan, the one left after the undo and two line segments.
  for (const auto& [lines, shown] : kLines) all += lines;
  std::ofstream(home_ / "work.scr") << all;
  for (const bool isScript : {false, true}) {
    // Otherwise the second pass would find the plan of the first, and saveas could ask a question
    // for which there is no line.
    std::filesystem::remove(home_ / "plan.dwg");
    const Answer answer = isScript ? fromPipe("script C:\\work.scr\n") : fromFile(all);
    for (const auto& [lines, shown] : kLines) EXPECT_TRUE(has(answer.shown, shown)) << lines << answer.shown;
    EXPECT_EQ(answer.code, 0) << answer.shown;
  }
}

TEST_F(TypedLines, StopInAScriptWhereSomethingElseWaits) {
  // The dialog stays open, so the lines behind it must not be taken as commands. The script ends
  // there, while the pipe that started it goes on and still finds the circle.
  std::ofstream(home_ / "work.scr") << "circle 1,1 1\noptions\nerase all\n\nqsave\nplan\n";
  const Answer answer = fromPipe("script C:\\work.scr\nlist all\n\n");
  EXPECT_TRUE(has(answer.shown, "The script has stopped here.")) << answer.shown;
  EXPECT_TRUE(has(answer.shown, "1 found")) << answer.shown;
  EXPECT_EQ(answer.code, 1);
}

TEST_F(TypedLines, GiveUpWithAnEmptyOneBehindAWrongAnswer) {
  for (const char* lines :
       {"move last\n\n1,1\n2,z\n\n", "copy last\n\n1,1\n2,z\n\n\n", "mirror last\n\n0,0 0,9\nyse\n\n"}) {
    const Answer answer = fromPipe(std::string("circle 5,5 3\n") + lines + "list all\n\n");
    EXPECT_TRUE(has(answer.shown, "X=5.0000 Y=5.0000")) << answer.shown;
    EXPECT_FALSE(has(answer.shown, "2 found")) << answer.shown;
  }
}

TEST_F(TypedLines, ShowWhatTheyBecomeBesideATextThatStoodThere) {
  const std::string cells = "table 10,170 4 3\ntable write last A1 6\n!dblclick 15,165\n",
                    text = "-text 5,5 5 0 6\nddedit last\n!key home\n";
  for (const std::string& begun : {cells, text}) {
    // The 8 is typed in front of the 6 that was there, and the line shows both. If everything was
    // selected first, the 6 is replaced and there is nothing to show beside the 8.
    EXPECT_TRUE(has(fromPipe(begun + "8\n!key ctrl+enter\n").shown, "8|6")) << begun;
    EXPECT_FALSE(has(fromPipe(begun + "!key ctrl+a\n8\n!key ctrl+enter\n").shown, "8|\n")) << begun;
  }
}

TEST_F(TypedLines, BeginTextsInSelectedCellsAlsoWithLettersThatAreOnNoKey) {
  for (const std::string text : {"Öl", "−2", "€5", "螺栓"}) {
    const Answer answer = fromPipe("table 10,170 4 3\n!press 15,165\n!release 15,165\n!type " + text +
                                   "\n!key ctrl+enter\nlist last\n\n");
    EXPECT_TRUE(has(answer.shown, "A1: " + text + "\n")) << answer.shown;
  }
}

TEST_F(TypedLines, EndATextWhateverStandsOpenBesideIt) {
  fromFile("mtext 0,0 90,-50\nHi\n!rpress 5 5\n!click 64520\n!key ctrl+enter\n");  // with a panel from now on
  for (const char* beside :
       {"!set 4002 5\n", "!set 4002 wide\n", "!key ctrl+r\n", "!key ctrl+r\n!set 4002 wide\n"}) {
    const Answer answer =
        fromFile(std::string("mtext 0,0 90,-50\nHi\n") + beside + "!key ctrl+enter\nsaveas plate\n");
    EXPECT_TRUE(has(answer.shown, "Saved C:\\plate.dwg")) << beside << answer.shown;
    // Makes sure that the next round's saveas again meets no existing file.
    std::filesystem::remove(home_ / "plate.dwg");
  }
}

TEST_F(TypedLines, ChooseEntriesOfMenusByTheirTexts) {
  const std::string menu = "table 10,170 4 3\n!press 15,165\n!release 15,165\n!rpress 15,165\n";
  const Answer one = fromPipe(menu + "Insert Above\n!key esc\nlist last\n\n");
  EXPECT_TRUE(has(one.shown, "5 rows")) << one.shown;
  // More than one entry fits "Delete", so none is chosen: the matches are listed and the table
  // keeps its 4 rows. "Insert Above" fits one entry and makes it 5.
  const Answer several = fromPipe(menu + "Delete\n!esc\n!key esc\nlist last\n\n");
  EXPECT_TRUE(has(several.shown, "stands there more than once: ")) << several.shown;
  EXPECT_TRUE(has(several.shown, "4 rows")) << several.shown;
}

TEST_F(TypedLines, AnswerOptions) {
  EXPECT_EQ(run(kProgram + " --version").code, 0);
  EXPECT_TRUE(has(run(kProgram + " --help").shown, "usage: kstx"));
  EXPECT_EQ(run(kProgram + " ''").code, 2);
  // The order of the redirections matters: errors are first sent to where the output goes, and
  // only then is the output sent to the full device. The message can so still be read.
  const Answer full = run("(echo list all | " + kProgram + " 2>&1 >/dev/full)");
  EXPECT_TRUE(has(full.shown, "not all of the output could be written")) << full.shown;
  EXPECT_EQ(full.code, 1);
}

TEST_F(TypedLines, GoOnWhereNoFileMayGetAsLargeAsTheDrawing) {
  // The limit is a single block, too small for a drawing. Going over it raises a signal that by
  // default ends a process, so the message and the exit code 1 show that the session lived on.
  const Answer answer = run("ulimit -f 1 && printf 'circle 0,0 5\\nsaveas plate\\n' | " + kProgram);
  EXPECT_TRUE(has(answer.shown, "plate.dwg was not saved. The disk is full or failed.")) << answer.shown;
  EXPECT_EQ(answer.code, 1);
}

TEST_F(TypedLines, MayBeChinese) {
  const Answer answer = fromPipe(
      "ｃｉｒｃｌｅ　５，５\n　２．５\nlist　all\n\nmtext\n0,0\n高度\n7\n90,-50\nx\n!key ctrl+enter\nlist "
      "last\n\ntable 0,0 3 3\ntable write last\nＢ２\n螺　栓\nlist last\n\nquit\n否\n",
      "LANG=zh_CN.UTF-8");
  EXPECT_TRUE(has(answer.shown, "radius 2.5")) << answer.shown;
  EXPECT_TRUE(has(answer.shown, "text height 7")) << answer.shown;
  // Wide letters, digits, commas and blanks count as plain ones in commands and answers, but a
  // cell's text keeps its wide blank.
  EXPECT_TRUE(has(answer.shown, "B2: 螺　栓")) << answer.shown;
  EXPECT_EQ(answer.code, 0);
}

TEST_F(TypedLines, PointWithTheMouseAtTheDrawing) {
  const Answer answer =
      fromPipe("table 10,50 3 2\n!press 15,45\n!release 15,45\n!type Bolts\n!key ctrl+enter\nlist last\n\n");
  EXPECT_TRUE(has(answer.shown, "Bolts")) << answer.shown;
  EXPECT_TRUE(has(fromPipe("!press 9999999,0\n").shown, "can't be done here"));
  EXPECT_TRUE(has(fromPipe("!type lost\n").shown, "can't be done here"));
}

TEST_F(TypedLines, AnswerQuestionsAndMenusWithTheKeysEscAndEnter) {
  // The first line is given up with Esc before it has a second point, and the other is ended by
  // Enter. With the table and the circle that makes 3.
  const Answer answer = fromPipe(
      "line 0,0\n!key esc\nline 0,0 3,4\n!key enter\n"
      "table 10,170 4 3\n!press 15,165\n!release 15,165\n!rpress 15,165\n!key esc\n!key esc\n"
      "circle 1,1 1\nlist all\n\nquit\nno\n");
  EXPECT_TRUE(has(answer.shown, "3 found")) << answer.shown;
  EXPECT_EQ(answer.code, 0);
}

TEST_F(TypedLines, TellOnlyOnceWhyCellsArentCopied) {
  std::filesystem::copy_file(std::filesystem::path(kModulePath).parent_path() / "prices.xlsx",
                             home_ / "a.xlsx");
  for (const auto& [cells, reason] : {std::pair("Nope!A1:B2", "the file has no such sheet"),
                                      std::pair("Prices!wide", "cells are named like B2:F20")}) {
    const Answer answer = fromPipe(std::string("!copycells C:\\a.xlsx!") + cells + "\n");
    EXPECT_TRUE(has(answer.shown, reason)) << answer.shown;
    // The specific reason takes the place of the general refusal, so the two must not appear
    // together.
    EXPECT_FALSE(has(answer.shown, "can't be done here")) << answer.shown;
  }
  EXPECT_EQ(fromFile("!copycells C:\\a.xlsx!Nope!A1:B2\ncircle 1,1 1\n").code, 1);
}

TEST_F(TypedLines, ShowOnlyWhatIsNewInThePanelOfTheNextText) {
  const std::string shown =
      fromPipe(
          "mtext 0,0 90,-50\nHi\n!rpress 5 5\n!click 64520\n!key ctrl+enter\n"
          "mtext 0,0 90,-50\nHi\n!key ctrl+enter\nmtext 0,0 height 7 90,-50\nHi\n!key ctrl+enter\n")
          .shown;
  const auto count = [&](const std::string& part) {
    int found = 0;
    // Moves on by one character after each match, so that the same place isn't counted twice.
    for (std::size_t at = 0; (at = shown.find(part, at)) != shown.npos; ++at) ++found;
    return found;
  };
  EXPECT_EQ(count("  4001: "), 1) << shown;  // the font
  // Once for the first text, and again for the third, whose height is 7. The second has nothing
  // new to show.
  EXPECT_EQ(count("  4002: "), 2) << shown;  // the height
}

TEST_F(TypedLines, NameFilesFromWhereTheUserIs) {
  std::filesystem::create_directories(home_ / "work/项目");
  for (const auto& [hasDialogs, name] :
       {std::pair("0", std::string("./a")), {"0", "项目/b"}, {"1", "./c"}, {"1", "项目/d"}}) {
    std::ofstream(home_ / "lines.txt")
        << "filedia " << hasDialogs << "\ncircle 0,0 5\nmslide " << name << "\nvslide " << name << "\ndxfout "
        << name << "\nlayout Layout1\nexportlayout " << name << "_sheet\nno\nsaveas " << name
        << "\nnew\ninsert " << name << "\n7,7\nxattach " << name << "_sheet\n8,8\nquit\nno\n";
    // Starts in a subfolder while KSTX_HOME stays at the folder above, so the files show whether
    // names are resolved from the working folder.
    const Answer answer = run("cd work && " + kProgram + " < ../lines.txt");
    EXPECT_EQ(answer.code, 0) << answer.shown;
    for (const char* ending : {".sld", ".dxf", "_sheet.dwg", ".dwg"})
      EXPECT_TRUE(std::filesystem::exists(home_ / "work" / (name + ending))) << name << ending;
  }
}

TEST_F(TypedLines, NameNoPipesAsFiles) {
  for (const char* name : {"a.csv", "a.dwg", "a.sld", "a.dxf"})
    ASSERT_EQ(mkfifo((home_ / name).c_str(), 0600), 0);
  for (const char* lines :
       {"table 0,0 2 2\ntable link last A1:B2 Parts\nC:\\a.csv\ndatalinkupdate\n\nk\n", "insert a\n",
        "open a\n\n!esc\n", "xattach a\n\n!esc\n", "vslide a\n\n!esc\n", "dxfin a\n\n!esc\n"}) {
    std::ofstream(home_ / "lines.txt") << lines;
    const auto longest = std::to_string(std::chrono::seconds(kPatience).count());
    // Opening a pipe that nobody writes to would block for good. timeout then ends the program and
    // gives a code of its own, so 1 shows that the session refused the name and ended by itself.
    ASSERT_EQ(run("timeout " + longest + " " + kProgram + " < lines.txt").code, 1) << lines;
  }
}

TEST_F(TypedLines, PointAtCellsBelowTheToolbarOfTheirTable) {
  const Answer one = fromPipe(
      "table 10,294 3 2\n!press 15,290\n!release 15,290\n!rpress 15,290\n!click 65245\n!key esc\nlist "
      "last\n\n");
  EXPECT_TRUE(has(one.shown, "4 rows")) << one.shown;
  const Answer all =
      fromPipe("table 10,294 32 2\n!press 15,290\n!release 15,290\n!drag 15,290 55,10\n!key esc\n");
  EXPECT_TRUE(has(all.shown, "Selected cells: A1:B32")) << all.shown;
}

// Examples stand behind four blanks; what they do stands further right, also alone for an empty line.
std::string examplesOf(std::istream& topic) {
  std::string examples;
  for (std::string line; std::getline(topic, line);)
    if (line.starts_with("    ")) examples += line.substr(4, line.find("  ", 4) - 4) + "\n";
  return examples;
}

TEST_F(TypedLines, WorkAsTheTopicsOfHelpShowThem) {
  std::ofstream(home_ / "office.cuix") << R"({"Group": "Office", "Toolbars": ["Draw", "Modify"]})";
  int shown = 0;
  for (const auto& file : std::filesystem::directory_iterator(englishFolder() / "../help")) {
    std::ifstream topic(file.path());
    std::string title;
    std::getline(topic, title);
    EXPECT_TRUE(has(fromFile("help " + file.path().stem().string()).shown, title + "\n")) << title;

    const std::string examples = examplesOf(topic);
    shown += !examples.empty();
    // The examples of a topic run as one session in their written order, and the two lines added
    // leave it without saving.
    const Answer answer = fromFile(examples + "quit\nno\n");
    EXPECT_EQ(answer.code, 0) << title << "\n" << answer.shown;
  }
  // Topics without examples pass trivially, so the count guards against a changed indentation that
  // would hide them all. It has to be adjusted when another topic gets examples.
  EXPECT_EQ(shown, 6);
}

TEST_F(TypedLines, NameTheButtonsOfDialogsWithoutTheirDots) {
  const Answer answer = fromPipe("options\nprofiles\nadd\nOffice\nok\n");
  EXPECT_TRUE(has(answer.shown, "Office")) << answer.shown;
  EXPECT_FALSE(has(answer.shown, "can't be done here")) << answer.shown;
}

}  // namespace
