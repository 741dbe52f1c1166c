/*
 * Draws circles and an arc-sided outline, hatches them, and then runs random editing commands on a
 * random choice of objects. After each round one outline is moved, and each hatch that follows it
 * must equal what filling its outlines afresh gives. The commands go through the command line and
 * into a log, which a failure prints so that the run can be read back.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/object_record.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/hatch.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

// After whatever was done to some of its outlines, a hatch fills all of them as they are.
class RandomHatches : public DocumentTest {
 protected:
  // The unsigned remainder can't be negative; the limit has to be above zero.
  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }

  void run(std::initializer_list<const wchar_t*> steps) {
    for (const wchar_t* step : steps) log_ += std::wstring(step) + L"\n";
    type(steps);
  }

  template <typename Class>
  std::vector<KxDbObjectId> all() const {
    std::vector<KxDbObjectId> found;
    // A base class finds objects of its derived classes too, so KxDbEntity takes hatches as well
    // as outlines.
    for (const KxDbObjectId& id :
         liveObject<KxDbBlockTableRecord>(drawing.database->modelSpaceId())->entityIds())
      if (liveObject<Class>(id)) found.push_back(id);
    return found;
  }

  // Leaves some for PREVIOUS.
  template <typename Class>
  void choose() {
    std::vector<KxDbObjectId> some = all<Class>();
    // Two of the three numbers drop an object, so about a third stay, and sometimes none.
    std::erase_if(some, [&](KxDbObjectId) { return below(3) > 0; });
    for (const KxDbObjectId& id : some) log_ += text::format(L"%x ", id.handle());
    host.selection.previous = some;
  }

  void drawOutlines() {
    for (int i = 0; i < 4; ++i)
      run({text::format(L"circle %d,%d %d", below(90), below(90), 1 + below(9)).c_str()});
    run({L"pline 0,0 b 1 20,0 b 0.5 20,20 close"});
  }

  void change() {
    const std::wstring way = text::format(L"0,0 %d,%d", below(20), below(20));
    // One time in four hatches can be among the chosen, otherwise only curves.
    if (below(4) == 0)
      choose<KxDbEntity>();
    else
      choose<KxDbCurve>();
    switch (below(12)) {
      case 0:
        return run({L"-hatch select previous", L""});
      case 1:
        return run({L"erase previous", L""});
      case 2:
        return run({L"oops"});
      case 3:
        return run({L"u"});
      case 4:
        return run({L"redo"});
      case 5:
        return run({L"copy previous", L"", way.c_str()});
      case 6:
        return run({L"rotate previous", L"", L"0,0 30"});
      case 7:
        return run({L"scale previous", L"", L"0,0 1.1"});
      case 8:
        return run({L"mirror previous", L"", L"0,0 10,30", below(2) ? L"yes" : L"no"});
      case 9:
        return run({L"stretch 60,60 10,-20", way.c_str()});
      case 10:
        return run({below(2) ? L"-layer lock Areas" : L"-layer unlock Areas", L""});
      default:
        return run({L"move previous", L"", way.c_str()});
    }
  }

  static bool fillsWhatItFollows(const KxDbHatch& hatch) {
    // The work is done on a clone, so the hatch in the drawing keeps whatever state the commands
    // left it in.
    const std::unique_ptr<KxDbHatch> copy(KxDbHatch::cast(hatch.clone()));
    // Taken before filling, as fillOutlines changes the copy.
    const ObjectRecord before(*copy);
    return copy->fillOutlines(hatch.followedOutlines()) == Kstx::eOk && ObjectRecord(*copy) == before;
  }

  RandomNumbers random_;
  std::wstring log_;
};

TEST_F(RandomHatches, FillAllOutlinesOnceOneHasChanged) {
  drawOutlines();
  run({L"-layer make Areas", L"", L"-hatch select all", L""});
  for (int i = 0; i < 60; ++i) {
    // Counts down to and including zero, so one to four changes are made.
    for (int steps = below(4); steps >= 0; --steps) change();
    const std::vector<KxDbObjectId> curves = all<KxDbCurve>();
    if (curves.empty()) drawOutlines();
    // The list was taken before drawing again, so it is still empty here and the new outlines
    // first count in the next round.
    if (curves.empty()) continue;
    const KxDbObjectId changed = curves[static_cast<std::size_t>(below(static_cast<int>(curves.size())))];
    host.selection.previous = {changed};
    // A change may have locked the layer, and the move has to reach the outline.
    run({L"-layer unlock Areas", L"", L"move previous", L"", L"0,0 1,2"});
    for (const KxDbObjectId& id : all<KxDbHatch>()) {
      const auto& hatch = *liveObject<KxDbHatch>(id);
      // Hatches without the moved outline needn't be up to date.
      if (!hatch.followedOutlines().contains(changed)) continue;
      ASSERT_TRUE(fillsWhatItFollows(hatch)) << text::toUtf8(log_);
    }
  }
  forgiveWrongAnswers();
}

}  // namespace
