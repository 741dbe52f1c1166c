/*
 * Plays one session over two drawings: drawing, saving, a dialog worked by keys, undo, closing and
 * reading back. Each step relies on the state left by the one before.
 */
#include "afx/dialog.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "platform/dialogs/template.h"
#include "tests/support/host_test.h"
#include "win/dialog.h"

namespace {

class SessionTest : public DocumentTest {};

TEST_F(SessionTest, WorksOnTwoDrawingsWithCommandsDialogsAndKeys) {
  type({L"line 0,0 4,0", L"", L"circle 1,1 1"});
  Document& second = host.documents.create();
  type({L"circle 5,5 2"});
  EXPECT_EQ(second.database->saveAs(L"C:\\second.kxd"), Kstx::eOk);

  const DialogTemplate sure{L"Sure",
                            {{10, ControlKind::Check, L"All"}, {IDOK, ControlKind::DefaultPush, L"OK"}}};
  CDialog dialog(sure);
  // The click leaves the focus on the check box, Tab moves it to OK, and Enter ends the dialog
  // with IDOK.
  user({L"!click 10", L"!key tab", L"!key enter"});
  EXPECT_EQ(dialog.DoModal(), IDOK);

  host.documents.activate(&drawing);
  // Undo takes back the circle of the first drawing alone, although the second was worked on
  // later.
  drawing.database->state().journal.undo();
  EXPECT_EQ(entityCount(), 1);

  host.documents.close(second);
  auto read = std::make_unique<KxDbDatabase>(false);
  // The other slash and other capitals must lead to the same file.
  EXPECT_EQ(read->readDwgFile(L"c:/SECOND.kxd"), Kstx::eOk);
  host.documents.add(L"second.kxd", std::move(read));
  type({L"list all", L""});
  EXPECT_NE(shown().find(L"center point X=5.0000 Y=5.0000"), std::wstring::npos) << shown();
}

}  // namespace
