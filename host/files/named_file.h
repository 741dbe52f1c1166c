#pragma once

#include <string>
#include <string_view>

// The file that a typed name means, also without its extension: from where names are looked for, or from
// where the user is. Empty when there is none.
std::wstring findNamedFile(std::wstring_view name, std::wstring_view extension);

// Where a new file of a typed name goes. A folder in the name is looked for below the given one, and then
// from where the user is.
std::wstring newFileNamed(const std::wstring& folder, const std::wstring& name);
