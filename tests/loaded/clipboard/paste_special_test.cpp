/*
 * Goes through the paste dialog with cells, texts and drawing objects on the clipboard, and checks
 * what each choice puts into the drawing. Item 503 of the dialog takes the format, 501 asks for a
 * link and 500 for a plain paste, while list() reads what is offered and cancels. The fixture lays
 * prices.xlsx into the machine before each test, and copy() takes cells from it. Links are counted
 * in the drawing's dictionary of data links, so that tests see whether an undone or cancelled
 * paste leaves one behind.
 */
#include "afx/ole_item.h"
#include "host/kxdb/value_format.h"
#include "kxdb/data_link.h"
#include "kxdb/dictionary.h"
#include "kxdb/mtext.h"
#include "kxdb/ole_frame.h"
#include "kxdb/table.h"
#include "kxdb/text.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/machine/user_settings.h"
#include "platform/user/user.h"
#include "tests/loaded/clipboard/clipboard_test.h"
#include "tests/support/module.h"

namespace {

// Chooses in the dialog what the clipboard offers.
class PasteSpecial : public ClipboardTest {
 protected:
  PasteSpecial() { host.machine.files.replace(L"C:\\prices.xlsx", keptFile("prices.xlsx")); }

  void copy() { type({L"!copycells C:\\prices.xlsx!Prices!B2:D5"}); }

  // All that the list of formats holds, or the place of one there.
  std::wstring list() {
    // Clears the transcript first so that only this dialog is read, which also drops what earlier
    // commands wrote there.
    host.machine.transcript.clear();
    type({L"pastespec", L"!esc"});
    return host.machine.transcript.text(Channel::Dialog);
  }

  int linkCount() const {
    const KxDbObjectPointer<KxDbDictionary> named(open().namedObjectsDictionaryId());
    KxDbObjectId id;
    if (named->getAt(kKxDbDataLinks, id) != Kstx::eOk) return 0;
    return KxDbObjectPointer<KxDbDictionary>(id)->numEntries();
  }
};

TEST_F(PasteSpecial, TurnsCellsIntoATable) {
  copy();
  EXPECT_NE(list().find(L"KSTX 图元 = 表格"), std::wstring::npos) << list();
  type({L"pastespec", L"!set 503 KSTX 图元", L"!click ok", L"10,20"});
  ASSERT_EQ(all<KxDbTable>().size(), 1u);
  host.machine.transcript.clear();
  // The cells B2:D5 of the sheet become A1:C4 of the table, so the title that is merged over its
  // three columns is reported at A1.
  type({L"list last", L""});
  EXPECT_NE(shown().find(L"A1: Price list  (middle centre, on 255,255,0, in 255,0,0)"), std::wstring::npos)
      << shown().c_str();
  EXPECT_NE(shown().find(L"B2: 1,234.50"), std::wstring::npos);
  EXPECT_NE(shown().find(L"merged: A1:C1"), std::wstring::npos);
  type({L"u"});
  EXPECT_EQ(entityCount(), 0);
}

TEST_F(PasteSpecial, LinksATableToItsFile) {
  host.machine.clock.startDate = 100;
  for (const wchar_t* copied :
       {L"!copycells C:\\prices.xlsx!Prices!B2:D5", L"!copywpscells C:\\prices.xlsx!Prices!B2:D5"}) {
    SCOPED_TRACE(testing::Message() << copied);
    // The paste is cancelled at the point, after the link was chosen, and neither a table nor a
    // link may remain. Here the link is clicked before the format is set and below after it, so
    // both orders are tried.
    type({copied, L"pastespec", L"!click 501", L"!set 503 KSTX 图元", L"!click ok", L"!esc"});
    EXPECT_EQ(entityCount(), 0);
    EXPECT_EQ(linkCount(), 0);
    type({L"pastespec", L"!set 503 KSTX 图元", L"!click 501", L"!click ok", L"0,0"});
    EXPECT_EQ(linkCount(), 1);
    {
      const KxDbTable& table = *all<KxDbTable>().at(0);
      // Row 3 and column 2 are the last cell of the four rows and three columns, so the link has
      // to reach to the end of the range. The pointer to the link ends with these braces, before
      // the update.
      const KxDbObjectPointer<KxDbDataLink> link(table.getDataLink(3, 2));
      ASSERT_TRUE(link);
      EXPECT_EQ(link->connectionString(), L"C:\\prices.xlsx!Prices!B2:D5");
      EXPECT_EQ(link->tableIds().length(), 1);
      std::int64_t updated = 0;
      link->getUpdateStatus(nullptr, &updated, nullptr);
      EXPECT_GT(updated, 0);
    }
    host.machine.files.replace(L"C:\\prices.xlsx", keptFile("prices_later.xlsx"));
    type({L"datalinkupdate _u", L"_k"});
    EXPECT_EQ(all<KxDbTable>().at(0)->textString(1, 1), L"99.90");
    EXPECT_EQ(all<KxDbTable>().at(0)->textString(0, 0), L"Price list");
    // The first step back undoes the update alone, and the second takes the table and its link
    // away together.
    type({L"u"});
    EXPECT_EQ(all<KxDbTable>().at(0)->textString(1, 1), L"1,234.50");
    type({L"u"});
    EXPECT_EQ(entityCount(), 0);
    EXPECT_EQ(linkCount(), 0);
    host.machine.files.replace(L"C:\\prices.xlsx", keptFile("prices.xlsx"));
  }
}

TEST_F(PasteSpecial, LinksNumbersWithAllTheirDigits) {
  host.machine.files.replace(L"C:\\digits.xlsx", keptFile("exchange/regional-dates-xlsxwriter.xlsx"));
  type({L"!copycells C:\\digits.xlsx!Digits!A1:B1", L"pastespec", L"!set 503 KSTX 图元", L"!click 501",
        L"!click ok", L"0,0"});
  ASSERT_EQ(all<KxDbTable>().size(), 1u);
  const KxDbTable& table = *all<KxDbTable>()[0];
  EXPECT_EQ(table.textString(0, 1), L"0.03");
  // The text is rounded to two places, but the value behind it has to keep 0.033.
  KxValue number = table.value(0, 1);
  ASSERT_TRUE(number.convertTo(KxValue::kReal, KxValue::kNoUnit));
  EXPECT_EQ(*number.get<double>(), 0.033);
}

// However the session writes them.
TEST_F(PasteSpecial, LinksTheNumbersThatTheListMeans) {
  // What separates the columns tells how to read the number: in a list with semicolons the comma
  // stands before decimals, and in a list with commas the point does. So "1,250" in a list with
  // commas is 1250, and twice that is 2500, whatever the language. Each list is then saved anew
  // with the other separator, and the doubled number must stay the same.
  const struct {
    const char *language, *list, *savedAnew;
    double twice;
    const wchar_t* told;
  } cases[] = {{"en-GB", "Sill;1,250\nNut;3\n", "Sill,1.250\nNut,3\n", 2.5,
                L"The comma stands before decimals in B1."},
               {"de-DE", "Sill,\"1,250\"\nNut,3\n", "Sill;1.250\nNut;3\n", 2500,
                L"The comma stands between thousands in B1."},
               {"de-DE", "Sill,1.250\nNut,3\n", "Sill;1,250\nNut;3\n", 2.5,
                L"The point stands before decimals in B1."}};
  const auto result = [] { return shownNumber(newest<KxDbTable>()->value(0, 2)); };
  for (const auto& [language, list, savedAnew, twice, told] : cases) {
    SCOPED_TRACE(list);
    host.machine.settings.language = language;
    host.machine.files.replace(L"C:\\p.csv", list);
    host.machine.transcript.clear();
    type({L"!copycells C:\\p.csv!Any!A1:C2", L"pastespec", L"!set 503 KSTX 图元", L"!click 501", L"!click ok",
          L"0,0"});
    EXPECT_NE(shown().find(told), std::wstring::npos) << text::toUtf8(shown());
    type({L"table write last C1 =B1*2"});
    host.machine.transcript.clear();
    // C1 lies in the linked range but the file has no third column, so the formula has to outlive
    // the updates. The note about the comma or point comes with the paste, and an update of the
    // same list must not repeat it.
    for (int i = 0; i < 2; ++i) {
      EXPECT_EQ(result(), twice);
      type({L"datalinkupdate _u last"});
    }
    EXPECT_EQ(shown().find(L" stands "), std::wstring::npos) << text::toUtf8(shown());
    host.machine.files.replace(L"C:\\p.csv", savedAnew);
    type({L"datalinkupdate _u last"});
    EXPECT_EQ(result(), twice);
    type({L"erase all", L""});
  }
}

TEST_F(PasteSpecial, GivesWhatEachEntrySays) {
  copy();
  type({L"pastespec", L"!set 503 Unicode 文字", L"!click ok", L"0,0"});
  ASSERT_EQ(all<KxDbMText>().size(), 1u);
  KxString text;
  all<KxDbMText>()[0]->text(text);
  EXPECT_NE(text.find(L"=1+1"), -1);
  // The first of the program's own objects brings the question how large its texts are to be.
  type({L"pastespec", L"!click ok", L"0,0", L"!click ok"});
  const struct {
    const wchar_t* entry;
    bool isLink;
    bool isIcon;
    OLE_OBJTYPE type;
  } cases[] = {{L"嵌入的对象", false, false, OT_EMBEDDED},
               {L"嵌入的对象", false, true, OT_EMBEDDED},
               {L"嵌入的对象", true, false, OT_LINK},
               {L"图片（增强的图元文件）", false, false, OT_STATIC}};
  for (const auto& c : cases) {
    const std::wstring choice = std::wstring(L"!set 503 ") + c.entry;
    // An icon needs one more step, so the command is handed over beforehand, and the click on 504
    // takes its place in the steps below.
    if (c.isIcon) host.machine.user.does(L"pastespec");
    type({c.isIcon ? L"!click 504" : L"pastespec", c.isLink ? L"!click 501" : L"!click 500", choice.c_str(),
          L"!click ok", L"0,0"});
    const auto frames = all<KxDbOle2Frame>();
    ASSERT_FALSE(frames.empty()) << choice.c_str();
    const COleClientItem* item = const_cast<KxDbOle2Frame*>(frames.back())->getOleClientItem();
    EXPECT_EQ(item->GetType(), c.type) << choice.c_str();
    EXPECT_EQ(item->GetDrawAspect(), c.isIcon ? DVASPECT_ICON : DVASPECT_CONTENT);
  }
  // The one more is the object pasted before the loop, which brought the question about the size
  // of its texts.
  EXPECT_EQ(all<KxDbOle2Frame>().size(), std::size(cases) + 1);
}

// Too many cells for a table come as the texts of their picture, and nothing is linked to the file.
TEST_F(PasteSpecial, TurnsThePictureOfManyCellsIntoTexts) {
  for (const wchar_t* way : {L"!click 500", L"!click 501"}) {
    // A1:Z500 has 26 * 500 = 13,000 cells, and asking for a link gives the same kind of texts as a
    // plain paste.
    type({L"!copycells C:\\prices.xlsx!Prices!A1:Z500", L"pastespec", way, L"!set 503 KSTX 图元",
          L"!click ok", L"10,20"});
    const auto texts = all<KxDbText>();
    ASSERT_GT(texts.size(), 1u) << way;
    EXPECT_EQ(static_cast<int>(texts.size()), entityCount());
    EXPECT_NE(texts[1]->textString().find(L"Price list"), -1);
    EXPECT_EQ(linkCount(), 0);
    type({L"u"});
    EXPECT_EQ(entityCount(), 0);
  }
}

TEST_F(PasteSpecial, OffersCopiedObjects) {
  type({L"line 0,0 10,0", L""});
  type({L"copybase 0,0 all", L""});
  const std::wstring offered = list();
  EXPECT_NE(offered.find(L"KSTX 图元"), std::wstring::npos) << offered.c_str();
  // The base point 0,0 lands on 5,5, so the pasted line ends at 10 + 5 = 15.
  type({L"pastespec", L"!set 503 KSTX 图元", L"!click ok", L"5,5"});
  EXPECT_EQ(lines(), L"0,0-10,0 5,5-15,5 ");
}

}  // namespace
