#pragma once

#include <string>

namespace text {

// Whether people write 1.234,50 where a language such as "de-DE" is spoken.
bool hasDecimalCommas(const std::string& language);

}  // namespace text
