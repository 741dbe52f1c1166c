#pragma once

#include <optional>
#include <string>
#include <string_view>

// A file that holds streams as a disk holds files.

// With a single stream.
std::string compoundFileWith(std::string_view stream);

bool isCompoundFile(std::string_view bytes);
// The stream of that name; none when there is no such one or the file is damaged.
std::optional<std::string> streamOfCompoundFile(std::string_view bytes, const char* name);
