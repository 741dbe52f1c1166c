/*
 * Plays the macro commands and their dialogs through typed steps, then compares the loaded
 * projects, the printed text and the recorded calls with what is expected. The fixture writes
 * tools.vbi and other.vbi before a test starts but loads neither, so a test begins by loading what
 * it needs. loaded() flattens the projects of host.vba into one text, which makes a single
 * comparison cover their order, their macros and the spelling of both. Failures of the macro
 * engine are staged with setAnswer on the call log. The last test replaces fixed expectations by a
 * model that goes through the same random steps.
 */
#include "kxcore/vba.h"

#include "host/applications/applications.h"
#include "host/files/recovery.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/file/damaged_drawing.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/vba/manager.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/strings/text_encoding.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

constexpr const wchar_t* kTools = L"C:\\tools.vbi";

// A user with macros in files and in drawings.
class Macros : public CommandTest {
 protected:
  Macros() {
    writeProject(kTools, {"Draw", "Count"});
    writeProject(L"C:\\other.vbi", {"Draw"});
  }

  void writeProject(const wchar_t* path, const std::vector<std::string>& macros) {
    // The macros all go into one module, Module1, which is why calls are expected as Module1.Draw.
    // The closing end line matters: a file without it is refused as having a wrong format, as
    // cut.vbi shows below.
    std::string text = "KSTX macros 1\nmodule Module1\n";
    for (const std::string& name : macros) text += "sub " + name + "\n";
    host.machine.files.replace(path, text + "end\n");
  }
  std::wstring shownBy(std::initializer_list<const wchar_t*> steps) {
    // Without the clearing, a message left by earlier steps could satisfy the check.
    host.machine.transcript.clear();
    type(steps);
    return shown();
  }
  bool holds(const std::wstring& text, std::wstring_view part) {
    return text.find(part) != std::wstring::npos;
  }
  // Every loaded project with its macros, as "location: A B; ".
  std::wstring loaded() {
    std::wstring all;
    for (const auto& project : host.vba.all()) {
      KxString location;
      project->location(location);
      all += std::wstring(location.view()) + L":";
      // A macro of a broken module is written with " !" before its name, so an expectation with
      // plain spaces also says that its module is intact. A project without macros leaves just its
      // colon, as in "C:\CAPS.VBI:; ".
      for (const auto& part : project->code->modules)
        for (const auto& macro : part->procedures) all += (part->isBroken() ? L" !" : L" ") + macro->name;
      all += L"; ";
    }
    return all;
  }
};

TEST_F(Macros, RunFromTheProjectThatIsMeant) {
  // The folder has an exclamation mark of its own, so C:\My!Macros\new.vbi!Fresh holds two, and
  // the name must be split at the last one.
  host.machine.files.makeFolder(L"C:\\My!Macros");
  writeProject(L"C:\\My!Macros\\new.vbi", {"Fresh"});
  // With no project loaded a bare name gives an execution error; once projects are loaded, an
  // unknown name gives "macro not found" instead.
  EXPECT_TRUE(holds(shownBy({L"-vbarun", L"Draw"}), L"执行错误"));
  // The order decides the first case: both files have a Draw, and the bare name is expected to run
  // that of other.vbi, loaded first. new.vbi isn't loaded here at all, yet its full path must be
  // enough to run Fresh.
  type({L"-vbaload", L"other.vbi", L"-vbaload", kTools});
  const struct {
    const wchar_t *typed, *ran;
  } cases[] = {{L"draw", L"runMacro(C:\\other.vbi!Module1.Draw)"},
               {L"module1.COUNT", L"runMacro(C:\\tools.vbi!Module1.Count)"},
               {L"tools.vbi!Draw", L"runMacro(C:\\tools.vbi!Module1.Draw)"},
               {L"C:\\My!Macros\\new.vbi!Fresh", L"runMacro(C:\\My!Macros\\new.vbi!Module1.Fresh)"}};
  for (const auto& c : cases) EXPECT_TRUE(holds(callsOf({L"-vbarun", c.typed}), c.ran)) << c.typed;
  for (const wchar_t* unknown : {L"Nothing", L"tools.vbi!Nothing", L"nosuch.vbi!Draw"})
    EXPECT_TRUE(holds(shownBy({L"-vbarun", unknown}), L"未找到宏。")) << unknown;
}

TEST_F(Macros, AreLoadedAndUnloadedByTheirFiles) {
  host.machine.files.replace(L"C:\\notes.txt", "");
  host.machine.files.replace(L"C:\\CAPS.VBI", "KSTX macros 1\nend\n");
  // The end line is left out on purpose, so that loading fails on the contents and not on the
  // name.
  host.machine.files.replace(L"C:\\cut.vbi", "KSTX macros 1\nmodule Module1\n");
  // A name that doesn't end in .vbi gets the extension even if it has another one: notes.txt
  // exists, but notes.txt.vbi is looked for. The second ok answers that message, after which the
  // same dialog still accepts tools.
  const std::wstring look = shownBy(
      {L"vbaload", L"!set 1152 notes.txt", L"!click ok", L"!click ok", L"!set 1152 tools", L"!click ok"});
  EXPECT_TRUE(holds(look, L"C:\\notes.txt.vbi\nNo such file")) << look;
  type({L"vbaload", L"!set 1152 CAPS.VBI", L"!click ok"});
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Draw Count; C:\\CAPS.VBI:; ");
  EXPECT_TRUE(holds(shownBy({L"-vbaload", L"cut.vbi", L"!click ok"}), L"文件格式错误"));
  EXPECT_TRUE(holds(shownBy({L"-vbaload", L"nosuch.vbi"}), L"文件名无效。"));
  // other.vbi exists on the disk but isn't loaded, and unloading goes by what is loaded.
  EXPECT_TRUE(holds(shownBy({L"vbaunload", L"other.vbi"}), L"文件名无效。"));
  // caps.vbi has to find C:\CAPS.VBI, so case doesn't count. The empty result afterwards also
  // shows that the refused cut.vbi left no project behind.
  type({L"vbaunload", L"tools.vbi", L"vbaunload", L"caps.vbi"});
  EXPECT_EQ(loaded(), L"");
}

TEST_F(Macros, OfTheStartupSuiteAreLoaded) {
  type({L"appload", L"!click 42661", L"!click 42669", L"!set 1152 tools.vbi", L"!click ok", L"!click 42671",
        L"!click 42655"});
  // Putting a file into the suite doesn't load it yet; that waits for startupLoaders.run(), called
  // by hand below in place of a new start.
  EXPECT_EQ(loaded(), L"");
  host.startupLoaders.run();
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Draw Count; ");
}

TEST_F(Macros, AreConvertedOnlyFromFilesThatWereNamedWhole) {
  // 3 + 256 + 4 = 263 characters, four more than the 259 that may be entered. The first 259 are
  // "C:\" and the x's, which is why the failure is expected to be told with an x before the colon
  // and not with .vbi.
  const std::wstring tooLong = L"C:\\" + std::wstring(256, L'x') + L".vbi";
  const std::wstring look = shownBy({L"vbacompatible", kTools, tooLong.c_str()});
  EXPECT_TRUE(holds(look, L"C:\\tools.vbi: convert succeed!")) << look;
  EXPECT_TRUE(holds(look, L"x: convert failed!")) << look;
  // Two names were given but one call is recorded: the name that is too long must fail before the
  // converter is asked.
  EXPECT_EQ(host.machine.calls.count(L"VbaCompatible"), 1u);
  EXPECT_FALSE(holds(shownBy({L"vbacompatible", kTools, L"!esc"}), L"convert succeed!"));
}

TEST_F(Macros, NeedVisualBasic) {
  host.vba.isInstalled = false;
  // No further steps are given, so the refusal has to come before a command asks its first
  // question.
  for (const wchar_t* command : {L"vbaman", L"vbarun", L"-vbarun", L"vbaload", L"-vbaload", L"vbaide",
                                 L"vbastmt", L"vbaunload", L"vbanew", L"vbacompatible"})
    EXPECT_TRUE(holds(shownBy({command}), L"please install VBA7.1")) << command;
}

TEST_F(Macros, StayInTheirDrawing) {
  type({L"-vbaload", kTools});
  // Loading a project from a file leaves the drawing unmodified, whereas embedding it below counts
  // as a change that must be saved.
  EXPECT_FALSE(drawing.isModified());
  type({L"vbaman", L"!set 62007 tools", L"!click 62008", L"!click 62016"});
  EXPECT_TRUE(drawing.isModified());
  ASSERT_EQ(drawing.database->saveAs(L"C:\\plan.dwg"), Kstx::eOk);
  host.documents.close(drawing);
  // Closing the drawing takes its embedded copy along; the project from the file is independent of
  // it and stays.
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Draw Count; ");
  host.documents.openDocumentFile(L"C:\\plan.dwg");
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Draw Count; C:\\plan.dwg: Draw Count; ");
  EXPECT_FALSE(host.documents.current()->isModified());
  // The script has to run the macro by its full name with vbarun, the command that otherwise opens
  // a dialog.
  host.machine.files.replace(L"C:\\run.scr", "vbarun C:\\plan.dwg!Module1.Draw\n");
  for (const auto& steps :
       {std::pair{L"-vbarun", L"C:\\plan.dwg!Module1.Draw"}, {L"script", L"C:\\run.scr"}}) {
    // Set anew in each round, so that both the typed command and the script start with file
    // dialogs turned off.
    host.variables.set(L"FILEDIA", short{0});
    EXPECT_TRUE(holds(callsOf({steps.first, steps.second}), L"runMacro(C:\\plan.dwg!Module1.Draw)"))
        << steps.first;
  }
  // The steps below answer a file dialog, so dialogs must be on again.
  host.variables.set(L"FILEDIA", short{1});

  // Two ways to back out: cancel at the question whether to save, and yes followed by cancel in
  // the file dialog. Neither may remove the project.
  type({L"vbaman", L"!click 62006", L"!click cancel", L"!click 62006", L"!click yes", L"!click cancel",
        L"!click 62016"});
  EXPECT_TRUE(holds(loaded(), L"plan.dwg: Draw Count; ")) << "the user gave up, or its saving did";
  type({L"vbaman", L"!click 62006", L"!click yes", L"!set 1152 kept", L"!click ok", L"!click 62016"});
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Draw Count; ");
  // The list of loaded projects alone wouldn't show whether the macros are still stored in the
  // drawing's database.
  EXPECT_EQ(storedMacros(*host.documents.current()->database), L"");
  type({L"-vbaload", L"kept.vbi"});
  EXPECT_TRUE(holds(loaded(), L"kept.vbi: Draw Count; "));
}

TEST_F(Macros, AreRecoveredWithADamagedDrawing) {
  type({L"-vbaload", kTools, L"vbaman", L"!set 62007 tools", L"!click 62008", L"!click 62016"});
  ASSERT_EQ(drawing.database->saveAs(L"C:\\plan.dwg"), Kstx::eOk);
  std::string text;
  host.machine.files.read(L"C:\\plan.dwg", text);
  // The last 100 bytes are cut off, so the recovery gets an incomplete file. Its macros are
  // compared with those of the drawing that is still open, not with a fixed text.
  const RecoveredDrawing recovered = recoverDrawing(text.substr(0, text.size() - 100));
  ASSERT_TRUE(recovered.drawing);
  EXPECT_EQ(storedMacros(*recovered.drawing), storedMacros(*drawing.database));
}

TEST_F(Macros, OfADrawingSurviveAutomaticEmbedding) {
  type({L"-vbaload", kTools, L"vbaman", L"!set 62007 tools", L"!click 62008", L"!click 62016"});
  host.documents.create();
  type({L"vbarun", L"!click 62024", L"!click 62030", L"!click 62033", L"!click 62028"});
  // Drawing2 is current when the setting is turned on and gets an empty project at once, shown by
  // the bare colon.
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Draw Count; Drawing1.dwg: Draw Count; Drawing2.dwg:; ");

  // This round goes through the same dialog without the click on 62030, so the setting doesn't
  // change, and confirming it must not embed a project into the current Drawing3.
  host.documents.create();
  type({L"vbarun", L"!click 62024", L"!click 62033", L"!click 62028"});
  EXPECT_FALSE(holds(loaded(), L"Drawing3")) << "it was on already";
  // The setting is turned off and on again while attaching fails. The count must stay at three:
  // tools.vbi, Drawing1.dwg and Drawing2.dwg.
  host.machine.calls.setAnswer(L"attachProject", E_FAIL);
  type({L"vbarun", L"!click 62024", L"!click 62030", L"!click 62033", L"!click 62024", L"!click 62030",
        L"!click 62031", L"!click 62033", L"!click 62028"});
  EXPECT_EQ(host.vba.all().size(), 3u) << "nothing stays of a project that the drawing refused";
  EXPECT_FALSE(host.vba.warnsOfMacros);
}

TEST_F(Macros, AreEmbeddedIntoTheDrawingThatIsMeant) {
  Document& second = host.documents.create();
  // With both names empty, a search by name can't tell the drawings apart. The macros must go into
  // the current one, which is the second.
  drawing.name = second.name = L"";
  type({L"-vbaload", kTools, L"vbaman", L"!set 62007 tools", L"!click 62008", L"!click 62016"});
  EXPECT_EQ(storedMacros(*drawing.database), L"");
  EXPECT_NE(storedMacros(*second.database), L"");
}

TEST_F(Macros, AreMadeReplacedAndDeleted) {
  type({L"-vbaload", kTools});
  // In the scope of one project, from an edited name of another macro.
  type({L"vbarun", L"!set 62025 C:\\tools.vbi", L"!set 62017 Module1.Measure", L"!click 62021"});
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Draw Count Measure; ");
  // A name that would break the module is refused; the dialog stays.
  type({L"vbarun", L"!set 62025 C:\\tools.vbi", L"!set 62017 A():Kill", L"!click 62021", L"!set 62017 2nd",
        L"!click 62021", L"!click 62028"});
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Draw Count Measure; ");
  // draw matches the existing Draw regardless of case, so the user is asked. After no the dialog
  // is still open for a second try; after yes the old macro goes and the new one is added last,
  // with the spelling as typed.
  type({L"vbarun", L"!set 62025 C:\\tools.vbi", L"!set 62017 draw", L"!click 62021", L"!click no",
        L"!click 62021", L"!click yes"});
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Count Measure draw; ");
  // From here on removing a macro fails. Deleting must then leave the list alone, and replacing
  // must not add a second draw beside the one that couldn't go.
  host.machine.calls.setAnswer(L"IVbaProcedure.remove", E_FAIL);
  const std::wstring look = shownBy({L"vbarun", L"!click 62022", L"!click yes", L"!set 62025 C:\\tools.vbi",
                                     L"!set 62017 draw", L"!click 62021", L"!click yes", L"!click 62028"});
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Count Measure draw; ") << "none could be removed";
  EXPECT_FALSE(holds(look, L"2 entries")) << look;
  // Without a project the user chooses the drawing.
  type({L"vbarun", L"!set 62017 Mine", L"!click 62021", L"!click ok"});
  EXPECT_TRUE(holds(loaded(), L"Drawing1.dwg: Mine; ")) << loaded();
}

TEST_F(Macros, AreOnlyLostWhenTheUserSaysSo) {
  const auto change = [&] {
    type({L"vbarun", L"!set 62025 C:\\tools.vbi", L"!set 62017 Module1.Measure", L"!click 62021"});
  };
  const auto isQuestion = [&](std::initializer_list<const wchar_t*> steps) {
    return holds(shownBy(steps), L"Save changes to C:\\tools.vbi?");
  };
  type({L"-vbaload", kTools});
  change();
  // The circle modifies the drawing, so quit asks twice: first about the drawing, then about the
  // project. That is why two answers follow each quit below.
  type({L"circle 1,1 1"});
  EXPECT_TRUE(isQuestion({L"quit", L"!click no", L"!click cancel", L"circle 1,1 2"}));
  // The second circle was typed after the cancelled quit. A count of two shows that the command
  // still reached the same drawing.
  EXPECT_EQ(entityCount(), 2) << "the drawing is there still";
  keepUnsavedDrawings();
  EXPECT_TRUE(host.machine.files.exists(L"C:\\Recovered\\tools.vbi"));
  EXPECT_TRUE(isQuestion({L"quit", L"!click no", L"!click yes"}));
  // No answer is given for the unloading, since the yes at quit has saved the project. Loading it
  // again reads Measure from the file and not from memory.
  type({L"vbaunload", L"tools.vbi", L"-vbaload", kTools});
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Draw Count Measure; ");
  EXPECT_FALSE(isQuestion({L"quit"}));
}

// Their file also keeps its encoding.
TEST_F(Macros, DontReplaceThoseOfAColleague) {
  std::string text;
  host.machine.files.read(kTools, text);
  // The project file is turned into UTF-16 before it is loaded, so that saving it later can be
  // checked for keeping that encoding.
  host.machine.files.replace(kTools, encodeText(text::fromUtf8(text), TextEncoding::Utf16));
  const auto saveOneMore = [&](const wchar_t* name) {
    // The joined text is a temporary that lives until the whole call ends, so its c_str() stays
    // valid while the steps are taken.
    type({L"-vbaload", kTools, L"vbarun", L"!set 62025 C:\\tools.vbi",
          (std::wstring(L"!set 62017 ") + name).c_str(), L"!click 62021"});
  };
  saveOneMore(L"Measure");
  type({L"vbaunload", L"tools.vbi", L"!click yes"});
  host.machine.files.read(kTools, text);
  EXPECT_EQ(decodeText(text).encoding, TextEncoding::Utf16);
  EXPECT_TRUE(holds(decodeText(text).text, L"Measure"));

  saveOneMore(L"Mine");
  // The file changes after the project was loaded from it. Saving must then ask a second time, and
  // no to that question keeps the project loaded with its unsaved macro.
  writeProject(kTools, {"Theirs"});
  EXPECT_TRUE(
      holds(shownBy({L"vbaunload", L"tools.vbi", L"!click yes", L"!click no"}), L"changed by somebody else"))
      << shown();
  EXPECT_TRUE(holds(loaded(), L"Mine")) << "it stays";
  // Two times yes overwrites the other version; Mine is found after loading again, so it did reach
  // the file.
  type({L"vbaunload", L"tools.vbi", L"!click yes", L"!click yes", L"-vbaload", kTools});
  EXPECT_TRUE(holds(loaded(), L"Mine")) << loaded();
}

TEST_F(Macros, AreAskedForBeforeTheirChangesGo) {
  // Three routes to the same unloading, through two dialogs and one command. They must agree on
  // what cancel and no do.
  const std::vector<std::vector<const wchar_t*>> ways = {
      {L"vbaman", L"!set 62007 tools", L"!click 62012"},
      {L"appload", L"!set 42662 tools.vbi", L"!click 42658"},
      {L"vbaunload", L"tools.vbi"}};
  const std::wstring changed = L"C:\\tools.vbi: Draw Count Measure; ";
  for (const auto& way : ways) {
    type({L"-vbaload", kTools, L"vbarun", L"!set 62025 C:\\tools.vbi", L"!set 62017 Measure",
          L"!click 62021"});
    const auto unload = [&](const wchar_t* answer) {
      host.machine.transcript.clear();
      // The steps come from a vector, which can't become an initializer list, so they are passed
      // one at a time.
      for (const wchar_t* step : way) user({step});
      // The esc ends a dialog that the chosen way leaves open after the answer.
      type({answer, L"!esc"});
      return loaded();
    };
    // A cancelled unloading is neither a wrong file name nor a success, so neither message may
    // appear.
    EXPECT_EQ(unload(L"!click cancel"), changed) << way[0];
    EXPECT_FALSE(holds(shown(), L"文件名无效。")) << shown();
    EXPECT_FALSE(holds(shown(), L"已成功卸载")) << shown();
    // No drops the added Measure without writing it, so the next way starts again from a file with
    // Draw and Count.
    EXPECT_EQ(unload(L"!click no"), L"") << way[0];
  }
}

TEST_F(Macros, WithoutAFileAreUnloadedToo) {
  // A project without a file is addressed by the name it was given. The second one is called 全局2
  // although the first is gone by then, so the numbering goes on and doesn't restart.
  const std::vector<std::vector<const wchar_t*>> ways = {
      {L"appload", L"!set 42662 全局1", L"!click 42658", L"!click 42655"}, {L"vbaunload", L"全局2"}};
  for (const auto& way : ways) {
    type({L"vbanew"});
    EXPECT_EQ(host.vba.all().size(), 1u);
    for (const wchar_t* step : way) user({step});
    type({});
    EXPECT_EQ(loaded(), L"") << shown();
  }
}

TEST_F(Macros, AreDeletedAndShownByTheTypedName) {
  type({L"-vbaload", kTools, L"vbarun", L"!set 62025 C:\\tools.vbi", L"!set 62017 module1.count",
        L"!click 62022", L"!click yes", L"!click 62028"});
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Draw; ");
  // The buttons must go by the typed name, not by the macro that is selected. Otherwise the one
  // for deleting would take Draw, which the check after the loop would notice.
  for (const wchar_t* button : {L"!click 62019", L"!click 62020", L"!click 62022"})
    EXPECT_TRUE(holds(shownBy({L"vbarun", L"!set 62017 Other", button, L"!click ok", L"!click 62028"}),
                      L"未找到宏。"))
        << button;
  EXPECT_EQ(loaded(), L"C:\\tools.vbi: Draw; ");
  EXPECT_TRUE(
      holds(callsOf({L"vbarun", L"!set 62025 C:\\tools.vbi", L"!click 62020"}), L"showCode(Module1.Draw)"));
  // The macro is found but its run fails. That must not be told as a missing macro, and the count
  // below makes sure that the run was tried.
  host.machine.calls.setAnswer(L"runMacro", -1);
  EXPECT_FALSE(holds(shownBy({L"vbarun", L"!set 62025 C:\\tools.vbi", L"!click 62018"}), L"未找到宏。"))
      << "it is there, and has failed";
  EXPECT_GT(host.machine.calls.count(L"runMacro"), 0U);
}

TEST_F(Macros, TakeTheDescriptionThatIsTypedForThem) {
  // A description belongs to the macro named at the moment of typing: Draws goes to Draw, selected
  // at first, and Measures goes to the new Measure after its name is typed.
  type({L"-vbaload", kTools, L"vbarun", L"!set 62025 C:\\tools.vbi", L"!set 62027 Draws",
        L"!set 62017 Measure", L"!set 62027 Measures", L"!click 62021"});
  const auto& macros = host.vba.all()[0]->code->modules[0]->procedures;
  ASSERT_EQ(macros.size(), 3u);
  EXPECT_EQ(macros[0]->description, L"Draws");
  EXPECT_EQ(macros[2]->description, L"Measures");
}

TEST_F(Macros, KeepTheirDescriptions) {
  // The description is typed for Count and the selection then moves to Draw, so it must be stored
  // on leaving Count. Draw, the first procedure, has to stay without one.
  type({L"-vbaload", kTools, L"vbarun", L"!set 62026 C:\\tools.vbi!Module1.Count", L"!set 62027 Counts all",
        L"!set 62026 C:\\tools.vbi!Module1.Draw", L"!click 62028"});
  const std::wstring look = shownBy({L"vbarun", L"!set 62026 C:\\tools.vbi!Module1.Count", L"!click 62028"});
  EXPECT_TRUE(holds(look, L"Counts all")) << look;
  EXPECT_EQ(host.vba.all()[0]->code->modules[0]->procedures[0]->description, L"");
}

TEST_F(Macros, SayWhenTheNameOfTheirFileIsTooLong) {
  const std::wstring name(300, L'a');
  EXPECT_TRUE(holds(shownBy({L"-vbaload", name.c_str()}), L"输入过长，最多 259 个字符。"));
}

TEST_F(Macros, RunInTheScopeThatIsChosen) {
  // other.vbi is loaded first and has a Draw too, so running the one from tools.vbi depends on the
  // scope that is chosen.
  type({L"-vbaload", L"other.vbi", L"-vbaload", kTools});
  EXPECT_TRUE(holds(callsOf({L"vbarun", L"!set 62025 C:\\tools.vbi", L"!click 62018"}),
                    L"runMacro(C:\\tools.vbi!Module1.Draw)"));
}

TEST_F(Macros, MayBeUnloadedWhileTheirDialogWaits) {
  type({L"-vbaload", L"other.vbi"});
  // The project is unloaded in a second dialog while that of vbarun is still open. Choosing 所有活动工程
  // (all active projects) afterwards makes the waiting dialog go on without the project it had
  // listed.
  type({L"vbarun", L"!click 62023", L"!set 62007 other", L"!click 62012", L"!click 62014",
        L"!set 62025 所有活动工程", L"!click 62028"});
  EXPECT_EQ(loaded(), L"");
}

// Whatever the user does in whatever order, only what he removes is gone.
TEST_F(Macros, AgreeWithAPlainModel) {
  // Maps the location of a project to its macros in their order. A missing key means that no
  // project is loaded from there, an empty list that one is loaded without macros.
  std::map<std::wstring, std::vector<std::wstring>> model;
  const std::vector<std::wstring> files = {kTools, L"C:\\other.vbi"};
  const std::vector<std::wstring> plans = {L"C:\\a.dwg", L"C:\\b.dwg"};
  for (const std::wstring& plan : plans) ASSERT_EQ(host.documents.create().database->saveAs(plan), Kstx::eOk);
  while (!host.documents.all().empty()) host.documents.close(*host.documents.all().back());
  // Both drawings are open again at the start of every step, so a step may use either by its path.
  for (const std::wstring& plan : plans) host.documents.openDocumentFile(plan.c_str());
  RandomNumbers random;
  const auto below = [&](std::size_t n) { return random() % n; };

  for (int step = 0; step < 150; ++step) {
    const std::wstring &file = files[below(2)], &plan = plans[below(2)];
    const std::wstring at = below(2) ? file : plan,
                       macro = std::wstring(1, static_cast<wchar_t>(L'A' + below(4)));
    const auto found =
        std::find_if(model.begin(), model.end(), [&](const auto& entry) { return entry.first == at; });
    // Drops "C:\" in front and ".vbi" behind: C:\tools.vbi has 12 characters, 12 - 7 = 5, which
    // leaves tools.
    const std::wstring stem = file.substr(3, file.size() - 7);
    // An embedded copy may carry the same name as the project from the file. The embedding below
    // chooses by that name, so it is tried only while one project has it.
    const bool isOnly = std::count_if(host.vba.all().begin(), host.vba.all().end(),
                                      [&](const auto& project) { return project->ownName == stem; }) == 1;
    switch (below(7)) {
      case 0:
        type({L"-vbaload", file.c_str()});
        // Loading a file again must not reset a project that is loaded already. The literal lists
        // hold throughout, because unloading is answered with no and the files stay as the fixture
        // wrote them.
        if (!model.contains(file))
          model[file] = file == kTools ? std::vector<std::wstring>{L"Draw", L"Count"}
                                       : std::vector<std::wstring>{L"Draw"};
        break;
      case 1:
        if (below(3) == 0) {
          user({L"vbaunload", file.c_str()});
          // The question comes only for a changed project. An answer given without a question
          // would be taken as a step of its own, so the state is looked at before the command line
          // runs.
          if (const MacroProject* project = host.vba.findFile(file); project && project->isChanged)
            user({L"!click no"});
          host.commandLine.run();
          model.erase(file);
        }
        break;
      case 2:
      case 3:
        if (found != model.end()) {
          // erase tells whether the name was there, which decides whether a yes is needed. Erasing
          // and then adding at the end mirrors how a replaced macro moves to the last place.
          const bool exists = std::erase(found->second, macro) > 0;
          user({L"vbarun", (L"!set 62025 " + at).c_str(), (L"!set 62017 " + macro).c_str(), L"!click 62021"});
          if (exists) user({L"!click yes"});
          host.commandLine.run();
          found->second.push_back(macro);
        }
        break;
      case 4:
        if (found != model.end() && !found->second.empty()) {
          // No name is typed, so the first macro in the chosen scope is deleted; the model drops
          // its first entry too.
          type({L"vbarun", (L"!set 62025 " + at).c_str(), L"!click 62022", L"!click yes", L"!click 62028"});
          found->second.erase(found->second.begin());
        }
        break;
      case 5:
        if (model.contains(plan)) {
          type({L"vbaman", (L"!set 62005 " + plan).c_str(), L"!click 62006", L"!click no", L"!click 62016"});
          model.erase(plan);
        } else if (model.contains(file) && isOnly) {
          type({L"vbaman", (L"!set 62005 " + plan).c_str(), (L"!set 62007 " + stem).c_str(), L"!click 62008",
                L"!click 62016"});
          model[plan] = model[file];
        }
        break;
      default: {
        Document& open = *host.documents.findFile(plan);
        // Saving comes before closing, so that the drawing read back holds the macros embedded so
        // far. The model stays untouched, since nothing may change by this.
        ASSERT_EQ(open.database->saveAs(plan), Kstx::eOk);
        host.documents.close(open);
        host.documents.openDocumentFile(plan.c_str());
      }
    }
    std::map<std::wstring, std::vector<std::wstring>> now;
    for (const auto& project : host.vba.all()) {
      KxString location;
      project->location(location);
      std::vector<std::wstring>& macros = now[std::wstring(location.view())];
      for (const auto& part : project->code->modules)
        for (const auto& own : part->procedures) macros.push_back(own->name);
    }
    // Compared after each step, so a failure names the step that caused it. Maps are sorted by
    // location: the order of loading doesn't matter here, but the order of macros does.
    ASSERT_EQ(now, model) << "step " << step;
  }
}

}  // namespace
