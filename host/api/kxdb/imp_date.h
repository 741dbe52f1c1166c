#pragma once

#include <compare>
#include <cstdint>

// A date with its time of day, to the second. A part that isn't known is 0, or -1 for the time.
class KxDbImpDate {
 public:
  enum InitialValue { kZero = 0, kUniversalTime = 1, kLocalTime = 2 };

  explicit KxDbImpDate(InitialValue value = kZero);
  static KxDbImpDate ofPackedValue(std::int64_t packed);

  void setDate(int year, int month, int day);
  void setTime(int hour, int minute, int second);
  void setTime(std::int64_t secondsSince1970);  // also sets the date
  void universalToLocal();

  int year() const { return year_; }
  int month() const { return month_; }  // from 1
  int day() const { return day_; }
  int hour() const { return hour_; }
  int minute() const { return minute_; }
  int second() const { return second_; }
  int dayOfWeek() const;  // from 0 for Sunday

  // The later a date, the larger this number.
  std::int64_t packedValue() const;

  friend auto operator<=>(const KxDbImpDate&, const KxDbImpDate&) = default;

 private:
  std::int64_t secondsSince1970() const;

  int year_ = 0;
  int month_ = 0;
  int day_ = 0;
  int hour_ = 0;
  int minute_ = 0;
  int second_ = 0;
};
