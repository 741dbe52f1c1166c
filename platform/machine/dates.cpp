/*
 * Turns the seconds of the machine's clock into calendar parts and back, with the C library's UTC
 * functions both ways, since the clock has already added its own zone to local dates and the
 * host's zone must not come in.
 */
#include <ctime>

#include "platform/machine/clock.h"
#include "platform/machine/machine.h"
#include "win/universal_time.h"

namespace {

SYSTEMTIME partsOf(std::int64_t date, std::int64_t milliseconds) {
  const std::time_t seconds = date;
  std::tm parts{};
  gmtime_r(&seconds, &parts);
  const auto word = [](std::int64_t value) { return static_cast<WORD>(value); };
  // The C library counts years from 1900 and months from 0, SYSTEMTIME from year 0 and month 1.
  return {word(parts.tm_year + 1900), word(parts.tm_mon + 1), word(parts.tm_wday), word(parts.tm_mday),
          word(parts.tm_hour),        word(parts.tm_min),     word(parts.tm_sec),  word(milliseconds)};
}

}  // namespace

std::int64_t _time64(std::int64_t* time) {
  const std::int64_t now = Machine::current().clock.universalDate();
  if (time) *time = now;
  return now;
}

void GetSystemTime(SYSTEMTIME* time) { *time = partsOf(_time64(nullptr), 0); }

void GetLocalTime(SYSTEMTIME* time) {
  const Clock& clock = Machine::current().clock;
  *time = partsOf(clock.date(), clock.now() % 1000);
}

std::int64_t secondsOfLocalTime(const SYSTEMTIME& time) {
  std::tm given{};
  given.tm_year = time.wYear - 1900;
  given.tm_mon = time.wMonth - 1;
  given.tm_mday = time.wDay;
  given.tm_hour = time.wHour;
  given.tm_min = time.wMinute;
  given.tm_sec = time.wSecond;
  const std::tm asked = given;
  const std::int64_t seconds = timegm(&given);
  // timegm carries what is too large into the next part: 31 April comes back as 1 May. A changed
  // part therefore shows that the date doesn't exist, and the answer is -1, as it is for moments
  // before 1970.
  const bool exists = given.tm_mon == asked.tm_mon && given.tm_mday == asked.tm_mday &&
                      given.tm_hour == asked.tm_hour && given.tm_min == asked.tm_min;
  return exists && seconds >= 0 ? seconds : -1;
}
