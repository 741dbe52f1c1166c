/*
 * Runs whole host sessions one after another over a single real folder and checks which copied
 * drawings stay in its Temp folder and which can still be pasted. Every session builds a Host of
 * its own and drops it again, so whatever passes from one to the next goes through that folder:
 * its drive C and the file behind the shared memory. The tests count files and pasted objects
 * after each session. The last test swaps the shared clipboard file between two runs of one host,
 * as if another session had copied in between.
 */
#include <chrono>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/memory.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"
#include "tests/support/module.h"

namespace {

class CopiesOfSessions : public testing::Test {
 protected:
  // The folder has to outlive each session but not the test, so it goes here and not in session().
  ~CopiesOfSessions() override { std::filesystem::remove_all(home_); }

  // Answers how many objects the drawing has in the end.
  int session(std::initializer_list<const wchar_t*> steps) {
    // The host ends when this method returns, so two calls are two sessions that share only what
    // lies under home_.
    Host host;
    host.machine.files.setDriveC(home_);
    host.machine.memory.shared.set(home_ / "shared");
    // Reads hoursLater_ at each call. The value is in hours and time_t counts seconds here, hence
    // the 3600.
    host.machine.clock.realDate = [this] { return std::time(nullptr) + hoursLater_ * 3600; };
    const Document& drawing = host.documents.create();
    const LoadedModule module(host, kModulePath);
    // Steps are only queued here; run() then works through them.
    for (const wchar_t* step : steps) host.machine.user.does(step);
    host.commandLine.run();
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId());
    return space->entityIds().length();
  }
  // Temp must exist, or the iterator throws. A test calls this only after a session has copied
  // something or after making the folder itself.
  std::ptrdiff_t files() const {
    return std::distance(std::filesystem::directory_iterator(home_ / "Temp"), {});
  }

  void write(const char* name, std::chrono::hours ago) const {
    std::ofstream(home_ / "Temp" / name) << "drawing";
    // The stream above is a temporary and is closed by now. Were it still open, its late write
    // could renew the time that is set here.
    std::filesystem::last_write_time(home_ / "Temp" / name,
                                     std::filesystem::file_time_type::clock::now() - ago);
  }

  int hoursLater_ = 0;
  // The process id keeps test processes that run side by side out of each other's folder.
  const std::filesystem::path home_ =
      std::filesystem::path(testing::TempDir()) / ("copies" + std::to_string(getpid()));
};

TEST_F(CopiesOfSessions, OnlyTheLastCopyIsKept) {
  std::filesystem::create_directories(home_);
  for (int i = 0; i < 4; ++i) {
    session({L"circle 0,0 5", L"copyclip last", L""});
    EXPECT_EQ(files(), 1) << i;
    // The drawing of this session is new, so the 1 is the pasted circle alone. Pasting must not
    // use up the file, which is counted again below.
    EXPECT_EQ(session({L"pasteclip 5,5"}), 1) << i;
    EXPECT_EQ(files(), 1) << i;
  }
  // Two copies within one session also leave a single file, not only copies from session to
  // session.
  session({L"circle 0,0 5", L"copyclip last", L"", L"circle 9,9 5", L"copyclip last", L""});
  EXPECT_EQ(files(), 1);
}

TEST_F(CopiesOfSessions, WhatKilledSessionsHaveLeftGoes) {
  using std::chrono::hours;
  std::filesystem::create_directories(home_ / "Temp");
  const auto leave = [&] {
    write("KC0123456789ABCDEF0123456789ABCDEF.dwg", hours(2));
    write("K$C0123ABCD.DWG", hours(2));
  };
  leave();
  // Each name misses the pattern of the two above in some way, such as a further extension, too
  // few digits or letters that aren't hexadecimal. They are 200 hours old, so their age can't be
  // what spares them.
  for (const char* name : {"KC0123456789ABCDEF0123456789ABCDEF.DWG.bak", "KC0123.dwg", "K$Cplan000.DWG",
                           "K$C0123ABCD.dwl", "plan.dwg"})
    write(name, hours(200));
  write("KC1123456789ABCDEF0123456789ABCDEF.dwg", hours(0));
  write("K$C1123ABCD.DWG", hours(0));
  session({L"circle 0,0 5", L"copyclip last", L""});
  // Five names of others, two fresh files and this session's own copy make 8; the two that are two
  // hours old are gone.
  EXPECT_EQ(files(), 8) << "neither those of others nor those that may be just about to be copied";
}

// However long ago something was copied, it stays as long as somebody can paste it.
TEST_F(CopiesOfSessions, CopiedCellsLeaveNothingThatNobodyCanPaste) {
  std::filesystem::create_directories(home_);
  // The host's date runs two hours ahead of the real one, as much as the age of the leftovers that
  // go in the test above.
  hoursLater_ = 2;
  for (int i = 0; i < 3; ++i) {
    // The same cell is copied twice. The 2 are the table itself and what is pasted beside it.
    EXPECT_EQ(session({L"table 10,170 4 3", L"table write last A1 Bolt", L"!press 15,165", L"!release 15,165",
                       L"!key ctrl+c", L"!key esc", L"!press 15,165", L"!release 15,165", L"!key ctrl+c",
                       L"!key esc", L"pasteclip 100,100"}),
              2);
    EXPECT_EQ(files(), 2) << "the cells and their whole table";
    EXPECT_EQ(session({L"pasteclip 5,5", L"copyclip last", L""}), 1);
    EXPECT_EQ(files(), 1) << "nobody finds the whole table any more";
  }
}

// What was written for them wasn't written for what somebody else copies meanwhile.
TEST_F(CopiesOfSessions, AreNotPastedByLinesThatCopySomethingThemselves) {
  const auto clipboard = home_ / "shared" / "clipboard";
  std::filesystem::create_directories(home_);
  session({L"line 0,0 9,0", L"", L"copyclip last", L""});
  // Keeps the bytes of a copy made by a session that has ended, to be put back as another's copy
  // as often as needed.
  std::stringstream others;
  others << std::ifstream(clipboard, std::ios::binary).rdbuf();

  bool saysWhy = false;
  // Runs the steps before, puts the other session's copy on the clipboard, then runs the pasting.
  // Answers how many objects the current drawing has then, and leaves in saysWhy whether the
  // refusal was explained.
  const auto pasted = [&](Typist typist, std::initializer_list<const wchar_t*> before,
                          std::initializer_list<const wchar_t*> pasting) {
    Host host;
    host.machine.files.setDriveC(home_);
    host.machine.memory.shared.set(home_ / "shared");
    host.machine.user.typist = typist;
    host.documents.create();
    const LoadedModule module(host, kModulePath);
    const auto type = [&](const auto& steps) {
      for (const wchar_t* step : steps) host.machine.user.does(step);
      host.commandLine.run();
    };
    type(before);
    std::filesystem::remove(clipboard);
    std::ofstream(clipboard, std::ios::binary) << others.str();
    // Only a failure of the pasting itself may count, not one of the steps before it.
    host.machine.user.hasFailed = false;
    type(pasting);
    saysWhy = host.machine.transcript.text().find(L"was copied by another session") != std::string::npos;
    EXPECT_EQ(saysWhy, host.machine.user.hasFailed) << host.machine.transcript.text();
    // Steps may end with "new", so the drawing made above need not be the current one.
    const KxDbObjectPointer<KxDbBlockTableRecord> space(host.documents.current()->database->currentSpaceId());
    return space->entityIds().length();
  };
  // The first list copies and the second tries to in an empty drawing, where there is no last
  // object. The third copies nothing. Those with "new" leave an empty drawing, so a count of 1 is
  // what was pasted.
  const std::initializer_list<const wchar_t*> copies{L"circle 0,0 5", L"copyclip all", L"", L"new"},
      failsTo{L"copyclip last", L""}, isIdle{L"new"};
  const std::initializer_list<const wchar_t*> objects{L"pasteclip 0,0"}, block{L"pasteblock 0,0"},
      original{L"pasteorig"};
  const std::initializer_list<const wchar_t*> menu{L"table 10,170 4 4", L"!press 15,165", L"!release 15,165",
                                                   L"!rpress 15,165",   L"Insert Below",  L"!key esc"},
      keyThenMenu{L"table 10,170 4 4", L"!press 15,165", L"!release 15,165", L"!key ctrl+v",
                  L"!rpress 15,165",   L"Insert Below",  L"!key esc"};
  for (const Typist typist : {Typist::File, Typist::Pipe}) {
    for (const auto& pasting : {objects, block, original}) {
      EXPECT_EQ(pasted(typist, copies, pasting), 0);
      EXPECT_EQ(pasted(typist, isIdle, pasting), 1);
    }
    EXPECT_EQ(pasted(typist, failsTo, objects), 0);
  }
  // The 1 here and in the next case is the table alone.
  EXPECT_EQ(pasted(Typist::File, copies, menu), 1);
  EXPECT_FALSE(saysWhy) << "a menu only shows whether anything could be pasted";
  EXPECT_EQ(pasted(Typist::File, copies, keyThenMenu), 1);
  EXPECT_TRUE(saysWhy);
  // The same steps that are refused from a file or a pipe do paste when a person types them.
  EXPECT_EQ(pasted(Typist::Person, copies, objects), 1);
}

}  // namespace
