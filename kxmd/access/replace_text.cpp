#include "access/replace_text.h"

KxString replaceAllText(const KxString& text, const KxString& find, const KxString& replacement) {
  std::wstring result(text.view());
  for (std::size_t at = 0; !find.isEmpty() && (at = result.find(find.view(), at)) != result.npos;
       at += replacement.view().size())
    result.replace(at, find.view().size(), replacement.view());
  return result;
}
