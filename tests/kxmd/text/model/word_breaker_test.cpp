/*
 * Checks where lines of text may break, first on the breaker alone and then through the line
 * layout of a database text. The breaker answers with the lengths of successive pieces, so each
 * break is counted from the one before it. The cases cover blanks, hyphens, brackets, ideographs,
 * combining marks and Thai, and also what is left when the system's text analysis fails.
 */
#include "text/model/word_breaker.h"
#include "kxbase/rx_object_impl.h"
#include "kxdb/mtext.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"

namespace {

class WordBreaker : public HostTest {
 protected:
  // With a bar at each place where a line may break.
  std::wstring broken(std::wstring_view text) {
    std::wstring result;
    for (const int length : breaker.getBreaks(text)) {
      if (!result.empty()) result += L'|';
      result += text.substr(0, static_cast<std::size_t>(length));
      text.remove_prefix(static_cast<std::size_t>(length));
    }
    return result;
  }

  KxRxObjectImpl<KxMTextWordBreakerUniscript> breaker;
};

TEST_F(WordBreaker, BreaksBetweenWordsAndIdeographs) {
  // Blanks and hyphens stay at the end of the piece before the break, and an opening bracket goes
  // with the word behind it. A combining mark never leaves its base, and an ideographic full stop
  // may not begin a piece.
  const struct {
    const wchar_t *text, *broken;
  } cases[] = {
      {L"", L""},
      {L"ab cd", L"ab |cd"},
      {L"unbroken", L"unbroken"},
      {L"a  b", L"a  |b"},
      {L"two-part a\u2014b", L"two-part |a\u2014b"},
      {L"see (this) now", L"see |(this) |now"},
      {L"\u4E2D\u6587\u3002\u5B57", L"\u4E2D|\u6587\u3002|\u5B57"},
      {L"\u4E2D\u6587,abc", L"\u4E2D|\u6587,|abc"},  // across the sign from the ideograph before it
      {L"\u300C\u3002\u300D", L"\u300C\u3002\u300D"},
      {L"\u00A7.1", L"\u00A7.1"},  // no letter to take the rule from
      {L"e\u0301\u4E2D", L"e\u0301|\u4E2D"},
      {L"\u4E2D\u0301", L"\u4E2D\u0301"},
      {L"\u0E2A\u0E27\u0E31\u0E2A\u0E14\u0E35\u0E0A\u0E32\u0E27\u0E42\u0E25\u0E01",  // three Thai words
       L"\u0E2A\u0E27\u0E31\u0E2A\u0E14\u0E35|\u0E0A\u0E32\u0E27|\u0E42\u0E25\u0E01"},
      {L"ab (\u0E42\u0E25\u0E01)", L"ab |(\u0E42\u0E25\u0E01)"},
  };
  for (const auto& one : cases) EXPECT_EQ(broken(one.text), one.broken);
}

TEST_F(WordBreaker, KeepsTextWholeThatCannotBeAnalysed) {
  // A negative answer is a failure. If only the search for breaks fails, the text comes back as
  // one piece; if it can't even be split into runs, there are no pieces at all.
  host.machine.calls.setAnswer(L"ScriptBreak", -1);
  EXPECT_EQ(broken(L"ab cd"), L"ab cd");
  host.machine.calls.setAnswer(L"ScriptItemize", -1);
  EXPECT_TRUE(breaker.getBreaks(L"ab cd").isEmpty());
}

TEST_F(WordBreaker, BreaksTheLinesOfTexts) {
  installWordBreaker();
  KxDbMText text;
  text.setTextHeight(1);
  text.setWidth(3);
  text.setContents(L"ab\u4E2D\u6587\u3002\u5B57 see this");
  std::vector<std::wstring> lines;
  // The callback is a plain function and can't capture, so the list travels through the data
  // pointer. Returning 1 goes on to the next fragment.
  text.explodeFragments(
      [](const KxDbMTextFragment& line, void* data) {
        static_cast<std::vector<std::wstring>*>(data)->emplace_back(line.text.view());
        return 1;
      },
      &lines);
  // The breaker was installed for all texts, so it is taken out again before this test ends.
  withdrawWordBreaker();
  EXPECT_EQ(lines, (std::vector<std::wstring>{L"ab\u4E2D", L"\u6587\u3002\u5B57 ", L"see ", L"this"}));
}

}  // namespace
