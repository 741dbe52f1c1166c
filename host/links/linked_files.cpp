/*
 * Keeps one object for each supported kind of file and picks the one that handles a given file.
 */
#include "host/links/linked_files.h"

#include <algorithm>

#include "host/links/comma_separated.h"
#include "host/links/workbooks.h"

LinkedFileKinds::LinkedFileKinds() {
  kinds.push_back(std::make_unique<CommaSeparatedFiles>());
  kinds.push_back(std::make_unique<Workbooks>());
}

// The first kind that includes the file wins, so the order in the constructor matters. The result
// belongs to this object and mustn't outlive it.
const LinkedFileKind* LinkedFileKinds::find(std::wstring_view file) const {
  const auto found =
      std::find_if(kinds.begin(), kinds.end(), [&](const auto& kind) { return kind->includes(file); });
  return found == kinds.end() ? nullptr : found->get();
}
