#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "kxdb/database.h"

struct RecoveredDrawing {
  std::unique_ptr<KxDbDatabase> drawing;  // none when nothing could be read
  std::vector<std::wstring> lost;         // what could not
};

RecoveredDrawing recoverDrawing(std::string text);
