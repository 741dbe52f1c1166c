/*
 * Puts random lengths, areas, angles and positions into one entity per test, asks for them through
 * fields with random formats, and compares the text and the number with a plain calculation. Each
 * round builds the format first and only then reads units, precision and plain, from which the
 * expected text is worked out. After that it changes the entity, writes the field code, evaluates
 * the drawing's fields and compares. Messages carry the field code, so that a failed round can be
 * repeated by hand.
 */
#include "kxdb/arc.h"
#include "kxdb/point.h"
#include "kxdb/polyline.h"
#include "tests/host/kxdb/fields/field_formats.h"

namespace {

TEST_F(FieldFormats, OfLengthsAndAreasAreWhatAPlainCalculationSays) {
  const KxDbObjectId outline = add<KxDbPolyline>();
  for (int round = 0; round < 400 && !HasFatalFailure(); ++round) {
    std::wstring format = chooseUnits(L"%lu", L"LUNITS", L"LUPREC", kScientific, kCurrentLength);
    format += choosePlain(true);
    // A factor of 1 adds no clause, so formats without one are tested too. Seventeen digits make
    // any other factor read back as the same double.
    const double factor = below(3) ? 1 : 0.25 + number(3);
    if (factor != 1) format += text::format(L"%%ct8[%.17g]", factor);
    const bool isPadded = below(4) == 0;
    if (isPadded) format += L"%ps[about \\[,%\\]]";

    const bool isArea = below(3) == 0;
    const double side = number(below(2) ? 5 : isArea ? 300 : 3000);  // whose area has 15 digits at the most
    // Only an elevation can be negative, so an area gets no sign.
    const double value = isArea ? side * side : below(2) ? -side : side;
    {
      const KxDbObjectPointer<KxDbPolyline> open(outline, KxDb::kForWrite);
      // One closed square serves both cases: its area is side * side, and its elevation carries
      // the length when no area is asked for.
      open->setVertices({{{0, 0}, 0}, {{side, 0}, 0}, {{side, side}, 0}, {{0, side}, 0}});
      open->setClosed(true);
      open->setElevation(isArea ? 0 : value);
    }
    // Areas in these two units are expected in square feet, as decimals: 288 square inches with a
    // factor of 1 come to 288 / 144 = 2. The ending SQ. FT. is expected only where the format has
    // no padding of its own.
    const bool isInFeet = isArea && (units == kEngineering || units == kArchitectural);
    const double number = value * factor / (isInFeet ? 144 : 1);
    const std::wstring text = plain.length(number, isInFeet ? kDecimal : units, precision);
    const std::wstring code = property(outline, isArea ? L"Area" : L"Elevation", format);
    showEverywhere(code);
    vrdbEvaluateFields(drawing.database.get(), 32, true);
    expectEverywhere({isPadded   ? L"about [" + text + L"%]"
                      : isInFeet ? text + L" SQ. FT."
                                 : text,
                      number},
                     code + text::format(L" of %.17g, LUNITS %d, LUPREC %d", value, units, precision));
  }
}

TEST_F(FieldFormats, OfAnglesAreWhatAPlainCalculationSays) {
  const KxDbObjectId arc = add<KxDbArc>();
  for (int round = 0; round < 400 && !HasFatalFailure(); ++round) {
    std::wstring format = chooseUnits(L"%au", L"AUNITS", L"AUPREC", kDegrees, kCurrentAngle);
    format += choosePlain(false);
    // The cap keeps the end angle from falling on the start angle again after a full turn.
    const double degrees = std::min(1e-3 + number(below(3) ? 360 : 1), 359.999);
    {
      const KxDbObjectPointer<KxDbArc> open(arc, KxDb::kForWrite);
      open->setStartAngle(0);
      open->setEndAngle(degrees * M_PI / 180);
    }
    // Without decimals and without a %pr in the format, the decimals expected depend on the angle,
    // so precision is replaced before the text is worked out.
    if (precision == 0 && format.find(L"%pr") == format.npos) precision = fewestDecimals(degrees);
    const bool isTurn = below(2);
    const std::wstring code = property(arc, isTurn ? L"TotalAngle" : L"EndAngle", format);
    showEverywhere(code);
    vrdbEvaluateFields(drawing.database.get(), 32, true);
    // A full turn in the unit of the field: 90 degrees are 90 / 360 * 400 = 100 grads.
    const double full = units == kGrads ? 400 : units == kRadians ? 2 * M_PI : 360;
    expectEverywhere({plain.angle(degrees, units, precision, isTurn), degrees / 360 * full},
                     code + text::format(L" of %.17g, units %d, precision %d", degrees, units, precision));
  }
}

TEST_F(FieldFormats, OfPointsAreWhatAPlainCalculationSays) {
  const KxDbObjectId point = add<KxDbPoint>();
  for (int round = 0; round < 200 && !HasFatalFailure(); ++round) {
    std::wstring format = chooseUnits(L"%lu", L"LUNITS", L"LUPREC", kScientific, kCurrentLength);
    format += choosePlain(true);
    const int parts = 1 + below(7);
    const wchar_t between = L",;/"[below(3)];
    // The bits of parts choose the coordinates, 1 for x, 2 for y and 4 for z, and the separator is
    // written as its character code. So 5 with a semicolon gives %pt5%ls59 and a text made of x;z.
    format += text::format(L"%%pt%d%%ls%d", parts, int{between});
    const double place[] = {number(5000), -number(5000), number(10) - 5};
    KxDbObjectPointer<KxDbPoint>(point, KxDb::kForWrite)->setPosition({place[0], place[1], place[2]});
    std::wstring text;
    for (int i = 0; i < 3; ++i)
      if (parts >> i & 1)
        text += (text.empty() ? L"" : std::wstring(1, between)) + plain.length(place[i], units, precision);
    const std::wstring code = property(point, L"Coordinates", format);
    showEverywhere(code);
    vrdbEvaluateFields(drawing.database.get(), 32, true);
    expectEverywhere({text, NAN}, code);
  }
}

}  // namespace
