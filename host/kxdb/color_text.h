#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "kxdb/color.h"

// "ByLayer", "ByBlock", the index or the three parts.
std::wstring colorText(const KxCmColor& color);

// How much can be seen through something, in percent.
std::wstring transparencyText(const KxCmTransparency& transparency);

// A colour as the user types it: a name such as "red" or "ByLayer", an index, or three parts such as
// "255,0,128", also behind "RGB:".
std::optional<KxCmColor> colorFromText(std::wstring_view text);
