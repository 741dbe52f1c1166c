#pragma once

#include <cstddef>

namespace text {

// Some systems and mail programs end lines with "\r\n", or with "\r" alone.
template <typename Text>
Text withPlainLineEnds(Text text) {
  std::size_t size = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const bool isReturn = text[i] == '\r';
    if (isReturn && i + 1 < text.size() && text[i + 1] == '\n') continue;
    text[size++] = isReturn ? '\n' : text[i];
  }
  text.resize(size);
  return text;
}

}  // namespace text
