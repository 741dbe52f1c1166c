/*
 * Asks on the command line for a text's style, height and rotation, and takes option names out of
 * a bracketed prompt. A style question is asked once per call: the answer goes to keepCurrent when
 * empty, to answerWithList for a question mark and to takeStyle otherwise, and AskAgain leaves it
 * to the caller to repeat the question. The name is overwritten only when takeStyle accepts an
 * answer, so it still holds the present style after a refusal or a cancel.
 */
#include "text/model/text_prompts.h"

#include <cmath>

#include "access/complain.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "access/variables.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/prompts.h"
#include "kxcore/units.h"
#include "text/model/text_banners.h"
#include "text/model/text_style_list.h"
#include "text/model/text_styles.h"

namespace {

StyleAnswer refuse(const KxString& message) {
  // The message goes in as an argument, so a percent sign in it is not taken for a format.
  complain(L"%s", message);
  return StyleAnswer::AskAgain;
}

StyleAnswer refuseCurrent() { return refuse(messageText(31122, L"\nInvalid current text style.")); }

// Outside a text command even an invalid current style is accepted here; a text command refuses it
// and asks again.
StyleAnswer keepCurrent(const StyleQuestion& question, const KxString& name) {
  if (!question.isTextCommand) return StyleAnswer::Accepted;
  if (question.isCurrentInvalid) return refuseCurrent();
  showTextBanner(name, question.justification);
  return StyleAnswer::Accepted;
}

// Outside a text command the list is a detour, so the question comes back even if listing was
// cancelled. In a text command a shown list settles the question with the present name, unless
// that style is invalid. The banner then comes from listTextStyles.
StyleAnswer answerWithList(const StyleQuestion& question, const KxString& name) {
  if (!question.isTextCommand) {
    listTextStyles({}, question.justification, question.isCurrentInvalid);
    return StyleAnswer::AskAgain;
  }
  if (!listTextStyles(name, question.justification, question.isCurrentInvalid)) return StyleAnswer::Cancelled;
  return question.isCurrentInvalid ? refuseCurrent() : StyleAnswer::Accepted;
}

StyleAnswer takeStyle(const StyleQuestion& question, std::wstring_view answer, KxString& name) {
  const KxString invalid = messageText(31105, L"样式名无效");
  // Checked before the lookup, so a name with one of these characters gets its own message in a
  // text command.
  if (answer.find_first_of(L"<>/\\\":;*|,=`?") != std::wstring_view::npos)
    return refuse(question.isTextCommand ? messageText(31120, L"文字样式名无效。\n") : invalid);
  const OpenTextStyle style = openTextStyle(answer);
  if (!style) {
    if (!question.isTextCommand) return refuse(invalid);
    complain(messageText(31119, L"找不到文字样式“%s”。\n"), answer);
    return StyleAnswer::AskAgain;
  }
  if (question.isTextCommand && !areTextStyleFontsAvailable(style.get()))
    return refuse(messageText(31123, L"\nUnknown or invalid text style name."));
  // Set after every check has passed, and before the banner that shows it.
  name = answer;
  if (question.isTextCommand && !question.isCurrentInvalid) showTextBanner(name, question.justification);
  return StyleAnswer::Accepted;
}

}  // namespace

StyleAnswer promptTextStyleName(const StyleQuestion& question, KxString& name) {
  const std::wstring prompt = text::format(L"\n%s <%s>: ", messageText(31104, L"输入样式名或 [?]"), name);
  wchar_t typed[132];
  kxedInitGet(RSG_NONULL, nullptr);
  if (getStringBuf132(1, prompt.c_str(), typed) != RTNORM) return StyleAnswer::Cancelled;
  const std::wstring_view answer = text::trim(typed);
  if (answer.empty()) return keepCurrent(question, name);
  // The form with an underscore counts as a request for the list only in a text command; elsewhere
  // it is looked up as a name.
  if (answer == L"?" || (question.isTextCommand && answer == L"_?")) return answerWithList(question, name);
  return takeStyle(question, answer, name);
}

bool promptTextHeight(const KxString& styleName, const KxGePoint3d& base, double& height) {
  KxString present;
  kxdbRToS3(height, -1, -1, present);
  const KxString message = isTextStyleAnnotative(styleName) ? messageText(31115, L"指定图纸高度")
                                                            : messageText(31116, L"指定高度");
  const KxGePoint3d from = kxdbWcs2Ucs(base);
  kxedInitGet(RSG_NOZERO | RSG_NONEG | RSG_DASH, nullptr);
  const int status = kxedGetDist(&from, text::format(L"\n%s <%s>: ", message, present).c_str(), height);
  return status == RTNORM || status == RTNONE;
}

bool promptTextRotation(const wchar_t* prompt, const KxGePoint3d& base, double& angle) {
  KxString present;
  kxdbAngToS2(angle, -1, -1, present);
  const KxGePoint3d origin = kxdbWcs2Ucs(base);
  double given = 0;
  kxedInitGet(RSG_DASH, nullptr);
  const int status = kxedGetAngle(&origin, text::format(prompt, present).c_str(), given);
  if (status == RTNONE) return true;
  if (status != RTNORM) return false;
  given += realVariable(L"ANGBASE").value_or(0);
  // Brings the angle into one turn from 0, also for negative sums: -π/2 gives floor(-0.25) = -1,
  // so a whole turn is added and 3π/2 results.
  angle = given - std::floor(given / (2 * M_PI)) * 2 * M_PI;
  return true;
}

KxArray<KxString> splitBracketOptions(const KxString& prompt) {
  KxArray<KxString> options;
  std::wstring_view left = prompt.view();
  const std::size_t open = left.find(L'[');
  // Searched from the opening bracket on, so a closing one before it doesn't count. Without a pair
  // the result is empty.
  const std::size_t close = open == std::wstring_view::npos ? open : left.find(L']', open);
  if (close == std::wstring_view::npos) return options;
  left = left.substr(open + 1, close - open - 1);
  while (!left.empty()) {
    const std::size_t end = std::min(left.find(L'/'), left.size());
    const std::wstring_view option = left.substr(0, end);
    options.append(option.substr(0, option.find_first_of(L"()")));
    // Drops the option and its slash; the limit covers the last option, which has no slash behind
    // it.
    left.remove_prefix(std::min(end + 1, left.size()));
  }
  return options;
}
