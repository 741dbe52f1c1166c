/*
 * Lets a random user work through sessions on real files in a temporary folder, and checks after
 * each that every circle ever seen in a drawing is still in some file. session() starts a host,
 * takes thirty random steps, ends normally or as if killed, and then checks faults and files.
 * Circles are told apart by their radii. What was drawn, the date, the last radius and the damaged
 * file are kept from one session to the next, so a loss may show up later than its cause.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <memory>
#include <set>

#include "host/files/recovery.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "platform/machine/clock.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "tests/support/full_disk.h"
#include "tests/support/module.h"
#include "tests/support/print.h"
#include "tests/support/random_numbers.h"

namespace {

using Circles = std::set<int>;  // by their radii, of which none is used twice

// Adds to what was found before, so that several drawings can be gathered in one set. Only model
// space is read, and anything that doesn't open as a circle is passed over. The radii are whole
// numbers, so the cast loses nothing.
void collect(const KxDbDatabase& drawing, Circles& found) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId());
  for (const KxDbObjectId id : space->entityIds())
    if (const KxDbObjectPointer<KxDbCircle> circle(id); circle)
      found.insert(static_cast<int>(circle->radius()));
}

// A user who works on several drawings, session after session, and types at random. Some days he is careful
// and never agrees that something is replaced or given up: then whatever he has drawn has to be somewhere.
class FileSessions : public testing::Test {
 protected:
  // The process number keeps test runs at the same time out of each other's folder.
  FileSessions() : home_(std::filesystem::path(testing::TempDir()) / ("files" + std::to_string(getpid()))) {
    std::filesystem::create_directories(home_ / "Work");
  }
  ~FileSessions() override {
    current_ = nullptr;
    std::filesystem::remove_all(home_);
  }

  // Gives 0 to count - 1, so count has to be above zero.
  int random(int count) { return static_cast<int>(engine_() % static_cast<unsigned>(count)); }
  template <typename T, std::size_t N>
  const T& oneOf(const T (&all)[N]) {
    return all[static_cast<std::size_t>(random(N))];
  }

  void session() {
    Host host;
    host.machine.files.setDriveC(home_);
    host.spareFolder = L"C:\\Spare";
    // Each session goes on from the date where the last one ended, so the times in drawn_ stay
    // comparable.
    host.machine.clock.startDate = date_;
    host.machine.pump.idleHandlers.add([] { current_->lookAtDrawings(); });
    // Has to be set before the module runs, as the idle handler reaches the test through it.
    current_ = this;
    host_ = &host;
    host.documents.create();
    // One session in four is killed, and three in four are careful.
    isKilled_ = random(4) == 0;
    isCareful_ = random(4) != 0;
    if (isCareful_) writeScript();  // that of a careless day may undo anything
    {
      // The module is unloaded at the end of this block, before the checks read the files.
      const LoadedModule module(host, kModulePath);
      for (int i = 0; i < 30; ++i) step();
      // A killed session leaves this out, so what reached the files by then has to do.
      if (!isKilled_) keepUnsavedDrawings();
    }
    date_ = host.machine.clock.date();
    checkFaults();
    checkFiles();
  }

 private:
  // One name in four starts at the root of the drive. Some can't work, such as a*b, the empty one,
  // or Work, which is a folder.
  std::wstring name() {
    constexpr const wchar_t* kNames[] = {
        L"plan",     L"roof",   L"Work\\plan",      L"Work\\roof.v2",       L"none\\plan", L"a*b",   L"",
        L"Drawing1", L"broken", L"Recovered\\plan", L"Recovered\\Drawing1", L"Work",       L"do.scr"};
    return std::wstring(random(4) ? L"" : L"C:\\") + oneOf(kNames);
  }

  // With lines that it may want. Enter never agrees to a loss.
  std::vector<std::wstring> command() {
    constexpr const wchar_t* kCommands[] = {L"qsave", L"save",          L"saveas",         L"saveall",
                                            L"open",  L"fileopen",      L"recover",        L"close",
                                            L"new",   L"closeall",      L"closeothers",    L"qnew",
                                            L"dxfin", L"dxfout",        L"script",         L"rscript",
                                            L"end",   L"quit",          L"resume",         L"end",
                                            L"audit", L"windowmanager", L"drawingrecovery"};
    constexpr const wchar_t* kRisky[] = {L"erase all", L"u",       L"redo",   L"undo 3",
                                         L"insert",    L"xattach", L"mslide", L"vslide"};
    constexpr const wchar_t* kRiskyAnswers[] = {L"yes", L"no", L"!esc", L"all", L"~", L"5,5", L"!click 7"};
    // Half of all commands draw a circle. Its number is used up even if the line never runs, as in
    // a script that nobody starts, which does no harm: drawn_ learns of a circle only when it is
    // in a drawing.
    if (random(2)) return {text::format(L"circle 1,1 %d", ++lastRadius_)};
    const bool isRisky = !isCareful_ && random(2);
    std::vector<std::wstring> lines{isRisky ? oneOf(kRisky) : oneOf(kCommands)};
    // Up to four answers follow. On a careful day six in nine are names, two are Enter and one is
    // 1, so none of them says yes to a loss.
    for (int i = random(5); i > 0; --i)
      lines.push_back(!isCareful_ && random(2) ? oneOf(kRiskyAnswers)
                      : random(3)              ? name()
                      : random(3)              ? L""
                                               : L"1");
    return lines;
  }

  void step() {
    std::unique_ptr<FullDisk> full;
    // The disk is full for this one step only, so there is room again when the session ends.
    if (!isKilled_ && random(8) == 0) full = std::make_unique<FullDisk>(random(8000));
    switch (random(12)) {
      case 0:
        // At most 600'000 milliseconds, which is ten minutes.
        return host_->machine.clock.advance(random(11) * 60'000);
      case 1:
        return colleagueWorks();
      case 2:
        return damageAFile();
      case 3:
        return protectAFile();
      case 4:
        return writeScript();
      default:
        for (const std::wstring& line : command()) host_->machine.user.does(line);
        host_->commandLine.run();
    }
  }

  // Writes one to six commands. They come from command(), so on a careful day the script holds
  // nothing risky either.
  void writeScript() {
    std::string lines;
    for (int i = random(6); i >= 0; --i)
      for (const std::wstring& line : command()) lines += text::toUtf8(line) + "\n";
    host_->machine.files.replace(L"C:\\do.scr", lines);
  }

  std::wstring someFile() {
    constexpr const wchar_t* kFiles[] = {L"C:\\plan.dwg", L"C:\\Work\\plan.dwg", L"C:\\roof.dwg"};
    return oneOf(kFiles);
  }

  // Somebody else adds to a drawing.
  void colleagueWorks() {
    const std::wstring file = someFile();
    KxDbDatabase drawing(false);
    // The file may be missing or not readable, and then there is nothing to add to.
    if (drawing.readDwgFile(file) != Kstx::eOk) return;
    {
      // The space and the circle have to be closed before the drawing is saved, hence the inner
      // block.
      const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId(), KxDb::kForWrite);
      const KxDbObjectPointer<KxDbCircle> circle(new KxDbCircle);
      circle->setRadius(++lastRadius_);
      space->appendKxDbEntity(circle.get());
    }
    // Counts only once it is in the file. Time 0 lies long before any prompt, so a killed session
    // is no excuse for losing it.
    if (drawing.saveAs(file) == Kstx::eOk) drawn_.emplace(lastRadius_, 0);
  }

  void damageAFile() {
    std::string contents;
    // The user may have saved a drawing under this name himself. That one must not be overwritten,
    // so the file is damaged only if it is already ours or doesn't exist.
    const bool isOurs = !broken_.empty() || !host_->machine.files.exists(kBroken);
    if (!isOurs || host_->machine.files.read(someFile(), contents) != FileStatus::Ok) return;
    // Replaces one to five bytes at random places, and the length stays the same.
    for (int i = random(5); i >= 0; --i)
      contents[static_cast<std::size_t>(random(static_cast<int>(contents.size())))] =
          static_cast<char>(random(256));
    if (host_->machine.files.replace(kBroken, contents) == FileStatus::Ok) broken_ = contents;
  }

  void protectAFile() {
    const std::string file = host_->machine.files.real(someFile());
    if (std::filesystem::exists(file))
      std::filesystem::permissions(
          file, std::filesystem::perms::owner_write,
          random(2) ? std::filesystem::perm_options::add : std::filesystem::perm_options::remove);
  }

  // Called whenever something waits for the user.
  void lookAtDrawings() {
    const std::int64_t now = host_->machine.clock.date();
    Circles all;
    for (const auto& document : host_->documents.all()) collect(*document->database, all);
    // emplace keeps the time of a circle that is already known, so the time stays that of its
    // first sight.
    for (const int circle : all) drawn_.emplace(circle, now);
    // Moves only while no command is active. The ten minutes of a killed session are counted back
    // from here.
    if (!host_->commandLine.isCommandActive()) lastPrompt_ = now;
  }

  // A wrong answer is one, and no more.
  void checkFaults() {
    // Random answers bring about these three kinds by themselves. Any other fault fails the test.
    for (const std::wstring& fault : host_->machine.faults.all())
      if (fault.find(L"has no answer") == fault.npos && fault.find(L"was given the step") == fault.npos &&
          fault.find(L"never ends") == fault.npos)
        ADD_FAILURE() << fault << '\n' << host_->machine.transcript.text();
  }

  // Everything that was drawn is in a file, but for the last ten minutes of a session that was killed.
  void checkFiles() {
    Circles found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(home_)) {
      const std::wstring file = host_->machine.files.fullName(entry.path().wstring());
      const bool isDrawing = entry.path().extension() == ".dwg" || entry.path().extension() == ".dxf";
      // The damaged file need not be readable and can't vouch for a circle. A drawing that the
      // user saved under its name is checked like the others.
      if (!isDrawing || (file == kBroken && !broken_.empty())) continue;
      KxDbDatabase drawing(false);
      EXPECT_EQ(drawing.readDwgFile(file), Kstx::eOk) << file;
      collect(drawing, found);
    }
    std::string broken;
    host_->machine.files.read(kBroken, broken);
    EXPECT_TRUE(!isCareful_ || broken_.empty() || broken == broken_) << "nobody wanted it replaced";
    // A careless user may have replaced it, so the contents of now are what the next sessions
    // compare with. If the file is gone, this becomes empty and another may be damaged.
    if (!broken_.empty()) broken_ = broken;
    for (auto circle = drawn_.begin(); circle != drawn_.end();) {
      const bool isThere = found.contains(circle->first);
      // With the last prompt at 1'000'001'000, a circle first seen at 1'000'000'500 may be lost in
      // a killed session, but one seen at 1'000'000'300 may not, as the limit is 1'000'000'400.
      const bool mayBeLost = !isCareful_ || (isKilled_ && circle->second > lastPrompt_ - 10 * 60);
      EXPECT_TRUE(isThere || mayBeLost) << "lost: " << circle->first << '\n'
                                        << host_->machine.transcript.text();
      // A lost circle is forgotten, so that later sessions don't report it again.
      circle = isThere ? std::next(circle) : drawn_.erase(circle);
    }
  }

  static constexpr const wchar_t* kBroken = L"C:\\broken.dwg";
  static inline FileSessions* current_ = nullptr;

  const std::filesystem::path home_;
  // Points to the host that lives in session(), so it may be used only while that runs.
  Host* host_ = nullptr;
  bool isKilled_ = false;
  bool isCareful_ = false;
  std::map<int, std::int64_t> drawn_;  // the circles, with the time when they were seen first
  std::int64_t lastPrompt_ = 0;
  std::int64_t date_ = 1'000'000'000;
  int lastRadius_ = 0;
  RandomNumbers engine_;
  std::string broken_;  // what the damaged file holds
};

TEST_F(FileSessions, LoseNoDrawing) {
  // Stops at the first failure, because the next session would build on the files it left.
  for (int i = 0; i < 20 && !HasFailure(); ++i) session();
}

}  // namespace
