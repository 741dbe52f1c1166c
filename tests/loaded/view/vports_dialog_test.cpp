/*
 * Works the dialog of VPORTS by written steps that set, click and press keys, and then checks the
 * viewport records, the screen and the messages. Most tests first make or save configurations at
 * the command line, then do several things within one dialog before it is closed by 40432 or left
 * by esc. Changes count when the dialog is accepted, so leaving it by esc must keep the records as
 * they were.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/view/drawing_view.h"
#include "kxcore/script_runner.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/steps.h"
#include "tests/loaded/view/vports_test.h"

namespace {

class VportsDialog : public VportsTest {
 protected:
  bool says(const std::wstring& shown, const wchar_t* text) { return shown.find(text) != std::wstring::npos; }
  // Rows of the New tab are counted from 1.
  void save(const wchar_t* option, const wchar_t* name) { type({option, L"-vports s", name, L"-vports si"}); }
  // The transcript is emptied before the dialog opens, so the answer holds what this dialog
  // showed. It is left by esc and changes nothing.
  std::wstring shownTab(std::initializer_list<const wchar_t*> steps) {
    host.machine.transcript.clear();
    user({L"vports"});
    user(steps);
    type({L"!esc"});
    return shown();
  }
};

TEST_F(VportsDialog, BuildsAndSavesUnderAName) {
  // Row 6 is the division "3 l", whose last place is the left half. The current record 2 gets that
  // place, and 3 and 4 get the right quarters. The name holds %s, which must be stored as it
  // stands.
  type({L"vports", L"!set 40459 #6", L"!set 40458 Left 50%s", L"!click 40432"});
  EXPECT_EQ(viewports(), L"2: 0,0 0.5,1; 3: 0.5,0.5 1,1; 4: 0.5,0 1,0.5; ");
  EXPECT_EQ(records(L"left 50%s").size(), 3u);

  // No keeps the saved one; the new viewports are shown all the same.
  host.machine.calls.clear();
  // The name differs from the saved one in case alone, yet it counts as taken. Row 2 makes a
  // single viewport, so the screen changes while the saved three records stay.
  std::wstring said = shownBy({L"vports", L"!set 40459 #2", L"!set 40458 LEFT 50%S", L"!click 40432", L"n"});
  EXPECT_TRUE(says(said, L"配置“LEFT 50%S”已存在"));
  EXPECT_EQ(host.machine.calls.count(L"refreshView"), 1u);
  EXPECT_EQ(viewports(), L"2: 0,0 1,1; ");
  EXPECT_EQ(records(L"left 50%s").size(), 3u);

  // What can't be divided isn't saved.
  type({L"-vports 3 v", L"-vports 2 v"});
  const std::wstring before = viewports();
  said = shownBy({L"vports", L"!set 40459 #6", L"!set 40464 当前视口", L"!set 40458 small", L"!click 40432"});
  EXPECT_TRUE(says(said, L"当前视口太小，无法划分"));
  EXPECT_EQ(viewports(), before);
  EXPECT_TRUE(records(L"small").empty());
}

TEST_F(VportsDialog, RefusesNamesThatNoRecordCanHave) {
  const std::wstring tooLong = L"!set 40458 " + std::wstring(256, L'x');
  const std::pair<std::wstring, const wchar_t*> names[] = {{L"!set 40458 a;b", L"不支持以下字符"},
                                                           {tooLong, L"不能长于 255 个字符"}};
  for (const auto& [name, message] : names) {
    // The bad name is met twice, by the button and by going to the other tab, and each message is
    // closed with ok. The same dialog must then still take "fine".
    const std::wstring said = shownBy({L"vports", name.c_str(), L"!click 40432", L"!click ok",
                                       L"!set 40431 #2", L"!click ok", L"!set 40458 fine", L"!click 40432"});
    EXPECT_TRUE(says(said, message));
    EXPECT_EQ(records(L"fine").size(), 1u);
    // Without this the second name would find "fine" saved already.
    type({L"-vports d", L"fine"});
  }
}

TEST_F(VportsDialog, RestoresWhatWasRenamedAndForgetsWhatWasDeleted) {
  save(L"-vports 2 h", L"plan");
  save(L"-vports 3 r", L"above");
  save(L"-vports 4", L"zone");
  EXPECT_TRUE(says(shownTab({L"!set 40431 #2"}), L"ABOVE")) << "in alphabetical order";

  // Renaming and restoring happen in one dialog, so the chosen row has to lead to the
  // configuration under its new name. "plan" was two halves one above the other.
  type({L"vports", L"!set 40431 #2", L"!set 40485 plan", L"!key f2", L"site", L"!enter", L"!click 40432"});
  EXPECT_EQ(viewports(), L"2: 0,0.5 1,1; 3: 0,0 1,0.5; ") << "the renamed one is restored";
  EXPECT_EQ(records(L"site").size(), 2u);
  EXPECT_TRUE(records(L"plan").empty());

  // The row that moves up after a deletion stands for another configuration.
  type({L"vports", L"!set 40485 above", L"!key delete", L"!click 40432"});
  EXPECT_EQ(viewports(), L"2: 0,0.5 1,1; 3: 0,0 1,0.5; ");
  EXPECT_TRUE(records(L"above").empty());

  // Its name can go to another one, which can be deleted too.
  type({L"vports", L"!set 40485 site", L"!key delete", L"!set 40485 zone", L"!key f2", L"site", L"!enter",
        L"!key delete", L"!click 40432"});
  EXPECT_TRUE(records(L"site").empty());
  EXPECT_TRUE(records(L"zone").empty());
}

TEST_F(VportsDialog, KeepsNamesApartWhileTheyAreEdited) {
  save(L"-vports 2 h", L"plan");
  save(L"-vports 4", L"zone");
  // The last step depends on the outcome: ok closes a message when one is expected, and a mere
  // focus fills its place otherwise. The esc at the end drops the edit, so each call finds "plan"
  // again.
  const auto rename = [&](const wchar_t* to, const wchar_t* last) {
    return shownBy(
        {L"vports", L"!set 40431 #2", L"!set 40485 plan", L"!key f2", to, L"!enter", last, L"!esc"});
  };
  EXPECT_TRUE(says(rename(L"Zone", L"!click ok"), L"名称 Zone 已在使用。"));
  EXPECT_TRUE(says(rename(L"a|b", L"!click ok"), L"不支持以下字符"));
  // A name may change its own case. It is taken only when another configuration has it, as "Zone"
  // is above.
  EXPECT_FALSE(says(rename(L"Plan", L"!focus 40485"), L"已在使用"));
  // With EXTNAMES at 0 a name of 40 characters is already too long, though 255 would do otherwise.
  host.variables.set(L"EXTNAMES", short{0});
  const std::wstring longName(40, L'x');
  EXPECT_TRUE(says(rename(longName.c_str(), L"!click ok"), L"不能长于 255 个字符"));
  EXPECT_EQ(records(L"plan").size(), 2u);
}

// A record that something else holds costs neither its own name nor the others.
TEST_F(VportsDialog, ChangesNoNameWhenOneCannotChange) {
  save(L"-vports 2 h", L"plan");
  save(L"-vports 4", L"zone");
  // The third of the four records stays open to the end of the test. A deletion that went record
  // by record would have lost two before it met this one, and "plan" as well, which is deleted
  // first in the same dialog.
  const KxDbObjectPointer<KxDbViewportTableRecord> busy(records(L"zone")[2]);
  const std::wstring said = shownBy({L"vports", L"!set 40431 #2", L"!set 40485 plan", L"!key delete",
                                     L"!set 40485 zone", L"!key delete", L"!click 40432"});
  EXPECT_TRUE(says(said, L"未更改视口配置的名称。"));
  EXPECT_EQ(records(L"plan").size(), 2u);
  EXPECT_EQ(records(L"zone").size(), 4u);
  EXPECT_TRUE(says(shownBy({L"-vports d", L"zone"}), L"未删除视口配置“zone”。"));
  EXPECT_EQ(records(L"zone").size(), 4u);
}

TEST_F(VportsDialog, AClickInThePreviewChoosesTheTileToChange) {
  // Row 11 has four tiles. In a preview of 240 x 180 with y counted downwards, (10, 170) lies in
  // the lower left one, which the 3D setup gives the south-east view.
  const std::wstring look = shownTab({L"!set 40459 #11", L"!set 40465 三维", L"!click 40461 10 170"});
  EXPECT_TRUE(says(look, L"> [0,90 120,180] 东南等轴测")) << text::toUtf8(look);
  type({L"vports", L"!set 40459 #11", L"!set 40465 三维", L"!click 40461 10 170", L"!set 40466 *仰视*",
        L"!set 40467 Hidden", L"!click 40432"});
  for (const KxDbObjectId& id : records(viewportActiveNameStr)) {
    const KxDbObjectPointer<KxDbViewportTableRecord> record(id);
    // The tile that was clicked is the one at the origin of the display. It alone may get the view
    // from below and the render mode; the other three keep the top, front and right views.
    const bool isChosen = record->lowerLeftCorner() == KxGePoint2d{0, 0};
    EXPECT_EQ(record->viewDirection() == (KxGeVector3d{0, 0, -1}), isChosen);
    EXPECT_EQ(record->renderMode() == 2, isChosen);
  }
}

// The viewports that are there only get other views, and keep them.
TEST_F(VportsDialog, ChangesTheViewsOfTheActiveConfiguration) {
  // The view "corner" looks from the north-east. The screen goes back to the top view and is
  // divided before the dialog, so what is seen afterwards can come from the dialog alone.
  type({L"-view neiso", L"-view save", L"corner", L"-view top", L"-vports 2 v", L"vports", L"!set 40459 #1",
        L"!set 40465 二维", L"!set 40466 corner", L"!click 40432"});
  const auto seen = [&] {
    const GsView& current = drawing.view.surface.views.ofModel();
    return (current.position() - current.target()).normal();
  };
  EXPECT_LT((seen() - KxGeVector3d{1, 1, 1}.normal()).length(), 1e-9);
  // A further command of the view must start from the new direction. If the dialog had changed the
  // screen but not the record, the old view could come back here.
  type({L"zoom 2x"});
  EXPECT_LT((seen() - KxGeVector3d{1, 1, 1}.normal()).length(), 1e-9);
  EXPECT_EQ(viewports(), L"2: 0.5,0 1,1; 3: 0,0 0.5,1; ");
}

TEST_F(VportsDialog, OpensForScriptsOnlyWhenAsked) {
  const auto script = [&](std::string_view lines) {
    host.machine.files.replace(L"C:\\tabs.scr", std::string(lines));
    host.documents.applicationContext()->scriptRunner()->runScript(L"C:\\tabs.scr");
  };
  // In a script the plain name asks at the command line, so "2 h" is taken as answers and divides
  // the viewport.
  script("vports 2 h\n");
  type({});
  EXPECT_EQ(viewports(), L"2: 0,0.5 1,1; 3: 0,0 1,0.5; ");
  // The plus sign asks for the dialog even in a script, and the number that follows chooses the
  // tab: 1 for the saved ones, 0 for the new ones. A number without a tab, such as 5, leads to the
  // new ones.
  script("+vports 1\n");
  EXPECT_TRUE(says(shownBy({L"!esc"}), L"[命名视口]"));
  EXPECT_TRUE(says(shownBy({L"+vports 0", L"!esc"}), L"[新建视口]"));
  EXPECT_TRUE(says(shownBy({L"+vports 5", L"!esc"}), L"[新建视口]")) << "there is no such tab";
}

}  // namespace
