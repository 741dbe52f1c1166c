#pragma once

#include <cstdint>

#include "win/clipboard.h"

// How texts under edit hand formatted text to each other: records, each behind its tag.
enum class TextTag : std::uint8_t {
  MultilineSource = 'Q',
  SingleLineSource = 'a',
  Paragraph = 0x11,
  Attributes = 0x21,
  Fragment = 0x31,
  End = 'A'  // the source's text height follows
};

inline UINT textClipboardFormat() { return RegisterClipboardFormatW(L"Kestrix TextEditor 2027"); }
