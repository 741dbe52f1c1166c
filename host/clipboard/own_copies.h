#pragma once

#include <string_view>

// Lines of a file or a pipe that copy something paste only that: what another session copies meanwhile wasn't
// meant for them.

// Before a command. One that copies counts also when it doesn't come to that.
void noteCopying(std::wstring_view command);
// Says why something on the clipboard wasn't pasted, if so.
void tellOfOthersCopy();
