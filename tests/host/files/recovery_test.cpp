/*
 * Checks that unsaved drawings are kept as copies and found again after a session that ended
 * without warning. Each test runs one or more hosts in turn on the same real folder, which serves
 * as drive C, so the files are all that passes from one session to the next. A copy lies in the
 * folder Recovered, or in a spare folder if that fails, with a note beside it that ends in .from.
 * The tests make copies either by moving the clock or by calling keepUnsavedDrawings, and then
 * look at the names in the folders and at the shown text.
 */
#include <chrono>
#include <filesystem>
#include <fstream>

#include "host/files/recovery.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "kxcore/documents.h"
#include "platform/machine/clock.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/owned_file.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "platform/strings/file_names.h"
#include "tests/support/contents.h"
#include "tests/support/full_disk.h"
#include "tests/support/host_test.h"

namespace {

// Several sessions of one user, one after the other. None is told of its end.
class Recovery : public testing::Test {
 protected:
  // The process number keeps test programs that run at the same time out of each other's folders.
  Recovery() : home_(std::filesystem::path(testing::TempDir()) / ("home" + std::to_string(getpid()))) {
    std::filesystem::create_directories(home_ / "Work");
  }
  ~Recovery() override { std::filesystem::remove_all(home_); }

  // Does the steps in a new session, and answers what it shows.
  template <typename Steps>
  void session(Steps steps) {
    Host host;
    // The drive has to be set before the steps, as their paths on C lead into this home.
    host.machine.files.setDriveC(home_);
    host.spareFolder = L"C:\\Spare";
    steps(host);
  }
  static std::wstring type(Host& host, std::initializer_list<const wchar_t*> steps) {
    // Cleared first, so that the result holds just what these steps show. The steps are queued
    // together and then run in one go.
    host.machine.transcript.clear();
    for (const wchar_t* step : steps) host.machine.user.does(step);
    host.commandLine.run();
    return host.machine.transcript.text();
  }
  // This moves the clock and does nothing else. A copy that falls due is made when the command
  // line runs next.
  static void passMinutes(Host& host, int minutes) { host.machine.clock.advance(minutes * 60'000); }
  static std::wstring namesIn(Host& host, const wchar_t* folder) {
    // A folder that doesn't exist gives an empty text, just like an empty one.
    std::wstring names;
    for (const Files::Entry& entry : host.machine.files.list(folder)) names += entry.name + L"; ";
    return names;
  }
  // Of a drawing with a file, and changes that aren't in it.
  static void leaveCopyOfPlan(Host& host) {
    Document& drawing = host.documents.create();
    type(host, {L"circle 1,1 1"});
    // ASSERT_EQ returns from this function and not from the test that called it, which goes on.
    ASSERT_EQ(drawing.database->saveAs(L"C:\\Work\\plan.dwg"), Kstx::eOk);
    // Saving through the database doesn't name the document, so the name is set by hand. The
    // second circle is then in the copy and not in the file.
    drawing.name = L"C:\\Work\\plan.dwg";
    type(host, {L"circle 2,2 1"});
    keepUnsavedDrawings();
  }
  // Opens a drawing, does the steps and saves it under another name.
  static void saveAnew(Host& host, const std::wstring& path, std::initializer_list<const wchar_t*> steps) {
    ASSERT_EQ(host.documents.openDocumentFile(path.c_str()), Kstx::eOk);
    type(host, steps);
    // These answers are queued before the save that asks for them, so their order has to match its
    // questions.
    host.machine.user.does(L"C:\\Work\\new");
    host.machine.user.does(L"");
    host.machine.user.does(L"yes");
    EXPECT_EQ(host.documents.saveDocument(host.documents.current(), KxAp::kSaveAs), Kstx::eOk);
    type(host, {L""});
  }

  const std::filesystem::path home_;
};

TEST_F(Recovery, AKilledSessionLosesNoMoreThanTheLastMinutes) {
  std::string drawn;
  session([&](Host& host) {
    host.documents.create();
    type(host, {L"circle 1,1 1"});
    passMinutes(host, 9);
    type(host, {L"circle 2,2 1"});
    // Nothing is kept after nine minutes. The tenth makes the copy due.
    EXPECT_EQ(namesIn(host, L"C:\\Recovered"), L"");
    passMinutes(host, 1);
    // Without steps this just lets the command line run, which writes the copy.
    type(host, {});
    drawn = contentsOf(*host.documents.current()->database);
    EXPECT_EQ(namesIn(host, L"C:\\Recovered"), L"Drawing1.dwg; Drawing1.dwg.from; ");
    EXPECT_FALSE(showLeftDrawings()) << "the session runs still";
    // This circle comes after the copy and is what the session loses: the next one has to find
    // exactly the contents held in drawn.
    type(host, {L"circle 4,4 1"});
  });
  session([&](Host& host) {
    EXPECT_TRUE(showLeftDrawings());
    EXPECT_NE(host.machine.transcript.text().find(L"  Drawing1.dwg: C:\\Recovered\\Drawing1.dwg ("),
              std::wstring::npos);
    ASSERT_EQ(host.documents.openDocumentFile(L"C:\\Recovered\\Drawing1.dwg"), Kstx::eOk);
    EXPECT_EQ(contentsOf(*host.documents.current()->database), drawn);
  });
}

TEST_F(Recovery, TakesTheNextNumberWhenAnotherSessionHasJustTakenOne) {
  session([&](Host& host) {
    host.machine.files.makeFolder(L"C:\\Recovered");
    // The other session has made its note but no drawing yet. The note alone has to claim the
    // number, so this session takes the second one.
    const OwnedFile others(host.machine.files.real(L"C:\\Recovered\\Drawing1.dwg.from"), 0666);
    host.documents.create();
    type(host, {L"circle 1,1 1"});
    keepUnsavedDrawings();
    EXPECT_EQ(namesIn(host, L"C:\\Recovered"),
              L"Drawing1 (2).dwg; Drawing1 (2).dwg.from; Drawing1.dwg.from; ");
  });
}

TEST_F(Recovery, KeepsADrawingUntilAllOfItIsSaved) {
  // The first case saves without a circle that the copy has, so the copy must stay. The others
  // save at least what it holds, so it can go.
  const struct {
    std::initializer_list<const wchar_t*> steps;
    const wchar_t* left;
  } cases[] = {
      {{L"erase last", L""}, L"Drawing1.dwg; Drawing1.dwg.from; "}, {{L"circle 5,5 5"}, L""}, {{}, L""}};
  for (const auto& c : cases) {
    session([&](Host& host) {
      host.documents.create();
      type(host, {L"circle 1,1 1", L"circle 2,2 1"});
      keepUnsavedDrawings();
    });
    session([&](Host& host) {
      saveAnew(host, L"C:\\Recovered\\Drawing1.dwg", c.steps);
      EXPECT_EQ(namesIn(host, L"C:\\Recovered"), c.left);
      // Without the drawing its note is of no use. Looking for left drawings has to remove it and
      // report nothing.
      host.machine.files.remove(L"C:\\Recovered\\Drawing1.dwg");
      EXPECT_FALSE(showLeftDrawings()) << "the user took it away";
      EXPECT_EQ(namesIn(host, L"C:\\Recovered"), L"");
    });
  }
}

TEST_F(Recovery, LeadsBackToTheDrawingThatACopyWasMadeOf) {
  for (const int way : {KxAp::kQuickSave, KxAp::kSave}) {
    session([&](Host& host) { leaveCopyOfPlan(host); });
    session([&](Host& host) {
      ASSERT_EQ(host.documents.openDocumentFile(L"C:\\Recovered\\plan.dwg"), Kstx::eOk);
      EXPECT_EQ(host.machine.transcript.text().find(L"was saved after"), std::wstring::npos);
      // Something is erased here too, yet the copy goes in the end, because the save replaces the
      // very drawing that it was made of.
      type(host, {L"erase 1,2", L""});
      host.machine.user.does(L"");     // the name that is offered
      host.machine.user.does(L"yes");  // replaces the file
      EXPECT_EQ(host.documents.saveDocument(host.documents.current(), way), Kstx::eOk);
      EXPECT_EQ(host.documents.current()->name, L"C:\\Work\\plan.dwg");
      EXPECT_EQ(namesIn(host, L"C:\\Recovered"), L"");
      // No answers are queued for this save. It can succeed without them because the document has
      // its old name back.
      EXPECT_EQ(host.documents.saveDocument(host.documents.current(), KxAp::kQuickSave), Kstx::eOk);
    });
  }
}

TEST_F(Recovery, SaysThatACopyIsOlderThanItsDrawing) {
  session([&](Host& host) { leaveCopyOfPlan(host); });
  session([&](Host& host) {
    const auto copied = std::filesystem::last_write_time(home_ / "Recovered" / "plan.dwg");
    // The drawing is made younger than its copy by 5 milliseconds, which has to be enough for the
    // warning.
    std::filesystem::last_write_time(home_ / "Work" / "plan.dwg", copied + std::chrono::milliseconds(5));
    const auto says = [&](const std::wstring& shown) {
      return shown.find(L"C:\\Work\\plan.dwg was saved after this copy") != std::wstring::npos;
    };
    ASSERT_EQ(host.documents.openDocumentFile(L"C:\\Recovered\\plan.dwg"), Kstx::eOk);
    EXPECT_TRUE(says(host.machine.transcript.text()));
    // The document is closed before its file is cut in half below. The damaged copy then goes
    // through recovery, which has to give the same warning.
    host.documents.appContextCloseDocument(host.documents.current());
    std::string contents;
    host.machine.files.read(L"C:\\Recovered\\plan.dwg", contents);
    std::ofstream(home_ / "Recovered" / "plan.dwg") << contents.substr(0, contents.size() / 2);
    // Writing the file has renewed its time. Without this line the copy would be the younger one
    // and no warning would be due.
    std::filesystem::last_write_time(home_ / "Recovered" / "plan.dwg", copied);
    host.machine.transcript.clear();
    host.machine.user.does(L"C:\\Recovered\\plan.dwg");
    host.machine.user.does(L"");
    EXPECT_EQ(host.documents.openByMode(KxAp::kRecover, L""), Kstx::eOk);
    EXPECT_TRUE(says(host.machine.transcript.text())) << host.machine.transcript.text();
  });
}

TEST_F(Recovery, LeavesTheUsersOwnFilesAlone) {
  session([&](Host& host) {
    host.machine.files.makeFolder(L"C:\\Recovered");
    host.documents.create();
    // This file lies in the folder without a note beside it, which marks it as the user's own: it
    // is neither listed nor removed after a save.
    EXPECT_EQ(host.documents.current()->database->saveAs(L"C:\\Recovered\\own.dwg"), Kstx::eOk);
  });
  session([&](Host& host) {
    saveAnew(host, L"C:\\Recovered\\own.dwg", {});
    EXPECT_EQ(namesIn(host, L"C:\\Recovered"), L"own.dwg; ");
    EXPECT_FALSE(showLeftDrawings());
  });
}

TEST_F(Recovery, ForgetsWhatWasSavedOrGivenUpInTheSameSession) {
  session([&](Host& host) {
    Document& drawing = host.documents.create();
    type(host, {L"circle 1,1 1"});
    keepUnsavedDrawings();
    // The drawing has no file yet, so saving asks for a name. After the save the next copy is
    // called plan.dwg instead of Drawing1.dwg.
    host.machine.user.does(L"C:\\Work\\plan");
    host.machine.user.does(L"");
    host.documents.saveDocument(&drawing, KxAp::kQuickSave);
    EXPECT_EQ(namesIn(host, L"C:\\Recovered"), L"");
    // A new change is needed, or there would be nothing unsaved to keep.
    type(host, {L"circle 1,1 1"});
    keepUnsavedDrawings();
    EXPECT_EQ(namesIn(host, L"C:\\Recovered"), L"plan.dwg; plan.dwg.from; ");
    // The answer declines to save on closing. The changes are given up, so their copy has to go
    // too.
    host.machine.user.does(L"no");
    host.documents.closeDocument(&drawing);
    EXPECT_EQ(namesIn(host, L"C:\\Recovered"), L"");
  });
}

TEST_F(Recovery, DropsWhatNobodyWants) {
  session([&](Host& host) {
    for (const wchar_t* name : {L"C:\\old.dwg", L"C:\\new.dwg", L"C:\\other.dwg"}) {
      Document& drawing = host.documents.create();
      // The name alone decides what the copy is called. No file of that name is saved.
      drawing.name = name;
      type(host, {L"circle 1,1 1"});
      keepUnsavedDrawings();
    }
    const auto now = std::filesystem::file_time_type::clock::now();
    // The ages are chosen so that the order by time, new, other, old, differs from the order by
    // name, new, old, other.
    for (const auto& [name, hours] : {std::pair{L"old", 3}, {L"new", 1}, {L"other", 2}})
      std::filesystem::last_write_time(host.machine.files.real(text::format(L"C:\\Recovered\\%s.dwg", name)),
                                       now - std::chrono::hours(hours));
  });
  session([&](Host& host) {
    // Queues the answers, opens the pane that asks for them, and returns what is left in the
    // folder.
    const auto drop = [&](std::initializer_list<const wchar_t*> answers) {
      host.machine.transcript.clear();
      for (const wchar_t* answer : answers) host.machine.user.does(answer);
      host.system.frameServices.showRecoveryPane(true);
      return namesIn(host, L"C:\\Recovered");
    };
    const std::wstring all = L"new.dwg; new.dwg.from; old.dwg; old.dwg.from; other.dwg; other.dwg.from; ";
    EXPECT_EQ(drop({L""}), all);
    // The text is fetched before the next call of drop, which clears the transcript.
    const std::wstring list = host.machine.transcript.text();
    EXPECT_LT(list.find(L"new.dwg: "), list.find(L"other.dwg: "));
    EXPECT_LT(list.find(L"other.dwg: "), list.find(L"old.dwg: "));
    // Number 2 is other.dwg, as the youngest copy stands first. Refusing the question leaves it in
    // place.
    EXPECT_EQ(drop({L"2", L"!click no", L""}), all);
    EXPECT_EQ(drop({L"2", L"!click yes", L""}), L"new.dwg; new.dwg.from; old.dwg; old.dwg.from; ");
    EXPECT_EQ(drop({L"all", L"!click yes"}), L"");
  });
}

TEST_F(Recovery, HasASecondPlace) {
  session([&](Host& host) {
    // A file of this name keeps the folder from being made, so the copy has to go to the spare
    // folder, and the next session has to look there as well.
    host.machine.files.replace(L"C:\\Recovered", "a file where the folder should be");
    host.documents.create();
    type(host, {L"circle 1,1 1"});
    keepUnsavedDrawings();
  });
  session([&](Host& host) {
    EXPECT_TRUE(showLeftDrawings());
    EXPECT_EQ(namesIn(host, L"C:\\Spare"), L"Drawing1.dwg; Drawing1.dwg.from; ");
  });
}

// Homes of one user share it.
TEST_F(Recovery, KeepsDrawingsWithLongNames) {
  session([&](Host& host) {
    host.documents.create();
    // In UTF-8 this character takes 3 bytes, so the name has 83 * 3 + 4 = 253 with its extension.
    // Common Linux file systems allow 255, so adding .from to it, which gives 258, would be too
    // long.
    const std::wstring name(83, L'图');
    ASSERT_EQ(host.documents.current()->database->saveAs(L"C:\\Work\\" + name + L".dwg"), Kstx::eOk);
    host.documents.openDocumentFile((L"C:\\Work\\" + name + L".dwg").c_str());
    type(host, {L"circle 1,1 1"});
    keepUnsavedDrawings();
    EXPECT_NE(host.machine.transcript.text().find(L"Its changes are kept in"), std::wstring::npos);
  });
}

// Whoever made the folder could read them.
TEST_F(Recovery, KeepsNothingInTheFolderOfOthers) {
  // The spare folder is a link to a folder that exists, and the first place is blocked by a file.
  // With both refused, the user has to be told, and nothing may be written through the link.
  std::filesystem::create_directory_symlink(home_ / "Work", home_ / "Spare");
  std::ofstream(home_ / "Recovered") << "no folder";
  session([&](Host& host) {
    host.documents.create();
    type(host, {L"circle 1,1 1"});
    keepUnsavedDrawings();
    EXPECT_TRUE(host.machine.faults.take(L"can't be kept"));
    EXPECT_EQ(namesIn(host, L"C:\\Work"), L"");
  });
}

TEST_F(Recovery, ShowsInTheSecondPlaceOnlyWhatIsOfTheSameHome) {
  const auto inHome = [&](const char* name, const auto& steps) {
    std::filesystem::create_directories(home_ / name);
    session([&](Host& host) {
      // Replaces the drive that session has set, so that each name stands for a home of its own.
      // The spare folder lies outside of them and is common to them.
      host.machine.files.setDriveC(home_ / name);
      host.spareFolder = host.machine.files.fullName(text::fromFileName((home_ / "Spare").native()));
      steps(host);
    });
  };
  const auto isShown = [&](const char* name) {
    // Session returns nothing, so the answer is carried out through this variable.
    bool is = false;
    inHome(name, [&](Host&) { is = showLeftDrawings(); });
    return is;
  };
  inHome("one", [&](Host& host) {
    host.machine.files.replace(L"C:\\Recovered", "a file where the folder should be");
    host.documents.create();
    type(host, {L"circle 1,1 1"});
    keepUnsavedDrawings();
  });
  // The note tells which home a copy belongs to, so it is shown in one and not in the other.
  EXPECT_FALSE(isShown("other"));
  EXPECT_TRUE(isShown("one"));

  // Earlier versions didn't note the home.
  std::ofstream(home_ / "Spare" / "Drawing1.dwg.from") << "Drawing1.dwg";
  // The note now holds just the name of the drawing. Such a copy is shown in a home that is older
  // than it.
  EXPECT_TRUE(isShown("one"));
  const auto before = std::filesystem::file_time_type::clock::now() - std::chrono::hours(1);
  // The home called new is made after this, so the copy is an hour older than the home and can't
  // come from it.
  std::filesystem::last_write_time(home_ / "Spare" / "Drawing1.dwg", before);
  EXPECT_FALSE(isShown("new")) << "it wasn't there yet";
}

TEST_F(Recovery, AFullDiskLeavesTheEarlierCopy) {
  session([&](Host& host) {
    host.documents.create();
    type(host, {L"circle 1,1 1"});
    keepUnsavedDrawings();
    type(host, {L"circle 2,2 1"});
    // The disk counts as full until the end of these steps, so the copy that falls due after 11
    // minutes fails.
    const FullDisk full(1000);
    passMinutes(host, 11);
    EXPECT_NE(type(host, {L""}).find(L"The changes of Drawing1.dwg can't be kept."), std::wstring::npos);
    // The earlier copy has to survive the failed attempt, and no part of a new one may be left in
    // either place. The next session shows that it still opens.
    EXPECT_EQ(namesIn(host, L"C:\\Recovered"), L"Drawing1.dwg; Drawing1.dwg.from; ");
    EXPECT_EQ(namesIn(host, L"C:\\Spare"), L"");
  });
  session([&](Host& host) {
    EXPECT_EQ(host.documents.openDocumentFile(L"C:\\Recovered\\Drawing1.dwg"), Kstx::eOk);
  });
}

TEST_F(Recovery, WrongAnswersDoNotEndTheSessionAndWhatDoesKeepsTheDrawings) {
  session([&](Host& host) {
    host.documents.create();
    // Each round answers the question for a radius with a click that doesn't fit, which is
    // recorded as one fault: 50 rounds, 50 faults, and the session still takes commands.
    for (int i = 0; i < 50; ++i) type(host, {L"circle 1,1", L"!click 5"});
    EXPECT_EQ(host.machine.faults.all().size(), 50u);
    type(host, {L"circle 1,1 1"});
    // This is what runs before a session is given up. It has to keep the drawing, as no minutes
    // have passed that would have done so.
    host.machine.pump.beforeGivingUp();
  });
  session([&](Host&) { EXPECT_TRUE(showLeftDrawings()); });
}

TEST_F(Recovery, CopiesGoWhereTheUserWantsThem) {
  const auto want = [](Host& host, const wchar_t* folder) {
    host.variables.set(L"SAVEFILEPATH", std::wstring(folder));
  };
  session([&](Host& host) {
    want(host, L"C:\\Earlier");
    host.documents.create();
    type(host, {L"circle 1,1 1"});
    keepUnsavedDrawings();
    EXPECT_EQ(namesIn(host, L"C:\\Earlier"), L"Drawing1.dwg; Drawing1.dwg.from; ");
    // The next copy goes to the new folder and the one in the old folder is removed. The backslash
    // at the end doesn't show up twice in the path that is listed later.
    want(host, L"C:\\Copies\\");
    keepUnsavedDrawings();
    EXPECT_EQ(namesIn(host, L"C:\\Earlier"), L"");
    // This file stays in the usual place and leads to the other folders, so the next session finds
    // the copy although its variable is empty.
    EXPECT_EQ(namesIn(host, L"C:\\Recovered"), L"folders.txt; ");
  });
  session([&](Host& host) {
    want(host, L"");
    EXPECT_TRUE(showLeftDrawings());
    EXPECT_NE(host.machine.transcript.text().find(L"Drawing1.dwg: C:\\Copies\\Drawing1.dwg"),
              std::wstring::npos);
  });
}

}  // namespace
