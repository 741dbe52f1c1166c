#include "platform/spreadsheets/number_text.h"

#include <unicode/decimfmt.h>
#include <unicode/smpdtfmt.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "strings/characters.h"
#include "strings/format.h"

namespace {

constexpr struct {
  const wchar_t* name;
  const wchar_t* code;
} kNamedFormats[] = {{L"Standard", L"#,##0.00"},
                     {L"Scientific", L"0.00E+00"},
                     {L"Percent", L"0.00%"},
                     {L"Fixed", L"0.00"},
                     {L"Short Date", L"yyyy/m/d"}};

std::wstring plainText(double number) {
  const bool isLong = std::abs(number) >= 1e11 || (number != 0 && std::abs(number) < 1e-9);
  const bool isWhole = number == std::trunc(number);
  std::wstring text = text::format(isLong ? L"%.5g" : isWhole ? L"%.0f" : L"%.10g", number);
  std::replace(text.begin(), text.end(), L'e', L'E');
  return text == L"-0" ? L"0" : text;
}

// A format's code, cut into what stands for something and what stands for itself.
struct Piece {
  enum Kind { Code, Literal, Elapsed } kind;
  std::wstring text;
};
using Section = std::vector<Piece>;

// Answers false for what isn't known here.
bool addBracket(Section& section, const std::wstring& inside) {
  if (inside.find_first_of(L"<>=") != inside.npos) return false;
  const std::wstring lower = text::lower(inside);
  if (!lower.empty() && lower.find_first_not_of(lower[0]) == lower.npos &&
      std::wstring_view(L"hms").find(lower[0]) != std::wstring_view::npos)
    section.push_back({Piece::Elapsed, lower});
  return true;
}

// None when the format can't be read.
std::vector<Section> sectionsOf(std::wstring_view format) {
  std::vector<Section> sections(1);
  const auto literal = [&](std::wstring text) {
    sections.back().push_back({Piece::Literal, std::move(text)});
  };
  for (std::size_t i = 0; i < format.size(); ++i) {
    const wchar_t c = format[i];
    const bool hasNext = i + 1 < format.size();
    if (c == L'"' || c == L'[') {
      const std::size_t end = format.find(c == L'"' ? L'"' : L']', i + 1);
      if (end == format.npos) return {};
      const std::wstring inside(format.substr(i + 1, end - i - 1));
      if (c == L'"')
        literal(inside);
      else if (!addBracket(sections.back(), inside))
        return {};
      i = end;
    } else if (c == L';') {
      sections.emplace_back();
    } else if (c == L'\\' && hasNext) {
      literal(std::wstring(1, format[++i]));
    } else if (c == L'_' && hasNext) {
      ++i;
      literal(L" ");
    } else if (c == L'*' && hasNext) {
      ++i;
    } else if (std::wstring_view(L"$-+() :/!&'~=^<>").find(c) != std::wstring_view::npos) {
      literal(std::wstring(1, c));
    } else {
      sections.back().push_back({Piece::Code, std::wstring(1, c)});
    }
  }
  return sections;
}

bool isDate(const Section& section) {
  return std::any_of(section.begin(), section.end(), [](const Piece& piece) {
    return piece.kind == Piece::Elapsed ||
           (piece.kind == Piece::Code &&
            std::wstring_view(L"yYmMdDhHsS").find(piece.text[0]) != std::wstring_view::npos);
  });
}

// Adds a text that stands for itself. Two of them behind each other are one.
void addLiteral(std::wstring& pattern, bool& endsQuoted, std::wstring_view literal) {
  if (literal.empty()) return;
  if (endsQuoted)
    pattern.pop_back();
  else
    pattern += L'\'';
  for (const wchar_t c : literal) pattern += c == L'\'' ? L"''" : std::wstring(1, c);
  pattern += L'\'';
  endsQuoted = true;
}

icu::UnicodeString toIcu(std::wstring_view text) {
  return icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(text.data()),
                                       static_cast<int>(text.size()));
}

std::wstring fromIcu(const icu::UnicodeString& text) {
  std::string bytes;
  text.toUTF8String(bytes);
  return text::fromUtf8(bytes);
}

constexpr double kSecondsOfDay = 86400;

// Since 1970, as the day count of a spreadsheet means it.
double unixSeconds(double days) {
  constexpr double k1970 = 25569, kFirstOfMarch1900 = 61;
  const double since = days + (days < kFirstOfMarch1900 - 1 ? 1 : 0) - k1970;
  return std::round(since * kSecondsOfDay);
}

std::wstring showDate(double days, const std::wstring& pattern) {
  UErrorCode status = U_ZERO_ERROR;
  icu::SimpleDateFormat format(toIcu(pattern), icu::Locale::getUS(), status);
  if (U_FAILURE(status)) return {};
  format.setTimeZone(*icu::TimeZone::getGMT());
  icu::UnicodeString text;
  format.format(unixSeconds(days) * 1000, text);
  return fromIcu(text);
}

std::wstring dateText(double days, const Section& section) {
  // The letters that follow each other are one field.
  Section fields;
  for (const Piece& piece : section) {
    const Piece lower{piece.kind, piece.kind == Piece::Code ? text::lower(piece.text) : piece.text};
    const bool goesOn = piece.kind == Piece::Code && !fields.empty() && fields.back().kind == Piece::Code &&
                        fields.back().text.back() == lower.text[0];
    if (goesOn)
      fields.back().text += lower.text;
    else
      fields.push_back(lower);
  }
  const auto startsWith = [&](std::size_t i, wchar_t letter) {
    return i < fields.size() && fields[i].kind != Piece::Literal && fields[i].text[0] == letter;
  };
  const auto neighbour = [&](std::size_t i, int step) {
    do i += static_cast<std::size_t>(step);
    while (i < fields.size() && fields[i].kind == Piece::Literal);
    return i;
  };
  const bool isHalfDay = std::any_of(fields.begin(), fields.end(), [](const Piece& piece) {
    return piece.kind == Piece::Code && piece.text[0] == L'a';
  });
  const double seconds = std::round(days * kSecondsOfDay);
  std::wstring pattern;
  bool endsQuoted = false;
  for (std::size_t i = 0; i < fields.size(); ++i) {
    const Piece& field = fields[i];
    const std::size_t length = field.text.size();
    if (field.kind == Piece::Literal) {
      addLiteral(pattern, endsQuoted, field.text);
      continue;
    }
    if (field.kind == Piece::Elapsed) {
      const double unit = field.text[0] == L'h' ? 3600 : field.text[0] == L'm' ? 60 : 1;
      addLiteral(pattern, endsQuoted,
                 text::format(L"%0*.0f", static_cast<int>(length), std::floor(seconds / unit)));
      continue;
    }
    endsQuoted = false;
    if (field.text[0] == L'm') {
      const bool isMinute = startsWith(neighbour(i, -1), L'h') || startsWith(neighbour(i, 1), L's');
      pattern += std::wstring(length, isMinute ? L'm' : L'M');
    } else if (field.text[0] == L'd') {
      pattern += length > 2 ? std::wstring(length, L'E') : field.text;
    } else if (field.text[0] == L'h') {
      pattern += std::wstring(length, isHalfDay ? L'h' : L'H');
    } else if (field.text[0] == L'y' || field.text[0] == L's') {
      pattern += field.text[0] == L'y' && length == 1 ? L"yy" : field.text;
    } else if (field.text[0] == L'a') {
      pattern += L"a";
      while (i + 1 < fields.size() && fields[i].text != L"p") ++i;
      if (i + 1 < fields.size()) ++i;  // the letter after it, of "AM/PM"
    } else if (field.text == L"." || field.text == L",") {
      pattern += field.text;
    } else {
      return {};
    }
  }
  return showDate(days, pattern);
}

std::wstring decimalText(double number, const Section& section) {
  std::wstring pattern;
  bool endsQuoted = false;
  for (const Piece& piece : section) {
    if (piece.kind == Piece::Literal) {
      addLiteral(pattern, endsQuoted, piece.text);
      continue;
    }
    if (std::wstring_view(L"0#?.,%E").find(piece.text[0]) == std::wstring_view::npos) return {};
    endsQuoted = false;
    pattern += piece.text == L"?" ? L"#" : piece.text;
  }
  // The sign of the exponent belongs to it.
  if (const std::size_t exponent = pattern.find(L"E'+'"); exponent != pattern.npos)
    pattern.replace(exponent, 4, L"E+");
  UErrorCode status = U_ZERO_ERROR;
  icu::DecimalFormat format(toIcu(pattern), icu::DecimalFormatSymbols(icu::Locale::getUS(), status), status);
  if (U_FAILURE(status)) return {};
  format.setRoundingMode(icu::DecimalFormat::kRoundHalfUp);
  icu::UnicodeString text;
  format.format(number, text);
  const std::wstring shown = fromIcu(text);
  // What rounds to nothing has no sign.
  return shown.starts_with(L'-') && shown.find_first_of(L"123456789") == shown.npos ? shown.substr(1) : shown;
}

std::wstring_view codeOf(std::wstring_view format) {
  for (const auto& named : kNamedFormats)
    if (format == named.name) return named.code;
  return format;
}

}  // namespace

bool isDateFormat(std::wstring_view format) {
  const std::vector<Section> sections = sectionsOf(codeOf(format));
  return !text::equalNoCase(format, L"General") && !sections.empty() && isDate(sections.front());
}

std::wstring isoDate(double days) { return showDate(days, L"yyyy-MM-dd'T'HH:mm:ss'.000'"); }

std::wstring numberText(double number, std::wstring_view format) {
  const std::wstring_view code = codeOf(format);
  if (!std::isfinite(number) || code.empty() || text::equalNoCase(code, L"General")) return plainText(number);
  const std::vector<Section> sections = sectionsOf(code);
  if (sections.empty()) return plainText(number);
  const bool hasNegative = sections.size() > 1 && number < 0;
  const Section& section = hasNegative                          ? sections[1]
                           : sections.size() > 2 && number == 0 ? sections[2]
                                                                : sections[0];
  if (isDate(section) && (number < 0 || number > 2958466)) return plainText(number);
  const std::wstring text =
      isDate(section) ? dateText(number, section) : decimalText(hasNegative ? -number : number, section);
  return text.empty() && !section.empty() ? plainText(number) : text;
}
