/*
 * Evaluates field codes about sheet sets and runs the loadsheets command against files held by the
 * test machine. The fixture writes the house sheets first, and a test that needs other contents
 * writes them again before it evaluates or loads. Codes beginning with Sheet, Subset or SheetSet
 * are answered for the drawing's path and current layout, so those tests save the drawing under a
 * path beforehand, while codes beginning with Database name their file themselves. What the host
 * prints is read back through shown().
 */
#include "host/sheetset/sheet_sets.h"
#include "host/kxcore/documents.h"
#include "kxdb/field.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/strings/text_encoding.h"
#include "tests/support/host_test.h"
#include "tests/support/house_sheets.h"
#include "tests/support/random_numbers.h"

namespace {

class SheetSetFiles : public DocumentTest {
 protected:
  SheetSetFiles() { writeHouseSheets(host.machine.files); }

  // "none" when it can't be worked out.
  static std::wstring valueOf(const std::wstring& code) {
    KxDbField field;
    field.setFieldCode(L"\\AcSm " + code);
    // An empty answer stays empty and only a failed evaluation becomes "none", so the cases can
    // tell a property without a value (Sheet.IssuePurpose) from one that isn't there
    // (Sheet.Client).
    return field.evaluate() == Kstx::eOk ? field.getFieldCode(KxDbField::kEvaluatedText).kszPtr() : L"none";
  }
};

TEST_F(SheetSetFiles, AnswerFields) {
  drawing.database->saveAs(L"C:\\house\\ground.dwg");
  type({L"layout Layout1"});
  // Ends in a dot, so that a case can add either a property of the set itself or a Component
  // picked by its id.
  const std::wstring set = L"Database(\"C:\\house\\House.dst\").SheetSet(\"house\").";
  const struct {
    std::wstring code;
    const wchar_t* value;
  } cases[] = {
      {L"SheetSet.Name", L"House"},
      {L"SheetSet.Client", L"Miller"},
      {L"Subset.Name", L"Plans"},
      {L"Sheet.NumberAndTitle", L"A-01 - Ground floor"},
      {L"Sheet.Rev. No", L"7"},
      {L"Sheet.IssuePurpose", L""},
      {L"Sheet.Client", L"none"},
      {L"?Sheet.Title", L"none"},
      {L"Sheet", L"none"},
      {set + L"Name", L"House"},
      {set + L"Component(\"a2\").Title", L"Upper floor"},
      {set + L"Component(\"a1\").Rev. No \\href \"C:\\house\\ground.dwg#,Layout1##1\"", L"7"},
      {set + L"Component(\"door\").NumberAndTitle", L"Door"},
      {set + L"Component(\"details\").Name", L"Details"},
      {set + L"Component(\"gone\").Name", L"none"},
      {L"Database(\"C:\\house\\House.dst\").SheetSet(\"other\").Name", L"none"},
      {L"Database(\"C:\\gone.dst\").SheetSet(\"house\").Name", L"none"},
      {L"Database(\"C:\\house\\House.dst", L"none"},
  };
  for (const auto& one : cases) EXPECT_EQ(valueOf(one.code), one.value) << one.code;

  // The same code gave House above; under a path that is no sheet of the set it must fail, so no
  // answer may be kept from the earlier path.
  drawing.database->saveAs(L"C:\\house\\elsewhere.dwg");
  EXPECT_EQ(valueOf(L"SheetSet.Name"), L"none");
}

// A layout that they don't know has no number, and the model of several sheets is none of them.
TEST_F(SheetSetFiles, TellNothingOfOtherSheets) {
  const struct {
    const wchar_t* file;
    const wchar_t* layout;
    const wchar_t* number;
  } cases[] = {
      {L"ground", L"Doors", L""},      {L"ground", L"Stairs", L"none"}, {L"ground", L"Model", L"none"},
      {L"upper", L"Layout1", L"A-02"}, {L"upper", L"Stairs", L"none"},  {L"upper", L"Model", L"A-02"},
  };
  // Both Layout1 and Doors of ground.dwg are sheets, Doors with an empty number, so its model
  // can't stand for one of them. For upper.dwg the model gives A-02, the same as Layout1.
  for (const auto& one : cases) {
    drawing.database->saveAs(std::wstring(L"C:\\house\\") + one.file + L".dwg");
    type({(std::wstring(L"layout ") + one.layout).c_str()});
    EXPECT_EQ(valueOf(L"Sheet.Number"), one.number) << one.file << one.layout;
    // The set follows from the drawing file alone and is known even in the rows where no sheet is.
    EXPECT_EQ(valueOf(L"SheetSet.Name"), L"House");
  }
}

TEST_F(SheetSetFiles, AreReadInTheEncodingOfTheirLanguage) {
  host.machine.ansiCodePage = "windows-936";
  std::wstring set = text::fromUtf8(kHouseSheets);
  set.replace(set.find(L"Miller"), 6, L"材料");
  drawing.database->saveAs(L"C:\\house\\ground.dwg");
  // Replaces the fixture's file by one in Ansi bytes; the two letters come back only if the reader
  // goes by the machine's code page.
  writeHouseSheets(host.machine.files, encodeText(set, TextEncoding::Ansi));
  EXPECT_EQ(valueOf(L"SheetSet.Client"), L"材料");
}

TEST_F(SheetSetFiles, SayOnceThatTheirLettersAreThoseOfAnotherCountry) {
  host.machine.ansiCodePage = "windows-932";
  std::string set(kHouseSheets);
  // The escape ends before the l, which is no hex digit. In windows-932 the byte FC begins a pair,
  // and FC with l after it is no letter.
  set.replace(set.find("Miller"), 6, "M\xFCller");
  drawing.database->saveAs(L"C:\\house\\ground.dwg");
  writeHouseSheets(host.machine.files, set);
  valueOf(L"SheetSet.Client");
  EXPECT_NE(shown().find(L"another country's encoding"), std::wstring::npos);
  // Without this the message of the first evaluation would still be in shown() and hide whether
  // the second one is silent.
  host.machine.transcript.clear();
  valueOf(L"SheetSet.Client");
  EXPECT_EQ(shown(), L"");
}

TEST_F(SheetSetFiles, AreOpenedByTheUserAndReadAnew) {
  drawing.database->saveAs(L"C:\\house\\ground.dwg");
  drawing.database->saveAs(L"C:\\ground.dwg");
  // The path is typed in lower case and without an extension, and still finds House.dst.
  type({L"loadsheets", L"C:\\house\\house", L"loadsheets", L"C:\\nothing"});
  EXPECT_NE(shown().find(L"Sheet set \"House\" is open."), std::wstring::npos);
  EXPECT_NE(shown().find(L"File not found."), std::wstring::npos);

  std::string hut(kHouseSheets);
  // The quotes are part of the search, so that a whole value is replaced and the JSON stays well
  // formed.
  hut.replace(hut.find("\"House\""), 7, "\"Hut\"");
  writeHouseSheets(host.machine.files, hut);
  type({L"loadsheets", kHousePath});
  KxArray<SMDatabase*> open;
  sheetSets().getOpenDatabases(open);
  // Loading the same path again has to replace the open set; a second entry beside the old one
  // would make this 2.
  ASSERT_EQ(open.length(), 1);
  EXPECT_EQ(open[0]->sheetSet.text(L"Name"), L"Hut");
}

// The user writes these files by hand: what he mistypes must not get lost without a word.
TEST_F(SheetSetFiles, SayWhatIsWrongInThem) {
  const struct {
    const char* contents;
    const wchar_t* reason;
  } cases[] = {
      {R"({"Id": "a")", L"The file holds no sheet set."},
      {R"({"Name": "House"})", L"\"\" is no id."},
      {R"({"Id": "a", "Nmae": "House"})", L"\"Nmae\" is out of place."},
      {R"({"Id": "a", "Name": 3})", L"\"Name\" has no text."},
      {R"({"Id": "a", "Sheets": [{"Id": "a"}]})", L"Two parts have the id \"a\"."},
      {R"({"Id": "a", "Sheets": ["b"]})", L"A part of the sheet set stands as plain text."},
  };
  for (const auto& one : cases) {
    writeHouseSheets(host.machine.files, one.contents);
    // Each row overwrites the same file and starts with an empty transcript, so a reason can't be
    // left over from the row before.
    host.machine.transcript.clear();
    type({L"loadsheets", kHousePath});
    EXPECT_NE(shown().find(one.reason), std::wstring::npos) << one.contents << shown();
  }
}

TEST_F(SheetSetFiles, ThatAreDamagedHarmNothing) {
  RandomNumbers random;
  for (int i = 0; i < 300; ++i) {
    std::string damaged(kHouseSheets);
    // Each change overwrites one byte with one of nine characters, mostly JSON punctuation, so the
    // length stays the same until the cut below.
    for (int changes = 0; changes < 3; ++changes)
      damaged[random() % damaged.size()] = "\"{}[]:, a"[random() % 9];
    // The product is 0 in about half of the rounds; otherwise up to 98 bytes are cut from the end.
    writeHouseSheets(host.machine.files, damaged.substr(0, damaged.size() - random() % 2 * (random() % 99)));
    // No value is expected, since a damaged file may still hold the title; the round only has to
    // come back.
    valueOf(L"Database(\"C:\\house\\House.dst\").SheetSet(\"house\").Component(\"a1\").Title");
  }
}

}  // namespace
