#include "platform/spreadsheets/day_text.h"

#include <chrono>
#include <cmath>
#include <cstdio>

#include "platform/strings/regional_dates.h"
#include "strings/characters.h"
#include "strings/format.h"

namespace {

constexpr double kSecondsOfDay = 86400, k1970 = 25569, kFirstOfMarch1900 = 61;

std::wstring digits(int number, std::size_t places) {
  return text::format(L"%0*d", static_cast<int>(places), number);
}

// A moment in its parts, rounded to what is shown of a second.
class Moment {
 public:
  Moment(double days, int secondPlaces) {
    const double unit = std::pow(10, secondPlaces);
    seconds_ = std::round(days * kSecondsOfDay * unit) / unit;
    day_ = std::floor(seconds_ / kSecondsOfDay);
    ofDay_ = seconds_ - day_ * kSecondsOfDay;
    if (day_ < kFirstOfMarch1900 - 1) ++day_;
    date_ = std::chrono::sys_days(std::chrono::days(static_cast<int>(day_ - k1970)));
  }

  double day() const { return day_; }
  int year() const { return int{date_.year()}; }
  int month() const { return static_cast<int>(unsigned{date_.month()}); }
  int dayOfMonth() const { return static_cast<int>(unsigned{date_.day()}); }
  int hour() const { return static_cast<int>(ofDay_ / 3600); }
  int minute() const { return static_cast<int>(ofDay_ / 60) % 60; }
  double second() const { return std::fmod(ofDay_, 60); }
  double since(wchar_t unit) const {
    return std::floor(seconds_ / (unit == L'h' ? 3600 : unit == L'm' ? 60 : 1));
  }

 private:
  double seconds_, day_, ofDay_;
  std::chrono::year_month_day date_;
};

class DayWriter {
 public:
  DayWriter(double days, const FormatSection& section)
      : section_(section),
        language_(section.language.empty() ? text::ownLanguage() : section.language),
        moment_(days, placesOfSecond(section)) {}

  std::wstring write() {
    for (at_ = 0; at_ < section_.pieces.size(); ++at_) add(section_.pieces[at_]);
    return std::move(text_);
  }

 private:
  // Zeros behind a point.
  static int placesOfSecond(const FormatSection& section) {
    for (std::size_t i = 1; i < section.pieces.size(); ++i)
      if (isFraction(section, i))
        return static_cast<int>(std::min<std::size_t>(section.pieces[i].text.size(), 3));
    return 0;
  }
  static bool isFraction(const FormatSection& section, std::size_t i) {
    return i > 0 && section.pieces[i].kind == FormatPiece::Code && section.pieces[i].text[0] == L'0' &&
           section.pieces[i - 1].text == L".";
  }

  void add(const FormatPiece& piece) {
    if (piece.kind == FormatPiece::Elapsed)
      text_ += text::format(L"%0*.0f", static_cast<int>(piece.text.size()), moment_.since(piece.text[0]));
    else if (piece.kind == FormatPiece::HalfDay)
      addHalfDay(piece.text);
    else if (piece.kind == FormatPiece::Code)
      addCode(piece.text);
    else
      text_ += piece.text;
  }

  void addHalfDay(const std::wstring& words) {
    const std::size_t bar = words.find(L'/');
    text_ += moment_.hour() < 12 ? words.substr(0, bar) : words.substr(bar + 1);
  }

  void addCode(const std::wstring& code) {
    const std::size_t length = code.size();
    switch (code[0]) {
      case L'y':
        text_ += year(length > 2 ? digits(moment_.year(), 4) : digits(moment_.year() % 100, 2));
        break;
      case L'g':
        if (hasEras()) text_ += era(length);
        break;
      case L'e':
        text_ += year(hasEras() ? yearOfEra(length) : digits(moment_.year(), 4));
        break;
      case L'm':
        addMonthOrMinute(length);
        break;
      case L'd':
        text_ += length > 2 ? name(length > 3 ? L"cccc" : L"ccc", language_)
                            : number(moment_.dayOfMonth(), length);
        break;
      case L'a':  // the sign of the weekday, where it has one
        text_ += name(length > 3 ? L"cccc" : language_.starts_with("zh") ? L"ccccc" : L"ccc", language_);
        break;
      case L'h':
        text_ += number(section_.has(FormatPiece::HalfDay) ? (moment_.hour() + 11) % 12 + 1 : moment_.hour(),
                        std::min<std::size_t>(length, 2));
        break;
      case L's':
        text_ += number(static_cast<int>(moment_.second()), std::min<std::size_t>(length, 2));
        break;
      case L'/':
        for (std::size_t i = 0; i < length; ++i) text_ += text::dateSeparator(language_);
        break;
      case L'0':
        if (isFraction(section_, at_)) {
          const double unit = std::pow(10, std::min<std::size_t>(length, 3));
          const double part = moment_.second() - std::floor(moment_.second());
          text_ += digits(static_cast<int>(std::round(part * unit)), std::min<std::size_t>(length, 3));
          break;
        }
        [[fallthrough]];
      default:
        text_ += code;
    }
  }

  void addMonthOrMinute(std::size_t length) {
    if (neighbour(-1) == L'h' || neighbour(1) == L's') {
      text_ += number(moment_.minute(), std::min<std::size_t>(length, 2));
    } else if (length < 3) {
      text_ += number(moment_.month(), length);
    } else {
      constexpr const wchar_t* kPatterns[] = {L"LLL", L"LLLL", L"LLLLL"};
      text_ += name(kPatterns[std::min<std::size_t>(length, 5) - 3], language_);
    }
  }

  // The letter of the next code on that side.
  wchar_t neighbour(int step) const {
    for (std::size_t i = at_ + static_cast<std::size_t>(step); i < section_.pieces.size();
         i += static_cast<std::size_t>(step)) {
      const FormatPiece& piece = section_.pieces[i];
      const bool isLetter =
          piece.kind == FormatPiece::Elapsed ||
          (piece.kind == FormatPiece::Code && text::toUpper(piece.text[0]) != piece.text[0]);
      if (isLetter) return piece.text[0];
    }
    return 0;
  }

  bool hasEras() const { return language_.starts_with("ja"); }
  std::wstring ofEra(const wchar_t* pattern) const { return name(pattern, "ja_JP@calendar=japanese"); }
  std::wstring era(std::size_t length) const {
    return length == 1 ? ofEra(L"GGGGG") : ofEra(L"GGGG").substr(0, length == 2 ? 1 : std::wstring::npos);
  }
  // The first one has a word of its own where the format asks for it.
  std::wstring yearOfEra(std::size_t length) const {
    const std::wstring year = ofEra(length > 1 ? L"yy" : L"y");
    return year == L"1" && language_.find("gannen") != language_.npos ? L"元" : year;
  }

  // The name of a month or a weekday.
  std::wstring name(const wchar_t* pattern, const std::string& language) const {
    return text::dateIn(language, pattern, (std::floor(moment_.day()) - k1970) * kSecondsOfDay);
  }

  std::wstring year(const std::wstring& shown) const { return digitByDigit(shown, section_.numerals); }
  std::wstring number(int value, std::size_t places) const {
    const std::wstring usual = digits(value, places);
    return section_.numerals == Numerals::Usual ? usual : readOut(usual, section_.numerals);
  }

  const FormatSection& section_;
  const std::string language_;
  const Moment moment_;
  std::size_t at_ = 0;
  std::wstring text_;
};

}  // namespace

std::wstring dayText(double days, const FormatSection& section) { return DayWriter(days, section).write(); }

std::wstring isoDate(double days) {
  const Moment moment(days, 0);
  return text::format(L"%04d-%02d-%02dT%02d:%02d:%02d.000", moment.year(), moment.month(),
                      moment.dayOfMonth(), moment.hour(), moment.minute(), static_cast<int>(moment.second()));
}

std::optional<double> daysOfIso(std::string_view text) {
  int year = 0, month = 0, day = 0, hour = 0, minute = 0;
  double second = 0;
  const std::string whole(text);
  if (text.starts_with("PT")) {
    const int read = std::sscanf(whole.c_str(), "PT%dH%dM%lfS", &hour, &minute, &second);
    return read == 3 ? std::optional((hour * 3600.0 + minute * 60 + second) / kSecondsOfDay) : std::nullopt;
  }
  const std::size_t time =
      whole.find('T') == whole.npos ? whole.find(':') == whole.npos ? whole.size() : 0 : whole.find('T') + 1;
  if (time < whole.size() && std::sscanf(whole.c_str() + time, "%2d:%2d:%lf", &hour, &minute, &second) < 2)
    return std::nullopt;
  const double ofDay = (hour * 3600 + minute * 60 + second) / kSecondsOfDay;
  if (time == 0) return ofDay;
  if (std::sscanf(whole.c_str(), "%4d-%2d-%2d", &year, &month, &day) != 3) return std::nullopt;
  const std::chrono::year_month_day date{std::chrono::year(year),
                                         std::chrono::month(static_cast<unsigned>(month)),
                                         std::chrono::day(static_cast<unsigned>(day))};
  if (!date.ok()) return std::nullopt;
  const double days = static_cast<double>(std::chrono::sys_days(date).time_since_epoch().count()) + k1970;
  return (days < kFirstOfMarch1900 ? days - 1 : days) + ofDay;
}
