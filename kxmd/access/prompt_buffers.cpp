#include "access/prompt_buffers.h"

#include "access/complain.h"
#include "access/local_message.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"

namespace {

// Asks the host, which gives its text as the last argument, and copies what fits.
template <std::size_t Size, typename... Parameters, typename... Arguments>
int answerInto(wchar_t* buffer, int (*ask)(Parameters...), Arguments... arguments) {
  KxString answer;
  const int status = ask(arguments..., answer);
  if (!buffer) return RTERROR;
  buffer[0] = L'\0';
  if (status != RTNORM) return status;
  if (!answer.kszPtr()) return RTERROR;
  const std::size_t copied = answer.view().copy(buffer, Size - 1);
  buffer[copied] = L'\0';
  return copied == answer.view().size() ? status : RTCUT;
}

// The same for what the user types. He hears why a longer answer isn't taken.
template <std::size_t Size, typename... Parameters, typename... Arguments>
int typedInto(wchar_t* buffer, int (*ask)(Parameters...), Arguments... arguments) {
  const int status = answerInto<Size>(buffer, ask, arguments...);
  if (status == RTCUT)
    complain(messageText(35132, L"\n输入过长，最多 %d 个字符。\n"), static_cast<int>(Size) - 1);
  return status;
}

}  // namespace

int getKwordBuf132(const wchar_t* prompt, wchar_t* buffer) {
  return typedInto<132>(buffer, kxedGetKword, prompt);
}
int getKwordBuf256(const wchar_t* prompt, wchar_t* buffer) {
  return typedInto<256>(buffer, kxedGetKword, prompt);
}

int getKwordBuf1024(const wchar_t* prompt, wchar_t* buffer) {
  return typedInto<1024>(buffer, kxedGetKword, prompt);
}

int getStringBuf1024(int allowSpaces, const wchar_t* prompt, wchar_t* buffer) {
  return typedInto<1024>(buffer, kxedGetString, allowSpaces, prompt);
}

int getStringBuf132(int allowSpaces, const wchar_t* prompt, wchar_t* buffer) {
  return typedInto<132>(buffer, kxedGetString, allowSpaces, prompt);
}

int getStringBuf256(int allowSpaces, const wchar_t* prompt, wchar_t* buffer) {
  return typedInto<256>(buffer, kxedGetString, allowSpaces, prompt);
}

int getStringBuf260(int allowSpaces, const wchar_t* prompt, wchar_t* buffer) {
  return typedInto<260>(buffer, kxedGetString, allowSpaces, prompt);
}

int findFileBuf260(const wchar_t* name, wchar_t* buffer) {
  return answerInto<260>(buffer, kxedFindFile, name);
}
int readKeywordInput(wchar_t* buffer) { return answerInto<256>(buffer, kxedGetInput); }
int getInputText(wchar_t* buffer) { return answerInto<1024>(buffer, kxedGetInput); }
