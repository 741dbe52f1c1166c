#include "access/plain_contents.h"

KxString plainTextContents(std::wstring_view text, PlainLineEnds lineEnds) {
  std::wstring contents;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const wchar_t c = text[i];
    if (lineEnds == PlainLineEnds::Paragraphs && (c == L'\r' || c == L'\n')) {
      contents += L"\\P";
      if (text.substr(i, 2) == L"\r\n") ++i;
    } else {
      if (c == L'\\' || c == L'{' || c == L'}') contents += L'\\';
      contents += c;
    }
  }
  return contents;
}
