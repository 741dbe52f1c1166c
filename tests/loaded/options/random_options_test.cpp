#include <random>
#include <set>

#include "host/kxcore/command_line.h"
#include "platform/user/user.h"
#include "tests/loaded/options/options_test.h"

namespace {

// A control, and what it makes of its variable.
struct Control {
  enum Kind { Box, Radio, Number, Slider } kind;
  const wchar_t* tab;
  int id;
  const wchar_t* variable;
  int off, on;  // of a box; else the range
  int bit = 0;
};

constexpr const wchar_t *kDisplay = L"显示", *kSaving = L"打开和保存", *kUser = L"用户系统配置",
                        *kDrafting = L"绘图", *kSelection = L"选择集";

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
};

// What the user has been told to do, beside what it must lead to.
class Plan {
 public:
  Plan(const Variables& variables, unsigned seed) : random_(seed) {
    for (const Control& control : kControls) {
      const auto value = *variables.get(control.variable);
      stored[control.variable] =
          std::holds_alternative<int>(value) ? std::get<int>(value) : std::get<short>(value);
    }
  }

  void session() {
    shown_ = stored;
    touched_.clear();
    does(L"options");
    for (int count = number(1, 12); count > 0; --count) {
      const int choice = number(0, 9);
      if (choice == 0 && !touched_.empty())
        apply(L"!click 42006");
      else
        use(kControls[number(0, std::size(kControls) - 1)]);
    }
    if (number(0, 3) == 0)
      does(L"!click cancel");
    else
      apply(number(0, 1) ? L"!click ok" : L"!focus 1\n!enter");
  }

  std::vector<std::wstring> steps;
  std::map<std::wstring, int> stored;

 private:
  int number(int least, std::size_t most) { return number(least, static_cast<int>(most)); }
  int number(int least, int most) { return std::uniform_int_distribution(least, most)(random_); }
  void does(const std::wstring& step) {
    const std::size_t end = step.find(L'\n');
    steps.push_back(step.substr(0, end));
    if (end != step.npos) does(step.substr(end + 1));
  }

  void apply(const wchar_t* step) {
    does(step);
    for (const std::wstring& variable : touched_) {
      // The end of these sliders stands for all that lies beyond it.
      const bool isOpen = variable == L"PICKBOX" || variable == L"APERTURE";
      if (!isOpen || shown_[variable] < 20 || stored[variable] < 20) stored[variable] = shown_[variable];
    }
    touched_.clear();
    shown_ = stored;
  }

  void use(const Control& control) {
    does(std::wstring(L"!set 42005 ") + control.tab);
    int& value = shown_[control.variable];
    touched_.insert(control.variable);
    if (control.kind == Control::Box) {
      does(text::format(L"!click %d", control.id));
      if (control.bit)
        value ^= control.bit;
      else
        value = value == control.on ? control.off : control.on;
      return;
    }
    value = number(control.off, control.on);
    does(control.kind == Control::Radio ? text::format(L"!click %d", control.id + value)
                                        : text::format(L"!set %d %d", control.id, value));
  }

  std::mt19937 random_;
  std::map<std::wstring, int> shown_;
  std::set<std::wstring> touched_;
};

TEST_F(OptionsTest, RandomChangesReachOnlyTheirVariables) {
  const unsigned seed = std::random_device()();
  set(L"PICKBOX", 30);
  set(L"APERTURE", 50);
  Plan plan(host.variables, seed);
  Settings before = settings();
  for (int count = 0; count < 12; ++count) {
    plan.steps.clear();
    plan.session();
    for (const std::wstring& step : plan.steps) host.machine.user.does(step);
    host.commandLine.run();
    std::wstring done;
    for (const std::wstring& step : plan.steps) done += step + L"; ";
    for (const auto& [variable, expected] : plan.stored) {
      ASSERT_EQ(value(variable.c_str()), std::to_wstring(expected))
          << variable << ", seed " << seed << ": " << done;
      before[variable] = std::to_wstring(expected);
    }
    for (const auto& [name, expected] : before)
      if (host.variables.get(name)) {
        ASSERT_EQ(value(name.c_str()), expected) << name << ", seed " << seed << ": " << done;
      }
  }
}

}  // namespace
