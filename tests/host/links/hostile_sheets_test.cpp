/*
 * Links a table of one cell to small packed sheets that unpack, repeat or count up to huge sizes,
 * and checks that each gets its answer and the cell stays 7. xlsx and ods give the parts of a file
 * as texts, pack makes a zip archive of them, and the test runs the same table through all cases.
 */
#include <zip.h>

#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/host_test.h"

namespace {

using Parts = std::map<std::string, std::string>;

std::string repeated(const std::string& text, int times) {
  std::string all;
  for (int i = 0; i < times; ++i) all += text;
  return all;
}

Parts xlsx(const std::string& sheet, const std::string& texts = "") {
  return {{"xl/workbook.xml", "<w xmlns:r='r'><sheet name='A' r:id='a'/></w>"},
          {"xl/_rels/workbook.xml.rels",
           "<r><Relationship Id='a' Type='/worksheet' Target='/xl/a.xml'/>"
           "<Relationship Id='b' Type='/sharedStrings' Target='b.xml'/></r>"},
          {"xl/a.xml", "<s>" + sheet + "</s>"},
          {"xl/b.xml", "<sst>" + texts + "</sst>"}};
}

Parts ods(const std::string& rows) {
  return {{"content.xml", "<c xmlns:t='t' xmlns:o='o'><t:table t:name='A'>" + rows + "</t:table></c>"}};
}

class HostileSheets : public DocumentTest {
 protected:
  void pack(const std::wstring& file, const Parts& parts) {
    host.machine.files.replace(file, "");
    zip* archive = zip_open(host.machine.files.real(file).c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    ASSERT_TRUE(archive);
    // With 0 as its last argument zip_source_buffer doesn't take the texts over, and they are read
    // in zip_close, so parts must live until then.
    for (const auto& [name, text] : parts)
      zip_file_add(archive, name.c_str(), zip_source_buffer(archive, text.data(), text.size(), 0), 0);
    ASSERT_EQ(zip_close(archive), 0);
  }
};

// Each is small, and asks for more than any machine has.
TEST_F(HostileSheets, EndSoonAndLeaveTheTableAlone) {
  const std::string blanks(400 << 20, ' ');
  // Sheets end at row 1048576 and column 16384. A1048577 is one row too far, while whole.ods fills
  // a sheet exactly and counts as updated, though that makes more than 17 billion cells.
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
    // The cell has 7 before each link, and the files that are read have 7 in A1 too, so one check
    // at the end serves refused and accepted files.
    type({L"table write", L"last", L"A1", L"7"});
    type({L"table link", L"last", L"A1:A1", name, file.c_str()});
    // Cleared after linking, so that the answer found is that of the update.
    host.machine.transcript.clear();
    type({L"datalinkupdate _u", L"last"});
    EXPECT_NE(shown().find(answer), std::wstring::npos) << text::toUtf8(shown());
    EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"7");
    host.machine.files.remove(file);
  }
}

}  // namespace
