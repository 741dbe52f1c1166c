/*
 * Spells out a stack's separator as one character, or as two for ~ with a decimal character, such
 * as ~. by default.
 */
#include "text/model/stack.h"

TextEditorStack::~TextEditorStack() = default;

KxString TextEditorStack::separatorText() const {
  const wchar_t both[] = {separator_, decimalChar_};
  return std::wstring_view(both, separator_ == L'~' && decimalChar_ ? 2 : 1);
}
