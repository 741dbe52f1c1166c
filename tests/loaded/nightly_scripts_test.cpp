/*
 * Plays command scripts over a folder of numbered drawings, four of them spoilt in different ways,
 * and compares the circles found afterwards with those that should be there. A drawing's state is
 * read from its radii: 1 comes from the constructor, 2 from the script and 77 from the colleague.
 * Each session has a host and a module of its own over the same folder, so the drawings pass from
 * one to the next as files. run() feeds in the lines in one of two ways, and radii() reads the
 * outcome in a later session.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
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

namespace {

using Radii = std::multiset<int>;

// The path as the host sees it. file() names the same drawing on the real disk, because session()
// lays drive C over home_; both must keep to the same pattern.
std::wstring nameOf(int number) { return text::format(L"C:\\plan%d.dwg", number); }

void addCircle(const KxDbDatabase& drawing, int radius) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId(), KxDb::kForWrite);
  const KxDbObjectPointer<KxDbCircle> circle(new KxDbCircle);
  circle->setRadius(radius);
  space->appendKxDbEntity(circle.get());
}

// A hundred drawings that are worked on while nobody is there. One is missing, one damaged, one
// write-protected, and a colleague saves one in the moment between.
class NightlyScripts : public testing::Test {
 protected:
  enum class By { Script, File };

  NightlyScripts() : home_(std::filesystem::path(testing::TempDir()) / ("night" + std::to_string(getpid()))) {
    std::filesystem::create_directories(home_);
    RandomNumbers random;
    std::set<int> bad;
    while (bad.size() < 4) bad.insert(static_cast<int>(1 + random() % kCount));
    bad_.assign(bad.begin(), bad.end());
    // Shuffles from the back. The set gave the numbers in ascending order, say 7, 20, 58, 91, and
    // without this the missing drawing would always be the lowest and the changed one the highest.
    for (std::size_t i = bad_.size() - 1; i > 0; --i) std::swap(bad_[i], bad_[random() % (i + 1)]);
    session([&](Host& host) {
      for (int i = 1; i <= kCount; ++i) {
        KxDbDatabase drawing;
        addCircle(drawing, 1);
        EXPECT_EQ(drawing.saveAs(nameOf(i)), Kstx::eOk);
      }
      host.machine.files.remove(nameOf(missing()));
      host.machine.files.replace(nameOf(damaged()), "no drawing");
    });
    // Leaves the owner nothing but reading. It has to wait until the session is over, as this
    // drawing is still being saved there.
    std::filesystem::permissions(file(isProtected()), std::filesystem::perms::owner_read);
    changed_ = this;
  }
  ~NightlyScripts() override {
    changed_ = nullptr;
    // Removing a file needs rights on its folder, not on the file, so the protected drawing goes
    // too.
    std::filesystem::remove_all(home_);
  }

  // The place in bad_ gives each number its part, so bad_ must be filled and shuffled before these
  // are asked.
  int missing() const { return bad_[0]; }
  int damaged() const { return bad_[1]; }
  int isProtected() const { return bad_[2]; }
  int changed() const { return bad_[3]; }
  bool isBad(int number) const { return std::find(bad_.begin(), bad_.end(), number) != bad_.end(); }
  std::filesystem::path file(int number) const { return home_ / ("plan" + std::to_string(number) + ".dwg"); }

  // The host is declared before the module and so outlives it: the module is unloaded while its
  // host is still there.
  template <typename Work>
  void session(Work work) {
    Host host;
    host.machine.files.setDriveC(home_);
    host.commands.addCommand(
        L"TEST", L"COLLEAGUE", L"COLLEAGUE", 0,
        [] {
          // The scripts run this command in each drawing they open, and it does something in one
          // of them only. There it saves over the file while the script's own circle is not yet
          // saved.
          const std::wstring name = Host::current().documents.current()->name;
          if (name != nameOf(changed_->changed())) return;
          KxDbDatabase drawing(false);
          drawing.readDwgFile(name);
          addCircle(drawing, 77);
          drawing.saveAs(name);
        },
        nullptr);
    const LoadedModule module(host, kModulePath);
    work(host);
  }

  // Answers whether all went well, as the exit code says it.
  bool run(By by, const std::string& lines, std::wstring& shown) {
    bool isFine = false;
    session([&](Host& host) {
      User& user = host.machine.user;
      host.documents.create();
      if (by == By::Script) {
        host.machine.files.replace(L"C:\\work.scr", lines);
        for (const wchar_t* step : {L"script", L"work", L""}) user.does(step);
      } else {
        user.typist = Typist::File;
        // Each step starts after the next line break: "open\nclose\n" gives 0, then 5, then 11,
        // which is the size and ends the loop. The lines must end with a break, since npos + 1 is
        // 0 and would begin all over.
        for (std::size_t at = 0; at < lines.size(); at = lines.find('\n', at) + 1)
          user.does(text::fromUtf8(lines.substr(at, lines.find('\n', at) - at)));
      }
      host.commandLine.run();
      // Taken out before the session ends, because the transcript and the faults go with the host.
      shown = host.machine.transcript.text();
      isFine = !host.machine.user.hasFailed && host.machine.faults.all().empty();
    });
    return isFine;
  }

  // The yes is for AUDIT, and no answer to anything else.
  static std::string linesFor(int number) {
    // The order matters: the colleague comes after the circle is drawn and before QSAVE, so that
    // the save meets a file that has changed since it was opened.
    const std::string n = std::to_string(number);
    return "open\nC:\\plan" + n + ".dwg\ncircle 0,0 2\ncolleague\nqsave\naudit yes\nclose\n";
  }

  // Of all drawings, by their numbers.
  std::vector<Radii> radii() {
    // One more than there are drawings, so that drawing i stands at index i and 0 stays empty. A
    // drawing that cannot be read keeps an empty entry as well.
    std::vector<Radii> all(kCount + 1);
    session([&](Host&) {
      for (int i = 1; i <= kCount; ++i) {
        KxDbDatabase drawing(false);
        if (drawing.readDwgFile(nameOf(i)) != Kstx::eOk) continue;
        const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId());
        for (const KxDbObjectId id : space->entityIds())
          if (const KxDbObjectPointer<KxDbCircle> circle(id); circle)
            all[static_cast<std::size_t>(i)].insert(static_cast<int>(circle->radius()));
      }
    });
    return all;
  }

  Radii untouched(int number) const {
    if (number == missing() || number == damaged()) return {};
    return {1};
  }

  static constexpr int kCount = 100;
  // The way from the COLLEAGUE command to the fixture, as its function captures nothing. It is
  // still null during the constructor's session, which must not run that command.
  static inline NightlyScripts* changed_ = nullptr;

  const std::filesystem::path home_;
  std::vector<int> bad_;
};

TEST_F(NightlyScripts, LeaveWhatTheyCannotWorkOnAndNameIt) {
  std::vector<Radii> expected{{}};
  for (int i = 1; i <= kCount; ++i) {
    std::wstring shown;
    // Odd numbers go in as a script, even ones line by line. Each has a run of its own, so one
    // failure cannot stop the next.
    EXPECT_EQ(run(i % 2 ? By::Script : By::File, linesFor(i), shown), !isBad(i)) << i << shown;
    // The colleague's 77 has to survive without a 2 beside it: QSAVE must not write over the newer
    // file.
    expected.push_back(i == changed() ? Radii{1, 77} : isBad(i) ? untouched(i) : Radii{1, 2});
    const bool isNamed = shown.find(nameOf(i) + L" ") != shown.npos ||
                         shown.find(nameOf(i) + L"\nFile not found.") != shown.npos;
    EXPECT_TRUE(isNamed) << shown;
  }
  EXPECT_EQ(radii(), expected);
}

TEST_F(NightlyScripts, StopAtTheFirstFailure) {
  std::string lines;
  for (int i = 1; i <= kCount; ++i) lines += linesFor(i);
  const int first = *std::min_element(bad_.begin(), bad_.end());
  // What a good drawing before the first bad one should hold. Both runs work on the same files, so
  // it is 2 after the first and 3 after the second. If the first bad one is 12, drawings 1 to 11
  // grow like this, and the good ones after it keep their single circle.
  std::size_t circles = 1;
  for (const By by : {By::Script, By::File}) {
    ++circles;
    std::wstring shown;
    EXPECT_FALSE(run(by, lines, shown));
    const std::vector<Radii> now = radii();
    for (int i = 1; i <= kCount; ++i)
      EXPECT_TRUE(isBad(i) || now[static_cast<std::size_t>(i)].size() == (i < first ? circles : 1))
          << i << shown;
  }
}

}  // namespace
