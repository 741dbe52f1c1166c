#pragma once

#include <string>
#include <string_view>
#include <vector>

// Texts as their readers see them. An accent may be a character of its own behind its letter, as some
// computers write them: nobody sees a difference, so whoever looks for a name or in a text asks here.
namespace text {

// Whether both read the same, in any case.
bool readSame(std::wstring_view a, std::wstring_view b);

// Whether it has no letters that can be written in several ways.
bool isPlain(std::wstring_view text);

// With "ö" as one character.
std::wstring composed(std::wstring_view text);

// The same, for who has to find his way back.
struct ComposedText {
  explicit ComposedText(std::wstring_view given);

  std::wstring text;
  std::vector<int> origins;  // where each character begins in the given text, and where that ends
};

}  // namespace text
