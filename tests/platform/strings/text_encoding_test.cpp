/*
 * Checks how bytes of unknown encoding become text, and how edited text becomes bytes again.
 * decodeText weighs the bytes themselves, an encoding suggested by the caller and the machine's
 * code page, and tells in letters how sure it is. changedText takes the old bytes and the new
 * text, and either keeps the encoding, turns to UTF-8 or gives nothing.
 */
#include "platform/strings/text_encoding.h"

#include "platform/machine/machine.h"
#include "platform/strings/code_page.h"
#include "strings/characters.h"
#include "tests/support/host_test.h"

namespace {

constexpr const char *kGerman = "windows-1252", *kJapanese = "windows-932", *kChinese = "GB18030",
                     *kRussian = "windows-1251";

class TextEncodings : public HostTest {
 protected:
  // Compares pointers, not letters, so pass one of the constants above. Chinese files are written
  // as GB18030, but the machine's own code page there is windows-936.
  void sitWhereFilesHave(const char* codePage) {
    host.machine.ansiCodePage = codePage == kChinese ? "windows-936" : codePage;
  }
};

// Whoever has read it first, and wherever that was.
TEST_F(TextEncodings, AreThoseOfTheOfficeThatATextComesFrom) {
  const struct {
    const char* home;
    std::wstring text;
  } cases[] = {{kChinese, L"编号,名称,价格\n1,车门,12.50\n2,窗户,7.25\n"},
               {kChinese, L"螺栓\n"},
               {kChinese, L"Ø25 m²,㐂\n"},
               {kJapanese, L"番号,名称\n1,座席\n"},
               {kChinese, L"5 €,榫\n"},
               {kJapanese, L"寸法,駒,4.50\r\n魂柱,型,96.50\r\n部品,鉋,38.50\r\n"},
               {kJapanese, L"内枠,4\n外枠,5\n"},
               {kJapanese, L"ﾊﾞﾝｺﾞｳ,ﾒｲｼｮｳ\n1,ﾎﾞﾙﾄ\n2,ﾅｯﾄ\n"},
               {kGerman, L"-layer make Türen\n\nsaveas Tür\n"},
               {kGerman, L"Öl;Steg;78,50\n"},
               {kGerman, L"Winkel;45°\nRohr;Ø25\n"},
               {kGerman, L"Größe,Maß\n5 m²,±0,1°\n"},
               {kRussian, L"Номер;Имя\n1;Труба\n2;Болт\n"}};
  for (const auto& [home, text] : cases) {
    const std::string bytes = *text::toCodePage(text, home);
    // The suggestion is often wrong or empty here; at home the text must still come out right, and
    // be known to be right.
    for (const char* first : {"", kGerman, kJapanese, kChinese}) {
      sitWhereFilesHave(home);
      const DecodedText read = decodeText(bytes, first);
      EXPECT_EQ(read.text, text) << first;
      EXPECT_EQ(read.letters, Letters::Right) << text::toUtf8(text);
      for (const char* abroad : {kGerman, kJapanese, kChinese}) {
        sitWhereFilesHave(abroad);
        // With the right suggestion the text is read correctly under a foreign code page too.
        EXPECT_EQ(decodeText(bytes, home).text, text) << "found at home, read in " << abroad;
        if (abroad == home) continue;
        // Without a suggestion, a reader abroad must not claim to be sure.
        EXPECT_NE(decodeText(bytes).letters, Letters::Right) << text::toUtf8(text) << abroad;
      }
    }
  }
}

TEST_F(TextEncodings, AreKnownByRareLettersToo) {
  sitWhereFilesHave(kChinese);
  EXPECT_EQ(decodeText(*text::toCodePage(L"镕,5\n", "windows-936")).letters, Letters::Right);
  sitWhereFilesHave(kJapanese);
  // Half-width katakana take a single byte each in windows-932, so no byte pairs give the encoding
  // away.
  EXPECT_EQ(decodeText(*text::toCodePage(L"M6,5ｺ\nｱ,ｲ\n", kJapanese)).letters, Letters::Right);
}

TEST_F(TextEncodings, KeepTheBytesOfLinesThatStay) {
  // German bytes with mixed line ends; both have to come back unchanged around the new lines.
  const std::string words = "T\xFCr\nMa\xDF\r\n";
  const auto withLine = [&](const char* session, std::wstring_view line) {
    sitWhereFilesHave(session);
    return changedText(words, L"new\n" + decodeText(words).text + std::wstring(line));
  };
  for (const char* session : {kGerman, kJapanese, kChinese})
    EXPECT_EQ(withLine(session, L"Wagen\n"), "new\n" + words + "Wagen\n") << session;
  EXPECT_EQ(withLine(kGerman, L"Öl"), "new\n" + words + "\xD6l");
  // The old lines are not in the encoding of this session and the new letter does not fit theirs,
  // so there is no result.
  EXPECT_EQ(withLine(kJapanese, L"車"), std::nullopt) << "nobody there knows how";
  sitWhereFilesHave(kChinese);
  // The Chinese code page has no ß, so the whole text becomes UTF-8 with a byte order mark, old
  // lines included.
  EXPECT_EQ(changedText("\xC7\xD9\n", L"琴\nGröße"), "\xEF\xBB\xBF琴\nGröße") << "its readers know no more";
  EXPECT_EQ(withLine(kGerman, L"車"), "\xEF\xBB\xBFnew\nTür\nMaß\r\n車");
}

}  // namespace
