/*
 * Tests that the combo box of text styles leaves out shape files and styles whose names carry
 * another drawing's prefix, such as plan|Notes.
 */
#include "text/commands/dialogs/text_style_box.h"
#include "host/kxcore/documents.h"
#include "kxdb/text_style.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "tests/support/host_test.h"

namespace {

using TextStyleBox = DocumentTest;

TEST_F(TextStyleBox, ListsTheDrawingsOwnStyles) {
  {
    const KxDbObjectPointer<KxDbTextStyleTable> table(
        drawing.database->symbolTableId(KxDbTextStyleTable::desc()), KxDb::kForWrite);
    for (const wchar_t* name : {L"Notes", L"plan|Notes", L"shapes"}) {
      const KxDbObjectPointer<KxDbTextStyleTableRecord> style(new KxDbTextStyleTableRecord);
      style->setName(name);
      style->setIsShapeFile(std::wstring_view(name) == L"shapes");
      table->add(style.get());
    }
  }
  CTextStyleComboBox box;
  box.Create(L"ComboBox", L"", WS_CHILD | CBS_DROPDOWNLIST, {}, CWnd::FromHandle(host.machine.windows.main),
             4000);
  // Of the three added styles only Notes counts. The other entry is one that the drawing had
  // already, and it is selected at first.
  EXPECT_EQ(box.GetCount(), 2);
  EXPECT_EQ(box.GetCurSel(), 0);
  CString last;
  box.GetLBText(1, last);
  EXPECT_EQ(last, L"Notes");
}

}  // namespace
