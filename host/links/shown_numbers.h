#pragma once

#include <optional>
#include <string_view>

#include "kxdb/value.h"

// A number of a spreadsheet that shows itself as the text, and counts with all its digits; none where no
// format of cells can show it so.
std::optional<KxValue> numberShownAs(double number, std::wstring_view text);
