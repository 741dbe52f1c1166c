#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

// No cell of a sound file is longer.
constexpr std::size_t kLongestText = 1 << 17;

inline void appendToCell(std::string& text, std::string_view more) {
  if (text.size() + more.size() > kLongestText) throw std::runtime_error("the file is damaged");
  text += more;
}
