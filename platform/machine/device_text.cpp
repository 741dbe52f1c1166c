/*
 * Measures and lays out text with invented widths that depend on the font's height alone, so
 * results don't vary with installed fonts. DrawTextW splits its text into lines with takeLine,
 * places each by the format flags and hands it to TextOutW, which records a text element on the
 * context. Measuring happens in logical units; only TextOutW converts to pixels.
 */
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cwchar>
#include <string_view>

#include "platform/machine/device_context.h"
#include "platform/machine/letter_widths.h"
#include "win/text_ellipsis.h"

namespace {

// Characters are half as wide as they are high; those of Chinese and its like are square.
int heightOf(HDC context) { return std::abs(context->font->font.lfHeight); }

// Rounded up, so a height of 13 gives 7, the same as tmAveCharWidth.
int widthOf(wchar_t character, int height) { return isSquare(character) ? height : (height + 1) / 2; }

int widthOf(HDC context, std::wstring_view text) {
  int width = 0;
  for (const wchar_t character : text) width += widthOf(character, heightOf(context));
  return width;
}

// A line up to the next break, and when it has to fit, up to the last blank within the width.
std::wstring_view takeLine(HDC context, std::wstring_view& text, int width, bool breaksWords) {
  std::size_t end = std::min(text.find(L'\n'), text.size());
  std::size_t blank = text.npos;
  int used = 0;
  for (std::size_t i = 0; breaksWords && i < end; ++i) {
    // A blank is remembered while the text before it fits, or when it is the first one, so a word
    // that is too wide runs on to its end. With letters 5 wide and room for 27, "ab cd ef" reaches
    // 30 after the second blank and is cut to "ab cd".
    if (text[i] == L' ' && i > 0 && (used <= width || blank == text.npos)) blank = i;
    used += widthOf(text[i], heightOf(context));
    if (used > width && blank != text.npos) end = blank;
  }
  const std::wstring_view line = text.substr(0, end);
  // Also takes the break or blank itself; at the end of the text there is none, hence the minimum.
  text.remove_prefix(std::min(end + 1, text.size()));
  return line;
}

// The name at the end stays, and as much of the folders before it as there is room for.
std::wstring shortenedPath(HDC context, std::wstring_view path, int room) {
  // Without a separator the whole text counts as folders and is shortened from its end, with the
  // dots behind it.
  const std::size_t end = std::min(path.find_last_of(L"\\/"), path.size());
  const std::wstring name = L"..." + std::wstring(path.substr(end));
  std::size_t kept = end;
  while (kept > 0 && widthOf(context, path.substr(0, kept)) + widthOf(context, name) > room) --kept;
  // When even the name is too wide, nothing is kept before the dots and the result still exceeds
  // the room.
  return std::wstring(path.substr(0, kept)) + name;
}

}  // namespace

BOOL GetTextMetricsW(HDC context, TEXTMETRICW* metrics) {
  const LONG height = heightOf(context);
  *metrics = {.tmHeight = height + height / 4,
              .tmAscent = height,
              .tmDescent = height / 4,
              .tmAveCharWidth = (height + 1) / 2,
              .tmMaxCharWidth = height};
  return TRUE;
}

BOOL GetTextExtentPoint32W(HDC context, LPCWSTR text, int length, SIZE* size) {
  TEXTMETRICW metrics;
  GetTextMetricsW(context, &metrics);
  *size = {widthOf(context, {text, static_cast<std::size_t>(length)}), metrics.tmHeight};
  return TRUE;
}

BOOL TextOutW(HDC context, int x, int y, LPCWSTR text, int length) {
  const std::wstring_view shown(text, static_cast<std::size_t>(length));
  Drawn element{Drawn::Text, context->textColor, {context->toDevice(x, y)}, std::wstring(shown)};
  element.font = context->font->font;
  element.textHeight = element.font.lfHeight * context->scale();
  // Works on the element's own copy, so the selected font keeps its height; the exact value stays
  // in textHeight.
  element.font.lfHeight = static_cast<LONG>(std::lround(element.textHeight));
  context->add(std::move(element));
  return TRUE;
}

int DrawTextW(HDC context, LPCWSTR text, int length, RECT* rect, UINT format) {
  TEXTMETRICW metrics;
  GetTextMetricsW(context, &metrics);
  std::wstring_view rest(text, length < 0 ? std::wcslen(text) : static_cast<std::size_t>(length));
  const bool isSingle = format & DT_SINGLELINE;
  const LONG room = rect->right - rect->left;
  LONG widest = 0, y = rect->top;
  // Declared out here because rest and line only point into it and are used until the loop ends.
  std::wstring shortened;
  if (isSingle && format & DT_PATH_ELLIPSIS && widthOf(context, rest) > room)
    rest = shortened = shortenedPath(context, rest, room);
  if (isSingle && format & DT_VCENTER) y += (rect->bottom - rect->top - metrics.tmHeight) / 2;
  // Runs at least once, so an empty text still has the height of one line, while a break at the
  // very end adds none.
  do {
    // A single line takes all the text, breaks included, and leaves rest empty, which ends the
    // loop.
    const std::wstring_view line =
        isSingle ? std::exchange(rest, {}) : takeLine(context, rest, room, format & DT_WORDBREAK);
    const int width = widthOf(context, line);
    const LONG space = room - width;
    // Space is negative for a line wider than the room: centred text then sticks out on both
    // sides, right-aligned text on the left.
    const LONG x = rect->left + (format & DT_CENTER ? space / 2 : format & DT_RIGHT ? space : 0);
    if (!(format & DT_CALCRECT)) TextOutW(context, x, y, line.data(), static_cast<int>(line.size()));
    widest = std::max<LONG>(widest, width);
    y += metrics.tmHeight;
  } while (!rest.empty());
  if (format & DT_CALCRECT) *rect = {rect->left, rect->top, rect->left + widest, y};
  return y - rect->top;
}
