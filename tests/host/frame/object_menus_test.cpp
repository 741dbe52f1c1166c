#include "kxcore/object_menus.h"

#include "afx/menu.h"
#include "kxcore/frame_services.h"
#include "kxcore/selection_sets.h"
#include "kxcore/system.h"
#include "kxdb/curves.h"
#include "kxdb/entity_name.h"
#include "tests/support/host_test.h"

namespace {

class Extension : public KxEdUIContext {
 public:
  explicit Extension(const wchar_t* text) {
    menu_.CreatePopupMenu();
    menu_.AppendMenu(MF_STRING, 7, text);
  }
  HMENU getMenuContext(const KxRxClass*, const KxArray<KxDbObjectId>& objects) override {
    asked = objects.length();
    return menu_.m_hMenu;
  }
  void onCommand(UINT id) override { chosen.push_back(id); }

  int asked = 0;
  std::vector<UINT> chosen;

 private:
  CMenu menu_;
};

class ObjectMenusTest : public DocumentTest {
 protected:
  ObjectMenusTest() {
    kxedAddObjectContextMenu2(KxDbEntity::desc(), &forAll, nullptr);
    kxedAddObjectContextMenu(KxDbCircle::desc(), &forCircles, nullptr);
  }
  ~ObjectMenusTest() override {
    kxedRemoveObjectContextMenu(KxDbCircle::desc(), &forCircles);
    kxedRemoveObjectContextMenu2(KxDbEntity::desc(), &forAll);
  }

  // What the last objects of the drawing offer.
  void chooseAll() {
    KxGdsName set;
    ASSERT_EQ(kxedSSGet(L"X", nullptr, nullptr, nullptr, set), RTNORM);
    kxedSSSetFirst(&set, &set);
    kxedSSFree(set);
  }

  Extension forAll{L"Any object"}, forCircles{L"A circle"};
};

TEST_F(ObjectMenusTest, JoinTheEntriesOfAllWhoKnowTheChosenObjects) {
  type({L"!rpress 5 5", L"!rrelease 5 5", L"circle 5,5 1"});
  EXPECT_EQ(forAll.asked, 0);
  chooseAll();
  type({L"!rpress 5 5", L"!rrelease 5 5", L"!click 1", L"!rpress 5 5", L"!rrelease 5 5", L"!click 2",
        L"!rpress 5 5", L"!rrelease 5 5", L"!esc"});
  EXPECT_NE(shown().find(L"  1: A circle\n  --\n  2: Any object\n"), std::wstring::npos) << shown();
  EXPECT_EQ(forCircles.chosen, std::vector<UINT>{7});
  EXPECT_EQ(forAll.chosen, std::vector<UINT>{7});

  type({L"line 0,0 10,0", L""});
  chooseAll();
  type({L"!rpress 5 5", L"!rrelease 5 5", L"!click 1"});
  EXPECT_EQ(forAll.asked, 2);
  EXPECT_EQ(forAll.chosen.size(), 2u);
}

}  // namespace
