/*
 * Checks which custom property names are offered for a drawing and how the library finds sheet
 * sets. The constructor writes the house sheet set into the host's files, and the path under which
 * a test saves the drawing then decides which names it gets. Each test ends with a look at the
 * ledger, where nothing may still be held.
 */
#include "fields/custom_sheet_properties.h"
#include "fields/sheet_set_library.h"
#include "host/kxbase/rx.h"
#include "host/kxcore/documents.h"
#include "host/sheetset/sheet_sets.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"
#include "tests/support/house_sheets.h"

namespace {

class CustomSheetProperties : public DocumentTest {
 protected:
  CustomSheetProperties() { writeHouseSheets(host.machine.files); }

  // Whoever opens a sheet set closes it.
  void TearDown() override {
    // Asked before the base class tears down, so that it judges what the test itself has released.
    EXPECT_EQ(host.machine.ledger.heldSince({}), L"");
    DocumentTest::TearDown();
  }
};

TEST_F(CustomSheetProperties, AreThoseOfTheDrawingsSheetSetAndSheet) {
  using Names = KxArray<KxString>;
  EXPECT_EQ(customSheetProperties(true), Names());
  drawing.database->saveAs(L"C:\\house\\ground.dwg");
  EXPECT_EQ(customSheetProperties(true), (Names{L"Client", L"Site"}));
  EXPECT_EQ(customSheetProperties(false), (Names{L"Checked", L"Rev. No"}));
  // The names of the sheet in ground.dwg must not linger once the drawing has another path.
  drawing.database->saveAs(L"C:\\house\\upper.dwg");
  EXPECT_EQ(customSheetProperties(false), Names());
  // Without the registered sheet set tools the answer is an empty list, not a failure.
  host.rx.registry.remove(SMTools::kName);
  EXPECT_EQ(customSheetProperties(true), Names());
}

TEST_F(CustomSheetProperties, AreReadFromWhatTheHostHasOpen) {
  const SMDatabase& open = sheetSets().open(kHousePath);
  SheetSetLibrary library;
  // The path differs in case only, so this must be the database already open and not a second
  // copy.
  EXPECT_EQ(library.open(L"c:\\HOUSE\\house.DST"), &open);
  EXPECT_EQ(library.current(), &open);

  host.machine.files.replace(L"C:\\house\\damaged.dst", "{");
  host.machine.files.replace(L"C:\\house\\house.txt", kHouseSheets);
  for (const wchar_t* file : {L"C:\\house\\damaged.dst", L"C:\\house\\house.txt", L"C:\\gone.dst", L""})
    EXPECT_EQ(library.open(file), nullptr) << std::wstring(file);
  host.machine.files.replace(L"C:\\house\\other.dst", kHouseSheets);
  EXPECT_NE(library.open(L"C:\\house\\other.dst"), nullptr);
  // The house and the other set; the four failed attempts left no entry.
  EXPECT_EQ(library.databases().length(), 2);
}

}  // namespace
