#include "text/commands/text_justification.h"

#include <algorithm>

#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "access/variables.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"
#include "text/model/text_prompts.h"
#include "text/model/text_styles.h"

namespace {

// In the order of their labels. Text between two points is asked for both of them.
constexpr TextJustification kAll[] = {
    {L"Left", KxDbText::kLeft, KxDbText::kBaseline, 31235, L"\n指定文字的起点: "},
    {L"Center", KxDbText::kCentre, KxDbText::kBaseline, 31207, L"\n指定文字的中心点: "},
    {L"Right", KxDbText::kRight, KxDbText::kBaseline, 31209, L"\n指定文字基线的右端点: "},
    {L"Aligned", KxDbText::kAligned, KxDbText::kBaseline, 31204, L"\n指定文字基线的第一个端点: "},
    {L"Middle", KxDbText::kMiddle, KxDbText::kBaseline, 31208, L"\n指定文字的中间点: "},
    {L"Fit", KxDbText::kFit, KxDbText::kBaseline, 31204, L"\n指定文字基线的第一个端点: "},
    {L"TLeft", KxDbText::kLeft, KxDbText::kTop, 31210, L"\n指定文字的左上点: "},
    {L"TCenter", KxDbText::kCentre, KxDbText::kTop, 31211, L"\n指定文字的中上点: "},
    {L"TRight", KxDbText::kRight, KxDbText::kTop, 31212, L"\n指定文字的右上点: "},
    {L"MLeft", KxDbText::kLeft, KxDbText::kVerticalMiddle, 31213, L"\n指定文字的左中点: "},
    {L"MCenter", KxDbText::kCentre, KxDbText::kVerticalMiddle, 31214, L"\n指定文字的中间点: "},
    {L"MRight", KxDbText::kRight, KxDbText::kVerticalMiddle, 31215, L"\n指定文字的右中点: "},
    {L"BLeft", KxDbText::kLeft, KxDbText::kBottom, 31216, L"\n指定文字的左下点: "},
    {L"BCenter", KxDbText::kCentre, KxDbText::kBottom, 31217, L"\n指定文字的中下点: "},
    {L"BRight", KxDbText::kRight, KxDbText::kBottom, 31218, L"\n指定文字的右下点: "},
};

constexpr struct {
  int horizontal;
  int vertical;
  std::uint32_t id;
  const wchar_t* text;
} kStartPrompts[] = {
    {KxDbText::kLeft, KxDbText::kBaseline, 31202, L"\n指定文字的起点或 [对正(J)/样式(S)]: "},
    {KxDbText::kCentre, KxDbText::kBaseline, 31222, L"\n指定文字的中心点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kRight, KxDbText::kBaseline, 31223, L"\n指定文字基线的右端点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kAligned, KxDbText::kBaseline, 31224, L"\n指定文字基线的第一个端点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kFit, KxDbText::kBaseline, 31224, L"\n指定文字基线的第一个端点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kMiddle, KxDbText::kBaseline, 31225, L"\n指定文字的中间点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kLeft, KxDbText::kTop, 31226, L"\n指定文字的左上点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kCentre, KxDbText::kTop, 31227, L"\n指定文字的中上点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kRight, KxDbText::kTop, 31228, L"\n指定文字的右上点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kLeft, KxDbText::kVerticalMiddle, 31229, L"\n指定文字的左中点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kCentre, KxDbText::kVerticalMiddle, 31230, L"\n指定文字的中间点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kRight, KxDbText::kVerticalMiddle, 31231, L"\n指定文字的右中点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kLeft, KxDbText::kBottom, 31232, L"\n指定文字的左下点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kCentre, KxDbText::kBottom, 31233, L"\n指定文字的中下点 或 [对正(J)/样式(S)]: "},
    {KxDbText::kRight, KxDbText::kBottom, 31234, L"\n指定文字的右下点 或 [对正(J)/样式(S)]: "},
};

KxString optionsPrompt() {
  return messageText(
      31203,
      L"输入选项 [左(L)/居中(C)/右(R)/对齐(A)/中间(M)/布满(F)/左上(TL)/中上(TC)/右上(TR)/左中(ML)/"
      L"正中(MC)/右中(MR)/左下(BL)/中下(BC)/右下(BR)]: ");
}

}  // namespace

bool spansTwoPoints(int horizontalMode) {
  return horizontalMode == KxDbText::kAligned || horizontalMode == KxDbText::kFit;
}

const TextJustification* findJustification(std::wstring_view keyword) {
  const auto found = std::find_if(std::begin(kAll), std::end(kAll), [&](const TextJustification& one) {
    return text::equalNoCase(one.keyword, keyword);
  });
  return found == std::end(kAll) ? nullptr : found;
}

KxString justificationLabel(const TextJustification& justification) {
  const KxArray<KxString> labels = splitBracketOptions(optionsPrompt());
  const int index = static_cast<int>(&justification - kAll);
  return index < labels.length() ? labels[index] : KxString(justification.keyword);
}

const TextJustification& currentJustification() {
  const KxString label = textVariable(L"TEXTJUSTIFY").value_or(KxString());
  const auto found = std::find_if(std::begin(kAll), std::end(kAll), [&](const TextJustification& one) {
    return justificationLabel(one) == label;
  });
  return found == std::end(kAll) ? kAll[0] : *found;
}

void setCurrentJustification(const TextJustification& justification) {
  setTextVariable(L"TEXTJUSTIFY", justificationLabel(justification));
}

KxString startPointPrompt(const TextJustification& justification) {
  for (const auto& prompt : kStartPrompts)
    if (prompt.horizontal == justification.horizontal && prompt.vertical == justification.vertical)
      return messageText(prompt.id, prompt.text);
  return messageText(kStartPrompts[0].id, kStartPrompts[0].text);
}

const TextJustification* promptJustification(const KxString& styleName) {
  const OpenTextStyle style = openTextStyle(styleName);
  const bool isVertical = style && style->isVertical();
  const KxString keywords =
      isVertical
          ? keywordText(10219, L"Aligned Center Middle Right _Aligned Center Middle Right")
          : keywordText(10220,
                        L"Left Center Right Aligned Middle Fit BLeft BCenter BRight MLeft MCenter MRight "
                        L"TLeft TCenter TRight _Left Center Right Aligned Middle Fit BLeft BCenter BRight "
                        L"MLeft MCenter MRight TLeft TCenter TRight");
  const KxString prompt =
      isVertical ? messageText(31221, L"输入选项 [对齐(A)/居中(C)/中间(M)/右对齐(R)]: ") : optionsPrompt();
  kxedInitGet(RSG_NONULL, keywords);
  wchar_t answer[132];
  return getKwordBuf132(prompt, answer) == RTNORM ? findJustification(answer) : nullptr;
}
