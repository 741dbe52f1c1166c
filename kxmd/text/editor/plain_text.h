#pragma once

#include "text/editor/foreign_text.h"

// Plain text that looks like what is typed at the caret. Ideographs that the font lacks get another one.
ForeignText plainText(TextEditor& model, std::wstring_view text);

// Puts text in at the caret as it reads, whatever it would mean as contents, on one line or several.
void insertPlainText(TextEditor& model, std::wstring_view text);
