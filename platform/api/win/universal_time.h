#pragma once

#include "win/time.h"

// The same everywhere, whatever the time zone.
void GetSystemTime(SYSTEMTIME* time);
// In seconds since 1970.
std::int64_t _time64(std::int64_t* time);
// Of a local date; below 0 when the calendar has no such one.
std::int64_t secondsOfLocalTime(const SYSTEMTIME& time);
