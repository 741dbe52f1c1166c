#pragma once

#include <optional>

#include "host/kxcore/variables.h"

// System variables that tell of the current document's view. Neither answers anything for another name.
std::optional<Variables::Value> viewVariable(std::wstring_view name);
std::optional<bool> setViewVariable(std::wstring_view name, const Variables::Value& value);
std::vector<std::wstring> viewVariableNames();
