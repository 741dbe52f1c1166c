/*
 * Runs a modal dialog with three number fields in the test host and compares the texts it showed
 * with what its members hold afterwards. user() queues the steps before DoModal() works through
 * them, and an empty step presses the default button or answers a message. One DoDataExchange()
 * fills the fields from the members on opening and reads them back on OK.
 */
#include "dialogs/dialog_exchange.h"
#include "afx/data_exchange.h"
#include "afx/dialog.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/host_test.h"
#include "win/dialog.h"

namespace {

// The scripted steps name the fields by number: 10 is kCount, 11 kFactor and 12 kHeight.
enum Id { kCount = 10, kFactor, kHeight };

const DialogTemplate kTemplate{L"Numbers",
                               {{kCount, ControlKind::Edit},
                                {kFactor, ControlKind::Edit},
                                {kHeight, ControlKind::Edit},
                                {IDOK, ControlKind::DefaultPush, L"OK"},
                                {IDCANCEL, ControlKind::Push, L"Cancel"}}};

class NumbersDialog : public CDialog {
 public:
  NumbersDialog() : CDialog(kTemplate) {}

  std::int32_t count = 5;
  bool nonZero = false;
  double factor = 1.0 / 3;
  double height = 0.0025;

 protected:
  void DoDataExchange(CDataExchange* exchange) override {
    ddxIntInRange(*exchange, kCount, count, -10, 10, nonZero);
    ddxRealInRange(*exchange, kFactor, factor, 0, 100);
    ddxDistanceInRange(*exchange, kHeight, height, 0.001, 50);
  }
};

class DialogExchange : public HostTest {
 protected:
  NumbersDialog dialog;
};

TEST_F(DialogExchange, KeepsWhatWasNotChanged) {
  user({L""});
  EXPECT_EQ(dialog.DoModal(), IDOK);
  EXPECT_NE(shown().find(L"0.333333333333333"), std::wstring::npos) << shown();
  // Parsing the shown 0.00 would give 0, which is even below the limit of 0.001, so an unedited
  // field must leave its member alone.
  EXPECT_EQ(dialog.height, 0.0025) << "the field showed 0.00";
}

TEST_F(DialogExchange, TakesNumbersInTheirRange) {
  user({L"!set 10 -7", L"!set 11 2.5", L"!set 12 3", L""});
  EXPECT_EQ(dialog.DoModal(), IDOK);
  EXPECT_EQ(dialog.count, -7);
  EXPECT_EQ(dialog.factor, 2.5);
  EXPECT_EQ(dialog.height, 3);
}

TEST_F(DialogExchange, RefusesEverythingElseAndStaysOpen) {
  // 4294967297 is 2^32 + 1 and would pass as 1 if it were cut to 32 bits.
  for (const wchar_t* bad : {L"!set 10", L"!set 10 1.5", L"!set 10 +3", L"!set 10 1 2", L"!set 10 --1",
                             L"!set 10 11", L"!set 10 4294967297", L"!set 10 99999999999999999999"}) {
    // Otherwise the message of the round before would satisfy the search below.
    host.machine.transcript.clear();
    user({bad, L"", L"", L"!set 10 -", L""});
    EXPECT_EQ(dialog.DoModal(), IDOK) << bad;
    EXPECT_NE(shown().find(L"请输入 -10 到 10 之间的整数"), std::wstring::npos) << bad;
    EXPECT_EQ(dialog.count, 0) << "a lone sign counts as 0";
  }
}

TEST_F(DialogExchange, NamesTheRangeOfEachKindOfNumber) {
  dialog.nonZero = true;
  user({L"!set 10 0", L"", L"", L"!set 10 1", L"!set 11 101", L"", L"", L"!set 11 x", L"", L"", L"!set 11 7",
        L"!set 12 0", L"", L"", L"!esc"});
  EXPECT_EQ(dialog.DoModal(), IDCANCEL);
  // The height's lower limit of 0.001 reads 0.00 in the message, for it is shown with two
  // decimals, while an entered 0 is still refused.
  for (const wchar_t* text :
       {L"不能为0", L"请输入 0.00 到 100.00 之间的数", L"请输入 0.00 到 50.00 之间的数"})
    EXPECT_NE(shown().find(text), std::wstring::npos) << shown();
}

}  // namespace
