#pragma once

#include <string_view>

// What reading and writing rich text have in common.

// Signs that have a word of their own.
struct RichTextSign {
  std::string_view word;
  wchar_t character;
};
constexpr RichTextSign kRichTextSigns[] = {
    {"par", L'\r'},        {"line", L'\v'},       {"tab", L'\t'},     {"cell", L'\t'},
    {"row", L'\r'},        {"sect", L'\r'},       {"page", L'\r'},    {"column", L'\r'},
    {"emdash", 0x2014},    {"endash", 0x2013},    {"lquote", 0x2018}, {"rquote", 0x2019},
    {"ldblquote", 0x201C}, {"rdblquote", 0x201D}, {"bullet", 0x2022}, {"emspace", 0x2003},
    {"enspace", 0x2002},
};
