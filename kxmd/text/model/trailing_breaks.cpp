#include "text/model/codes.h"
#include "text/model/contents_text.h"
#include "text/model/text_editor.h"

namespace {

int emptyParagraphsAtEnd(const TextEditor& editor) {
  const auto isEmpty = [](const TextEditorParagraph* paragraph) {
    return paragraph && paragraph->lines.count() == 1 && paragraph->lastLine()->fragmentCount() == 1 &&
           paragraph->lastLine()->fragmentAt(0)->isCharacter(kParagraphBreak);
  };
  int count = 0;
  while (isEmpty(editor.paragraphAt(editor.paragraphCount() - 1 - count))) ++count;
  return count;
}

// Whether a character is the second one of a code, and not of an escaped backslash.
bool isCode(std::wstring_view text, std::size_t at) {
  const std::size_t before = text.substr(0, at).find_last_not_of(L'\\');
  const std::size_t backslashes = before == std::wstring_view::npos ? at : at - before - 1;
  return backslashes % 2 == 1;
}

bool removeLastBreak(std::wstring& text) {
  const std::size_t end = text.find_last_not_of(L'}');  // groups that the break stands in
  if (end == std::wstring::npos || text[end] != L'P' || !isCode(text, end)) return false;
  text.erase(end - 1, 2);
  return true;
}

bool isOnlyCodes(std::wstring_view text) {
  while (!text.empty()) {
    if (text.size() < 2 || text[0] != L'\\') return false;
    std::size_t length = 2;
    if (std::wstring_view(L"LlOoKk").find(text[1]) == std::wstring_view::npos) {
      if (std::wstring_view(L"QTWHCcfFAp").find(text[1]) == std::wstring_view::npos) return false;
      length = std::min(text.find(L';'), text.size() - 1) + 1;
    }
    text.remove_prefix(length);
  }
  return true;
}

void removeEmptiedGroup(std::wstring& text) {
  const std::size_t start = text.rfind(L'{');
  if (start != std::wstring::npos && text.ends_with(L'}') && !isCode(text, start) &&
      isOnlyCodes(std::wstring_view(text).substr(start + 1, text.size() - start - 2)))
    text.erase(start);
}

}  // namespace

void trimTrailingBreaks(const TextEditor& editor, KxString& contents) {
  std::wstring text(contents.view());
  for (int breaks = emptyParagraphsAtEnd(editor) + 1; breaks > 0 && removeLastBreak(text); --breaks)
    removeEmptiedGroup(text);
  contents = text;
}
