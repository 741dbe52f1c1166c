#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layout.h"
#include "kxdb/layout_manager.h"
#include "kxdb/services.h"
#include "tests/support/host_test.h"

namespace {

class LayoutsTest : public DocumentTest {
 protected:
  static KxDbLayoutManager& manager() { return *kxdbHostApplicationServices()->layoutManager(); }

  static std::wstring names(const KxDbDatabase* database = nullptr) {
    std::wstring all;
    for (const KxDbObjectId& id : manager().layouts(database))
      all += std::wstring(KxDbObjectPointer<KxDbLayout>(id)->layoutName().view()) + L" ";
    return all;
  }
  std::wstring tab() const { return std::get<std::wstring>(*host.variables.get(L"CTAB")); }
};

TEST_F(LayoutsTest, EachHasItsOwnSheet) {
  EXPECT_EQ(names(), L"Model Layout1 ");
  type({L"circle 0,0 1", L"layout Plan", L"circle 0,0 1", L"circle 5,0 1", L"layout layout1"});
  EXPECT_EQ(tab(), L"Layout1");
  EXPECT_EQ(entityCount(), 0);
  type({L"circle 0,0 1", L"circle 5,0 1", L"circle 9,0 1", L"model"});
  EXPECT_EQ(tab(), L"Model");
  EXPECT_EQ(entityCount(), 1);
  EXPECT_TRUE(host.variables.set(L"CTAB", std::wstring(L"PLAN")));
  EXPECT_EQ(entityCount(), 2);
  EXPECT_FALSE(host.variables.set(L"CTAB", std::wstring(L"Roof")));
  EXPECT_EQ(names(), L"Model Layout1 Plan ");
  type({L"model", L"layout"});
  EXPECT_EQ(tab(), L"Plan") << "the last one";

  ASSERT_EQ(drawing.database->saveAs(L"C:\\sheets.dwg"), Kstx::eOk);
  KxDbDatabase read(false);
  ASSERT_EQ(read.readDwgFile(L"C:\\sheets.dwg"), Kstx::eOk);
  EXPECT_EQ(names(&read), L"Model Layout1 Plan ");
  EXPECT_EQ(manager().activeLayout(&read), manager().findLayoutNamed(L"plan", &read));
}

TEST_F(LayoutsTest, GoIntoOtherDrawingsWithWhatLiesOnThem) {
  type({L"layout Plan", L"circle 0,0 1", L"circle 5,0 1"});
  KxDbDatabase other;
  const KxDbObjectPointer<KxDbLayout> plan(manager().activeLayout());
  EXPECT_EQ(manager().copyLayout(plan.get(), L"Layout1", &other), Kstx::eDuplicateKey);
  EXPECT_EQ(manager().copyLayout(plan.get(), L"Copy", &other), Kstx::eOk);
  EXPECT_EQ(names(&other), L"Model Layout1 Copy ");
  EXPECT_EQ(manager().setCurrentLayout(L"copy", &other), Kstx::eOk);
  const KxDbObjectPointer<KxDbBlockTableRecord> paper(other.paperSpaceId());
  EXPECT_EQ(paper->entityIds().length(), 2);
  EXPECT_EQ(manager().layouts().length(), 3) << "this drawing has no more than before";
}

struct Listener : KxDbLayoutManagerReactor {
  std::wstring heard;
  void layoutToBeSwitched(KxDbObjectId, KxDbObjectId) override { heard += L"before "; }
  void layoutSwitched(KxDbObjectId now) override {
    heard += std::wstring(KxDbObjectPointer<KxDbLayout>(now)->layoutName().view()) + L" ";
  }
};

TEST_F(LayoutsTest, TellWhenTheUserGoesToAnother) {
  Listener listener;
  manager().addReactor(&listener);
  type({L"layout", L"layout", L"layout Plan", L"model"});
  host.variables.set(L"TILEMODE", short{0});
  manager().removeReactor(&listener);
  type({L"model"});
  EXPECT_EQ(listener.heard, L"before Layout1 before Plan before Model before Plan ");
}

}  // namespace
