/*
 * Presses random controls on the pages of the options dialog and checks that only the variables
 * they stand for have changed. Plan makes up the steps of a session and works out beside them what
 * must be stored at its end. The test then does these steps and compares all settings with that.
 * One plan serves all sessions, so each starts from the values the last one left.
 */
#include <random>
#include <set>

#include "host/kxcore/command_line.h"
#include "platform/user/user.h"
#include "tests/loaded/options/options_test.h"
#include "tests/support/random_numbers.h"

namespace {

// A control, and what it makes of its variable.
struct Control {
  // Box flips between two values, Radio is the first of a row of buttons, and Number and Slider
  // are given a value from their range.
  enum Kind { Box, Radio, Number, Slider } kind;
  const wchar_t* tab;
  int id;
  const wchar_t* variable;  // or a value of the profile, with its section
  int off, on;              // of a box; else the range
  // If set, a click flips just this bit and off and on are left aside: AUTOSNAP 63 with bit 4
  // becomes 59.
  int bit = 0;
};

constexpr const wchar_t *kDisplay = L"显示", *kSaving = L"打开和保存", *kUser = L"用户系统配置",
                        *kDrafting = L"绘图", *kSelection = L"选择集";

// Off and on are what is stored, not less and more: ticking RTDISPLAY stores 0, and PICKADD goes
// between 2 and 0. Some variables have two controls, such as CURSORSIZE and AUTOSNAP, so what is
// expected is kept by variable and not by control.
constexpr Control kControls[] = {
    {Control::Box, kDisplay, 42095, L"RTDISPLAY", 1, 0},
    {Control::Box, kDisplay, 42099, L"FILLMODE", 0, 1},
    {Control::Number, kDisplay, 42092, L"ISOLINES", 0, 2047},
    {Control::Number, kDisplay, 42104, L"CURSORSIZE", 1, 100},
    {Control::Slider, kDisplay, 42105, L"CURSORSIZE", 1, 100},
    {Control::Slider, kDisplay, 42109, L"XDWGFADECTL", -90, 90},
    {Control::Radio, kDisplay, 42114, L"LAYOUTREGENCTL", 0, 2},
    {Control::Box, kSaving, 42143, L"SAVEFIDELITY", 0, 1},
    {Control::Number, kSaving, 42148, L"ISAVEPERCENT", 0, 100},
    {Control::Number, kSaving, 42179, L"NETWORKTIMEOUT", 1, 60000},
    {Control::Radio, kUser, 42214, L"OSNAPCOORD", 0, 2},
    {Control::Box, kUser, 42219, L"DIMASSOC", 1, 2},
    {Control::Box, kDrafting, 42252, L"AUTOSNAP", 0, 1, 1},
    {Control::Box, kDrafting, 42253, L"AUTOSNAP", 0, 1, 4},
    {Control::Box, kDrafting, 42266, L"TRACKPATH", 1, 0, 2},
    {Control::Slider, kDrafting, 42275, L"APERTURE", 1, 20},
    {Control::Box, kSelection, 42304, L"SELECTIONPREVIEW", 0, 1, 1},
    {Control::Box, kSelection, 42307, L"PICKADD", 2, 0},
    {Control::Slider, kSelection, 42302, L"PICKBOX", 0, 20},
    {Control::Number, kSelection, 42325, L"GRIPOBJLIMIT", 0, 32767},
    {Control::Box, kDisplay, 42063, L"General\\Scrollbars", 0, 1},
    {Control::Box, kSaving, 42153, L"General Configuration\\ModeBits", -2, -1},
    {Control::Number, kSaving, 42163, L"General\\MRUFilesToAppMenu", 0, 50},
    {Control::Box, kUser, 42221, L"Editor Configuration\\UndoZoomPanGrouping", 0, 1},
};

// Dialogs that a page opens. They are left as they are.
constexpr struct {
  const wchar_t *tab, *button;
} kDialogs[] = {{kSaving, L"!click 42147"}, {kUser, L"!click 42204"}, {kSelection, L"!click 42305"}};

// What the user has been told to do, beside what it must lead to.
class Plan {
 public:
  // Throws if a variable isn't among the settings or isn't a whole number, so each page must have
  // written its defaults before.
  explicit Plan(const std::map<std::wstring, std::wstring>& settings) {
    for (const Control& control : kControls)
      stored[control.variable] = std::stoi(settings.at(control.variable));
  }

  void session() {
    // In one session of three AUTOSNAP can't be read. The test looks at this after session() and
    // arranges it before it does any step.
    isSnapReadable = number(0, 2) != 0;
    drop();
    does(L"options");
    // A choice of 0 with nothing touched falls through to using a control, as there would be
    // nothing to apply.
    for (int count = number(1, 12); count > 0; --count) {
      const int choice = number(0, 12);
      if (choice == 0 && !touched_.empty())
        apply(L"!click 42006");
      else if (choice == 1)
        takeProfile();
      else if (choice == 2)
        openDialog(kDialogs[number(0, std::size(kDialogs) - 1)]);
      else
        use(kControls[number(0, std::size(kControls) - 1)]);
    }
    // A cancelled session keeps what was applied on the way and loses only what came after.
    if (number(0, 3) == 0)
      does(L"!click cancel");
    else
      apply(number(0, 1) ? L"!click ok" : L"!focus 1\n!enter");
  }

  std::vector<std::wstring> steps;
  // What must be stored when the steps have been done. Only apply() changes it.
  std::map<std::wstring, int> stored;
  bool isSnapReadable = true;

 private:
  // Takes the sizes of arrays, which would otherwise fit neither int.
  int number(int least, std::size_t most) { return number(least, static_cast<int>(most)); }
  int number(int least, int most) { return std::uniform_int_distribution(least, most)(random_); }
  // A line break parts two steps, so that a choice between one and two can be written as one text.
  void does(const std::wstring& step) {
    const std::size_t end = step.find(L'\n');
    steps.push_back(step.substr(0, end));
    if (end != step.npos) does(step.substr(end + 1));
  }

  void drop() {
    touched_.clear();
    shown_ = stored;
  }
  // What no page has stored yet is gone then.
  void takeProfile() {
    for (const wchar_t* step : {L"!set 42005 配置", L"!set 42352 Default", L"!click 42354"}) does(step);
    drop();
  }
  // The type is auto because the struct of kDialogs has no name.
  void openDialog(const auto& dialog) {
    does(std::wstring(L"!set 42005 ") + dialog.tab);
    does(dialog.button);
    does(number(0, 1) ? L"!click ok" : L"!click cancel");
  }

  void apply(const wchar_t* step) {
    does(step);
    for (const std::wstring& variable : touched_) {
      // The end of these sliders stands for all that lies beyond it.
      const bool isOpen = variable == L"PICKBOX" || variable == L"APERTURE";
      // PICKBOX starts at 30 while its slider ends at 20. Moving it to 20 keeps the 30, moving it
      // to 12 stores 12, and from there 20 stores a plain 20.
      if (!isOpen || shown_[variable] < 20 || stored[variable] < 20) stored[variable] = shown_[variable];
    }
    drop();
  }

  void use(const Control& control) {
    does(std::wstring(L"!set 42005 ") + control.tab);
    // Shared by all controls of the variable, so a slider starts from what the edit beside it has
    // just shown.
    int& value = shown_[control.variable];
    touched_.insert(control.variable);
    if (control.kind == Control::Box) {
      does(text::format(L"!click %d", control.id));
      // The click does nothing then, so the value stays, though the variable already counts as
      // touched.
      if (control.variable == std::wstring_view(L"AUTOSNAP") && !isSnapReadable) return;
      if (control.bit)
        value ^= control.bit;
      else
        value = value == control.on ? control.off : control.on;
      return;
    }
    // Radio buttons follow each other by number: the value 2 of the row at 42114 is the button
    // 42116.
    value = number(control.off, control.on);
    does(control.kind == Control::Radio ? text::format(L"!click %d", control.id + value)
                                        : text::format(L"!set %d %d", control.id, value));
  }

  RandomNumbers random_;
  std::map<std::wstring, int> shown_;
  // Variables used since the pages last agreed with what is stored.
  std::set<std::wstring> touched_;
};

TEST_F(OptionsTest, RandomChangesReachOnlyTheirVariables) {
  // A page that was changed also writes its defaults, so that they are there first.
  type({L"options", L"!set 42005 显示", L"!click 42099", L"!set 42005 打开和保存", L"!click 42143",
        L"!set 42005 用户系统配置", L"!click 42204", L"!click ok", L"!set 42005 绘图", L"!click 42255",
        L"!set 42005 选择集", L"!click 42306", L"!click ok"});
  set(L"PICKBOX", 30);
  set(L"APERTURE", 50);
  // Taken after PICKBOX and APERTURE were set beyond the end of their sliders, so that this case
  // is met as well.
  Settings expected = settings();
  Plan plan(expected);
  for (int count = 0; count < 12; ++count) {
    plan.steps.clear();
    plan.session();
    // Cleared each time, or an unreadable AUTOSNAP would last into the next sessions.
    host.variables.unreadable.clear();
    if (!plan.isSnapReadable) host.variables.unreadable = {L"AUTOSNAP"};
    std::wstring done;
    for (const std::wstring& step : plan.steps) {
      host.machine.user.does(step);
      done += step + L"; ";
    }
    host.commandLine.run();
    // Every planned value goes in, changed or not. UNDOCTL isn't in the plan but follows from the
    // grouping: 53 is 37 with 16 added.
    for (const auto& [name, value] : plan.stored) expected[name] = std::to_wstring(value);
    // It tells of the same choice.
    expected[L"UNDOCTL"] = plan.stored.at(L"Editor Configuration\\UndoZoomPanGrouping") ? L"53" : L"37";
    // All settings are compared, so a stray write to a variable that no control stands for is
    // noticed too.
    ASSERT_EQ(changes(expected, settings()), L"") << done;
  }
}

}  // namespace
