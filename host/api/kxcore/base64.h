#pragma once

#include <string>
#include <string_view>

class CBase64Coder {
 public:
  static std::string encode(std::string_view bytes);
};
