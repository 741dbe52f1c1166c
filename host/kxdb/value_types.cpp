/*
 * Tells which data type a KxValue holds and converts it in place to another, reading text as a
 * number, point or date where that is needed. convertTo picks a reader by the wanted type; a
 * reader answers an empty optional when the text doesn't fit, and convertTo then returns false
 * with the value as it was. Points, dates and times are cut at their separators by readNumbers,
 * which hands each piece to readNumber. Dates that could be read in two ways are settled by the
 * date pattern of the user's language.
 */
#include <chrono>
#include <cmath>
#include <optional>

#include "kxbase/status.h"
#include "kxcore/units.h"
#include "kxdb/value.h"
#include "platform/strings/regional_dates.h"

namespace {

constexpr double kLargestInteger = 2147483647;

// Visitor for the variant in data_. Both integer widths count as kInteger, so convertTo(kInteger)
// leaves a 64-bit value as it is instead of narrowing it.
struct DataTypeOf {
  int operator()(int) const { return KxValue::kInteger; }
  int operator()(std::int64_t) const { return KxValue::kInteger; }
  int operator()(double) const { return KxValue::kReal; }
  int operator()(const KxGePoint3d&) const { return KxValue::kPoint; }
  int operator()(const KxString&) const { return KxValue::kText; }
  int operator()(const KxDbSoftPointerId&) const { return KxValue::kObjectId; }
  int operator()(const KxArray<std::uint8_t>&) const { return KxValue::kBytes; }
  int operator()(const KxDbImpDate&) const { return KxValue::kDate; }
  int operator()(std::monostate) const { return KxValue::kUnknown; }
};

// Tries an angle first if the unit asks for one, and goes on to read a distance if that fails. The
// dollar sign is dropped and a percentage divided: -$12 gives -12, 15% gives 0.15.
std::optional<double> readNumber(std::wstring_view typed, int unitType) {
  constexpr int kFeetAndInches = 4;  // and plain numbers
  std::wstring text(text::trim(typed));
  double value = 0;
  if (unitType & KxValue::kAngle && kxdbAngToF(text.c_str(), -1, &value) == RTNORM) return value;
  if (text.starts_with(L'$') || text.starts_with(L"-$")) text.erase(text.find(L'$'), 1);
  const bool isPercentage = text.ends_with(L'%');
  if (isPercentage) text.pop_back();
  if (kxdbDisToF(text.c_str(), kFeetAndInches, &value) != RTNORM) return std::nullopt;
  return isPercentage ? value / 100 : value;
}

// Numbers with something else between them, as many as there are.
std::vector<double> readNumbers(std::wstring_view typed, std::wstring_view separators) {
  std::vector<double> numbers;
  while (!typed.empty()) {
    const std::size_t end = std::min(typed.find_first_of(separators), typed.size());
    const auto number = readNumber(typed.substr(0, end), KxValue::kNoUnit);
    // One unreadable piece voids the whole list, so callers need only look at its size.
    if (!number) return {};
    numbers.push_back(*number);
    // Steps over the separator as well; the last piece may have none after it, so the step is
    // capped at what is left.
    typed.remove_prefix(std::min(end + 1, typed.size()));
  }
  return numbers;
}

std::optional<KxGePoint3d> readPoint(std::wstring_view typed) {
  const std::vector<double> parts = readNumbers(typed, L",;");
  if (parts.size() < 2 || parts.size() > 3) return std::nullopt;
  return KxGePoint3d{parts[0], parts[1], parts.size() > 2 ? parts[2] : 0};
}

// Hours, minutes and seconds, such as 23:59 or 11:59:59 PM; nothing for anything else.
std::vector<double> readTime(std::wstring_view typed) {
  constexpr std::size_t kHalfDay = 2;
  const std::wstring_view end = typed.substr(typed.size() - std::min(typed.size(), kHalfDay));
  const bool isMorning = text::equalNoCase(end, L"AM"), isAfternoon = text::equalNoCase(end, L"PM");
  if (isMorning || isAfternoon) typed = text::trim(typed.substr(0, typed.size() - kHalfDay));
  std::vector<double> time = readNumbers(typed, L":");
  if (time.empty() || time.size() > 3) return {};
  time.resize(3);
  if (!isMorning && !isAfternoon) return time;
  if (time[0] < 1 || time[0] > 12) return {};
  // Twelve wraps to 0 before the half day is added: 12:30 AM becomes hour 0, 12:30 PM hour 12 and
  // 11 PM hour 23.
  time[0] = std::fmod(time[0], 12) + (isAfternoon ? 12 : 0);
  return time;
}

// As the session's user writes dates: what could be read in two ways is meant so.
const std::wstring& ownPattern() { return text::datePattern(text::DateForm::Short, text::ownLanguage()); }

// A first number above 31 can't be a day or month, so 2024-12-31 starts with the year; a last one
// above 31 rules that out. Only when both are at most 31, as in 03/04/05, does the user's pattern
// decide.
bool startsWithYear(double first, double last) {
  constexpr double kMostDays = 31;
  return first > kMostDays || (last <= kMostDays && ownPattern().starts_with(L'y'));
}

bool startsWithDay(double first, double second) {
  constexpr double kMonths = 12;
  // A number above 12 can't be the month: 31.12.2024 is day first, 12/31/2024 isn't. With
  // 03/04/2024 the order of d and M in the pattern decides.
  if (first > kMonths || second > kMonths) return first > kMonths;
  return ownPattern().find(L'd') < ownPattern().find(L'M');
}

// Such as 2024-12-31, 12/31/2024, 31.12.2024 or any with a time.
std::optional<KxDbImpDate> readDate(std::wstring_view typed) {
  typed = text::trim(typed);
  const std::size_t blank = std::min(typed.find(L' '), typed.size());
  const std::wstring_view day = typed.substr(0, blank);
  const std::vector<double> date = readNumbers(day, L"-/.");
  std::vector<double> time = readTime(text::trim(typed.substr(blank)));
  // No time at all is fine, but text after the blank that can't be read as a time refuses the date
  // too.
  if (date.size() != 3 || (time.empty() && blank < typed.size())) return std::nullopt;
  time.resize(3);
  const bool isYearFirst = startsWithYear(date[0], date[2]);
  const bool isDayFirst = !isYearFirst && startsWithDay(date[0], date[1]);
  const double written = date[isYearFirst ? 0 : 2];
  // Short years are completed: 24 becomes 2024 and 75 becomes 1975, while 100 and above stay as
  // written.
  const double year = written + (written < 50 ? 2000 : written < 100 ? 1900 : 0);
  const double month = date[isYearFirst || isDayFirst ? 1 : 0];
  const double dayOfMonth = date[isYearFirst ? 2 : isDayFirst ? 0 : 1];
  const auto isWithin = [](double value, double least, double most) {
    return value >= least && value <= most;
  };
  // Checked while still doubles, so that the casts below get only numbers that fit their types.
  if (!isWithin(year, 1, 9999) || !isWithin(month, 1, 12) || !isWithin(dayOfMonth, 1, 31) ||
      !isWithin(time[0], 0, 23) || !isWithin(time[1], 0, 59) || !isWithin(time[2], 0, 59))
    return std::nullopt;
  const std::chrono::year_month_day inCalendar(std::chrono::year(static_cast<int>(year)),
                                               std::chrono::month(static_cast<unsigned>(month)),
                                               std::chrono::day(static_cast<unsigned>(dayOfMonth)));
  if (!inCalendar.ok()) return std::nullopt;  // such as February 30
  constexpr int kUnknown = -1;
  // The zeros from resize let a date without a time pass the range check; only afterwards are they
  // replaced by -1.
  if (blank == typed.size()) std::fill(time.begin(), time.end(), kUnknown);
  KxDbImpDate read;
  read.setDate(static_cast<int>(year), static_cast<int>(month), static_cast<int>(dayOfMonth));
  read.setTime(static_cast<int>(time[0]), static_cast<int>(time[1]), static_cast<int>(time[2]));
  return read;
}

std::optional<double> numberOf(const KxValue& value, int unitType) {
  if (const auto* text = value.get<KxString>()) return readNumber(text->view(), unitType);
  if (const auto* real = value.get<double>()) return *real;
  if (const auto* integer = value.get<int>()) return *integer;
  if (const auto* integer = value.get<std::int64_t>()) return static_cast<double>(*integer);
  return std::nullopt;
}

}  // namespace

int KxValue::dataType() const { return std::visit(DataTypeOf(), data_); }

bool KxValue::convertTo(int dataType, int unitType) {
  // The reader has finished before data_ is overwritten. That order matters, since text points
  // into data_ and is no longer valid afterwards.
  const auto take = [&](const auto& read) {
    if (read) data_ = *read;
    return read.has_value();
  };
  bool isWhole = true;
  if (dataType != this->dataType() && !isEmpty()) {
    const auto* text = get<KxString>();
    switch (dataType) {
      case kInteger: {
        const std::optional<double> number = numberOf(*this, unitType);
        if (!number || std::abs(*number) > kLargestInteger) return false;
        // A fraction is rounded and stored, yet the call returns false: 2.6 leaves 3 behind. So
        // false doesn't always mean that the value is unchanged.
        data_ = static_cast<int>(std::lround(*number));
        isWhole = *number == std::round(*number);
        break;
      }
      case kReal:
        if (!take(numberOf(*this, unitType))) return false;
        break;
      case kPoint:
        if (!text || !take(readPoint(text->view()))) return false;
        break;
      case kDate:
        if (!text || !take(readDate(text->view()))) return false;
        break;
      case kText:
        // Runs before unitType_ is replaced below, so the object still has its old unit here.
        data_ = format();
        break;
    }
  }
  unitType_ = unitType;
  return isWhole;
}
