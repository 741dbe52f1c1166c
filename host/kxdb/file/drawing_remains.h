#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "host/kxdb/file/drawing_text.h"

// The objects of a damaged text under their own numbers, as far as these can be told. What refers to others
// refers to none.
struct DrawingRemains {
  explicit DrawingRemains(std::string_view text);

  StoredDrawing drawing;
  std::vector<std::wstring> lost;  // or reset
  std::size_t missing = 0;         // objects that others own, and of which nothing is there
};
