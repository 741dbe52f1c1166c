#pragma once

#include <functional>

#include "kxbase/string.h"

// Has a file written that may be there already, and answers whether it was. Nothing is left of a new one that
// fails. An earlier one is copied first and is then there as it was; where it can't be brought back, the user
// is told where the copy is. Without a copy nothing is written.
bool writeOverFile(const KxString& path, const std::function<bool()>& write);
