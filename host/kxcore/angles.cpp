/*
 * Writes angles as text and reads them back, in degrees, minutes and seconds, grads, radians or
 * bearings. kxdbAngToS() and kxdbAngToF() do the work without regard to ANGBASE and ANGDIR;
 * readDirection(), readTurn() and shown() convert around them between the angle from the x axis
 * and what the user counts. Units of -1 stand for AUNITS and a precision of -1 for the drawing's.
 */
#include <algorithm>
#include <cmath>
#include <cwctype>
#include <optional>

#include "host/host.h"
#include "host/kxcore/angles.h"
#include "host/kxcore/rounding.h"
#include "host/kxcore/variables.h"
#include "kxbase/status.h"
#include "kxcore/units.h"

namespace {

// The values are those of AUNITS, which angleUnitsOr() passes on unchanged, so the order must
// stay.
enum AngleUnits { kDegrees, kMinutesAndSeconds, kGrads, kRadians, kSurveyor };
constexpr int kMostAnglePrecision = 8;

int angleUnitsOr(int units) { return units == -1 ? Host::current().variables.integer(L"AUNITS") : units; }
// Bearings and unknown units count in degrees.
double fullCircle(int units) { return units == kGrads ? 400 : units == kRadians ? 2 * M_PI : 360; }

// Rounded, and within the circle also then.
double inUnits(double angle, int units, double stepsInOne) {
  const double full = fullCircle(units);
  const double turns = angle / (2 * M_PI);
  // Taking off the whole turns also brings negative angles into the circle: -90 degrees is -0.25
  // turns, then 0.75, then 270.
  const double rounded = wholeSteps((turns - std::floor(turns)) * full, stepsInOne) / stepsInOne;
  // Rounding can reach the full circle, as 359.96 does with one decimal, and that is shown as 0.
  return rounded >= full ? 0 : rounded;
}

// Of degrees with minutes and seconds: from whole degrees over minutes to decimals of a second.
struct Fineness {
  // Precision 0 stops at degrees, 1 and 2 at minutes, 3 and 4 at seconds; 6 gives seconds with two
  // decimals.
  explicit Fineness(int precision)
      : hasMinutes(precision > 0), hasSeconds(precision > 2), decimals(std::max(precision - 4, 0)) {}

  // The number of smallest steps in one degree, 360000 at precision 6.
  double stepsInOne() const { return hasSeconds ? std::pow(10, decimals) * 3600 : hasMinutes ? 60 : 1; }

  bool hasMinutes;
  bool hasSeconds;
  int decimals;
};

double stepsInOne(int units, int precision) {
  const bool hasMinutes = units == kMinutesAndSeconds || units == kSurveyor;
  return hasMinutes ? Fineness(precision).stepsInOne() : std::pow(10, precision);
}

std::wstring minutesAndSeconds(double degrees, const Fineness& fineness) {
  // Counted in whole steps before it is split, so that rounding can't leave 60 seconds or minutes.
  // 45.5 degrees at precision 3 are 163800 steps: 45 times 3600, then 1800, which is 30 minutes
  // and 0 seconds.
  const double steps = std::round(degrees * fineness.stepsInOne());
  const double perMinute = fineness.hasSeconds ? fineness.stepsInOne() / 60 : 1;
  const double perDegree = fineness.hasMinutes ? 60 * perMinute : 1;
  std::wstring text = text::format(L"%.0fd", std::floor(steps / perDegree));
  const double rest = std::fmod(steps, perDegree);
  if (fineness.hasMinutes) text += text::format(L"%02.0f'", std::floor(rest / perMinute));
  // The width counts the point and the decimals, so that two digits stand in front: 5.25 seconds
  // become 05.25.
  if (fineness.hasSeconds)
    text += text::format(L"%0*.*f\"", fineness.decimals ? fineness.decimals + 3 : 2, fineness.decimals,
                         std::fmod(rest, perMinute) * 60 / perMinute);
  return text;
}

// From north or south towards east or west.
std::wstring bearing(double degrees, const Fineness& fineness) {
  constexpr const wchar_t* kAxes[] = {L"E", L"N", L"W", L"S"};
  // On an axis one letter will do. The exact test works because the caller has rounded the
  // degrees.
  if (std::fmod(degrees, 90) == 0) return kAxes[static_cast<int>(degrees / 90) % 4];
  // Counted from north in the upper half and from south in the lower: 135 degrees are 45 from
  // north, towards west.
  const double fromAxis = degrees < 180 ? std::abs(90 - degrees) : std::abs(270 - degrees);
  return text::format(L"%s %s %s", degrees < 180 ? L"N" : L"S", minutesAndSeconds(fromAxis, fineness),
                      degrees < 90 || degrees > 270 ? L"E" : L"W");
}

// The number in front of the mark, which is passed over; 0 when there is no such mark.
bool takePart(std::wstring_view& text, wchar_t mark, double& part) {
  // A missing mark counts as success and changes nothing, so minutes and seconds may be left out.
  // Only an unreadable number in front of a mark fails.
  const std::size_t end = text.find(mark);
  if (end == std::wstring_view::npos) return true;
  const std::wstring number(text.substr(0, end));
  text.remove_prefix(end + 1);
  return kxdbDisToF(number.c_str(), 2, &part) == RTNORM;
}

// Such as N 45d E, or one letter alone.
std::optional<double> readBearing(std::wstring_view text) {
  constexpr std::wstring_view kAxes = L"ENWS";
  // The place in the list is the number of quarter turns from east. The text must not be empty,
  // which kxdbAngToF() sees to.
  const std::size_t axis = kAxes.find(text::toUpper(text.front()));
  if (axis == kAxes.npos) return std::nullopt;
  const double from = static_cast<double>(axis) * M_PI / 2;
  if (text.size() == 1) return from;
  const wchar_t towards = text::toUpper(text.back());
  // The longer form starts at north or south and ends at east or west.
  if (axis % 2 == 0 || (towards != L'E' && towards != L'W')) return std::nullopt;
  double angle = 0;
  const std::wstring between(text::trim(text.substr(1, text.size() - 2)));
  // Starting with a digit, the middle part can't be read as a bearing again, nor carry a sign.
  if (between.empty() || !text::isDigit(between[0]) ||
      kxdbAngToF(between.c_str(), kDegrees, &angle) != RTNORM)
    return std::nullopt;
  // North to west and south to east run counter-clockwise. N 45d W is 90 + 45 = 135 degrees, N 45d
  // E is 90 - 45 = 45.
  const bool isLeftTurn = (axis == 1) == (towards == L'W');
  return isLeftTurn ? from + angle : from - angle;
}

// With AUPREC at 0 the digits grow until the angle rounds to the same as at the finest precision:
// 22.5 degrees get one decimal even if four are allowed.
int precisionOf(double angle, int units, int finest) {
  int precision = Host::current().variables.integer(L"AUPREC");
  if (precision > 0) return precision;
  finest = std::min(finest, kMostAnglePrecision);
  const auto rounded = [&](int digits) { return inUnits(angle, units, stepsInOne(units, digits)); };
  while (precision < finest && rounded(precision) != rounded(finest)) ++precision;
  return precision;
}

}  // namespace

int precisionFor(Turn turn, int finest) { return precisionOf(turn.angle, angleUnitsOr(-1), finest); }

int kxdbAngToS(double angle, int units, int precision, KxString& result) {
  const int mode = angleUnitsOr(units);
  // Other negative values become 0, and large ones are held at the most.
  const int digits = precision == -1 ? precisionOf(angle, mode, Host::current().variables.integer(L"LUPREC"))
                                     : std::clamp(precision, 0, kMostAnglePrecision);
  if (mode == kMinutesAndSeconds || mode == kSurveyor) {
    const Fineness fineness(digits);
    // Rounded before bearing() looks for an axis: 89.9999 at whole degrees becomes 90 and is
    // written N.
    const double degrees = inUnits(angle, mode, fineness.stepsInOne());
    result = mode == kSurveyor ? bearing(degrees, fineness) : minutesAndSeconds(degrees, fineness);
  } else {
    result.format(L"%.*f", digits, inUnits(angle, mode, std::pow(10, digits)));
    if (mode == kGrads) result += L"g";
    if (mode == kRadians) result += L"r";
  }
  return RTNORM;
}

static double angleBase() { return std::get<double>(*Host::current().variables.get(L"ANGBASE")); }
// Multiplying by it converts both ways, as it is its own inverse.
static double angleSign() { return Host::current().variables.integer(L"ANGDIR") ? -1 : 1; }

static bool isBearing(std::wstring_view typed) {
  typed = text::trim(typed);
  return !typed.empty() && std::iswalpha(static_cast<wint_t>(typed.front()));
}

// Nothing is returned for text that can't be read.
std::optional<Direction> readDirection(const std::wstring& typed) {
  double angle = 0;
  if (kxdbAngToF(typed.c_str(), -1, &angle) != RTNORM) return std::nullopt;
  // A bearing already is a direction from the x axis. With ANGBASE at 90 degrees and ANGDIR set, a
  // typed 30 becomes -30 + 90 = 60 degrees.
  return isBearing(typed) ? Direction{angle} : directionAfter({angleSign() * angle});
}

std::optional<Turn> readTurn(const std::wstring& typed) {
  double angle = 0;
  if (kxdbAngToF(typed.c_str(), -1, &angle) != RTNORM) return std::nullopt;
  return isBearing(typed) ? turnTo({angle}) : Turn{angleSign() * angle};
}

KxString shown(Direction direction, int units, int precision) {
  // A bearing names its axis, so it needs the true direction; other units show what the user
  // counts.
  const bool isNamed = angleUnitsOr(units) == kSurveyor;
  KxString text;
  kxdbAngToS(isNamed ? direction.angle : counted(direction), units, precision, text);
  return text;
}

KxString shown(Turn turn, int units, int precision) {
  KxString text;
  // A turn has no axis to name. Minutes and seconds have the same steps as a bearing, so the
  // precision keeps its meaning.
  kxdbAngToS(turn.angle, angleUnitsOr(units) == kSurveyor ? kMinutesAndSeconds : units, precision, text);
  return text;
}

Turn turnTo(Direction direction) {
  const double turn = direction.angle - angleBase();
  // One turn is added at most, which is enough while the direction and ANGBASE are less than a
  // turn apart.
  return {turn < 0 ? turn + 2 * M_PI : turn};
}
Direction directionAfter(Turn turn) { return {turn.angle + angleBase()}; }
// The reverse of what readDirection() does to a number: 60 degrees with the base at 90, clockwise,
// count as 30. It may be negative; inUnits() brings it into the circle when it is written.
double counted(Direction direction) { return angleSign() * (direction.angle - angleBase()); }

// The angle is taken for a direction, so unlike kxdbAngToS() this heeds ANGBASE and ANGDIR.
int kxdbAngToS2(double angle, int units, int precision, KxString& result) {
  result = shown(Direction{angle}, units, precision);
  return RTNORM;
}

// The result is in radians. On RTERROR the caller's angle is left as it was.
int kxdbAngToF(const wchar_t* typed, int units, double* angle) {
  if (!typed || !angle) return RTERROR;
  std::wstring_view text = text::trim(typed);
  if (text.empty()) return RTERROR;
  if (const std::optional<double> bearing = readBearing(text)) {
    *angle = *bearing;
    return RTNORM;
  }
  int mode = angleUnitsOr(units);
  // A mark behind the number overrules the units asked for: 100g is a quarter turn even in
  // degrees.
  if (text.ends_with(L'g') || text.ends_with(L'r')) {
    mode = text.back() == L'g' ? kGrads : kRadians;
    text.remove_suffix(1);
  }
  double degrees = 0, minutes = 0, seconds = 0;
  if (text.find(L'd') != std::wstring_view::npos) {
    // The marks must come in this order with nothing behind them. Minutes and seconds take the
    // sign of the degrees, so -10d30' is -10.5 and not -9.5.
    if (!takePart(text, L'd', degrees) || !takePart(text, L'\'', minutes) || !takePart(text, L'"', seconds) ||
        !text.empty())
      return RTERROR;
    *angle = (degrees + std::copysign(minutes / 60 + seconds / 3600, degrees)) * M_PI / 180;
    return RTNORM;
  }
  // Without marks the number is in the units of the mode, despite the variable's name: 100 of 400
  // grads make a quarter turn.
  if (kxdbDisToF(std::wstring(text).c_str(), 2, &degrees) != RTNORM) return RTERROR;
  *angle = degrees / fullCircle(mode) * 2 * M_PI;
  return RTNORM;
}
