#pragma once

#include <cstdint>

#include "kxbase/string.h"

// A text that the user sees: the host's localised one, or the built-in default where the host has none.
struct LocalMessage {
  wchar_t text[1000];
  const wchar_t* defaultText;
  std::uint32_t stringId;
};

// Both answer the record's own text.
const wchar_t* loadMessageText(LocalMessage& message);
const wchar_t* loadKeywordText(LocalMessage& message);

// The same for texts that are only passed on.
KxString messageText(std::uint32_t stringId, const wchar_t* defaultText);
KxString keywordText(std::uint32_t stringId, const wchar_t* defaultText);
