#include <optional>

#include "access/host_access.h"
#include "kxcore/profile_values.h"
#include "online/push_information.h"
#include "win/universal_time.h"

namespace {

constexpr const wchar_t* kSection = L"General";
constexpr const wchar_t* kNotSoon = L"InfoLastRecent";

struct TimePart {
  const wchar_t* last;  // of the advertisement that the user closed last
  const wchar_t* shown;
  WORD SYSTEMTIME::*part;
} constexpr kParts[] = {{L"InfoLastYear", L"InfoTempYear", &SYSTEMTIME::wYear},
                        {L"InfoLastMonth", L"InfoTempMonth", &SYSTEMTIME::wMonth},
                        {L"InfoLastDay", L"InfoTempDay", &SYSTEMTIME::wDay},
                        {L"InfoLastHour", L"InfoTempHour", &SYSTEMTIME::wHour}};

int readNumber(const wchar_t* key) {
  int value = 0;
  if (const CVrProfileValues* values = hostProfileValues()) values->readInt(kSection, key, value);
  return value;
}

void writeNumber(const wchar_t* key, int value) {
  if (CVrProfileValues* values = hostProfileValues()) values->writeInt(kSection, key, value);
}

// None when a part is missing.
std::optional<SYSTEMTIME> lastTime() {
  SYSTEMTIME time{};
  const CVrProfileValues* values = hostProfileValues();
  for (const TimePart& part : kParts) {
    int value = 0;
    if (!values || !values->readInt(kSection, part.last, value)) return std::nullopt;
    time.*part.part = value < 0 || value > 0xFFFF ? WORD{0xFFFF} : static_cast<WORD>(value);
  }
  return time;
}

bool isDue(const SYSTEMTIME& now) {
  constexpr std::int64_t kDay = 86400;
  const auto last = lastTime();
  if (!last) return true;
  const std::int64_t then = secondsOfLocalTime(*last);
  if (then < 0) return true;  // no calendar has that day
  const std::int64_t days = (secondsOfLocalTime(now) - then) / kDay;
  const int notSoon = readNumber(kNotSoon);
  return (notSoon == 1 && days > 30) || (notSoon == 0 && days > 14);
}

}  // namespace

bool pushInformationGate() {
  SYSTEMTIME now;
  GetLocalTime(&now);
  if (!isDue(now)) return false;
  for (const TimePart& part : kParts) writeNumber(part.shown, now.*part.part);
  return true;
}

void keepPushInformationTime() {
  for (const TimePart& part : kParts) writeNumber(part.last, readNumber(part.shown));
}

void setPushInformationWanted(bool soon) { writeNumber(kNotSoon, soon ? 0 : 1); }
