#pragma once

#include <optional>
#include <string>
#include <string_view>

// A file that holds streams as a disk holds files, here with a single one.
std::string compoundFileWith(std::string_view stream);
// Its first stream; none when the bytes aren't such a file or are damaged.
std::optional<std::string> streamOfCompoundFile(std::string_view bytes);
