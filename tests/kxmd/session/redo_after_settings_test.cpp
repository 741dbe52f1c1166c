/*
 * Checks that redo still works after settings were changed in between, and that it doesn't
 * overwrite those newer settings. PlainHistory is a small model of the expected behaviour: a list
 * of named values with done and undone steps. The first test types random commands, tells the
 * model the same, and compares the model's state with what seen() reads from the drawing after
 * each one. The later tests play through single cases by hand: layouts, hidden objects, divided
 * views and a history of one step.
 */
#include <algorithm>
#include <deque>
#include <map>

#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/view_records.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

using State = std::map<std::wstring, std::wstring>;  // settings, views and objects, each by its name

// A history as a user thinks of it: each step gives one thing another value.
class PlainHistory {
 public:
  explicit PlainHistory(State beginning) : beginning_(std::move(beginning)) {}

  // Works the state out afresh by putting the done steps over the beginning in order, so the last
  // step for a name wins.
  State now() const {
    State state = beginning_;
    for (const Step& step : done_) state[step.name] = step.value;
    return state;
  }

  // A value that is there already makes no step and leaves the undone ones alone. A new value
  // drops just the undone steps of the same name: with TEXTSIZE 3 and LTSCALE 2 undone, setting
  // TEXTSIZE to 4 leaves LTSCALE 2 to be redone.
  void set(const std::wstring& name, const std::wstring& value) {
    if (now()[name] == value) return;
    done_.push_back({name, value});
    std::erase_if(undone_, [&](const Step& step) { return step.name == name; });
  }
  // Unlike a setting, a new object ends the chance to redo anything.
  void draw(const std::wstring& name) {
    done_.push_back({name, L"drawn"});
    undone_.clear();
  }
  // The latest step is put in front, so the front is the one to redo first. With A, B and C done,
  // going back by 2 leaves B and C undone, and redo brings B.
  void undo(int count) {
    for (int i = 0; i < count && !done_.empty(); ++i) {
      undone_.push_front(done_.back());
      done_.pop_back();
    }
  }
  void redo() {
    if (undone_.empty()) return;
    done_.push_back(undone_.front());
    undone_.pop_front();
  }

 private:
  struct Step {
    std::wstring name, value;
  };
  const State beginning_;
  std::vector<Step> done_;
  std::deque<Step> undone_;
};

class RedoAfterSettings : public CommandTest {
 protected:
  // Turns a variable of whatever type into text, with four decimals for numbers, so that a short 1
  // reads "1.0000". place() and the model's values rely on that form.
  std::wstring value(const wchar_t* variable) {
    return std::visit(
        [](const auto& held) {
          using Type = std::decay_t<decltype(held)>;
          if constexpr (std::is_same_v<Type, std::wstring>)
            return held;
          else if constexpr (std::is_same_v<Type, KxGePoint3d>)
            return text::format(L"%.4f,%.4f,%.4f", held.x, held.y, held.z);
          else
            return text::format(L"%.4f", static_cast<double>(held));
        },
        *host.variables.get(variable));
  }
  std::wstring place() { return value(L"TILEMODE") == L"1.0000" ? L"Model" : value(L"CTAB"); }

  // How many parts model space is divided into.
  std::wstring parts() {
    const auto viewports = drawing.database->symbolTableId(KxDbViewportTable::desc());
    return std::to_wstring(KxDbObjectPointer<KxDbViewportTable>(viewports)->recordIds().length());
  }

  // The paper layouts share one entry here, while model space has its own.
  std::wstring axes() { return place() == L"Model" ? L"axes of the model" : L"axes of paper"; }

  // All circles, and those settings that show here.
  State seen() {
    State state{
        {L"layout", place()}, {L"view of " + place(), value(L"VIEWSIZE")}, {axes(), value(L"UCSORG")}};
    for (const wchar_t* variable : {L"TEXTSIZE", L"LTSCALE"}) state[variable] = value(variable);
    const auto blocks = drawing.database->symbolTableId(KxDbBlockTable::desc());
    for (const KxDbObjectId& block : KxDbObjectPointer<KxDbBlockTable>(blocks)->recordIds())
      for (const KxDbObjectId& id : KxDbObjectPointer<KxDbBlockTableRecord>(block)->entityIds())
        if (const KxDbObjectPointer<KxDbCircle> circle(id); circle)
          state[text::format(L"radius %g", circle->radius())] = L"drawn";
    return state;
  }

  Journal& journal = drawing.database->state().journal;
};

TEST_F(RedoAfterSettings, TakesBackNothingThatWasSetSince) {
  RandomNumbers random;
  const auto below = [&](unsigned limit) { return random() % limit; };
  const wchar_t* kPlaces[] = {L"Model", L"Layout1", L"Sheet2", L"Sheet3"};
  // Without combining, each zoom is a step of its own, as it is in PlainHistory.
  type({L"undo c combine no", L"layout Sheet2", L"layout Sheet3"});
  State beginning;
  for (const wchar_t* place : kPlaces) {
    type({(std::wstring(L"layout ") + place).c_str(), L"zoom c 0,0 100"});
    beginning[std::wstring(L"view of ") + place] = L"100.0000 at 0.0000,0.0000,0.0000";
  }
  type({L"layout Model"});
  // Written by hand because seen() is called from model space below and can't see the axes of
  // paper from there.
  beginning[L"axes of paper"] = L"0.0000,0.0000,0.0000";
  for (const auto& [name, value] : seen()) beginning[name] = value;
  // The preparations must not be undoable, since the model begins with no steps.
  journal.discard();
  PlainHistory plain(beginning);
  for (int i = 0; i < 150; ++i) {
    const std::wstring number = std::to_wstring(1 + below(5));
    std::wstring line;
    switch (below(10)) {
      case 0:
        // The radius grows with i, so no two circles get the same name in the state.
        line = L"circle 0,0 " + std::to_wstring(i + 1);
        plain.draw(L"radius " + std::to_wstring(i + 1));
        break;
      case 1:
        line = L"textsize " + number;
        plain.set(L"TEXTSIZE", number + L".0000");
        break;
      case 2:
        line = L"ltscale " + number;
        plain.set(L"LTSCALE", number + L".0000");
        break;
      case 3:
        line = L"zoom c 0,0 " + number;
        // The centre 0,0 is measured from the current axes, so the same height under moved axes is
        // another view. The origin is added to the value to make the model count it as a change.
        plain.set(L"view of " + place(), number + L".0000 at " + plain.now()[axes()]);
        break;
      case 4: {
        const std::wstring to = kPlaces[below(4)];
        line = L"layout " + to;
        plain.set(L"layout", to);
        break;
      }
      case 5:
        line = L"ucs " + number + L",0,0";  // from where they are
        // The new origin adds to the old one: from 3, "ucs 2,0,0" leads to 5.
        plain.set(axes(),
                  text::format(L"%.4f,0.0000,0.0000", std::stod(plain.now()[axes()]) + std::stoi(number)));
        break;
      case 6:
        line = L"undo " + number;
        plain.undo(std::stoi(number));
        break;
      case 7:
        line = L"u";
        plain.undo(1);
        break;
      default:
        line = L"redo";
        plain.redo();
    }
    type({line.c_str()});
    State expected = plain.now();
    const State found = seen();
    // seen() knows the height of a view but not its centre, so the part from " at " on is cut off.
    // Values without it stay whole.
    for (auto& [name, value] : expected) value = value.substr(0, value.find(L" at "));
    // Settings of other places can't be seen from here and are left out. A missing circle is kept
    // in the expected state, so that losing one fails the test.
    std::erase_if(expected, [&](const auto& entry) {
      return entry.second != L"drawn" && !found.contains(entry.first);
    });
    ASSERT_EQ(found, expected) << "step " << i << ": " << std::string(line.begin(), line.end());
  }
}

// Also when the layout that was left had something that can't come back.
TEST_F(RedoAfterSettings, GoesOnlyOnceToTheSameLayout) {
  type({L"layout Sheet2", L"circle 0,0 1", L"u", L"layout Layout1", L"circle 0,0 2", L"undo 2"});
  // The layout is chosen by hand before redo, so the undone switch to it has nothing left to do
  // and redo brings the circle at once. Then undo 2 takes back that circle and the one switch,
  // which leads to Sheet2.
  type({L"layout Layout1", L"redo"});
  EXPECT_TRUE(seen().contains(L"radius 2"));
  type({L"undo 2"});
  EXPECT_EQ(place(), L"Sheet2");
}

TEST_F(RedoAfterSettings, LeavesHiddenWhatIsHidden) {
  type({L"circle 0,0 5", L"circle 0,0 6", L"circle 0,0 7", L"hideobjects 0,6", L"", L"undo 2",
        L"hideobjects 0,5", L"", L"mredo all"});
  EXPECT_TRUE(seen().contains(L"radius 7"));
  const auto hidden = [this] {
    std::wstring all;
    // Gives one sign for each object in the order of the block, a minus for a hidden one.
    for (const KxDbObjectId& id :
         KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->modelSpaceId())->entityIds())
      all += findSlot(id)->isolated ? L'-' : L'+';
    return all;
  };
  // Circle 5 was hidden since, circle 6 is hidden again by redo, and circle 7 comes back visible.
  EXPECT_EQ(hidden(), L"--+");
  type({L"undo 3"});
  EXPECT_EQ(hidden(), L"++");
}

TEST_F(RedoAfterSettings, LeavesAViewDividedAsItIs) {
  type({L"circle 0,0 5", L"-vports 3 h", L"circle 0,0 6", L"undo 3", L"-vports 2 v", L"mredo all"});
  // The division into three isn't redone over the newer one into two, but both circles come back.
  EXPECT_EQ(parts(), L"2");
  EXPECT_TRUE(seen().contains(L"radius 6"));
  type({L"undo 3"});
  EXPECT_EQ(parts(), L"1");
  EXPECT_FALSE(seen().contains(L"radius 5"));
  type({L"mredo all"});
  EXPECT_EQ(parts(), L"2");
  EXPECT_TRUE(seen().contains(L"radius 6"));
}

// With a single step that can be taken back.
TEST_F(RedoAfterSettings, TheOnlyStepComesAgain) {
  type({L"undo c one", L"circle 0,0 5", L"circle 0,0 6", L"u", L"zoom 2x", L"textsize 3", L"redo"});
  const State all = seen();
  EXPECT_TRUE(all.contains(L"radius 6"));
  // One step is kept, so the second u and the second redo find nothing left to do.
  type({L"u", L"u", L"redo", L"redo"});
  EXPECT_EQ(seen(), all);
  type({L"u"});
  EXPECT_FALSE(seen().contains(L"radius 6"));
  EXPECT_TRUE(seen().contains(L"radius 5"));
}

}  // namespace
