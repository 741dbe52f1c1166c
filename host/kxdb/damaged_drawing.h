#pragma once

#include <memory>
#include <string_view>

#include "kxdb/database.h"

// A drawing with all that can still be read of a damaged file's text; none when there is nothing.
std::unique_ptr<KxDbDatabase> recoverDrawing(std::string_view text);
