#include "text/editor/plain_text.h"

#include "text/model/codes.h"

void insertPlainText(TextEditor& model, std::wstring_view text) {
  for (const wchar_t c : text)
    if (c >= L' ')
      model.cursor().insertText(c == L'%' ? KxString(kPercentSign) : KxString(std::wstring(1, c)));
}
