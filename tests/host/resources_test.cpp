#include <set>

#include "host/resources/resources.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"

namespace {

using Resources = HostTest;

// Beside a tree whose selection is to be erased, Enter alone must do nothing.
constexpr UINT kWithoutDefault = 40020;

// Enter must do what the dialog is for, and each control must be found by its number.
TEST_F(Resources, EachDialogHasOneDefaultButtonAndNoNumberTwice) {
  for (const auto& [id, dialog] : host.machine.modules[L"kstxres"].dialogs) {
    std::set<int> numbers;
    int buttons = 0, defaults = 0;
    for (const ControlLine& control : dialog.controls) {
      EXPECT_TRUE(control.id == kNoId || numbers.insert(control.id).second) << id << ": " << control.id;
      defaults += control.kind == ControlKind::DefaultPush;
      buttons += control.kind == ControlKind::DefaultPush || control.kind == ControlKind::Push;
    }
    const bool isPage = dialog.style & WS_CHILD;
    EXPECT_EQ(defaults, isPage || !buttons || id == kWithoutDefault ? 0 : 1) << id;
  }
}

}  // namespace
