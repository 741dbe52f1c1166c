#pragma once

#include <algorithm>
#include <string_view>

// How much of a data link's connection is the file's name. Each part of the file has an exclamation mark
// before it, and names may have some too: only one behind the name's ending ends it.
inline std::size_t lengthOfFile(std::wstring_view connection) {
  const std::size_t name = connection.find_last_of(L"\\/") + 1;  // none gives 0
  const std::size_t first = std::min(connection.find(L'!', name), connection.size());
  for (std::size_t end = first;; end = std::min(connection.find(L'!', end + 1), connection.size())) {
    if (connection.substr(name, end - name).find(L'.') != connection.npos) return end;
    if (end == connection.size()) return first;
  }
}
