#include "kstx/nav_dialog.h"
#include "kstx/file_dialog.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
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

TEST_F(NavDialog, TakesNoOtherNameOfWhoWroteItBeforeTheQuestion) {
  dialog.SetCreatingFile(true);
  host.machine.user.typist = Typist::Pipe;
  EXPECT_EQ(choose({L"one", L"", L"circle 0,0 5"}), Paths{});
  EXPECT_TRUE(host.machine.user.hasFailed);
}

TEST_F(NavDialog, ShowsTheFilesOfOneKindAtATime) {
  filters = {CNavFilter(L"*.scr"), CNavFilter(L"*.txt")};
  dialog.SetFilterIndex(7);
  choose({L"!set 1136 *.txt", L"!set 1152 other.txt", L"!click ok"});
  EXPECT_EQ(dialog.GetFilterIndex(), 1);
  EXPECT_NE(shown().find(L"  one.scr, two.scr\n"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L"  other.txt\n"), std::wstring::npos) << shown();
}

// Gives a name without the extension its own, and takes only files that are there.
std::uintptr_t addExtension(HWND, UINT message, WPARAM, LPARAM lParam) {
  if (message != RegisterWindowMessageW(L"commdlg_FileNameOK")) return 0;
  const auto record = reinterpret_cast<OPENFILENAMEW*>(lParam);
  std::wstring name = record->lpstrFile;
  if (!name.ends_with(L".vbi")) name += L".vbi";
  name.copy(record->lpstrFile, record->nMaxFile);
  return !Machine::current().files.exists(name);
}

TEST_F(NavDialog, LetsAHookSeeTheName) {
  host.machine.files.replace(L"C:\\macros.vbi", "");
  CKdUiFileDialog plain(TRUE, L"*.vbi", nullptr, OFN_HIDEREADONLY | OFN_ENABLEHOOK,
                        L"Projects|*.vbi|All|*.*||");
  plain.m_ofn.lpfnHook = addExtension;
  plain.m_ofn.lpstrTitle = L"Open project";
  user({L"!set 1152 nosuch", L"!click ok", L"!set 1152 macros", L"!click ok"});
  EXPECT_EQ(plain.DoModal(), 1);
  EXPECT_EQ(plain.GetPathName(), L"C:\\macros.vbi");
  EXPECT_NE(shown().find(L"1136: \"Projects (*.vbi)\" of [Projects (*.vbi), All (*.*)]"), std::wstring::npos);
}

}  // namespace
