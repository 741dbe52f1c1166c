/*
 * Plays a user through the sheet set pages of the field dialog, over a small house sheet set
 * written to the simulated disk, and compares field codes and values. The steps are queued, the
 * dialog runs modally, and the field node is then taken out of it. Open sheet sets and some
 * choices on the pages outlive a dialog, so the order of several runs within a test matters. At
 * the end no sheet set or reference may still be held.
 */
#include "access/resource_scope.h"
#include "fields/field_dialog.h"
#include "fields/sheet_component.h"
#include "host/kxbase/rx.h"
#include "host/kxcore/documents.h"
#include "host/sheetset/sheet_sets.h"
#include "kxbase/registry.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"
#include "tests/support/house_sheets.h"
#include "tests/support/random_numbers.h"
#include "win/dialog.h"

namespace {

constexpr const wchar_t *kSheet = L"!set 40072 SheetSet", *kView = L"!set 40072 SheetView",
                        *kPlaceholder = L"!set 40072 SheetSetPlaceholder", *kCancel = L"!click 40076",
                        *kRefused = L"字段代码无效";
const std::wstring kSet = L"Database(\"C:\\house\\House.dst\").SheetSet(\"house\").";

// The pages as the dialog for fields shows them.
class SheetPages : public DocumentTest {
 protected:
  using Steps = std::vector<std::wstring>;

  // The links to a layout that are expected further down contain the path under which the drawing
  // is saved here.
  SheetPages() {
    writeHouseSheets(host.machine.files);
    drawing.database->saveAs(L"C:\\house\\ground.dwg");
  }

  // Whoever opens a sheet set closes it.
  void TearDown() override {
    // Counted before the base class tears down, so that its own cleaning up can't hide a set that
    // was left open.
    EXPECT_EQ(host.machine.ledger.count(L"sheet set"), 0);
    EXPECT_EQ(host.machine.ledger.count(L"reference"), 0);
    DocumentTest::TearDown();
  }

  struct Chosen {
    std::wstring code;  // empty when the dialog was cancelled
    std::wstring value;
    std::unique_ptr<FieldNode> node;
  };

  // Opens the dialog, for a present field when a code is given, and does the steps.
  Chosen choose(const Steps& steps, const std::wstring& present = {}) {
    const ResourceModuleScope resources;
    auto root = std::make_unique<FieldNode>();
    if (!present.empty()) {
      root->field->setFieldCode(present);
      root->field->evaluate();
    }
    host.machine.transcript.clear();
    CVrFdUiFieldDialog dialog(std::move(root));
    // DoModal blocks until the dialog closes, so the steps are queued ahead of it. OK is added
    // unless the last step cancels; a cancelled dialog gives an empty code and a null node.
    for (const std::wstring& step : steps) host.machine.user.does(step.c_str());
    if (steps.empty() || steps.back() != kCancel) host.machine.user.does(L"!click 40075");
    if (dialog.DoModal() != IDOK) return {};
    Chosen chosen;
    chosen.node = std::move(dialog.rootFieldNode);
    chosen.code = chosen.node->field->getFieldCode().kszPtr();
    chosen.value = chosen.node->field->getFieldCode(KxDbField::kEvaluatedText).kszPtr();
    return chosen;
  }

  // The same for a new field for sheet sets.
  Chosen chooseNew(Steps steps) {
    steps.insert(steps.begin(), L"!set 40071 图纸集");
    return choose(steps);
  }
};

// The row comes first because the browse button is on the page it opens. Plans and Details need no
// property, as their code ends in Name. A sheet or a view gets a link to its layout unless 40209
// is clicked. The letter case becomes the format, as in %tc1, which gives NEW HOUSE.
TEST_F(SheetPages, BuildTheCodeOfWhatIsChosen) {
  const Steps browse{L"!click 40197", L"!set 1152 C:\\house\\House.dst", L"!click ok"};
  const std::wstring link = L" \\href \"C:\\house\\ground.dwg#,Layout1##1\"";
  const struct {
    const wchar_t* row;
    Steps steps;
    std::wstring code, value;
  } cases[] = {
      {kSheet,
       {L"!set 40199 House", L"!set 40208 ProjectName", L"!set 40206 大写"},
       L"\\AcSm.16.2 " + kSet + L"ProjectName \\f \"%tc1\"",
       L"NEW HOUSE"},
      {kSheet,
       {L"!set 40199 House", L"!set 40208 Client", L"!set 40206 (无)"},
       L"\\AcSm " + kSet + L"Client",
       L"Miller"},
      {kSheet, {L"!set 40199 House/Plans"}, L"\\AcSm " + kSet + L"Component(\"plans\").Name", L"Plans"},
      {kSheet,
       {L"!set 40199 House/Plans/A-01 - Ground floor", L"!set 40208 SheetTitle"},
       L"\\AcSm " + kSet + L"Component(\"a1\").Title" + link,
       L"Ground floor"},
      {kSheet,
       {L"!set 40199 House/Plans/A-01 - Ground floor", L"!set 40208 Rev. No", L"!click 40209"},
       L"\\AcSm " + kSet + L"Component(\"a1\").Rev. No",
       L"7"},
      {kView, {L"!set 40199 House/Details"}, L"\\AcSm " + kSet + L"Component(\"details\").Name", L"Details"},
      {kView,
       {L"!set 40199 House/Details/1 - Stairs", L"!set 40208 ViewNumber"},
       L"\\AcSm " + kSet + L"Component(\"stairs\").Number" + link,
       L"1"},
      {kView,
       {L"!set 40199 House/Door", L"!set 40208 ViewTitle", L"!click 40209"},
       L"\\AcSm " + kSet + L"Component(\"door\").Title",
       L"Door"},
  };
  for (const auto& one : cases) {
    Steps steps{one.row};
    steps.insert(steps.end(), browse.begin(), browse.end());
    steps.insert(steps.end(), one.steps.begin(), one.steps.end());
    const Chosen chosen = chooseNew(steps);
    EXPECT_EQ(chosen.code, one.code);
    EXPECT_EQ(chosen.value, one.value) << one.code;
    EXPECT_EQ(shown().find(L"Lost"), std::wstring::npos);  // a view whose category isn't there
  }
}

// What the user sees when he opens his field again must be what he chose. Choosing the letter case a second
// time makes the page build its code anew.
TEST_F(SheetPages, ShowAFieldAsItWasChosen) {
  // Opened beforehand, so the steps can choose from the set without browsing for its file.
  sheetSets().open(kHousePath);
  const wchar_t* const sheets[] = {L"House", L"House/Plans", L"House/Plans/A-01 - Ground floor",
                                   L"House/Plans/A-02 - Upper floor", L"House/List of doors"};
  const wchar_t* const views[] = {L"House/Details", L"House/Details/1 - Stairs", L"House/Door"};
  const wchar_t* const ofSet[] = {L"SheetSetName", L"ProjectPhase", L"Client", L"Site"};
  const wchar_t* const ofSheet[] = {L"SheetNumberAndTitle", L"SheetNumber", L"Category", L"RevisionDate"};
  const wchar_t* const ofView[] = {L"ViewNumberAndTitle", L"ViewTitle", L"ViewNumber"};
  const wchar_t* const cases[] = {L"(无)", L"大写", L"小写", L"首字母大写", L"标题大小写"};
  RandomNumbers random;
  const auto any = [&](const auto& choices) { return std::wstring(choices[random() % std::size(choices)]); };
  for (int i = 0; i < 60; ++i) {
    const bool isView = random() % 2;
    const std::wstring part = isView ? any(views) : any(sheets);
    // Plans and Details stand for their name alone, so they get no property step. The link is
    // switched just for single sheets and views, since the set has none.
    const bool isNamed = part == L"House/Plans" || part == L"House/Details", isSet = part == L"House";
    const std::wstring letters = L"!set 40206 " + any(cases);
    Steps steps{isView ? kView : kSheet, L"!set 40199 " + part, letters};
    if (!isNamed)
      steps.push_back(L"!set 40208 " + (isSet ? any(ofSet) : isView ? any(ofView) : any(ofSheet)));
    if (!isNamed && !isSet && random() % 2) steps.push_back(L"!click 40209");
    const std::wstring code = chooseNew(steps).code;
    ASSERT_NE(code, L"");
    // Something else in between.
    chooseNew(
        {isView ? kSheet : kView, L"!set 40199 House", L"!set 40208 ProjectNumber", L"!set 40206 小写"});
    // The run in between left another row, property and letter case behind. A page that showed its
    // last choices instead of the field's own would fail here.
    EXPECT_EQ(choose({}, code).code, code);
    EXPECT_EQ(choose({letters}, code).code, code);
  }
}

// Three ways to lose the source: no such file, a file that can't be parsed, and a set without that
// component. OK must hand back the old code, neither emptied nor rebuilt.
TEST_F(SheetPages, KeepAFieldWhoseSheetSetIsGone) {
  host.machine.files.replace(L"C:\\house\\damaged.dst", "{");
  for (const std::wstring code :
       {L"\\AcSm Database(\"C:\\gone.dst\").SheetSet(\"house\").Name",
        L"\\AcSm Database(\"C:\\house\\damaged.dst\").SheetSet(\"house\").Component(\"a1\").Title",
        L"\\AcSm Database(\"C:\\house\\House.dst\").SheetSet(\"house\").Component(\"gone\").Title"})
    EXPECT_EQ(choose({}, code).code, code);
}

// With SMTools gone from the registry the pages have nothing to offer, and OK is answered with a
// message. The cancel at the end keeps choose from adding another OK.
TEST_F(SheetPages, RefuseOkWhereNothingCanBeChosen) {
  host.rx.registry.remove(SMTools::kName);
  for (const wchar_t* row : {kSheet, kView}) {
    EXPECT_EQ(chooseNew({row, L"!click 40075", L"!click ok", kCancel}).code, L"");
    EXPECT_NE(shown().find(kRefused), std::wstring::npos);
    EXPECT_NE(shown().find(L"####"), std::wstring::npos);
  }
}

TEST_F(SheetPages, TakeOnlySheetSetsThatCanBeRead) {
  host.machine.files.replace(L"C:\\house\\list.txt", "");
  host.machine.files.replace(L"C:\\house\\damaged.dst", "{");
  // This reference is read again after the dialog, which must therefore leave a set open that it
  // didn't open itself. The file box gets two bad names in turn, and the second ok after each
  // closes the message.
  const SMDatabase& open = sheetSets().open(kHousePath);
  const Chosen chosen =
      chooseNew({kSheet, L"!click 40197", L"!set 1152 C:\\house\\list.txt", L"!click ok", L"!click ok",
                 L"!set 1152 C:\\house\\damaged.dst", L"!click ok", L"!click ok", L"!set 40199 House/Plans"});
  EXPECT_NE(shown().find(L"Sheet Set file is not valid."), std::wstring::npos);
  EXPECT_NE(shown().find(L"Cannot find the specified file."), std::wstring::npos);
  EXPECT_EQ(chosen.value, L"Plans");
  EXPECT_EQ(open.file, kHousePath);
}

// Hut is chosen first, and the second dialog starts with it although House is open too. The third
// names House and so overrides what was remembered.
TEST_F(SheetPages, ChooseAmongSeveralSheetSets) {
  host.machine.files.replace(L"C:\\house\\empty.dst", R"({"Id": "hut", "Name": "Hut"})");
  sheetSets().open(L"C:\\house\\empty.dst");
  sheetSets().open(kHousePath);
  EXPECT_EQ(chooseNew({kSheet, L"!set 40196 Hut", L"!set 40208 SheetSetName"}).value, L"Hut");
  EXPECT_EQ(chooseNew({kSheet}).value, L"Hut");
  EXPECT_EQ(chooseNew({kSheet, L"!set 40196 House", L"!set 40199 House"}).value, L"House");
}

// Whether a root is folded is remembered from one dialog to the next, and (+) marks a folded one.
// The transcript is cleared for each dialog, so an earlier one can't satisfy the searches.
TEST_F(SheetPages, KeepARootAsTheUserLeftIt) {
  sheetSets().open(kHousePath);
  chooseNew({kSheet, L"!set 40199 House", L"!expand 40199 House", L"!collapse 40199 House"});
  chooseNew({kSheet});
  EXPECT_NE(shown().find(L"(+) House"), std::wstring::npos) << shown();
  chooseNew({kSheet, L"!expand 40199 House"});
  chooseNew({kSheet});
  EXPECT_EQ(shown().find(L"(+) House"), std::wstring::npos) << shown();
}

// The code has ?Sheet or, for the viewport scale, ?View where a component would stand. Unlike with
// a chosen sheet, the link is off until 40219 is clicked. The factor in the last case is 1/12, the
// feet in an inch.
TEST_F(SheetPages, NameASheetThatIsntKnownYet) {
  const std::wstring link = L" \\href \"?href###0\"";
  const struct {
    Steps steps;
    std::wstring code;
  } cases[] = {
      {{L"!set 40215 SheetTitle", L"!set 40225 大写"}, L"\\AcSm ?Sheet.Title \\f \"%tc1\""},
      {{L"!set 40215 RevisionDate", L"!set 40225 (无)", L"!click 40219"},
       L"\\AcSm.16.2 ?Sheet.RevisionDate" + link},
      {{L"!set 40215 Custom", L"!set 40221 Rev. No", L"!set 40225 小写"},
       L"\\AcSm ?Sheet.Rev. No \\f \"%tc2\""},
      {{L"!set 40215 ViewportScale", L"!set 40225 使用比例名称"}, L"\\AcSm ?View.ViewportScale \\f \"%sn\""},
      {{L"!set 40215 ViewportScale", L"!set 40225 1\" = #'"},
       L"\\AcSm ?View.ViewportScale \\f \"1\\\" = %lu2%zs12%ct9[0.0833333333333333]'\""},
  };
  for (const auto& one : cases) {
    Steps steps = one.steps;
    steps.insert(steps.begin(), kPlaceholder);
    EXPECT_EQ(chooseNew(steps).code, one.code);
    chooseNew({kPlaceholder, L"!set 40215 SheetNumber", L"!set 40225 标题大小写"});
    // Choosing the format again makes the page build its code anew.
    const auto format = std::find_if(one.steps.begin(), one.steps.end(), [](const std::wstring& step) {
      return step.starts_with(L"!set 40225");
    });
    EXPECT_EQ(choose({*format}, one.code).code, one.code);
  }
  // Custom without a name in 40221 isn't a complete choice, so OK is refused.
  EXPECT_EQ(chooseNew({kPlaceholder, L"!set 40215 Custom", L"!click 40075", L"!click ok", kCancel}).code,
            L"");
  EXPECT_NE(shown().find(kRefused), std::wstring::npos);
}

}  // namespace
