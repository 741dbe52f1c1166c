/*
 * Asks for the justification, line spacing and columns of a new multiline text and puts the
 * answers into its record. Choices go through askOption, which turns the keyword into an index
 * that the caller translates into the stored value. Lengths are offered with defaults that grow
 * with the drawn text height. A false answer means that the user cancelled, and the frame jig then
 * gives up the whole placement.
 */
#include <algorithm>
#include <cmath>

#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "dialogs/length_field.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/prompts.h"
#include "kxcore/units.h"
#include "text/commands/line_spacing_limits.h"
#include "text/commands/mtext_record.h"
#include "text/commands/option_labels.h"

// The options of the prompt for the opposite corner that ask further.

namespace {

// The order is that of the attachment values, three to a row from the top: the value is the index
// plus 1. The labels and the keyword list keep the same order.
constexpr const wchar_t* kAttachments[] = {L"TL", L"TC", L"TR", L"ML", L"MC", L"MR", L"BL", L"BC", L"BR"};

KxArray<KxString> attachmentLabels() {
  constexpr struct {
    std::uint32_t id;
    const wchar_t* text;
  } kOptions[] = {{31318, L"左上(TL),TL _TL"}, {31319, L"中上(TC),TC _TC"}, {31320, L"右上(TR),TR _TR"},
                  {31321, L"左中(ML),ML _ML"}, {31322, L"正中(MC),MC _MC"}, {31323, L"右中(MR),MR _MR"},
                  {31324, L"左下(BL),BL _BL"}, {31325, L"中下(BC),BC _BC"}, {31326, L"右下(BR),BR _BR"}};
  KxArray<KxString> labels;
  for (const auto& option : kOptions) labels.append(optionLabel(option.id, option.text));
  return labels;
}

// Which option was chosen; the first for Enter, none when the user cancels.
template <std::size_t count>
std::optional<int> askOption(const KxString& prompt, std::uint32_t keywordsId, const wchar_t* keywords,
                             const wchar_t* const (&names)[count], int otherwise) {
  // Enter stands for the name at `otherwise`, which is also the default shown in the prompt.
  const auto answer = askKeyword(keywordText(keywordsId, keywords), prompt, names[otherwise]);
  if (!answer) return std::nullopt;
  const auto found = std::find_if(std::begin(names), std::end(names),
                                  [&](const wchar_t* name) { return isKeyword(*answer, name); });
  // A keyword that matches none of the names is treated like a cancel.
  if (found == std::end(names)) return std::nullopt;
  return static_cast<int>(found - std::begin(names));
}

KxString shownFactor(double factor) {
  KxString shown;
  // The third argument is the number of decimals: two suffice for 0.25, one for 4, and other
  // factors get three.
  kxdbRToS3(factor, 2, factor == kLeastLineSpacing ? 2 : factor == kMostLineSpacing ? 1 : 3, shown);
  return shown;
}

}  // namespace

bool CMtextCmd::promptJustify() {
  KxArray<KxString> labels = attachmentLabels();
  const KxString prompt =
      optionPrompt(text::format(L"\n%s", messageText(31302, L"输入对正方式")), labels, labels.first());
  const auto chosen =
      askOption(prompt, 10215, L"TL TC TR ML MC MR BL BC BR _TL TC TR ML MC MR BL BC BR", kAttachments, 0);
  // MC is found at index 4 and stored as 5. After a cancel the old attachment stays.
  if (chosen) attachment = *chosen + 1;
  return chosen.has_value();
}

bool CMtextCmd::promptLineSpacingType() {
  constexpr const wchar_t* kTypes[] = {L"Atleast", L"Exactly"};
  KxArray<KxString> labels;
  labels.append(optionLabel(31316, L"至少(A),A _At least"));
  labels.append(optionLabel(31317, L"精确(E),E _Exactly"));
  // Style 1 is "at least" and anything else counts as "exactly"; the stored style is again the
  // index plus 1.
  const int present = lineSpacingStyle == 1 ? 0 : 1;
  const KxString prompt =
      optionPrompt(text::format(L"\n%s", messageText(31303, L"输入行距类型")), labels, labels[present]);
  const auto chosen = askOption(prompt, 10216, L"Atleast Exactly _Atleast Exactly", kTypes, present);
  if (chosen) lineSpacingStyle = *chosen + 1;
  return chosen.has_value();
}

bool CMtextCmd::promptLineSpacing() {
  // Brings the default into the permitted range before it is shown, so a factor of 5 is offered as
  // 4 and Enter can accept it unchecked.
  lineSpacingFactor = std::clamp(lineSpacingFactor, kLeastLineSpacing, kMostLineSpacing);
  const double drawn = drawnHeight();
  const KxString prompt =
      text::format(L"\n%s <%sx>:", messageText(31305, L"输入行距比例或行距"), shownFactor(lineSpacingFactor));
  const KxGePoint3d base = kxdbWcs2Ucs(location);
  for (;;) {
    // RSG_OTHER lets an answer such as 1.5x through as RTKWORD instead of refusing it as no
    // distance; kxedGetInput then fetches what was typed.
    kxedInitGet(RSG_OTHER | RSG_DASH | RSG_NONEG, nullptr);
    double distance = 0;
    const int status = kxedGetDist(&base, prompt, distance);
    if (status == RTNONE) return true;
    if (status == RTNORM) {
      // A distance outside the limits has been explained by the check, and the question comes
      // again.
      if (!checkLineSpacingDistance(distance, drawn)) continue;
      // A distance is stored as a factor: at a drawn height of 3 the step is 5, so 7.5 becomes
      // 1.5.
      lineSpacingFactor = distance / lineStep(drawn);
      return true;
    }
    KxString typed;
    if (status != RTKWORD || kxedGetInput(typed) != RTNORM) return false;
    std::wstring number(typed.view());
    // Only an ending x marks a factor. It is cut off before the number is read, so "2x" gives 2.
    const bool isFactor = number.ends_with(L'x') || number.ends_with(L'X');
    if (isFactor) number.pop_back();
    double factor = 0;
    // What can't be read becomes 0. That lies below the least factor, so the check below prints
    // the limits and the loop asks again.
    if (!isFactor || kxdbDisToF(number.c_str(), -1, &factor) != RTNORM) factor = 0;
    // The factor is turned into a distance so that typed distances and factors pass the same
    // check.
    if (!checkLineSpacingDistance(lineStep(drawn) * factor, drawn)) continue;
    lineSpacingFactor = factor;
    return true;
  }
}

bool CMtextCmd::promptColumns() {
  constexpr const wchar_t* kTypes[] = {L"Dynamic", L"Static", L"Nocolumns"};
  KxArray<KxString> labels;
  labels.append(optionLabel(31313, L"动态(D),D _Dynamic"));
  labels.append(optionLabel(31314, L"静态(S),S _Static"));
  labels.append(optionLabel(31315, L"不分栏(N),N _No columns"));
  const auto chosen = askOption(optionPrompt(messageText(31307, L"输入栏类型"), labels, labels.first()),
                                10217, L"Dynamic Static Nocolumns _Dynamic Static Nocolumns", kTypes, 0);
  // From here on the two column layouts ask for their own sizes, while choosing no columns needs
  // no further question.
  if (!chosen) return false;
  if (*chosen == 0) return promptDynamicColumns();
  if (*chosen == 1) return promptStaticColumns();
  columnType = KxDbMText::kNoColumns;
  return true;
}

bool CMtextCmd::promptLength(int rules, const KxString& question, double factor, double& length) const {
  // The default is a multiple of the drawn height: with a factor of 30 and a height of 2.5 it is
  // 75.
  const double shown = factor * drawnHeight();
  kxedInitGet(rules, nullptr);
  const int status = kxedGetReal(text::format(L"%s <%s>:", question, shownLength(shown)).c_str(), length);
  // Enter brings no number, so the default is filled in here.
  if (status == RTNONE) length = shown;
  return status == RTNORM || status == RTNONE;
}

bool CMtextCmd::promptDynamicColumns() {
  // The questions stop at the first cancel. Lengths already given stay in the record, but the
  // column type is set only after the last answer.
  if (!promptLength(RSG_NOZERO | RSG_NONEG, messageText(31308, L"指定栏宽:"), 30, columnWidth) ||
      !promptLength(RSG_NONEG, messageText(31309, L"指定栏间距宽度:"), 5, gutterWidth) ||
      !promptLength(RSG_NOZERO | RSG_NONEG, messageText(31310, L"指定栏高:"), 10, columnHeight))
    return false;
  columnType = KxDbMText::kDynamicColumns;
  columnAutoHeight = true;
  return true;
}

bool CMtextCmd::promptStaticColumns() {
  // Here the user gives the total width and the number of columns, where dynamic columns ask for
  // the width of one.
  if (!promptLength(RSG_NOZERO | RSG_NONEG, messageText(31311, L"指定总宽度:"), 80, totalWidth) ||
      !promptColumnCount() ||
      !promptLength(RSG_NONEG, messageText(31309, L"指定栏间距宽度:"), 5, gutterWidth) ||
      !promptLength(RSG_NOZERO | RSG_NONEG, messageText(31310, L"指定栏高:"), 10, columnHeight))
    return false;
  columnType = KxDbMText::kStaticColumns;
  return true;
}

bool CMtextCmd::promptColumnCount() {
  constexpr short kUsual = 2, kMost = 100;
  const std::wstring prompt = text::format(L"%s <%d>:", messageText(31312, L"指定栏数: "), kUsual);
  for (;;) {
    // RSG_OTHER returns text that is no number as RTKWORD, so that it leads to the same question
    // again and not to a cancel.
    kxedInitGet(RSG_NOZERO | RSG_NONEG | RSG_OTHER, nullptr);
    short count = 0;
    const int status = kxedGetShort(prompt.c_str(), count);
    if (status == RTNONE) count = kUsual;
    if (status != RTNORM && status != RTNONE && status != RTKWORD) return false;
    // Accepts 2 to 100 columns; 1 or 101 repeats the question, and Enter has already become 2.
    if (status == RTKWORD || count < kUsual || count > kMost) continue;
    columnCount = count;
    return true;
  }
}
