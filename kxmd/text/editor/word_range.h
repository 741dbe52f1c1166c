#pragma once

#include <optional>

#include "text/model/location.h"

enum class CharClass { None, Digit, Cjk, Latin, Arabic };
CharClass charClass(wchar_t character);

enum class WordSpaces { Exclude, Include };

struct WordRange {
  TextEditorLocation start;
  TextEditorLocation end;
};

// The characters of one class around a place, on its line; with the blanks behind them where they are
// included. A field or a stack gives an empty range, and a place without a fragment none.
std::optional<WordRange> findWordRange(const TextEditorLocation& at, WordSpaces spaces);
