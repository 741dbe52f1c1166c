#pragma once

#include <string_view>

#include "platform/strings/text_encoding.h"

// Whether bytes that were read as a text in the code page may be one in another.
Letters lettersOf(std::wstring_view text, std::string_view bytes, std::string_view codePage);
