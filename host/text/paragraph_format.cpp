/*
 * Applies the argument of a paragraph code to a ParagraphFormat. The items between commas take
 * effect from left to right; after a t, all the rest are tab stops. Lengths are multiplied by the
 * text height. An item that can't be read is skipped and leaves the format as it was, so the
 * others still count.
 */
#include <algorithm>
#include <optional>

#include "host/text/format.h"
#include "host/text/number.h"

namespace {

constexpr double kSameStop = 1e-10;

void addTabStop(ParagraphFormat& format, TabStop stop) {
  // The stops stay sorted, and of two at the same place the earlier one stays: with stops at 2 and
  // 4, a 3 goes before the 4, and another 4 is dropped.
  const auto next = std::find_if(format.tabStops.begin(), format.tabStops.end(), [&](const TabStop& other) {
    return other.position > stop.position - kSameStop;
  });
  if (next == format.tabStops.end() || next->position > stop.position + kSameStop)
    format.tabStops.insert(next, stop);
}

// A position with the letters of its type before it.
void applyTabStop(ParagraphFormat& format, std::wstring_view item, double textHeight) {
  TabStop stop;
  const struct {
    std::wstring_view letters;
    unsigned type;
  } types[] = {{L"c", 1}, {L"r", 2}, {L"D.", 3}, {L"D,", 4}, {L"D ", 5}};
  for (const auto& [letters, type] : types)
    if (item.starts_with(letters)) {
      stop.type = type;
      item.remove_prefix(letters.size());
      break;
    }
  const std::optional<double> position = numberIn(item);
  if (!position) return;
  stop.position = *position * textHeight;
  addTabStop(format, stop);
}

void applyLineSpacing(ParagraphFormat& format, std::wstring_view item, double textFactor) {
  // The place in the list is the style: m1.5 gives style 3 and factor 1.5, a star gives style 0
  // and the factor of the text.
  const std::size_t style = item.empty() ? item.npos : std::wstring_view(L"*eam").find(item[0]);
  if (style == item.npos) return;
  const std::optional<double> factor = style == 0 ? textFactor : numberIn(item.substr(1));
  if (!factor || *factor < 0) return;
  format.lineSpacingStyle = static_cast<int>(style);
  format.lineSpacingFactor = *factor;
}

void applyAlignment(ParagraphFormat& format, std::wstring_view item) {
  const std::size_t alignment = item.empty() ? item.npos : std::wstring_view(L"*lcrjd").find(item[0]);
  if (alignment != item.npos) format.alignment = static_cast<int>(alignment);
}

void applyIndents(ParagraphFormat& format, wchar_t letter, double length) {
  switch (letter) {
    case L'i':  // counts from the left indent
      format.firstIndent = format.leftIndent + length;
      break;
    case L'l':
      // The first line moves along, so that i and l may come in either order: i-2,l2 and l2,i-2
      // both turn indents of 0 into a first indent of 0 and a left one of 2.
      format.firstIndent += length - format.leftIndent;
      format.leftIndent = length;
      break;
    case L'r':
      format.rightIndent = length;
      break;
    case L'b':
      format.spaceBefore = length;
      break;
    case L'a':
      format.spaceAfter = length;
      break;
  }
}

}  // namespace

void applyParagraphCode(ParagraphFormat& format, std::wstring_view rest, double textHeight,
                        double textFactor) {
  if (rest.starts_with(L'x')) rest.remove_prefix(1);
  bool inTabs = false;
  while (!rest.empty()) {
    if (!inTabs && rest[0] == L't') {
      inTabs = true;
      // A t with nothing after it still clears the stops.
      format.tabStops.clear();
      rest.remove_prefix(1);
    }
    // The comma after the D of a tab stop is its decimal character.
    const std::size_t end = rest.find(L',', inTabs && rest.starts_with(L'D') ? 2 : 0);
    // In a list of tab stops, D,15,20 splits into D,15 and 20.
    const std::wstring_view item = rest.substr(0, end);
    rest.remove_prefix(std::min(item.size() + 1, rest.size()));
    if (inTabs)
      applyTabStop(format, item, textHeight);
    else if (item.starts_with(L's'))
      applyLineSpacing(format, item.substr(1), textFactor);
    else if (item.starts_with(L'q'))
      applyAlignment(format, item.substr(1));
    else if (const auto length = numberIn(item.substr(std::min<std::size_t>(1, item.size()))))
      applyIndents(format, item[0], *length * textHeight);
  }
}
