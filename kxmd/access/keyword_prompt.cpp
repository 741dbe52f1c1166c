#include "access/keyword_prompt.h"

#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"

bool promptKeywordWithDefault(const wchar_t* prompt, const wchar_t* keywords, const wchar_t* defaultKeyword,
                              KxString& answer) {
  wchar_t buffer[132];
  kxedInitGet(0, keywords);
  const int status = getKwordBuf132(prompt, buffer);
  if (status == RTNORM) answer = buffer;
  if (status == RTNONE) answer = defaultKeyword;
  return status == RTNORM || status == RTNONE;
}
