/*
 * Checks how texts reach their callers: messages and keywords from resource modules, typed answers
 * copied into fixed buffers, and plain text turned into the contents of a multiline text. The
 * prompts take their answers in turn from the list given to user, so its order has to follow the
 * calls.
 */
#include "access/local_message.h"
#include "access/plain_contents.h"
#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "tests/support/host_test.h"

namespace {

class Texts : public HostTest {};

TEST_F(Texts, ComeFromTheHostOrFromTheirDefault) {
  auto& messages = host.machine.modules[L"kstxres"].strings;
  messages[7] = L"Guten Tag";
  // Longer than a message may be; 999 characters of it remain.
  messages[8] = std::wstring(1200, L'x');
  host.machine.modules[L"kstxkwlres"].strings[7] = L"Ja Nein _Yes No";

  // Number 9 is in no module, so its default is used as it stands, and a null default gives an
  // empty text.
  const struct {
    std::uint32_t id;
    const wchar_t* defaultText;
    std::wstring expected;
  } cases[] = {{7, L"您好", L"Guten Tag"},
               {8, L"", std::wstring(999, L'x')},
               {9, L"%d 个", L"%d 个"},
               {9, nullptr, L""}};
  for (const auto& c : cases) {
    LocalMessage message{.text = L"old", .defaultText = c.defaultText, .stringId = c.id};
    EXPECT_EQ(loadMessageText(message), message.text);
    EXPECT_EQ(message.text, c.expected);
  }
  // The same number as the greeting above, but keywords come from a module of their own.
  LocalMessage keywords{.text = {}, .defaultText = L"", .stringId = 7};
  EXPECT_STREQ(loadKeywordText(keywords), L"Ja Nein _Yes No");
}

TEST_F(Texts, AreCutToTheBufferOfAPrompt) {
  wchar_t buffer[132];
  // 131 characters and the closing zero just fill the buffer of 132.
  const std::wstring fits(131, L'a'), tooLong(132, L'b');
  user({fits.c_str(), tooLong.c_str(), L"!esc", L"", L"text"});
  EXPECT_EQ(getStringBuf132(0, L"", buffer), RTNORM);
  EXPECT_EQ(buffer, fits);
  EXPECT_EQ(getStringBuf132(0, L"", buffer), RTCUT);
  // 131 of the 132 letters are left, and the status tells that the text was cut.
  EXPECT_EQ(buffer, tooLong.substr(1));
  EXPECT_EQ(getStringBuf132(0, L"", buffer), RTCAN);
  // Cancelling also clears what the earlier answer left in the buffer.
  EXPECT_STREQ(buffer, L"");
  EXPECT_EQ(getStringBuf132(0, L"", buffer), RTNORM);
  EXPECT_STREQ(buffer, L"");
  EXPECT_EQ(getStringBuf132(0, L"", nullptr), RTERROR);
}

TEST_F(Texts, GiveTheGlobalKeyword) {
  wchar_t buffer[256];
  kxedInitGet(RSG_NONULL, L"Ja Nein EXtra _Yes No Extra");
  // The first prompt refuses the empty answer and "x", as EXtra needs both of its capitals, and
  // takes "ex". The other two answers are for the prompts that follow.
  user({L"", L"x", L"ex", L"j", L"_n"});
  EXPECT_EQ(getKwordBuf256(L"Sure? ", buffer), RTNORM);
  EXPECT_STREQ(buffer, L"Extra");
  kxedInitGet(0, L"Ja Nein _ Yes No");
  EXPECT_EQ(getKwordBuf256(L"Sure? ", buffer), RTNORM);
  EXPECT_STREQ(buffer, L"Yes");
  kxedInitGet(0, L"Ja Nein _Yes No");
  double distance = 0;
  // The keyword ends the prompt for a distance, and getInputText then fetches it.
  EXPECT_EQ(kxedGetDist(nullptr, L"Length or no: ", distance), RTKWORD);
  EXPECT_EQ(getInputText(buffer), RTNORM);
  EXPECT_STREQ(buffer, L"No");
}

TEST_F(Texts, ReadAsContentsLikeTheyWere) {
  const wchar_t* text = L"C:\\{a}\r\nb\rc\n\nd\r";
  // Backslashes and braces are escaped in both modes. For paragraphs, "\r\n", "\r" and "\n" become
  // one \P each, so "\n\n" gives two.
  EXPECT_EQ(plainTextContents(text, PlainLineEnds::Paragraphs), L"C:\\\\\\{a\\}\\Pb\\Pc\\P\\Pd\\P");
  EXPECT_EQ(plainTextContents(text, PlainLineEnds::Keep), L"C:\\\\\\{a\\}\r\nb\rc\n\nd\r");
}

}  // namespace
