#pragma once

#include <string_view>

#include "text/model/text_editor.h"

// Inserts text at the caret as it reads, whatever it would mean as contents. Control characters are left out.
void insertPlainText(TextEditor& model, std::wstring_view text);
