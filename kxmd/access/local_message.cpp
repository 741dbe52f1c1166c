#include "access/local_message.h"

#include <cwchar>

#include "access/resource_modules.h"

namespace {

const wchar_t* load(HMODULE module, LocalMessage& message) {
  constexpr int kSize = sizeof(message.text) / sizeof(wchar_t);
  const int length = LoadStringW(module, message.stringId, message.text, kSize);
  if (length > 0) return message.text;
  message.text[0] = L'\0';
  if (message.defaultText) std::wcsncat(message.text, message.defaultText, kSize - 1);
  return message.text;
}

}  // namespace

const wchar_t* loadMessageText(LocalMessage& message) { return load(messageResourceModule, message); }
const wchar_t* loadKeywordText(LocalMessage& message) { return load(keywordResourceModule, message); }

KxString messageText(std::uint32_t stringId, const wchar_t* defaultText) {
  LocalMessage message{.text = {}, .defaultText = defaultText, .stringId = stringId};
  return loadMessageText(message);
}

KxString keywordText(std::uint32_t stringId, const wchar_t* defaultText) {
  LocalMessage message{.text = {}, .defaultText = defaultText, .stringId = stringId};
  return loadKeywordText(message);
}
