#pragma once

#include <string_view>

// Kinds of characters that words are told apart by.
enum class WordCharClass { Space, LineBreak, Word, Punctuation };

// The general category by its number in the order of the standard's list: letters, marks and numbers from 0,
// punctuation and symbols from 11, separators from 22 and all others from 25.
int unicodeGeneralCategory(wchar_t character);
WordCharClass wordCharClass(wchar_t character);

bool isWordStart(std::wstring_view text, int position);
// Whether a word or a run of signs ends before the position.
bool isWordBoundary(std::wstring_view text, int position);
