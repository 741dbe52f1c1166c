/*
 * Writes a RichText as rich text source in plain ASCII. The body is built first, run by run, and
 * fills the tables of fonts and colors on the way. The tables must stand before the text that
 * refers to them, so the parts are joined at the end.
 */
#include <algorithm>
#include <vector>

#include "platform/controls/rich_text.h"
#include "platform/controls/rich_text_codes.h"
#include "strings/characters.h"
#include "strings/utf16.h"

namespace {

// The place of an entry in a table, which gets it if need be.
template <typename Entry>
std::size_t placeIn(std::vector<Entry>& table, const Entry& entry) {
  const auto found = std::find(table.begin(), table.end(), entry);
  if (found != table.end()) return static_cast<std::size_t>(found - table.begin());
  table.push_back(entry);
  return table.size() - 1;
}

struct FontEntry {
  std::wstring name;
  int charset;
  int pitch;

  friend bool operator==(const FontEntry&, const FontEntry&) = default;
};

std::string escaped(std::wstring_view text) {
  std::string result;
  for (const char16_t unit : text::toUtf16(text)) {
    if (unit == u'\r')
      result += "\\par\r\n";
    else if (unit == u'\v')
      result += "\\line ";
    else if (unit == u'\t')
      result += "\\tab ";
    else if (unit == u'\\' || unit == u'{' || unit == u'}')
      result += {'\\', static_cast<char>(unit)};
    else if (unit < 0x80)
      result += static_cast<char>(unit);
    else
      result += "\\u" + std::to_string(static_cast<std::int16_t>(unit)) + "?";
  }
  return result;
}

std::string formatWords(const CHARFORMAT2W& format, std::size_t font, std::size_t color) {
  constexpr struct {
    DWORD effect;
    const char* word;
  } kEffects[] = {{CFE_BOLD, "\\b"},           {CFE_ITALIC, "\\i"},          {CFE_UNDERLINE, "\\ul"},
                  {CFE_STRIKEOUT, "\\strike"}, {CFE_SUPERSCRIPT, "\\super"}, {CFE_SUBSCRIPT, "\\sub"}};
  // \plain clears what the run before has set, so a run names just the effects it has. yHeight is
  // in twentieths of a point and \fs in halves, so 240 becomes 24.
  std::string words = "\\plain\\f" + std::to_string(font) + "\\fs" + std::to_string(format.yHeight / 10) +
                      "\\cf" + std::to_string(color);
  for (const auto& known : kEffects)
    if (format.dwEffects & known.effect) words += known.word;
  // The space ends the last word and is taken as part of it, so it doesn't show in the text.
  return words + " ";
}

}  // namespace

std::string writeRichText(const RichText& text) {
  std::vector<FontEntry> fonts;
  // Black is entry 0. It is written as the empty first entry of the color table, which is why the
  // loop over the colors begins at 1.
  std::vector<COLORREF> colors{0};
  std::string body;
  text.visitRuns([&](std::wstring_view run, const CHARFORMAT2W& format) {
    // The two lowest bits hold the pitch; the family is left out.
    const FontEntry font{format.szFaceName, format.bCharSet, format.bPitchAndFamily & 3};
    body += formatWords(format, placeIn(fonts, font), placeIn(colors, format.crTextColor)) + escaped(run);
  });
  // A reader takes the last break for the end of the whole text.
  if (text.text().ends_with(L'\r')) body += "\\par";

  std::string source = "{\\rtf1\\ansi\\ansicpg1252\\deff0{\\fonttbl";
  for (std::size_t i = 0; i < fonts.size(); ++i)
    source += "{\\f" + std::to_string(i) + "\\fnil\\fprq" + std::to_string(fonts[i].pitch) + "\\fcharset" +
              std::to_string(fonts[i].charset) + " " + escaped(fonts[i].name) + ";}";
  source += "}\r\n{\\colortbl ;";
  for (std::size_t i = 1; i < colors.size(); ++i)
    source += "\\red" + std::to_string(GetRValue(colors[i])) + "\\green" +
              std::to_string(GetGValue(colors[i])) + "\\blue" + std::to_string(GetBValue(colors[i])) + ";";
  return source + "}\r\n{\\*\\generator Riched20;}\\viewkind4\\uc1\\pard" + body + "}";
}
