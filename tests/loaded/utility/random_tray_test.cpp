/*
 * Takes three drawings with three linked tables each through 150 random steps and predicts what
 * the data link tray reports and what the tables show. step() changes files, settings, links or
 * drawings in the program and in the model, look() compares the balloon with news(), and check()
 * reads the tables. A link counts as changed when its file's time is later than its last update,
 * so both times come from the machine's clock. The files are saved before the drawings that link
 * to them are made.
 */
#include <random>

#include "kxdb/block.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/table.h"
#include "strings/format.h"
#include "tests/loaded/utility/tray_test.h"

namespace {

constexpr int kFiles = 3;

// What the user expects: which prices each of his drawings shows, and of which files he was told.
class RandomTray : public TrayTest {
 protected:
  struct Link {
    int file;
    std::wstring name;
    std::string shown;
    std::int64_t updated;
    std::optional<std::int64_t> told;  // how old the file was then
    bool isUsed = true;                // its table is still there
  };
  struct Plan {
    std::wstring name;
    std::array<KxDbObjectId, kFiles> tables = {};
    std::array<Link, kFiles> links = {};
    int lines = 0;
  };

  static std::wstring fileName(int file) { return text::format(L"C:\\prices%d.csv", file); }
  int any(int count) { return static_cast<int>(random_() % static_cast<unsigned>(count)); }
  std::int64_t now() const { return host.machine.clock.date(); }

  void saveAnew(int file) {
    // A running number makes each price unique, so the text of a table tells which save it comes
    // from.
    contents_[file] = std::to_string(++lastPrice_);
    // One later than now, so that a link updated at this very moment counts as older: updated at
    // 100, written at 101. Moving the clock on afterwards is meant to give a following update the
    // later time.
    written_[file] = now() + 1;
    save(fileName(file), contents_[file] + "\n",
         static_cast<int>(written_[file] - host.machine.clock.startDate));
    host.machine.clock.advance(5000);
  }

  void draw() {
    if (!plans_.empty()) type({L"new"});
    Plan plan{.name = host.documents.current()->name};
    for (int i = 0; i < kFiles; ++i) {
      type({text::format(L"table 0,%d", i * 100).c_str(), L"3", L"1", L"table link", L"last", L"A3:A3",
            text::format(L"Prices %d", i).c_str(), fileName(i).c_str()});
      plan.tables[i] = newest();
      plan.links[i] = {i, text::format(L"Prices %d", i), "", 0, {}};
    }
    type({L"datalinkupdate", L"", L"linKs"});
    // This comes before the plan is copied into plans_, or the stored links would keep an empty
    // price and the time 0.
    for (Link& link : plan.links) update(link);
    plans_.push_back(plan);
    current_ = plans_.size() - 1;
  }

  void update(Link& link) {
    link.shown = contents_[link.file];
    link.updated = now();
  }

  // Which links the next look reports.
  std::vector<int> news() {
    Plan& plan = plans_[current_];
    std::vector<int> found;
    bool isAnyChanged = false;
    const int level = host.variables.integer(L"DATALINKNOTIFY");
    for (Link& link : plan.links) {
      const bool isHeld = host.machine.files.heldElsewhere.contains(fileName(link.file));
      const std::int64_t written = written_[link.file];
      // Whatever silences a link also makes it forget what it told. Once the file is free again,
      // or the level is back at 2, a change still pending is reported a second time.
      if (level < 2 || isHeld || !link.isUsed || written <= link.updated) {
        link.told.reset();
        continue;
      }
      isAnyChanged = true;
      // A later save is news even if the earlier one was not answered: updated at 100 and written
      // at 106 it is found once, and again when written at 112.
      if (!link.told || written > *link.told) {
        link.told = written;
        found.push_back(link.file);
      }
    }
    if (!isAnyChanged) balloon_.clear();
    if (level == 0)
      for (Plan& other : plans_)
        for (Link& link : other.links) link.told.reset();
    return found;
  }

  void look() {
    const std::vector<int> expected = news();
    const std::wstring told = seen({L"!wait 1"});
    log_ += text::format(L" look(%d)", static_cast<int>(expected.size()));
    ASSERT_EQ(has(told, L"Data Link Has Changed"), !expected.empty()) << text::toUtf8(log_);
    if (!expected.empty()) balloon_ = expected;
    if (expected.size() == 1) {
      // A notice about a single link gives its name, which has to follow rename(). The file number
      // serves as index here, as draw() puts link i at place i.
      ASSERT_TRUE(has(told, (L"data link: " + plans_[current_].links[expected[0]].name).c_str()))
          << text::toUtf8(log_);
    }
  }

  // By the balloon or, for all links, by the menu; also while a line is drawn.
  void click() {
    // Without a balloon the menu is the only way; with one it is taken one time in four.
    const bool isByMenu = balloon_.empty() || any(4) == 0, isInCommand = any(2);
    if (isByMenu && !item(L"KxSbDataLink")) return;
    log_ += isByMenu ? L" menu" : L" click";
    if (isInCommand) {
      log_ += L" in LINE";
      user({L"line 0,0"});
      plans_[current_].lines += 1;
    }
    if (isByMenu)
      user({L"!rclick KxSbDataLink", L"!click 50001"});
    else
      user({L"!click 1000"});
    if (isInCommand) user({L"5,5", L""});
    type({L"!wait 1"});
    // A balloon about one link updates that link, one about several updates all: {1} leaves links
    // 0 and 2 alone, {0, 2} updates 1 as well. balloon_[0] is read only after a click on the
    // balloon, which needs a list that isn't empty.
    for (Link& link : plans_[current_].links)
      if (isByMenu || balloon_.size() > 1 || balloon_[0] == link.file) update(link);
    balloon_.clear();
  }

  void rename() {
    const int i = any(kFiles);
    Link& link = plans_[current_].links[i];
    if (!link.isUsed) return;
    log_ += L" rename";
    link.name = text::format(L"Costs %d of %d", ++lastName_, i);
    // The link is found through the table, in the cell A3 that draw() linked, which is row 2 and
    // column 0 counted from 0.
    const KxDbObjectId id = KxDbObjectPointer<KxDbTable>(plans_[current_].tables[i])->getDataLink(2, 0);
    KxDbObjectPointer<KxDbDataLink>(id, KxDb::kForWrite)->setName(link.name.c_str());
  }

  void erase() {
    const int i = any(kFiles);
    if (!plans_[current_].links[i].isUsed) return;
    log_ += L" erase";
    KxDbObjectPointer<KxDbTable>(plans_[current_].tables[i], KxDb::kForWrite)->erase();
    plans_[current_].links[i].isUsed = false;
  }

  void rememberCurrent() {
    const std::wstring& name = host.documents.current()->name;
    const auto shown =
        std::find_if(plans_.begin(), plans_.end(), [&](const Plan& p) { return p.name == name; });
    // The current document has to be one of plans_, or the index would lie past the end.
    current_ = static_cast<std::size_t>(shown - plans_.begin());
  }

  // Sees the drawing behind it for a moment, with its balloon, and begins another one.
  void close() {
    log_ += L" close";
    host.machine.files.heldElsewhere.clear();
    type({L"close", L"n"});
    plans_.erase(plans_.begin() + static_cast<std::ptrdiff_t>(current_));
    rememberCurrent();
    // Called for its effect alone: it marks the changes of the drawing behind as told, since that
    // drawing is seen before draw() opens a new one over it.
    news();
    balloon_.clear();
    draw();
  }

  void step() {
    switch (any(12)) {
      case 0:
      case 1:
        log_ += L" save";
        return saveAnew(any(kFiles));
      case 2: {
        const std::wstring file = fileName(any(kFiles));
        log_ += L" hold";
        if (!host.machine.files.heldElsewhere.erase(file)) host.machine.files.heldElsewhere.insert(file);
        return;
      }
      case 3: {
        const int level = any(3);
        log_ += text::format(L" level %d", level);
        host.variables.set(L"DATALINKNOTIFY", static_cast<short>(level));
        if (level < 2) balloon_.clear();
        return;
      }
      case 4: {
        const auto next = static_cast<std::size_t>(any(static_cast<int>(plans_.size())));
        log_ += text::format(L" go to %d", static_cast<int>(next));
        if (next != current_) balloon_.clear();
        current_ = next;
        for (const auto& document : host.documents.all())
          if (document->name == plans_[next].name) return host.documents.activate(document.get());
        return;
      }
      case 5:
        return rename();
      case 6:
        if (any(3) == 0) erase();
        return;
      case 7:
        if (any(3) == 0) close();
        return;
      default:
        return click();
    }
  }

  void check() {
    int tables = 0;
    for (const Link& link : plans_[current_].links) tables += link.isUsed;
    // The drawings behind are read too, as their prices must not move when the current one is
    // updated.
    for (const Plan& plan : plans_)
      for (int i = 0; i < kFiles; ++i) {
        if (!plan.links[i].isUsed) continue;
        ASSERT_EQ(text::toUtf8(KxDbObjectPointer<KxDbTable>(plan.tables[i])->textString(2, 0).view()),
                  plan.links[i].shown)
            << text::toUtf8(log_);
      }
    const KxDbObjectPointer<KxDbBlockTableRecord> space(host.documents.current()->database->modelSpaceId());
    ASSERT_EQ(space->entityIds().length(), tables + plans_[current_].lines) << text::toUtf8(log_);
  }

  // GoogleTest gives 0 as seed unless the tests are shuffled, so a plain run repeats the same
  // steps.
  std::mt19937 random_{static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed())};
  std::vector<Plan> plans_;
  std::size_t current_ = 0;
  std::vector<int> balloon_;  // the links that the open one is about
  std::array<std::string, kFiles> contents_;
  std::array<std::int64_t, kFiles> written_{};
  int lastPrice_ = 0, lastName_ = 0;
  std::wstring log_;
};

// Other runs: --gtest_shuffle --gtest_random_seed=N
TEST_F(RandomTray, TellsOfEachChangeOnceAndUpdatesOnlyWhatIsChosen) {
  for (int i = 0; i < kFiles; ++i) saveAnew(i);
  for (int i = 0; i < 3; ++i) draw();
  for (int i = 0; i < 150 && !HasFatalFailure(); ++i) {
    step();
    look();
    if (!HasFatalFailure()) check();
  }
  unloadAtWork(!balloon_.empty());
}

}  // namespace
