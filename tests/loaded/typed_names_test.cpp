#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/table.h"
#include "kxdb/text.h"
#include "kxdb/text_style.h"
#include "kxdb/view_records.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

namespace {

// Drawings from other computers have accents that are characters of their own.
class TypedNames : public CommandTest {
 protected:
  static constexpr const wchar_t *kTyped = L"Ma\u00DFe \u00E4", *kBrought = L"Ma\u00DFe a\u0308";
};

TEST_F(TypedNames, FindTextStylesInWhicheverLettersTheyCame) {
  type({L"named textstyle", kBrought, L"-text style", kTyped, L"0,0 5 0", L"Plate"});
  const KxDbObjectPointer<KxDbTextStyleTableRecord> style(newest<KxDbText>()->textStyle());
  EXPECT_EQ(style->getName(), kBrought);
}

TEST_F(TypedNames, AreTakenInWhicheverLettersTheyCame) {
  type({L"circle 0,0 5", L"block", kBrought, L"0,0 all", L"", L"named group", kBrought, L"all", L""});
  const std::initializer_list<const wchar_t*> taken[] = {{L"block", kTyped},
                                                         {L"named group", kTyped, L"all", L""}};
  for (const auto& again : taken) {
    host.machine.user.hasFailed = false;
    type(again);
    EXPECT_TRUE(host.machine.user.hasFailed) << *again.begin();
  }
}

TEST_F(TypedNames, FindWhatVariablesAndSheetsAreCalledInWhicheverLettersTheyCame) {
  type({L"-layer new", kBrought, L"", L"setvar clayer", kTyped});
  EXPECT_EQ(std::get<std::wstring>(*host.variables.get(L"CLAYER")), kBrought);
  type({L"layout Ma\u00DFe a\u0308", L"layout Model", L"layout Ma\u00DFe \u00E4"});
  EXPECT_EQ(std::get<std::wstring>(*host.variables.get(L"CTAB")), kBrought);
}

TEST_F(TypedNames, AreOneNameForWhatIsPasted) {
  type({L"-layer make", kBrought, L"", L"circle 0,0 5", L"copyclip last", L"", L"new", L"-layer make", kTyped,
        L"", L"-layer set 0", L"", L"pasteclip 0,0"});
  EXPECT_EQ(KxDbObjectPointer<KxDbLayerTableRecord>(newest<KxDbCircle>()->layerId())->getName(), kTyped);
}

TEST_F(TypedNames, FindViewportsInWhicheverLettersTheyCame) {
  const auto count = [&] {
    return KxDbObjectPointer<KxDbSymbolTable>(drawing.database->symbolTableId(KxDbViewportTable::desc()))
        ->recordIds()
        .length();
  };
  type({L"-vports s", kBrought, L"-vports 4"});
  EXPECT_EQ(count(), 5);
  type({L"-vports r", kTyped});
  EXPECT_EQ(count(), 2);
  type({L"-vports d", kTyped});
  EXPECT_EQ(count(), 1);
}

TEST_F(TypedNames, FindDataLinksInWhicheverLettersTheyCame) {
  host.machine.files.replace(L"C:\\list.csv", "a,1\n");
  type({L"table 0,0 1 1", L"table link last A1", kBrought, L"C:\\list.csv", L"table 0,50 1 1",
        L"table link last A1", kTyped});
  EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"a");
}

}  // namespace
