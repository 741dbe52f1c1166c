#pragma once

#include <string>
#include <string_view>

#include "platform/strings/text_encoding.h"

// A list that is neither marked nor UTF-8 is in the code page that others have found, or in the session's own
// one where that fits better. The page is empty afterwards when neither fits: some letters are wrong then.
DecodedText decodeList(std::string_view bytes, std::string& codePage);
