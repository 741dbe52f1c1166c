/*
 * Edits small texts in place, opens the right-click menu over them, and reads its rows from the
 * transcript to check which are offered, disabled or ticked. The menu tables are also walked row
 * by row, each command run in a session of its own that must accept it and still end by Esc.
 * Scripted steps drive the sessions, and the results are read back as MText codes.
 */
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/commands/menu_state.h"

namespace {

class EditMenus : public InplaceTest {
 protected:
  // What the menu looks like that is opened over the text.
  std::wstring menu(const wchar_t* contents, std::vector<EditStep> steps) {
    // Without this, rows of a menu shown earlier would be found too.
    host.machine.transcript.clear();
    steps.insert(steps.end(), {L"!rpress 5 5", L"!esc"});
    const KxDbObjectId id = addMText(contents);
    edit(id, steps);
    return shown();
  }
  static bool has(const std::wstring& menu, std::wstring_view item) { return menu.find(item) != menu.npos; }
};

TEST_F(EditMenus, OfferWhatCanBeDone) {
  const std::wstring empty = menu(L"ab", {});
  EXPECT_TRUE(has(empty, L"64577: 复制\tCtrl+C (disabled)"));
  EXPECT_TRUE(has(empty, L"64590:") && !has(empty, L"64591:"));
  EXPECT_FALSE(has(empty, L"64595:") || has(empty, L"64652:"));
  EXPECT_TRUE(has(menu(L"1/2", {L"!key ctrl+a"}), L"64652: Stack\n"));
  const std::wstring stack = menu(L"{\\H0.7x;\\S1/2;}", {L"!key shift+right"});
  EXPECT_TRUE(has(stack, L"64652: Unstack\n") && has(stack, L"64519:"));
  EXPECT_TRUE(has(menu(L"\\pxqc;a", {}), L"64524: 居中 (checked)"));
  EXPECT_TRUE(has(menu(L"\\pi-3,l3,t3;1.\ta", {}), L"64554: Numbered (checked)"));
}

// All of them, with whatever they open left by Esc.
TEST_F(EditMenus, HaveNoItemWithoutACommand) {
  // Named as a std::function so that it can call itself for submenus.
  const std::function<void(const InplaceMenu&)> choose = [&](const InplaceMenu& menu) {
    for (const InplaceMenuRow& row : menu) {
      if (row.rows) choose({row.rows, static_cast<std::size_t>(row.rowCount)});
      if (!row.command) continue;
      const KxDbObjectId id = addMText(L"one 1/2");
      const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
      editor.options = {};
      int steps = 0;
      // The first call selects the text, the second runs the command, and later ones send Esc. The
      // 20th returns nothing, so a session that Esc doesn't end stops there with steps at 20 and
      // fails the check below.
      host.machine.user.more = [&]() -> std::optional<std::wstring> {
        if (steps++ == 0) return L"!key ctrl+a";
        if (steps == 2 && editor.session()) {
          editor.session()->editor.options.promptSave = false;
          EXPECT_TRUE(editor.session()->onCommand(row.command)) << row.command;
        }
        return steps < 20 ? std::optional<std::wstring>(L"!esc") : std::nullopt;
      };
      editor.editMText(text.get(), true, false, false);
      EXPECT_LT(steps, 20) << row.command;
      // The callback refers to steps, which ends with this pass.
      host.machine.user.more = nullptr;
    }
  };
  for (const InplaceMenu* menu : {&kTextMenu, &kDimensionMenu, &kLineMenu, &kFrameMenu, &kStackMenu,
                                  &kListMenu, &kPlainParagraphMenu, &kStoppedListsMenu})
    choose(*menu);
}

TEST_F(EditMenus, DoWhatIsChosen) {
  const KxDbObjectId id = addMText(L"ab");
  edit(id, {L"!key ctrl+a", L"!rpress 5 5", L"!click 64498"});
  EXPECT_EQ(contentsOf(id), L"AB");
}

TEST_F(EditMenus, TypedLabelsMakeLists) {
  const auto typed = [&](const std::vector<EditStep>& steps) {
    const KxDbObjectId id = addMText(L"");
    edit(id, steps);
    return contentsOf(id);
  };
  EXPECT_EQ(typed({L"1. ", L"a", L"!key enter", L"b"}), L"\\pxi-3,l4,t4;1.\ta\\P2.\tb");
  EXPECT_EQ(typed({L"3. ", L"a"}), L"3. a");
  // Backspace right behind the new label brings back the typed characters.
  EXPECT_EQ(typed({L"1. ", L"!key backspace", L"a"}), L"1. a");
}

}  // namespace
