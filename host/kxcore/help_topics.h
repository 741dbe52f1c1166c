#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What HELP tells beside the commands: the text files in the folder "help" beside the program.

// In capital letters.
std::vector<std::wstring> helpTopics();
// None when there is no such topic.
std::optional<std::wstring> helpTopic(std::wstring_view name);
