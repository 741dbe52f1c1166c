#pragma once

#include <optional>

#include "kxbase/string.h"

class KxDbDimension;
class KxDbMText;

// The command of the program in which the user edits texts; none when he does it in place.
std::optional<KxString> externalEditor();

// Gives the program the text's contents in a file and waits until it ends. What the user has changed then
// goes into the text, which is open for writing; else that stays as it is.
void runExternalEditor(const KxString& command, KxDbMText& text, bool mayBeEmpty);
void runExternalEditor(const KxString& command, KxDbDimension& dimension);
