#include "kstx/nav_dialog.h"

#include "tests/support/host_test.h"

namespace {

class NavDialog : public HostTest {
 protected:
  NavDialog() {
    for (const wchar_t* name : {L"C:\\one.scr", L"C:\\two.scr", L"C:\\other.txt"})
      host.machine.files.replace(name, "");
    dialog.SetDefaultExtension(L"*.scr");
  }

  std::vector<std::wstring> choose(std::initializer_list<const wchar_t*> steps) {
    user(steps);
    chosen.removeAll();
    dialog.DoModal();
    std::vector<std::wstring> paths;
    for (const CNavData& file : chosen) paths.emplace_back(file.GetText().view());
    return paths;
  }

  using Paths = std::vector<std::wstring>;
  CNavDataArray chosen;
  CNavFilterArray filters{CNavFilter(L"*.lsp;*.scr")};
  CKxUiNavDialog dialog{chosen, filters};
};

TEST_F(NavDialog, AsksForFilesThatExist) {
  EXPECT_EQ(choose({L"!set 1152 one", L"!click 1040", L"!click ok"}), Paths{L"C:\\one.scr"});
  EXPECT_TRUE(dialog.GetReadOnly());
  EXPECT_EQ(choose({L"!set 1152 three", L"!click ok", L"!click ok", L"!click cancel"}), Paths{});
  EXPECT_EQ(choose({L"!set 1152 \"one\" \"two\"", L"!click ok", L"!click ok", L"!click cancel"}), Paths{});
  dialog.SetMultipleSelection(true);
  EXPECT_EQ(choose({L"!set 1152 \"one\" \"other.txt\"", L"!click ok"}),
            (Paths{L"C:\\one.scr", L"C:\\other.txt"}));
}

TEST_F(NavDialog, AsksBeforeAFileIsReplaced) {
  dialog.SetCreatingFile(true);
  EXPECT_EQ(choose({L"!set 1152 new", L"!click ok"}), Paths{L"C:\\new.scr"});
  EXPECT_EQ(choose({L"!set 1152 one", L"!click ok", L"!click no", L"!click ok", L"!click yes"}),
            Paths{L"C:\\one.scr"});
}

}  // namespace
