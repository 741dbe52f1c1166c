#pragma once

#include <optional>

#include "kxbase/string.h"

class TextEditor;

// Work on contents with format codes as text.

// Stands in contents for a field, by its number in the text's list of fields.
KxString fieldPlaceholder(int number);

struct FieldPlaceholder {
  int number;
  int length;
};
// The placeholder at the start of a text.
std::optional<FieldPlaceholder> readFieldPlaceholder(std::wstring_view text);

// Single percent signs become the code that the text engine never reads as the start of another one, and
// back. Placeholders of fields stay.
KxString escapePercentSigns(const KxString& contents, int fieldCount);
KxString unescapePercentSigns(const KxString& contents, int fieldCount);
// Puts back codes such as %%065, of which the model has seen only the percent signs.
void restoreNumericPercentCodes(KxString& contents);

// \U+XXXX becomes its character.
void foldUnicodeEscapesInString(KxString& contents);
// The character of an escape at the start of a text, with its length; both halves of a pair make one.
struct UnicodeEscape {
  wchar_t character;
  int length;
};
std::optional<UnicodeEscape> readUnicodeEscape(std::wstring_view text);

// Removes the break that ends the last paragraph, and empty paragraphs before it.
void trimTrailingBreaks(const TextEditor& editor, KxString& contents);

// Text as a stack has it in contents, and back.
std::wstring escapedStackText(std::wstring_view text);
std::wstring unescapedStackText(std::wstring_view text);

void replaceFirst(KxString& text, const KxString& find, const KxString& replacement);
