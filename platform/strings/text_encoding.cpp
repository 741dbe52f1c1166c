/*
 * Finds out how the bytes of a file hold their text, and turns texts back into bytes. decodeText
 * looks for a mark, then tries UTF-8, and falls back on a code page that lettersOf judges.
 * changedText starts from that result and puts a file together line by line from old bytes and
 * newly encoded ones, while encodeText writes a text as a whole.
 */
#include "platform/strings/text_encoding.h"

#include <algorithm>
#include <deque>
#include <map>

#include "platform/strings/code_page.h"
#include "platform/strings/misread_text.h"
#include "strings/characters.h"
#include "strings/composed.h"
#include "strings/utf16.h"

namespace {

constexpr std::string_view kUtf16Mark = "\xFF\xFE", kSwappedMark = "\xFE\xFF", kUtf8Mark = "\xEF\xBB\xBF";

// The bytes 41 00 give U+0041, as 00 41 do when swapped. An odd byte at the end is dropped.
std::wstring fromUnits(std::string_view bytes, bool isSwapped) {
  std::u16string units;
  for (; bytes.size() > 1; bytes.remove_prefix(2)) {
    const auto first = static_cast<unsigned char>(bytes[0]), second = static_cast<unsigned char>(bytes[1]);
    units += static_cast<char16_t>(isSwapped ? first << 8 | second : first | second << 8);
  }
  return text::fromUtf16(units);
}

std::string toUnits(std::wstring_view text, bool isSwapped) {
  std::string bytes(isSwapped ? kSwappedMark : kUtf16Mark);
  for (const char16_t unit : text::toUtf16(text)) {
    const char low = static_cast<char>(unit & 0xFF), high = static_cast<char>(unit >> 8);
    bytes += isSwapped ? high : low;
    bytes += isSwapped ? low : high;
  }
  return bytes;
}

DecodedText readIn(const std::string& codePage, std::string_view bytes) {
  std::wstring text = text::fromCodePage(bytes, codePage.c_str());
  const Letters letters = lettersOf(text, bytes, codePage);
  return {std::move(text), TextEncoding::Ansi, codePage, letters};
}

// There is always one line more than there are line feeds, so "a\n" gives "a" and an empty line. A
// carriage return stays with its line.
template <typename Text>
std::deque<Text> linesOf(Text text) {
  std::deque<Text> lines;
  for (std::size_t end; (end = text.find('\n')) != text.npos; text.remove_prefix(end + 1))
    lines.push_back(text.substr(0, end));
  lines.push_back(text);
  return lines;
}

}  // namespace

std::string DecodedText::pageToWrite() const {
  constexpr const char *kChinese = "GB18030", *kOlderPart = "windows-936";
  return codePage == kChinese && text::toCodePage(text, kOlderPart) ? kOlderPart : codePage;
}

// The marks come first, since the one of UTF-8 is valid UTF-8 itself and would otherwise end up in
// the text.
DecodedText decodeText(std::string_view bytes, const std::string& found) {
  if (bytes.starts_with(kUtf16Mark))
    return {fromUnits(bytes.substr(kUtf16Mark.size()), false), TextEncoding::Utf16};
  if (bytes.starts_with(kSwappedMark))
    return {fromUnits(bytes.substr(kSwappedMark.size()), true), TextEncoding::SwappedUtf16};
  if (bytes.starts_with(kUtf8Mark))
    return {text::fromUtf8(bytes.substr(kUtf8Mark.size())), TextEncoding::MarkedUtf8};
  std::wstring text = text::fromUtf8(bytes);
  // Malformed bytes do not survive the way there and back. Plain ASCII and empty files pass as
  // UTF-8.
  if (text::toUtf8(text) == bytes) return {std::move(text), TextEncoding::Utf8};
  const std::string own = text::codePageOfFiles();
  DecodedText read = readIn(found.empty() ? own : found, bytes);
  if (read.letters == Letters::Right || read.codePage == own) return read;
  DecodedText atHome = readIn(own, bytes);
  // Letters runs from best to worst, so less is better; on a tie the page that was found is kept.
  return atHome.letters < read.letters ? atHome : read;
}

std::optional<std::string> changedText(std::string_view bytes, std::wstring_view text) {
  const DecodedText earlier = decodeText(bytes);
  if (earlier.encoding != TextEncoding::Ansi) return encodeText(text, earlier.encoding);
  std::map<std::wstring_view, std::deque<std::string_view>> known;
  // These lines are views into earlier.text and bytes, which both have to outlive the map.
  const auto lines = linesOf(std::wstring_view(earlier.text));
  const auto sources = linesOf(bytes);
  // Without as many lines on both sides, text and bytes cannot be paired.
  if (lines.size() != sources.size()) return std::nullopt;
  // Equal lines may have different bytes, so each keeps a queue. If the old text has "a" twice and
  // the new one three times, the first two take the old bytes in order and the third is encoded.
  for (std::size_t i = 0; i < lines.size(); ++i) known[lines[i]].push_back(sources[i]);
  const std::string page = earlier.pageToWrite();
  std::string changed;
  for (const std::wstring_view line : linesOf(text)) {
    // Only the first line begins where the text does, so this puts line feeds between lines and
    // none at the end.
    if (line.data() != text.data()) changed += '\n';
    if (auto& same = known[line]; !same.empty()) {
      changed += same.front();
      same.pop_front();
      continue;
    }
    // When the page is in doubt, only plain lines can be added.
    const bool isKnown = earlier.letters == Letters::Right || text::isPlain(line);
    const auto own = isKnown ? text::toCodePage(line, page.c_str()) : std::nullopt;
    if (!own && earlier.letters != Letters::Right) return std::nullopt;
    // One file cannot mix encodings, so what was gathered so far is given up and the whole text is
    // encoded anew.
    if (!own) return encodeText(text, TextEncoding::MarkedUtf8);
    changed += *own;
  }
  return changed;
}

std::string encodeText(std::wstring_view text, TextEncoding encoding) {
  if (encoding == TextEncoding::Utf8) return text::toUtf8(text);
  if (encoding == TextEncoding::Utf16 || encoding == TextEncoding::SwappedUtf16)
    return toUnits(text, encoding == TextEncoding::SwappedUtf16);
  // Marked UTF-8 gets here without a result of its own, and so does a code page that lacks a
  // character; both are written with the mark.
  const auto own =
      encoding == TextEncoding::Ansi ? text::toCodePage(text, text::codePageOfFiles().c_str()) : std::nullopt;
  return own ? *own : std::string(kUtf8Mark) + text::toUtf8(text);
}
