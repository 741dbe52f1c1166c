/*
 * Asks for a keyword and keeps three outcomes apart: the answer, an empty string when the user
 * just presses Enter, and no value when the prompt ends otherwise.
 */
#include "view/vports/keyword_question.h"

#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"

std::optional<KxString> askKeyword(const KxString& keywords, const KxString& prompt) {
  wchar_t answer[1024];
  kxedInitGet(0, keywords);
  const int status = getKwordBuf1024(prompt, answer);
  if (status == RTNONE) return KxString();
  return status == RTNORM ? std::optional(KxString(answer)) : std::nullopt;
}

bool isKeyword(const KxString& answer, const wchar_t* keyword) { return answer.compareNoCase(keyword) == 0; }
