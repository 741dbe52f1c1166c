#include "kstx/dialog.h"
#include "afx/controls.h"
#include "host/frame/host_window.h"
#include "host/resources/resources.h"
#include "kstx/registry_access.h"
#include "kstx/tab_dialog.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"
#include "win/dialog.h"

namespace {

enum Id { kMain = 540, kFirst, kSecond, kTabs = 60, kName, kScale, kPick };

std::wstring seen;

class Page : public CKxUiTabChildDialog {
 public:
  explicit Page(const wchar_t* called) : name(called) {}

  void OnTabActivation(BOOL becomesActive) override { seen += name + (becomesActive ? L"+ " : L"- "); }
  BOOL OnTabChanging() override { return !refuses; }
  void OnMainDialogOK() override { seen += name + L" stored "; }

  std::wstring name;
  bool refuses = false;
};

class Settings : public CKxUiTabMainDialog {
 public:
  Settings() : CKxUiTabMainDialog(kMain) { SetDialogName(L"Settings"); }

  Page first{L"first"}, second{L"second"};

 protected:
  BOOL OnInitDialog() override {
    CKxUiTabMainDialog::OnInitDialog();
    tab_.SubclassDlgItem(kTabs, this);
    SetKstxTabPointer(&tab_);
    AddTab(0, L"First", kFirst, &first);
    AddTab(1, L"Second", kSecond, &second);
    DWORD last = 0;
    GetDialogData(L"LastTab", last);
    tab_.SetActiveTab(static_cast<int>(last));
    return TRUE;
  }
  void OnOK() override {
    SetDialogData(L"LastTab", static_cast<DWORD>(tab_.GetActiveTab()));
    CKxUiTabMainDialog::OnOK();
  }
  void onPick() {
    BeginEditorCommand();
    const int answer = MessageBoxW(nullptr, L"Pick", L"", MB_OKCANCEL);
    EXPECT_FALSE(IsWindowVisible());
    EXPECT_TRUE(::IsWindowEnabled(Host::current().frame.handle()));
    if (answer == IDOK) return CompleteEditorCommand();
    CancelEditorCommand();
  }
  DECLARE_MESSAGE_MAP()

 private:
  CKdUiTab tab_;
};

BEGIN_MESSAGE_MAP(Settings, CKxUiTabMainDialog)
ON_BN_CLICKED(kPick, &Settings::onPick)
END_MESSAGE_MAP()

class HostDialog : public HostTest {
 protected:
  HostDialog() {
    seen.clear();
    auto& dialogs = host.machine.modules[L"resources"].dialogs;
    dialogs[kMain] = {L"Settings",
                      {{kTabs, ControlKind::Tabs},
                       {kPick, ControlKind::Push, L"Pick"},
                       {IDOK, ControlKind::DefaultPush, L"OK"},
                       {IDCANCEL, ControlKind::Push, L"Cancel"}}};
    dialogs[kFirst] = page({{kName, ControlKind::Edit}});
    dialogs[kSecond] = page({{kScale, ControlKind::Edit}});
  }
};

TEST_F(HostDialog, TurnsItsPagesAndStoresThemAll) {
  Settings dialog;
  user({L"!set 61 walls", L"!set 60 second", L"!set 62 2", L""});
  EXPECT_EQ(dialog.DoModal(), IDOK);
  EXPECT_EQ(seen, L"first+ first- second+ first stored second stored ");
  EXPECT_NE(shown().find(L"60: First | [Second]\n  62: \"2\"\n  63: Pick\n"), std::wstring::npos) << shown();
  seen.clear();
  user({L"!esc"});
  EXPECT_EQ(Settings().DoModal(), IDCANCEL);
  EXPECT_EQ(seen, L"second+ ") << "the tab of the last time";
}

TEST_F(HostDialog, StaysOnAPageThatRefusesWhatStandsOnIt) {
  Settings dialog;
  dialog.first.refuses = true;
  user({L"!set 60 second", L"", L"!click cancel"});
  EXPECT_EQ(dialog.DoModal(), IDCANCEL);
  EXPECT_EQ(seen, L"first+ ");
}

TEST_F(HostDialog, StepsAsideForTheDrawing) {
  Settings dialog;
  user({L"!click 63", L"!click ok", L"!set 61 back", L"!click 63", L"!click cancel"});
  EXPECT_EQ(dialog.DoModal(), IDCANCEL);
}

// Goes on with what stands in the dialog after it has ended.
class Runner : public CKxUiDialog {
 public:
  Runner() : CKxUiDialog(kFirst) {}
  CString typed;
  bool isFree = false;

 protected:
  void OnOK() override {
    CKxUiDialog::OnOK();
    GetDlgItemText(kName, typed);
    isFree = !IsWindowVisible() && ::IsWindowEnabled(Host::current().frame.handle());
  }
};

TEST_F(HostDialog, CanBeReadAfterItsEndWhileTheUserGoesOn) {
  host.machine.modules[L"resources"].dialogs[kFirst] = {
      L"Run", {{kName, ControlKind::Edit}, {IDOK, ControlKind::DefaultPush, L"Run"}}};
  Runner dialog;
  user({L"!set 61 Module1.Draw", L""});
  EXPECT_EQ(dialog.DoModal(), IDOK);
  EXPECT_EQ(dialog.typed, L"Module1.Draw");
  EXPECT_TRUE(dialog.isFree);
}

TEST_F(HostDialog, KeysOfTheRegistryAreWrittenReadAndDeleted) {
  constexpr const wchar_t* kKey = L"Software\\Kestrix\\Test";
  const std::wstring list = std::wstring(kKey) + L"\\List";
  EXPECT_FALSE(CKdUiRegistryAccess(HKEY_CURRENT_USER, list.c_str()).IsOpen());
  EXPECT_TRUE(CKdUiRegistryWriteAccess(HKEY_CURRENT_USER, list.c_str()).SetString(L"0", L"C:\\a.qlx"));
  KxString path;
  DWORD count = 7;
  const CKdUiRegistryAccess read(HKEY_CURRENT_USER, list.c_str());
  EXPECT_TRUE(read.GetString(L"0", path));
  EXPECT_EQ(path, L"C:\\a.qlx");
  EXPECT_FALSE(read.GetDWord(L"0", count)) << "it is a text";
  EXPECT_FALSE(read.GetString(L"1", path));
  EXPECT_EQ(count, 7u);
  EXPECT_TRUE(CKdUiRegistryDeleteAccess(HKEY_CURRENT_USER, kKey).DeleteKey(L"List"));
  EXPECT_FALSE(CKdUiRegistryAccess(HKEY_CURRENT_USER, list.c_str()).IsOpen());
}

}  // namespace
