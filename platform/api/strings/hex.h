#pragma once

#include <optional>
#include <string>
#include <string_view>

// Bytes as hexadecimal digits, two for each.
namespace text {

std::string toHex(std::string_view bytes);
// None when the text holds anything else.
std::optional<std::string> fromHex(std::string_view digits);

}  // namespace text
