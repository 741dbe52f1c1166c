/*
 * Reads placeholders such as %<\_FldIdx 3>% at the start of a text, giving the number inside and
 * the length to step over.
 */
#include "host/kxdb/fields/placeholders.h"

std::size_t placeholderLength(std::wstring_view text, std::wstring_view keyword, std::uint64_t& number) {
  constexpr std::wstring_view kStart = L"%<\\", kEnd = L">%";
  constexpr std::size_t kMostDigits = 20;
  if (!text.starts_with(kStart) || !text.substr(kStart.size()).starts_with(keyword)) return 0;
  std::size_t at = kStart.size() + keyword.size();
  if (at >= text.size() || text[at++] != L' ') return 0;
  const std::size_t first = at;
  // From here on number may change though 0 is returned, so it means something only with a length
  // above 0.
  number = 0;
  for (; at < text.size() && at < first + kMostDigits && text[at] >= L'0' && text[at] <= L'9'; ++at)
    number = number * 10 + static_cast<std::uint64_t>(text[at] - L'0');
  return at > first && text.substr(at).starts_with(kEnd) ? at + kEnd.size() : 0;
}

FieldPlaceholder leadingPlaceholder(std::wstring_view text) {
  constexpr std::uint64_t kLargest = 999'999'999;
  std::uint64_t number = 0;
  const std::size_t length = placeholderLength(text, L"_FldIdx", number);
  // Larger numbers are refused, so the cast to int cannot overflow.
  return length == 0 || number > kLargest ? FieldPlaceholder()
                                          : FieldPlaceholder{static_cast<int>(number), length};
}
