/*
 * Decodes the bytes of a list and judges by its letters whether the code page was right.
 * decodeList tries the page that the caller knows, then the session's own, and fits turns a text
 * down when too many runs of special letters stand in odd places. codePage is both input and
 * result.
 */
#include "platform/spreadsheets/list_encoding.h"

#include <algorithm>

#include "platform/strings/code_page.h"
#include "strings/characters.h"

namespace {

constexpr std::size_t kEnough = 100'000;  // letters

bool isPlainLetter(wchar_t c) { return (c >= L'a' && c <= L'z') || (c >= L'A' && c <= L'Z'); }

// What bytes become that mean nothing in a code page.
bool isNoLetter(wchar_t c) { return c == 0xFFFD || (c >= 0x80 && c < 0xA0); }

// Western words have a few letters of their own among plain ones, and East Asian ones don't.
bool looksMisread(std::wstring_view special, bool isBehindLetter, bool isBeforeLetter) {
  constexpr wchar_t kFirstEastern = 0x2E80;
  const bool isEastern =
      std::any_of(special.begin(), special.end(), [](wchar_t c) { return c >= kFirstEastern; });
  // The ü of "Müller" passes, while two special letters alone between blanks count as misread. A
  // run with an East Asian letter does when plain letters touch it on both sides.
  return isEastern ? isBehindLetter && isBeforeLetter
                   : special.size() > 1 && !isBehindLetter && !isBeforeLetter;
}

bool fits(std::wstring_view text) {
  text = text.substr(0, kEnough);
  if (std::any_of(text.begin(), text.end(), isNoLetter)) return false;
  int misread = 0, all = 0;
  for (std::size_t at = 0; at < text.size(); ++at) {
    const std::size_t start = at;
    while (at < text.size() && text[at] >= 0x80) ++at;
    if (at == start) continue;
    ++all;
    misread += looksMisread(text.substr(start, at - start), start > 0 && isPlainLetter(text[start - 1]),
                            at < text.size() && isPlainLetter(text[at]));
  }
  // A tie passes, and so does a text without special letters, as 0 <= 0. With 2 of 3 runs misread,
  // 4 > 3 fails.
  return 2 * misread <= all;
}

}  // namespace

DecodedText decodeList(std::string_view bytes, std::string& codePage) {
  const std::string own = text::codePageOfFiles();
  DecodedText known = decodeText(bytes, codePage);
  if (known.encoding != TextEncoding::Ansi) return known;
  if (codePage.empty()) codePage = own;
  if (fits(known.text)) return known;
  DecodedText other = decodeText(bytes, own);
  const bool fitsOwn = codePage != own && fits(other.text);
  codePage = fitsOwn ? own : "";
  return fitsOwn ? other : known;
}
