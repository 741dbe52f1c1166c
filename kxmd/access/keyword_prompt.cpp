#include "access/keyword_prompt.h"

#include "access/complain.h"
#include "access/local_message.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"

std::optional<KxString> askKeyword(const KxString& keywords, const KxString& prompt,
                                   const wchar_t* defaultKeyword) {
  kxedInitGet(0, keywords);
  KxString answer;
  const int status = kxedGetKword(prompt, answer);
  if (status == RTNONE) return defaultKeyword;
  return status == RTNORM ? std::optional(answer) : std::nullopt;
}

// Another answer was meant for something else, and so is what follows it.
bool mayReplaceFile(const KxString& path) {
  kxedInitGet(RSG_OTHER, keywordText(10001, L"Yes No _Yes No"));
  KxString answer;
  const int status = kxedGetKword(messageText(34000, L"文件已经存在，是否覆盖? <N>"), answer);
  if (status == RTNORM && answer == L"Yes") return true;
  complain(messageText(35144, L"\n未替换 %s。\n"), path);
  kxedEatCommandThroat();
  return false;
}

bool isKeyword(const KxString& answer, const wchar_t* keyword) { return answer.compareNoCase(keyword) == 0; }
