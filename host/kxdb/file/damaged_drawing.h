#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "kxdb/database.h"

struct RecoveredDrawing {
  std::unique_ptr<KxDbDatabase> drawing;  // none when nothing could be read
  std::vector<std::wstring> lost;         // what could not
  std::size_t missing = 0;                // objects that others name, and of which nothing is there
  bool isDoubtful = false;                // whether what was read may be other than what was saved
};

RecoveredDrawing recoverDrawing(std::string text);

// As the user is told of an object, such as "LINE(2a)".
std::wstring shownName(const KxRxClass* record, KxDbHandle handle);
