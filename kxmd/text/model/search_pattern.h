#pragma once

#include <optional>
#include <string>
#include <string_view>

// What the user can ask for when he looks for text.
enum SearchOption : unsigned {
  kSearchMatchCase = 1,
  kSearchWholeWord = 2,
  kSearchIgnoreWidth = 4,
  kSearchWildcards = 16,
};

// A text in which a search finds its hits. The wildcards are # for a digit, @ for a word character, . for any
// other, ? for one character, * for the shortest run that fits, or the rest of the line at the end, [] around
// several to choose from, and ~ in front for a text in which the rest doesn't occur.
struct SearchExpression {
  std::wstring expression;
  bool isExcluded = false;
};

// None when nothing can match.
std::optional<SearchExpression> searchExpression(std::wstring_view pattern, bool wildcards);

// The sign that a code such as %%d stands for.
std::optional<wchar_t> signOfCode(std::wstring_view code);

// Each character in its half-width form.
std::wstring foldToHalfWidth(std::wstring_view text);
