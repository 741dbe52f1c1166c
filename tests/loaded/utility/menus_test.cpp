#include "host/files/settings.h"
#include "host/frame/toolbars.h"
#include "host/frame/ui_manager.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "kxcore/menu_groups.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"

namespace {

class Menus : public CommandTest {
 protected:
  Menus() {
    write(L"C:\\office.cuix", R"({"Group": "Office", "Toolbars": ["Draw", "Modify"]})");
    write(L"C:\\site.mnu", R"({"Group": "Site", "Toolbars": ["Draw", "Roads", "Draw Order"]})");
    write(L"C:\\damaged.cui", R"({"Group": "Damaged", "Toolbars": [7]})");
  }

  void write(const wchar_t* file, std::string_view contents) {
    EXPECT_EQ(host.machine.files.replace(file, contents), FileStatus::Ok);
  }
  std::wstring seen(std::initializer_list<const wchar_t*> steps) {
    host.machine.transcript.clear();
    type(steps);
    return shown();
  }
  bool says(std::initializer_list<const wchar_t*> steps, const wchar_t* part) {
    const std::wstring text = seen(steps);
    return text.find(part) != text.npos;
  }
  std::wstring groups() const {
    std::wstring all;
    for (int i = 0; i < kxedMenuGroupCount(); ++i) all += std::wstring(kxedMenuGroupName(i).view()) + L" ";
    return all;
  }
  // Those that are shown, with their places.
  std::wstring toolbars() {
    std::wstring all;
    for (const Toolbar& toolbar : host.part<UiManager>().bars.all())
      if (toolbar.isVisible) all += toolbar.group + L"." + toolbar.name + L" " + toolbar.place() + L"; ";
    return all;
  }
};

TEST_F(Menus, AreLoadedOnTheCommandLineAndInTheDialog) {
  host.variables.set(L"FILEDIA", short{0});
  write(L"C:\\twice.mns", R"({"Group": "Old"})");
  write(L"C:\\twice.cui", R"({"Group": "New"})");
  EXPECT_TRUE(says({L"menuload", L"", L".", L"missing", L"C:\\twice"}, L"自定义组: New"));
  EXPECT_TRUE(says({L"menu", L"C:\\office.cuix"}, L"自定义组: Office"));
  EXPECT_EQ(groups(), L"Office New ");
  EXPECT_TRUE(says({L"menu", L"C:\\damaged.cui"}, L"*无效*"));
  EXPECT_TRUE(says({L"menu", L""}, L"自定义组: Office")) << "Enter means the main file";
  EXPECT_TRUE(says({L"cuiunload", L"New"}, L"已成功地卸载自定义文件"));
  EXPECT_TRUE(says({L"cuiunload", L"New"}, L"未知的自定义组"));
  EXPECT_EQ(groups(), L"Office ");

  host.variables.set(L"FILEDIA", short{1});
  type({L"cuiload", L"!set 40056 C:\\site.mnu", L"!click 40053", L"!set 40055 OFFICE", L"!click 40052",
        L"!click cancel"});
  EXPECT_EQ(groups(), L"Site ");
  const std::pair<const wchar_t*, const wchar_t*> refused[] = {
      {L"C:\\damaged.cui", L"holds no customisation group"},
      {L"site", L"Site is loaded already, from C:\\site.mnu"},
      {L"missing", L"未找到文件"}};
  for (const auto& [file, why] : refused)
    EXPECT_TRUE(says(
        {L"cuiload", text::format(L"!set 40056 %s", file).c_str(), L"!click 40053", L"!click cancel"}, why))
        << file;
  EXPECT_EQ(groups(), L"Site ");
  type({L"menuload", L"!set 40056 office", L"!click 40053", L"!click cancel"});
  EXPECT_EQ(groups(), L"Site Office ") << "what was the main one comes beside the others, as all do here";
}

TEST_F(Menus, StandWhereTheUserHasPutTheirToolbars) {
  kxedLoadMenuGroup(L"C:\\office.cuix", false);
  kxedLoadMenuGroup(L"C:\\site.mnu", true);
  type({L"toolbar", L"!check 40401 Modify", L"!check 40401 Roads", L"!click cancel"});
  EXPECT_EQ(toolbars(), L"");
  type({L"toolbar", L"!check 40401 Modify", L"ok"});
  EXPECT_EQ(toolbars(), L"Office.Modify 1 2 0 0 1; ");
  EXPECT_TRUE(
      says({L"-toolbar", L"nothing", L"Site.Draw", L"Left", L"3", L"-1,2", L"30,4,9"}, L"<nothing>: "));
  EXPECT_TRUE(says({L"-toolbar", L"roads", L"Float", L"7", L"-1,5", L"100,50", L"0", L"2"}, L"X坐标无效"));
  const std::wstring placed = L"Office.Modify 1 2 0 0 1; Site.Draw 1 4 30 4 1; Site.Roads 1 0 100 50 2; ";
  EXPECT_EQ(toolbars(), placed);

  saveSettings();
  loadSettings();
  const MenuGroups next;
  Toolbars later(next);
  std::wstring all;
  for (const Toolbar& toolbar : later.all())
    if (toolbar.isVisible) all += toolbar.group + L"." + toolbar.name + L" " + toolbar.place() + L"; ";
  EXPECT_EQ(all, placed) << "in the next session";

  host.system.vrUiManager()->keepLayoutOf(L"");
  host.system.appInfo.profile = L"Another";
  EXPECT_EQ(toolbars(), L"");
  host.system.appInfo.profile = L"Default";
  EXPECT_EQ(toolbars(), placed);

  type({L"-toolbar", L"draw", L"", L"-toolbar", L"modify", L"Hide"});
  EXPECT_EQ(toolbars(), L"Office.Draw 1 2 0 0 1; Site.Draw 1 4 30 4 1; Site.Roads 1 0 100 50 2; ");
  type({L"-toolbar \"Draw Order\" Left 1,2", L"-toolbar", L"\"site.draw order\"", L"Right", L"3,4"});
  EXPECT_NE(toolbars().find(L"Site.Draw Order 1 5 3 4 1; "), std::wstring::npos) << text::toUtf8(toolbars());
  const std::wstring before = toolbars();
  kxedUnloadMenuGroup(L"Site");
  EXPECT_EQ(toolbars(), L"Office.Draw 1 2 0 0 1; ");
  kxedLoadMenuGroup(L"C:\\site.mnu", true);
  EXPECT_EQ(toolbars(), before) << "the group has come back";
  type({L"-toolbar", L"all", L"Hide"});
  EXPECT_EQ(toolbars(), L"");
}

TEST_F(Menus, ReadTheirFilesAgain) {
  EXPECT_EQ(callsOf({L"reinit", L"yes"}), L"reloadAliases(); ");
  EXPECT_EQ(callsOf({L"reinit", L"no", L"k::mnload"}), L"reloadMenu(); ");
  EXPECT_TRUE(says({L"ai_viewports_alert"}, L"该命令不允许在模型选项卡中使用"));
}

}  // namespace
