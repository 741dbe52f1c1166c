/*
 * Feeds small spreadsheet files, mostly packed ones, to table links and checks what the linked
 * cells show afterwards. A test builds the markup in memory, puts it into the file system of the
 * host's machine, links cells to it with typed commands and asks for an update. It then reads the
 * newest table back. The test of limits also looks for the answer in what the session has shown.
 */
#include "tests/support/packed_sheets.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/host_test.h"

namespace {

std::string repeated(const std::string& text, int times) {
  std::string all;
  for (int i = 0; i < times; ++i) all += text;
  return all;
}

// Parts gets content.xml alone, with one sheet named A. The prefixes are bound to 't' and 'o'
// instead of the OpenDocument namespaces, so these tests need a reader that does not insist on the
// full namespace names.
Parts ods(const std::string& rows) {
  return {{"content.xml", "<c xmlns:t='t' xmlns:o='o'><t:table t:name='A'>" + rows + "</t:table></c>"}};
}

class PackedSheets : public DocumentTest {
 protected:
  // The :: is needed because this method hides the free function of the same name, which also
  // takes the file system.
  void pack(const std::wstring& file, const Parts& parts) { ::pack(host.machine.files, file, parts); }
};

// Each is small, and asks for more than any machine has.
TEST_F(PackedSheets, EndSoonAndLeaveTheTableAlone) {
  // 400 << 20 is 419,430,400 blanks, which pack to very little. Two cases cut a piece from them,
  // 20 MiB for a single attribute and 1 MiB for a single shared text, and those are refused as
  // damage and not for the size of the file.
  const std::string blanks(400 << 20, ' ');
  // A sheet ends at XFD1048576, so A1048577 is one row too far. The rows of last.xlsx take 1.14 MB
  // of markup, but stored without gaps up to column XFD they would be 20,000 * 16,384 =
  // 327,680,000 cells. whole.ods fills the sheet exactly with one element and has to succeed, as
  // the link wants only A1.
  const struct {
    const wchar_t* name;
    Parts parts;
    const wchar_t* answer;
  } cases[] = {
      {L"last.xlsx", xlsx(repeated("<row><c r='A1'><v>7</v></c><c r='XFD9'><v>1</v></c></row>", 20'000)),
       L"updated"},
      {L"blanks.xlsx", xlsx(blanks), L"the file is too large when it is unpacked"},
      {L"tag.xlsx", xlsx("<a b='" + blanks.substr(0, 20 << 20) + "'/>"), L"the file is damaged"},
      {L"texts.xlsx",
       xlsx("<row><c r='A1' t='s'><v>0</v></c></row>", "<si><t>" + blanks.substr(0, 1 << 20) + "</t></si>"),
       L"the file is damaged"},
      {L"beyond.xlsx", xlsx("<row><c r='A1048577'><v>1</v></c></row>"), L"names cells that no sheet has"},
      {L"rows.ods",
       ods("<t:table-row t:number-rows-repeated='2147483647'><t:table-cell o:value-type='float' "
           "o:value='1'/></t:table-row>"),
       L"names cells that no sheet has"},
      {L"columns.ods",
       ods(repeated("<t:table-row><t:table-cell t:number-columns-repeated='2147483647'/></t:table-row>",
                    5'000)),
       L"names cells that no sheet has"},
      {L"whole.ods",
       ods("<t:table-row t:number-rows-repeated='1048576'><t:table-cell t:number-columns-repeated='16384' "
           "o:value-type='float' o:value='7'/></t:table-row>"),
       L"updated"}};
  type({L"table 0,0 1 1"});
  for (const auto& [name, parts, answer] : cases) {
    SCOPED_TRACE(text::toUtf8(name));
    const std::wstring file = std::wstring(L"C:\\") + name;
    pack(file, parts);
    // The 7 is there before the link, so a refused file has to leave it. The files that are
    // accepted have 7 in A1 as well, which lets one check below serve both outcomes.
    type({L"table write", L"last", L"A1", L"7"});
    type({L"table link", L"last", L"A1:A1", name, file.c_str()});
    // Without this, the answer to an earlier case could be found instead of the one to this
    // update.
    host.machine.transcript.clear();
    type({L"datalinkupdate _u", L"last"});
    EXPECT_NE(shown().find(answer), std::wstring::npos) << text::toUtf8(shown());
    EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"7");
    host.machine.files.remove(file);
  }
}

TEST_F(PackedSheets, SumsTakeNumbersAndNotTheirTexts) {
  // The stored values differ from the shown texts: 12.345 + 1500 = 1512.345, while a sum of the
  // texts would lose the last two digits.
  pack(
      L"C:\\g.ods",
      ods("<t:table-row><t:table-cell o:value-type='float' o:value='12.345'><t:p>12.3 mm</t:p></t:table-cell>"
          "</t:table-row><t:table-row><t:table-cell o:value-type='currency' o:value='1500'>"
          "<t:p>1.500,00 \xE2\x82\xAC</t:p></t:table-cell></t:table-row>"));
  type({L"table 0,0 3 1", L"table link", L"last", L"A1:A2", L"G", L"C:\\g.ods", L"table write last", L"A3",
        L"=Sum(A1:A2)"});
  EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"12.3 mm");
  EXPECT_EQ(newest<KxDbTable>()->textString(1, 0), L"1.500,00 \u20AC");
  EXPECT_EQ(newest<KxDbTable>()->textString(2, 0), L"1512,345");
}

// What the files of other programs hold besides plain cells, or in place of them.
TEST_F(PackedSheets, ShowNeitherNotesNorCodes) {
  // In code.xlsx, _x000D_ is an escaped carriage return, which is dropped before the line feed,
  // and _x005F_ is an escaped underscore, so b_x005F_x reads b_x. bare.ods has no paragraph to
  // show, so its value is shown. The xlsx cells carry no reference and get their place from their
  // order.
  const struct {
    const wchar_t* name;
    Parts parts;
    const wchar_t* shown;
  } cases[] = {
      {L"note.ods",
       ods("<t:table-row><t:table-cell o:value-type='string'><o:annotation><t:p>note</t:p></o:annotation>"
           "<t:p>M8<t:line-break/>long</t:p></t:table-cell></t:table-row>"),
       L"M8\nlong"},
      {L"bare.ods", ods("<t:table-row><t:table-cell o:value-type='float' o:value='2.5'/></t:table-row>"),
       L"2.5"},
      {L"code.xlsx", xlsx("<row><c t='str'><v>a_x000D_\nb_x005F_x</v></c></row>"), L"a\nb_x"},
      {L"day.xlsx", xlsx("<row><c t='d'><v>2024-02-29</v></c></row>"), L"2/29/2024"},
      {L"prefix.xlsx", xlsx("<x:row xmlns:x='x'><x:c><x:v>7</x:v></x:c></x:row>"), L"7"}};
  type({L"table 0,0 1 1"});
  for (const auto& [name, parts, expected] : cases) {
    const std::wstring file = std::wstring(L"C:\\") + name;
    pack(file, parts);
    type({L"table link", L"last", L"A1:A1", name, file.c_str()});
    type({L"datalinkupdate _u", L"last"});
    EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), expected) << text::toUtf8(name);
  }
  // The comment has a Data element of its own within the same cell, and its text must neither
  // replace the 7 nor follow it.
  host.machine.files.replace(L"C:\\note.xml",
                             "<Workbook xmlns:s='s'><Worksheet s:Name='A'><Table><Row><Cell><Data "
                             "s:Type='Number'>7</Data><Comment><Data>"
                             "note</Data></Comment></Cell></Row></Table></Worksheet></Workbook>");
  type({L"table link", L"last", L"A1:A1", L"note.xml", L"C:\\note.xml"});
  type({L"datalinkupdate _u", L"last"});
  EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"7");
}

// Of which a spreadsheet may have a mark that also ends the name of its file here.
TEST_F(PackedSheets, AreFoundByAnyName) {
  const auto sheet = [](const char* name, const char* value) {
    return "<Worksheet s:Name=\"" + std::string(name) + "\"><Table><Row><Cell><Data s:Type='Number'>" +
           value + "</Data></Cell></Row></Table></Worksheet>";
  };
  host.machine.files.replace(L"C:\\marks.xml", "<Workbook xmlns:s='s'>" + sheet("First", "1") +
                                                   sheet("Yes!No", "2") + sheet("It's", "3") + "</Workbook>");
  type({L"table 0,0 1 1"});
  // With no sheet named, the first one is taken. In !Yes!No!A1 only the last mark begins the
  // range. Quotes enclose a whole name, and an apostrophe within them is doubled, so 'It''s' finds
  // It's.
  for (const auto& [part, value] :
       {std::pair(L"", L"1"), std::pair(L"!Yes!No!A1", L"2"), std::pair(L"!'Yes!No'", L"2"),
        std::pair(L"!'Yes!No'!A1:A1", L"2"), std::pair(L"!It's", L"3"), std::pair(L"!'It''s'!A1", L"3")}) {
    const std::wstring connection = std::wstring(L"C:\\marks.xml") + part;
    // The connection is also the name of the link, so each spelling makes a link of its own
    // instead of meeting an earlier one.
    type({L"table link", L"last", L"A1:A1", connection.c_str(), connection.c_str(), L"datalinkupdate _u",
          L"last"});
    EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), value) << connection;
  }
}

}  // namespace
