#include "access/clipboard_text.h"

#include <algorithm>

#include "access/clipboard_access.h"
#include "access/plain_contents.h"
#include "strings/utf16.h"
#include "win/clipboard_formats.h"

bool getClipboardText(KxString& text) {
  text = {};
  const auto bytes = ClipboardAccess(nullptr).read(CF_UNICODETEXT);
  if (!bytes) return false;
  std::u16string units(bytes->size() / sizeof(char16_t), u'\0');
  std::copy_n(bytes->begin(), units.size() * sizeof(char16_t), reinterpret_cast<BYTE*>(units.data()));
  units.resize(std::min(units.find(u'\0'), units.size()));
  text = plainTextContents(text::fromUtf16(units), PlainLineEnds::Paragraphs);
  return !text.isEmpty();
}
