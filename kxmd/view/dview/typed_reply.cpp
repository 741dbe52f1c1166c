/*
 * Sorts an answer into picked point, typed point, value or unreadable text, and reads angles with
 * the drawing's base and direction set aside for the moment.
 */
#include "view/dview/typed_reply.h"

#include <algorithm>
#include <numbers>

#include "access/variables.h"
#include "dialogs/length_field.h"
#include "kxbase/status.h"
#include "kxcore/paths.h"
#include "kxcore/units.h"

namespace {

// Angles count from east and against the clock while this lives.
class PlainAngles {
 public:
  PlainAngles() {
    // An ANGBASE that can't be read is left alone, here and at the end.
    if (base_) setRealVariable(L"ANGBASE", 0);
  }
  ~PlainAngles() {
    if (base_) setRealVariable(L"ANGBASE", *base_);
  }
  PlainAngles(const PlainAngles&) = delete;
  PlainAngles& operator=(const PlainAngles&) = delete;

 private:
  const std::optional<double> base_ = realVariable(L"ANGBASE");
  const TemporaryVariable direction_{L"ANGDIR", 0};
};

}  // namespace

double inDegrees(double angle) { return angle * 180 / std::numbers::pi; }

bool parseAngleText(const wchar_t* text, double& angle) {
  const PlainAngles plain;
  const bool isNegative = *text == L'-';
  // The sign is kept out of the conversion and put back after it: -45 is read as 45 and then
  // negated.
  if (kxdbAngToF(text + isNegative, -1, &angle) != RTNORM) return false;
  if (isNegative) angle = -angle;
  return true;
}

bool isPickedPoint(const KxString& text) { return text == L"\r" || text == L"\n"; }

TypedReply readReply(const KxString& text, bool (*parse)(const wchar_t* text, double& value)) {
  if (isPickedPoint(text)) return {TypedReply::PickedPoint, 0};
  const KxArray<KxString> parts = kxutSplitString(text, L',');
  double value = 0;
  const auto isLength = [&](const KxString& part) { return readLength(part, value); };
  // Each part must read as a length, so 10,20 is a point, while 10,x goes on to parse as a whole.
  if (parts.length() > 1 && std::all_of(parts.begin(), parts.end(), isLength))
    return {TypedReply::TypedPoint, 0};
  return parse(text, value) ? TypedReply{TypedReply::Value, value} : TypedReply{TypedReply::Unreadable, 0};
}
