#include <algorithm>
#include <cmath>

#include "host/host.h"
#include "kxbase/status.h"
#include "kxcore/units.h"

namespace {

enum Units { kDegrees, kMinutesAndSeconds, kGrads, kRadians };
constexpr int kMostPrecision = 8;

int unitsOr(int units) { return units == -1 ? Host::current().variables.integer(L"AUNITS") : units; }
int precisionOr(int precision) {
  const int wanted = precision == -1 ? Host::current().variables.integer(L"AUPREC") : precision;
  return std::clamp(wanted, 0, kMostPrecision);
}

double fullCircle(int units) { return units == kGrads ? 400 : units == kRadians ? 2 * M_PI : 360; }

// Rounded, and within the circle also then.
double inUnits(double angle, int units, double step) {
  const double full = fullCircle(units);
  const double turns = angle / (2 * M_PI);
  const double rounded = std::round((turns - std::floor(turns)) * full / step) * step;
  return rounded >= full ? 0 : rounded;
}

// The number in front of the mark, which is passed over; 0 when there is no such mark.
bool takePart(std::wstring_view& text, wchar_t mark, double& part) {
  const std::size_t end = text.find(mark);
  if (end == std::wstring_view::npos) return true;
  const std::wstring number(text.substr(0, end));
  text.remove_prefix(end + 1);
  return kxdbDisToF(number.c_str(), 2, &part) == RTNORM;
}

}  // namespace

int kxdbAngToS(double angle, int units, int precision, KxString& result) {
  const int mode = unitsOr(units);
  const int digits = precisionOr(precision);
  if (mode == kMinutesAndSeconds) {
    const auto seconds = static_cast<int>(std::lround(inUnits(angle, mode, 1 / 3600.0) * 3600));
    result.format(L"%dd%d'%d\"", seconds / 3600, seconds / 60 % 60, seconds % 60);
  } else {
    result.format(L"%.*f", digits, inUnits(angle, mode, std::pow(10, -digits)));
    if (mode == kGrads) result += L"g";
    if (mode == kRadians) result += L"r";
  }
  return RTNORM;
}

int kxdbAngToS2(double angle, int units, int precision, KxString& result) {
  const double zero = std::get<double>(*Host::current().variables.get(L"ANGBASE"));
  return kxdbAngToS(angle - zero, units, precision, result);
}

int kxdbAngToF(const wchar_t* typed, int units, double* angle) {
  if (!typed || !angle) return RTERROR;
  std::wstring_view text = text::trim(typed);
  int mode = unitsOr(units);
  if (text.ends_with(L'g') || text.ends_with(L'r')) {
    mode = text.back() == L'g' ? kGrads : kRadians;
    text.remove_suffix(1);
  }
  double degrees = 0, minutes = 0, seconds = 0;
  if (text.find(L'd') != std::wstring_view::npos) {
    if (!takePart(text, L'd', degrees) || !takePart(text, L'\'', minutes) || !takePart(text, L'"', seconds) ||
        !text.empty())
      return RTERROR;
    *angle = (degrees + std::copysign(minutes / 60 + seconds / 3600, degrees)) * M_PI / 180;
    return RTNORM;
  }
  if (kxdbDisToF(std::wstring(text).c_str(), 2, &degrees) != RTNORM) return RTERROR;
  *angle = degrees / fullCircle(mode) * 2 * M_PI;
  return RTNORM;
}
