/*
 * Works the page for area formats through the messages its controls would send, and compares the
 * format code that it builds. choose() selects a unit in the list, and add() goes through the
 * window for additional formats; both return what buildFormat() then gives. The pages sit in a
 * host whose preview is the format clause itself.
 */
#include "fields/field_dialog.h"
#include "fields/pages/number_format_pages.h"
#include "host/frame/host_window.h"
#include "host/kxcore/variables.h"
#include "tests/support/host_test.h"

namespace {

// Shows the format in the place of a value.
class AreaHost : public CVrFdUiFieldFormatBaseDialog {
 public:
  using CVrFdUiFieldFormatBaseDialog::CVrFdUiFieldFormatBaseDialog;
  void refreshPreview() override {}
  KxString formattedPreview(const KxString&, const KxString& formatClause) override { return formatClause; }
};

class AreaFormat : public DocumentTest {
 protected:
  AreaFormat() {
    place.Create(40130, CWnd::FromHandle(host.frame.handle()));
    page.create();
  }

  std::wstring choose(const wchar_t* unit) {
    CListBox& list = *static_cast<CListBox*>(page.GetDlgItem(40156));
    // A unit that isn't in the list gives -1, which clears the selection instead of failing here.
    list.SetCurSel(list.FindStringExact(-1, unit));
    // SetCurSel() sends no notification of its own, so the page would not learn of the new unit
    // without this.
    page.SendMessage(WM_COMMAND, MAKELPARAM(40156, LBN_SELCHANGE), reinterpret_cast<LPARAM>(list.m_hWnd));
    return format();
  }

  std::wstring add(std::initializer_list<const wchar_t*> steps) {
    user(steps);
    // The steps have to be queued before the command is sent, for the result is read as soon as
    // SendMessage() returns.
    user({L"!click 40182"});
    page.SendMessage(WM_COMMAND, 40162, reinterpret_cast<LPARAM>(page.GetDlgItem(40162)->m_hWnd));
    return format();
  }

  std::wstring format() const { return std::wstring(page.buildFormat().view()); }

  // Each of these three is constructed with the one above it, so their order matters.
  CVrFdUiFieldDialog dialog;
  AreaHost place{dialog};
  CVrFdUiFieldFrmAreaWnd page{place};
};

TEST_F(AreaFormat, KeepsSquareFeetWithTheUnitsThatAreFeet) {
  constexpr const wchar_t* kFeet = L"%lu2%ct4%qf1 SQ. FT.";
  EXPECT_EQ(choose(L"建筑"), kFeet);
  EXPECT_EQ(add({}), kFeet);
  EXPECT_EQ(choose(L"小数"), L"%lu2") << "the window took nothing over";
  choose(L"工程");
  // 0.00694... is 1/144, the factor from square inches to square feet. With a separator chosen,
  // the factor and the suffix are written out in place of %ct4%qf1.
  EXPECT_EQ(add({L"!set 40177 “,” (逗点)"}), L"%lu2%ps[, SQ. FT.]%ct8[0.006944444444444444]%th44");
}

// Whatever the drawing's units, an area has decimals whose zeros can be left out, but no inches.
TEST_F(AreaFormat, OffersTheZerosThatItShows) {
  host.variables.set(L"LUNITS", short{4});
  choose(L"当前单位");
  EXPECT_EQ(add({L"!click 40181"}), L"%lu6%qf1%zs8");
}

TEST_F(AreaFormat, KnowsSquareFeetAgain) {
  page.readAdditionalFormat(L"%lu2%pr1%ct4%qf1 SQ. FT.");
  EXPECT_EQ(choose(L"小数"), L"%lu2");
  page.readAdditionalFormat(L"%ct4%qf1 SQ. FT.");
  EXPECT_EQ(choose(L"(无)"), L"%ct4%qf1 SQ. FT.");
}

}  // namespace
