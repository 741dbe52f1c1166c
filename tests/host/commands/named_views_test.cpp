/*
 * Checks saving, replacing, listing, restoring and deleting views by name, in model space and on
 * layouts. The tests type commands and then look either at the current view of the drawing's
 * surface or at the text that the commands have shown. The order of the typed lines matters, as
 * each answers the question that the one before has raised.
 */
#include "host/kxcore/documents.h"
#include "host/view/drawing_view.h"
#include "tests/support/host_test.h"

namespace {

class NamedViews : public DocumentTest {
 protected:
  // The viewer stands on the side of negative y in a front view. The margin of 0.5 keeps rounding
  // in a top view from counting as front.
  bool isFront() const {
    const GsView& view = drawing.view.surface.views.current();
    return view.position().y < view.target().y - 0.5;
  }
  // Returns just what these steps add, so that messages of earlier steps can't satisfy a search.
  std::wstring saidTo(std::initializer_list<const wchar_t*> steps) {
    const std::size_t before = shown().size();
    type(steps);
    return shown().substr(before);
  }
};

TEST_F(NamedViews, AreReplacedWhenTheUserWantsIt) {
  // The question mark lists the names and the command asks again. The empty answer after the
  // second Entrance declines to replace it, so the restored view isn't the front one.
  type({L"-view save", L"Entrance", L"-view front", L"-view save", L"?", L"Entrance", L"", L"-view restore",
        L"Entrance"});
  EXPECT_NE(shown().find(L"  \"Entrance\"\n"), std::wstring::npos) << shown();
  EXPECT_FALSE(isFront());
  // The name is given in lower case here and still finds the saved Entrance.
  type({L"-view front", L"-view save", L"entrance", L"yes", L"-view top", L"-view restore", L"Entrance"});
  EXPECT_TRUE(isFront());
}

// A view that is restored in a narrow viewport shows more above and below.
TEST_F(NamedViews, ShowAllThatWasSeenWhenTheyWereSavedAgain) {
  const auto height = [&] { return drawing.view.surface.views.current().fieldHeight(); };
  // The viewport is 20 wide and 100 high, so fitting the width of the view makes it show far more
  // height than was saved.
  type({L"-view save", L"Entrance", L"layout", L"mview 10,10 30,110", L"mspace", L"-view restore",
        L"Entrance"});
  const double seen = height();
  type({L"-view save", L"Entrance", L"yes", L"model"});
  EXPECT_LT(height(), seen / 2);
  type({L"-view restore", L"Entrance"});
  EXPECT_NEAR(height(), seen, 1e-6 * seen) << shown();
}

TEST_F(NamedViews, AreListedAndDeleted) {
  type({L"-view save", L"Entrance"});
  EXPECT_NE(saidTo({L"-view ?"}).find(L"\"Entrance\""), std::wstring::npos) << shown();
  type({L"-view delete", L"entrance"});
  EXPECT_EQ(saidTo({L"-view ?"}).find(L"\"Entrance\""), std::wstring::npos) << shown();
  EXPECT_NE(saidTo({L"-view delete", L"Entrance"}).find(L"There is no view"), std::wstring::npos);
}

TEST_F(NamedViews, OfThePaperBelongToTheirLayout) {
  type({L"layout", L"mview 10,10 110,60", L"-view save", L"title"});
  const auto restored = [&] { return saidTo({L"-view restore", L"title"}); };
  EXPECT_EQ(restored().find(L"leads there"), std::wstring::npos);
  type({L"mspace"});
  // A view of the paper can't be restored while the user works inside a viewport, so the message
  // has to name the way out.
  EXPECT_NE(restored().find(L"PSPACE leads there"), std::wstring::npos);
  const wchar_t* elsewhere = L"The view shows the layout \"Layout1\". LAYOUT and this name lead there.";
  type({L"pspace", L"model"});
  EXPECT_NE(restored().find(elsewhere), std::wstring::npos);
  type({L"layout Other"});
  EXPECT_NE(restored().find(elsewhere), std::wstring::npos) << shown();
}

}  // namespace
