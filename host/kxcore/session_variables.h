#pragma once

#include <optional>
#include <vector>

#include "host/kxcore/variables.h"

// System variables that nobody sets: what the session and its drawing are. Nothing for any other name.
std::optional<Variables::Value> sessionVariable(std::wstring_view name, const KxDbDatabase* drawing);
std::vector<std::wstring> sessionVariableNames();
