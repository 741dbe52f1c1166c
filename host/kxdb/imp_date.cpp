/*
 * Holds a date as separate parts and converts it to and from seconds since 1970 and a packed
 * number. Parts may be unset, months and days as 0 and parts of the time as -1; counting in
 * seconds takes these as 1 and 0. The current time comes from the machine's clock.
 */
#include "kxdb/imp_date.h"

#include <algorithm>
#include <chrono>

#include "platform/machine/clock.h"
#include "platform/machine/machine.h"

namespace {

using std::chrono::sys_days;

constexpr std::int64_t kDay = 24 * 60 * 60;

// The year 2020 with month 0 and day 0 counts as 1 January 2020.
sys_days dayOf(const KxDbImpDate& date) {
  return std::chrono::year(date.year()) / std::max(date.month(), 1) / std::max(date.day(), 1);
}

}  // namespace

KxDbImpDate::KxDbImpDate(InitialValue value) {
  const Clock& clock = Machine::current().clock;
  if (value != kZero) setTime(value == kUniversalTime ? clock.universalDate() : clock.date());
}

void KxDbImpDate::setDate(int year, int month, int day) {
  year_ = year;
  month_ = month;
  day_ = day;
}

void KxDbImpDate::setTime(int hour, int minute, int second) {
  hour_ = hour;
  minute_ = minute;
  second_ = second;
}

void KxDbImpDate::setTime(std::int64_t secondsSince1970) {
  constexpr std::int64_t kLongest = 400'000 * kDay;  // either way, about a thousand years
  // Keeps the years between about 875 and 3065, well within what the calendar types can hold.
  const std::int64_t seconds = std::clamp(secondsSince1970, -kLongest, kLongest);
  const std::chrono::sys_seconds time{std::chrono::seconds(seconds)};
  // Rounds down, also before 1970: -1 second gives 31 December 1969 at 23:59:59, where cutting off
  // would give the wrong day.
  const auto midnight = std::chrono::floor<std::chrono::days>(time);
  const std::chrono::year_month_day date(midnight);
  const std::chrono::hh_mm_ss ofDay(time - midnight);
  setDate(static_cast<int>(date.year()), static_cast<int>(static_cast<unsigned>(date.month())),
          static_cast<int>(static_cast<unsigned>(date.day())));
  setTime(static_cast<int>(ofDay.hours().count()), static_cast<int>(ofDay.minutes().count()),
          static_cast<int>(ofDay.seconds().count()));
}

void KxDbImpDate::universalToLocal() {
  const std::int64_t universal = secondsSince1970();
  // A date equal to a default one stays as it is. The offset is asked for at that moment, as it
  // may change within a year.
  if (*this != KxDbImpDate()) setTime(universal + Machine::current().clock.secondsEastAt(universal));
}

int KxDbImpDate::dayOfWeek() const {
  // Sunday is 0 and Saturday 6.
  return static_cast<int>(std::chrono::weekday(dayOf(*this)).c_encoding());
}

std::int64_t KxDbImpDate::secondsSince1970() const {
  return dayOf(*this).time_since_epoch().count() * kDay + std::max(hour_, 0) * 3600 +
         std::max(minute_, 0) * 60 + std::max(second_, 0);
}

// A byte for each part but the year. The parts of the time may be -1.
std::int64_t KxDbImpDate::packedValue() const {
  // The year ends up above bit 40, with the month next and the second lowest, so later dates give
  // larger numbers. Adding one lets -1 fit into a byte as 0, and hour 23 is kept as 24.
  std::int64_t packed = year_;
  for (const int part : {month_, day_, hour_ + 1, minute_ + 1, second_ + 1})
    packed = packed << 8 | (part & 0xFF);
  return packed;
}

KxDbImpDate KxDbImpDate::ofPackedValue(std::int64_t packed) {
  // Counts bytes from the lowest, so 0 is the second and 4 the month.
  const auto part = [&](int number) { return static_cast<int>(packed >> 8 * number & 0xFF); };
  KxDbImpDate date;
  date.setDate(static_cast<int>(packed >> 40), part(4), part(3));
  date.setTime(part(2) - 1, part(1) - 1, part(0) - 1);
  return date;
}
