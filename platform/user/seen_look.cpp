/*
 * Finds what is new in a window since it was last shown, by matching the lines of the two looks
 * wherever they stand. Lists of choices are sorted for the comparison, while the changes are
 * reported in their own wording.
 */
#include "platform/user/seen_look.h"

#include <algorithm>
#include <vector>

namespace {

std::vector<std::wstring> split(std::wstring_view text, std::wstring_view separator) {
  std::vector<std::wstring> parts;
  // Gives one part more than there are separators, so an empty text still has one empty part.
  for (std::size_t at = 0, end = 0; at <= text.size(); at = end + separator.size()) {
    end = std::min(text.find(separator, at), text.size());
    parts.emplace_back(text.substr(at, end - at));
  }
  return parts;
}

// Lists of what was used last change their order, which tells the user nothing.
std::wstring withSortedChoices(const std::wstring& line) {
  constexpr std::wstring_view kStart = L" of [";
  const std::size_t start = line.find(kStart);
  if (start == line.npos || !line.ends_with(L']')) return line;
  const std::size_t first = start + kStart.size();
  std::vector<std::wstring> choices =
      split(std::wstring_view(line).substr(first, line.size() - first - 1), L", ");
  std::sort(choices.begin(), choices.end());
  std::wstring sorted = line.substr(0, first);
  // The result serves only to compare: "[b, a]" becomes "[a, b, ", without its closing bracket.
  for (const std::wstring& choice : choices) sorted += choice + L", ";
  return sorted;
}

}  // namespace

std::wstring captionOf(std::wstring_view look) { return std::wstring(look.substr(0, look.find(L'\n'))); }

std::wstring changesSince(std::wstring_view seen, std::wstring_view look) {
  if (captionOf(seen) != captionOf(look)) return std::wstring(look);
  std::vector<std::wstring> known = split(seen, L"\n");
  const std::vector<std::wstring> lines = split(look, L"\n");
  const std::size_t count = known.size();
  for (std::wstring& line : known) line = withSortedChoices(line);
  std::wstring changes;
  for (const std::wstring& line : lines) {
    // A known line is used up by its match, so where one line has become two equal ones, the
    // second counts as new.
    const auto same = std::find(known.begin(), known.end(), withSortedChoices(line));
    if (same == known.end())
      changes += line + L"\n";
    else
      known.erase(same);
  }
  if (lines.size() != count) return std::wstring(look);
  return changes.empty() ? L"" : captionOf(look) + L"\n" + changes;
}
