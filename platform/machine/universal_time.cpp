/*
 * Turns the machine's clock into calendar parts and calendar parts into seconds since 1970, with
 * universal time throughout.
 */
#include "win/universal_time.h"

#include <ctime>

#include "platform/machine/machine.h"

namespace {

std::tm parts(std::int64_t date) {
  const std::time_t seconds = date;
  std::tm result{};
  gmtime_r(&seconds, &result);
  return result;
}

}  // namespace

std::int64_t _time64(std::int64_t* time) {
  const std::int64_t now = Machine::current().clock.universalDate();
  if (time) *time = now;
  return now;
}

void GetSystemTime(SYSTEMTIME* time) {
  const std::tm now = parts(_time64(nullptr));
  const auto word = [](std::int64_t value) { return static_cast<WORD>(value); };
  *time = {word(now.tm_year + 1900), word(now.tm_mon + 1), word(now.tm_wday), word(now.tm_mday),
           word(now.tm_hour),        word(now.tm_min),     word(now.tm_sec),  0};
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
  // timegm carries over what doesn't fit: 31 April becomes 1 May, and second 60 raises the minute.
  // A changed part thus shows a date that doesn't exist, which gives -1, as does a time before
  // 1970.
  const bool exists = given.tm_mon == asked.tm_mon && given.tm_mday == asked.tm_mday &&
                      given.tm_hour == asked.tm_hour && given.tm_min == asked.tm_min;
  return exists && seconds >= 0 ? seconds : -1;
}
