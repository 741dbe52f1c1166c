#pragma once

#include <string>
#include <string_view>

// Text of letters, digits, "+" and "/" that stands for bytes, in one line.
class CBase64Coder {
 public:
  static std::string encode(std::string_view bytes);
  // Empty for anything that isn't such a text.
  static std::string decodeEx(std::string_view text);
};
