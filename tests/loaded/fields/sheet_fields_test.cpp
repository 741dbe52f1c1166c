/*
 * Checks fields that take their value from a sheet set, on a drawing that is one of its sheets.
 * The fixture writes the sheet set and saves the drawing beside it before any field is placed. The
 * tests then change the sheet set, remove it, or show the same field in several places, and read
 * the value back from the transcript, the newest text or an exported file.
 */
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/loaded/fields/field_dialog_test.h"
#include "tests/support/house_sheets.h"

namespace {

class SheetFields : public FieldDialogTest {
 protected:
  SheetFields() {
    writeHouseSheets(host.machine.files);
    type({L"qsave", L"C:\\house\\ground", L"!click ok", L"layout Layout1"});
  }

  // Starts from kHouseSheets each time, so renames don't add up. The text to replace has to occur
  // in it, and only its first occurrence changes.
  void rename(std::string_view from, std::string_view to) {
    std::string contents(kHouseSheets);
    contents.replace(contents.find(from), from.size(), to);
    writeHouseSheets(host.machine.files, contents);
  }
};

TEST_F(SheetFields, FollowTheSheetSetAlsoAfterSaving) {
  EXPECT_EQ(
      place(L"图纸集", L"SheetSet",
            {L"!click 40197", L"!set 1152 C:\\house\\House.dst", L"!click ok",
             L"!set 40199 House/Plans/A-01 - Ground floor", L"!set 40208 SheetTitle", L"!set 40206 大写"}),
      L"GROUND FLOOR");
  type({L"qsave", L"close", L"open", L"C:\\house\\ground.dwg", L"!click ok"});
  // The upper case chosen in the dialog has to survive the reopening too: Basement must come out
  // as BASEMENT.
  rename("Ground floor", "Basement");
  host.machine.transcript.clear();
  type({L"updatefield", L"all", L"", L"list", L"all", L""});
  EXPECT_NE(shown().find(L"更新了 1 个字段"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L"BASEMENT"), std::wstring::npos) << shown();

  // The drawing may go where its sheet set isn't: the sheet goes on saying what it said.
  host.machine.files.remove(kHousePath);
  // BASEMENT from the listing before would otherwise satisfy the last check.
  host.machine.transcript.clear();
  type({L"updatefield", L"all", L"", L"list", L"all", L""});
  EXPECT_NE(shown().find(L"更新了 0 个字段"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L"BASEMENT"), std::wstring::npos) << shown();
}

TEST_F(SheetFields, OfTheDrawingsOwnSheetAreEditedInTheText) {
  EXPECT_EQ(place(L"图纸集", L"CurrentSheetNumberAndTitle"), L"A-01 - Ground floor");
  EXPECT_EQ(place(L"图纸集", L"CurrentSheetSetCustom", {L"!set 40096 Site"}), L"Hill");
  EXPECT_EQ(edit({L"!set 40096 Client"}), L"Miller");
  EXPECT_EQ(edit({L"!set 40072 SheetSetPlaceholder", L"!set 40215 SheetTitle"}), L"####");
  // The failures of earlier steps must not be taken for one of updatefield.
  host.machine.user.hasFailed = false;
  type({L"updatefield", L"all", L""});
  EXPECT_FALSE(host.machine.user.hasFailed) << "it has a value when a sheet is placed";
  EXPECT_EQ(newestText(), L"####");
}

// The model and a block may be seen on several of them.
TEST_F(SheetFields, HaveAValueOnlyWhereOneSheetShowsThem) {
  // Looks for the number in an exported file, since the text is inside a block. The export is
  // removed again, so the next call finds no older one. It leaves the layout Doors current.
  const auto onDoors = [&] {
    type({L"layout Doors", L"qsave", L"dxfout", L"C:\\house\\all", L"!click ok"});
    std::string all;
    host.machine.files.read(L"C:\\house\\all.dxf", all);
    host.machine.files.remove(L"C:\\house\\all.dxf");
    return all.find("A-01") != all.npos;
  };
  EXPECT_EQ(place(L"图纸集", L"CurrentSheetNumber"), L"A-01");
  type({L"copyclip all", L"", L"erase all", L"", L"pasteblock 0,0"});
  EXPECT_TRUE(onDoors());
  // The block is now on Layout1 and on Doors, so no single sheet can give it a number.
  type({L"pasteblock 0,0"});
  EXPECT_FALSE(onDoors());

  type({L"model"});
  EXPECT_EQ(place(L"图纸集", L"CurrentSheetNumber"), L"####");
  // Saving from a layout must not give the text in the model the number of that sheet.
  type({L"layout Layout1", L"qsave", L"model"});
  EXPECT_EQ(newestText(), L"####");
}

}  // namespace
