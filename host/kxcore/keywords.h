#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The keywords of one prompt: what the user may type, and the global names that the caller gets for them.
class Keywords {
 public:
  Keywords() = default;
  explicit Keywords(std::wstring_view list);

  // The global name of what was typed, or its place in the list.
  std::optional<std::wstring> match(std::wstring_view typed) const;
  // Takes a whole keyword, or its beginning from the capital letters on; behind "_" a global one.
  std::optional<std::size_t> find(std::wstring_view typed) const;
  // Those that the user may mean when he has typed so far.
  std::vector<std::wstring> beginning(std::wstring_view typed) const;

 private:
  std::vector<std::wstring> locals_;
  std::vector<std::wstring> globals_;
};

// What an input method for Chinese gives for digits, letters and signs, as numbers and options have them.
std::wstring halfWidth(std::wstring_view typed);
// The letter of an option by the word that the prompt shows: "H" for "高度" in "[高度(H)]". What is none
// stays as it is.
std::wstring letterOfOption(std::wstring_view prompt, std::wstring_view typed);
