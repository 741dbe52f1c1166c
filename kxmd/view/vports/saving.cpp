/*
 * Asks before a name in use is taken again, and reports a configuration that couldn't be saved.
 */
#include "view/vports/saving.h"

#include "access/complain.h"
#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "view/vports/storing.h"

std::optional<bool> confirmReplaceConfiguration(const VportsConfigurationSet& set, const KxString& name) {
  constexpr int kNoQuestions = 4;  // of EXPERT
  // An EXPERT that can't be read counts as 0, so the question is asked.
  if (integerVariable(L"EXPERT").value_or(0) >= kNoQuestions || findConfiguration(set, name) < 0) return true;
  const KxString form = messageText(30056, L"\n视口配置“%s”已存在。是否替换? <N>");
  const auto answer = askKeyword(keywordText(10001, L"Yes No _Yes No"), KxString().format(form, name));
  // No answer stays apart from a No, which is false.
  return answer ? std::optional(isKeyword(*answer, L"Yes")) : std::nullopt;
}

void saveUnderName(const VportsConfigurationSet& set, const KxString& name) {
  if (!saveActiveConfiguration(set, name)) complain(messageText(35101, L"\n未保存视口配置“%s”。"), name);
}
