#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace text {

// The parts of a list of names or patterns with commas between them. A comma behind "`" belongs to its name.
std::vector<std::wstring> splitNames(std::wstring_view list);

}  // namespace text
