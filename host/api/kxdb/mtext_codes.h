#pragma once

#include <limits>
#include <string_view>

// One part of contents with format codes. Whoever walks over contents takes them from here, so that all agree
// on where each part ends.
struct KxDbMTextPart {
  enum Kind {
    kCharacter,
    kParagraphBreak,
    kColumnBreak,
    kLineBreak,  // within a paragraph
    kStack,
    kField,
    kFormat,  // changes how the text goes on
    kGroupStart,
    kGroupEnd
  };

  Kind kind = kCharacter;
  std::wstring_view source;    // as it stands in the contents
  std::wstring_view argument;  // of a format code or a stack
  wchar_t character = 0;       // that is shown, or the letter of a code

  // Whether it stands in the text, and is there one fragment.
  bool isFragment() const { return kind < kFormat; }
};

// The first part of contents that aren't empty, in a text with so many fields when that is known. What is no
// whole code, or names no field, counts as text.
KxDbMTextPart kxdbLeadingMTextPart(std::wstring_view contents,
                                   int fieldCount = std::numeric_limits<int>::max());
