/*
 * Attaches the same three drawing files to two open drawings, then saves, switches, closes and
 * reloads at random while a small model predicts the outcome. step() acts on the program and the
 * model alike, look() compares the balloon with what news() expects, and check() counts lines. A
 * plan holds what one drawing shows and saved_ what lies on disk; a difference between them is a
 * change. The versions must exist before files are saved, and the files before draw() attaches
 * them.
 */
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "strings/format.h"
#include "tests/loaded/utility/tray_test.h"
#include "tests/support/random_numbers.h"

namespace {

constexpr int kFiles = 3, kVersions = 4;

// What the user expects: which version of each attached drawing he sees, and of which changes he was told.
class RandomReferences : public TrayTest {
 protected:
  struct Plan {
    std::wstring name;
    std::array<KxDbObjectId, kFiles> blocks = {};
    std::array<int, kFiles> shown = {};
    std::array<bool, kFiles> isTold = {};
    int lines = 0;
  };

  static std::wstring fileName(int file) { return text::format(L"C:\\part%d.dwg", file); }
  int any(int count) { return static_cast<int>(random_() % static_cast<unsigned>(count)); }

  // Each version has one line more.
  void drawVersions() {
    // The lines pile up in one drawing, so version 0 has one line and version 3 has four. This is
    // why a reference to version v is expected to show v + 1 lines.
    for (std::string& version : versions_) {
      type({L"line 0,0 1,0", L""});
      drawing.database->saveAs(L"C:\\version.dwg");
      host.machine.files.read(L"C:\\version.dwg", version);
    }
  }

  void saveAnew(int file) {
    // The same version may be drawn again. Then nothing counts as changed, since news() compares
    // version numbers and not times.
    saved_[file] = any(kVersions);
    host.machine.files.replace(fileName(file), versions_[saved_[file]]);
  }

  void draw() {
    type({L"new"});
    Plan plan{.name = host.documents.current()->name, .shown = saved_};
    for (int i = 0; i < kFiles; ++i) {
      type({L"xattach", fileName(i).c_str(), L"", L"0,0"});
      plan.blocks[i] = newest<KxDbBlockReference>()->blockTableRecord();
      EXPECT_EQ(linesSeen(plan, i), saved_[i] + 1);
    }
    plans_.push_back(plan);
    current_ = plans_.size() - 1;
  }

  static int linesSeen(const Plan& plan, int file) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(plan.blocks[file]);
    const KxDbDatabase* part = block ? block->xrefDatabase(true) : nullptr;
    if (!part) return -1;
    return KxDbObjectPointer<KxDbBlockTableRecord>(part->modelSpaceId())->entityIds().length();
  }

  void forgetBalloon() {
    isOpen_ = false;
    pending_.clear();
  }

  // Which references the next look reports.
  std::vector<int> news() {
    Plan& plan = plans_[current_];
    std::vector<int> found;
    const int level = host.variables.integer(L"XREFNOTIFY");
    bool isAnyChanged = false;
    for (int i = 0; i < kFiles; ++i) {
      // A change is reported once and then kept quiet until it is gone. With version 1 shown and 3
      // saved it is found, and a save of 2 after that is silent; but if a look meets 1 again,
      // isTold falls back and the next change is found anew.
      const bool isChanged = level == 2 && saved_[i] != plan.shown[i];
      if (isChanged && !plan.isTold[i]) found.push_back(i);
      plan.isTold[i] = isChanged;
      isAnyChanged |= isChanged;
    }
    if (!isAnyChanged) isOpen_ = false;
    if (level > 0) return found;
    // At level 0 the other drawings forget too, while level 1 clears isTold in the current one
    // only.
    for (Plan& other : plans_) other.isTold = {};
    forgetBalloon();
    return found;
  }

  void look() {
    const std::vector<int> expected = news();
    const std::wstring told = seen({L"!wait 300000"});
    log_ += text::format(L" look(%d)", static_cast<int>(expected.size()));
    ASSERT_EQ(has(told, L"外部参照文件已修改"), !expected.empty()) << text::toUtf8(log_ + told);
    if (expected.empty()) return;
    isOpen_ = true;
    // A newer notice replaces the older list, so a file that only the older one named is no longer
    // reloaded by a click.
    pending_ = expected;
    pendingPlan_ = plans_[current_].name;
  }

  // By the balloon or by the menu, also while a line is drawn.
  void reload() {
    const bool isByMenu = !isOpen_ || any(2);
    if (isByMenu && !item(L"KxSbXrefTray")) return;
    log_ += isByMenu ? L" menu" : L" click";
    const bool isInCommand = any(2);
    if (isInCommand) user({L"line 0,0"});
    if (isByMenu) user({L"!rclick KxSbXrefTray", L"!click 50001"});
    if (!isByMenu) user({L"!click 1000"});
    if (isInCommand) user({L"5,5", L""});
    type({L"!wait 1"});
    Plan& plan = plans_[current_];
    plan.lines += isInCommand;
    if (!isByMenu) isOpen_ = false;
    if (pendingPlan_ != plan.name) return;
    // The file is read as it is now, not as it was when the notice came: told of version 2 and
    // saved since as 0, the drawing shows 0. With pending_ emptied, another reload changes nothing
    // until the next notice.
    for (const int file : pending_) plan.shown[file] = saved_[file];
    pending_.clear();
  }

  void goTo(std::size_t next) {
    if (next != current_) isOpen_ = false;
    current_ = next;
    for (const auto& document : host.documents.all())
      if (document->name == plans_[next].name) return host.documents.activate(document.get());
  }

  void close() {
    type({L"close", L"n"});
    if (pendingPlan_ == plans_[current_].name) pending_.clear();
    isOpen_ = false;
    // From here current_ may point past the end, until draw() sets it to the new plan.
    plans_.erase(plans_.begin() + static_cast<std::ptrdiff_t>(current_));
    draw();
  }

  void step() {
    const int file = any(kFiles);
    switch (any(9)) {
      case 0:
      case 1:
      case 2:
        log_ += L" save";
        return saveAnew(file);
      case 3: {
        const int level = any(3);
        log_ += text::format(L" level %d", level);
        host.variables.set(L"XREFNOTIFY", static_cast<short>(level));
        return;
      }
      case 4:
        log_ += L" go";
        return goTo(static_cast<std::size_t>(any(static_cast<int>(plans_.size()))));
      case 5:
        log_ += L" close";
        return close();
      default:
        reload();
    }
  }

  void check() {
    for (const Plan& plan : plans_)
      for (int i = 0; i < kFiles; ++i) ASSERT_EQ(linesSeen(plan, i), plan.shown[i] + 1) << text::toUtf8(log_);
    const KxDbObjectPointer<KxDbBlockTableRecord> space(host.documents.current()->database->modelSpaceId());
    ASSERT_EQ(space->entityIds().length(), kFiles + plans_[current_].lines) << text::toUtf8(log_);
  }

  RandomNumbers random_;
  std::array<std::string, kVersions> versions_;
  std::array<int, kFiles> saved_ = {};
  std::vector<Plan> plans_;
  std::size_t current_ = 0;
  bool isOpen_ = false;       // the last balloon
  std::vector<int> pending_;  // what it was about
  // A name and not an index, since close() moves the later plans down by one.
  std::wstring pendingPlan_;
  std::wstring log_;
};

TEST_F(RandomReferences, AreReadAgainOnlyWhereTheUserWantsIt) {
  drawVersions();
  for (int i = 0; i < kFiles; ++i) saveAnew(i);
  for (int i = 0; i < 2; ++i) draw();
  // A failed ASSERT leaves only the method it stands in, so the loop has to ask for it.
  for (int i = 0; i < 60 && !HasFatalFailure(); ++i) {
    step();
    look();
    if (!HasFatalFailure()) check();
  }
  unloadAtWork(isOpen_);
}

}  // namespace
