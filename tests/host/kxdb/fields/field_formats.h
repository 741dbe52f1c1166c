/*
 * Makes random number formats for fields and works out separately how a number should read in
 * them. A test picks units, precision and separators with the choose methods, gets the expected
 * text from PlainNumbers, and hands both to check. That puts the field into four kinds of text and
 * a table cell, evaluates the drawing, and compares each of them. A formula in the next cell
 * doubles the value, which shows whether the number behind the text survives.
 */
#pragma once

#include <cmath>
#include <numeric>

#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/cell_writing.h"
#include "kxdb/attribute.h"
#include "kxdb/field.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
#include "tests/support/host_test.h"
#include "tests/support/plain_rounding.h"
#include "tests/support/random_numbers.h"

// These count from 1 and the angle units below from 0, which chooseUnits gets as its first unit.
// The last of each means the drawing's own unit.
enum LengthUnits { kScientific = 1, kDecimal, kEngineering, kArchitectural, kFractional, kCurrentLength };
enum AngleUnits { kDegrees, kMinutesAndSeconds, kGrads, kRadians, kSurveyor, kCurrentAngle };
// Bits that add up; a set bit leaves out that kind of zero.
enum Zeros { kFeet = 1, kInches = 2, kLeading = 4, kTrailing = 8 };

struct Shown {
  std::wstring text;
  double number;  // for formulas; none of a point
};

// Writes out numbers by counting whole steps.
struct PlainNumbers {
  // Leaves out zeros, and puts the separators in.
  std::wstring decimals(std::wstring number) const {
    // Takes a number with a dot, and whatever follows the digits, such as an exponent, stays as it
    // is. With leading and trailing zeros left out, 0.500E+01 becomes .5E+01.
    const std::size_t dot = std::min(number.find(L'.'), number.size());
    const std::size_t end = std::min(number.find_first_not_of(L"0123456789", dot + 1), number.size());
    std::wstring whole = number.substr(0, dot), behind = number.substr(end);
    std::wstring part = dot < number.size() ? number.substr(dot + 1, end - dot - 1) : L"";
    if (zeros & kTrailing)
      while (part.ends_with(L'0')) part.pop_back();
    // Only when decimals remain, so that zero itself still reads 0.
    if (zeros & kLeading && whole == L"0" && !part.empty()) whole.clear();
    return whole + (part.empty() ? L"" : point + part) + behind;
  }

  std::wstring grouped(std::wstring whole) const {
    // Goes from the right, so places further left don't shift: 1234567 gets a mark at 4, then at
    // 1, and reads 1,234,567. A null character means no grouping.
    for (int at = static_cast<int>(whole.size()) - 3; thousands && at > 0; at -= 3)
      whole.insert(static_cast<std::size_t>(at), 1, thousands);
    return whole;
  }

  static std::wstring fraction(long long steps, long long perWhole) {
    // Ten steps of an eighth leave a part of 2 with common divisor 2, which gives 1 1/4.
    const long long part = steps % perWhole, common = std::gcd(part, perWhole);
    const std::wstring whole = std::to_wstring(steps / perWhole);
    if (part == 0) return whole;
    const std::wstring rest = text::format(L"%d/%d", part / common, perWhole / common);
    return steps < perWhole ? rest : whole + L" " + rest;
  }

  std::wstring length(double value, int units, int precision) const {
    // The sign is put back at the end, when it is known whether anything but zeros is left.
    const double size = asItReads(std::abs(value));
    // For fractions the precision is a power of two: 3 means eighths.
    const long long steps = 1LL << precision, decimalSteps = std::llround(std::pow(10, precision));
    std::wstring text;
    if (units == kScientific) {
      text = decimals(text::format(L"%.*E", precision, size));
    } else if (units == kDecimal) {
      const std::wstring plain = text::format(L"%.*f", precision, size);
      const std::size_t dot = std::min(plain.find(L'.'), plain.size());
      text = decimals(plain);
      // More than three digits can't be a lone zero that was left out, so the dot is at the same
      // place in both strings.
      if (dot > 3) text = grouped(plain.substr(0, dot)) + text.substr(dot);
    } else if (units == kFractional) {
      const std::wstring plain = fraction(std::llround(size * static_cast<double>(steps)), steps);
      const std::size_t end = std::min(plain.find_first_of(L" /"), plain.size());
      text = grouped(plain.substr(0, end)) + plain.substr(end);
    } else {
      const long long perInch = units == kEngineering ? decimalSteps : steps;
      // Feet and inches are split only after rounding, so inches never read 12. In halves, 11.99
      // inches are 24 steps, which is one foot and nothing over.
      const long long all = std::llround(size * static_cast<double>(perInch));
      const long long feet = all / (12 * perInch), rest = all % (12 * perInch);
      if (feet > 0 || !(zeros & kFeet)) text = grouped(std::to_wstring(feet)) + L"'";
      // Inches are written after all when no feet were, so something is always shown.
      if (text.empty() || rest > 0 || !(zeros & kInches)) {
        const std::wstring inches =
            units == kEngineering
                ? decimals(text::format(L"%.*f", precision,
                                        static_cast<double>(rest) / static_cast<double>(perInch)))
                : fraction(rest, perInch);
        text += (text.empty() ? L"" : L"-") + inches + L"\"";
      }
    }
    // Digits after an E belong to the exponent and don't make the number differ from zero. With
    // two decimals -0.001 reads 0.00, without a minus.
    const bool isZero = text.substr(0, text.find(L'E')).find_first_of(L"123456789") == text.npos;
    return value < 0 && !isZero ? L"-" + text : text;
  }

  // Degrees of a direction, or of a turn up to the full circle.
  std::wstring angle(double degrees, int units, int precision, bool isTurn) const {
    if (units != kMinutesAndSeconds && units != kSurveyor) {
      const double full = units == kGrads ? 400 : units == kRadians ? 2 * M_PI : 360;
      std::wstring number = text::format(L"%.*f", precision, asItReads(degrees / 360 * full));
      // A direction that rounds up to the full circle starts again at zero: 359.99 with one
      // decimal reads 0.0, while a turn reads 360.0.
      if (!isTurn && std::stod(number) >= full) number = text::format(L"%.*f", precision, 0.0);
      return decimals(number) + (units == kGrads ? L"g" : units == kRadians ? L"r" : L"");
    }
    // Precision 0 stops at degrees, 1 and 2 at minutes, 3 and 4 at seconds; from 5 on the seconds
    // have decimals. At 6 a second has 100 steps and a degree 360,000.
    const int secondDecimals = std::max(precision - 4, 0);
    const long long perSecond = precision > 2 ? std::llround(std::pow(10, secondDecimals)) : 1;
    const long long perMinute = precision > 2 ? 60 * perSecond : 1;
    const long long perDegree = precision > 0 ? 60 * perMinute : 1;
    long long steps = std::llround(degrees * static_cast<double>(perDegree));
    if (!isTurn) steps %= 360 * perDegree;
    // At precision 4, 5430 steps make 1 degree, 30 minutes and 30 seconds.
    const auto written = [&](long long size) {
      std::wstring text = text::format(L"%dd", size / perDegree);
      if (precision > 0) text += text::format(L"%02d'", size % perDegree / perMinute);
      if (precision > 2) {
        text += text::format(L"%02d", size % perMinute / perSecond);
        std::wstring part = text::format(L"%0*d", secondDecimals, size % perSecond);
        while (zeros & kTrailing && part.ends_with(L'0')) part.pop_back();
        // Without decimals the part above still holds a 0, which mustn't be written.
        if (secondDecimals > 0 && !part.empty()) text += point + part;
        text += L"\"";
      }
      return text;
    };
    if (units == kMinutesAndSeconds) return written(steps);
    const long long quarter = 90 * perDegree;
    // Straight along an axis only its letter is written, counted from east through north.
    if (steps % quarter == 0) return std::wstring(1, L"ENWS"[steps / quarter % 4]);
    const bool isNorth = steps < 2 * quarter, isEast = steps < quarter || steps > 3 * quarter;
    // The angle is measured from north or south, whichever half it lies in: 120 degrees is 30 from
    // north towards west, 225 is 45 from south towards west.
    return (isNorth ? L"N " : L"S ") + written(std::llabs((isNorth ? 1 : 3) * quarter - steps)) +
           (isEast ? L" E" : L" W");
  }

  int zeros;
  wchar_t point;
  wchar_t thousands;
};

// A sheet on which texts of each kind show the same field, and formulas go on with it.
class FieldFormats : public DocumentTest {
 protected:
  FieldFormats()
      : texts{add<KxDbText>(), add<KxDbMText>(), add<KxDbAttributeDefinition>(), add<KxDbAlignedDimension>()},
        table(add<KxDbTable>()) {
    const KxDbObjectPointer<KxDbTable> open(table, KxDb::kForWrite);
    open->setNumRows(1);
    // The first cell shows the field, the second holds the formula.
    open->setNumColumns(2);
  }

  template <typename Class>
  KxDbObjectId add() {
    const KxDbObjectPointer<Class> object(new Class);
    KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(object.get());
    return object->objectId();
  }

  void showEverywhere(const std::wstring& code) {
    for (const KxDbObjectId& id : texts) {
      // Each text gets a field of its own with the same code.
      auto* field = new KxDbField;
      field->setFieldCode(code);
      const KxDbObjectPointer<KxDbObject> text(id, KxDb::kForWrite);
      ASSERT_EQ(kxdbSetContentsWithFields(text.get(), L"%<\\_FldIdx 0>%", {field}), Kstx::eOk);
    }
    const KxDbObjectPointer<KxDbTable> open(table, KxDb::kForWrite);
    const KxDbObjectPointer<KxDbText> text(texts[0]);
    // The cell takes its field over from the first text, so that one must have been filled before.
    ASSERT_EQ(writeText(*open, 0, 0, 0, *text, L"%<\\_FldIdx 0>%"), Kstx::eOk);
    ASSERT_EQ(writeTyped(*open, 0, 1, 0, L"=A1*2"), Kstx::eOk);
  }

  void expectEverywhere(const Shown& wanted, const std::wstring& code) const {
    const KxString text = wanted.text;
    std::wstring lines;  // where a backslash begins a format code
    for (const wchar_t c : wanted.text) lines += c == L'\\' ? L"\\\\" : std::wstring(1, c);
    ASSERT_EQ(KxDbObjectPointer<KxDbText>(texts[0])->textString(), text) << code;
    ASSERT_EQ(KxDbObjectPointer<KxDbMText>(texts[1])->contents(), lines) << code;
    ASSERT_EQ(KxDbObjectPointer<KxDbAttributeDefinition>(texts[2])->textString(), text) << code;
    ASSERT_EQ(KxDbObjectPointer<KxDbDimension>(texts[3])->dimensionText(), lines) << code;
    const KxDbObjectPointer<KxDbTable> open(table);
    ASSERT_EQ(open->textString(0, 0), text) << code;
    // A point has no number that the formula could double.
    if (std::isnan(wanted.number)) return;
    KxValue doubled = open->value(0, 1);
    ASSERT_TRUE(doubled.convertTo(KxValue::kReal, KxValue::kNoUnit)) << code;
    // Relative for big numbers, but never finer than 1e-9.
    ASSERT_NEAR(*doubled.get<double>(), 2 * wanted.number, 1e-9 * std::max(1.0, std::abs(wanted.number)))
        << code;
  }

  void check(const std::wstring& code, const Shown& wanted) {
    showEverywhere(code);
    // The fields were placed without evaluating them, so they get their values here.
    vrdbEvaluateFields(drawing.database.get(), 32, true);
    expectEverywhere(wanted, code);
  }

  int below(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
  // Round ones too, where zeros are left out and feet are full.
  double number(double most) {
    // Stays below the given limit; one time in three it is rounded to quarters.
    const double value = most * below(1'000'003) / 1'000'003;
    return below(3) ? value : std::round(value * 4) / 4;
  }
  std::wstring property(KxDbObjectId object, const wchar_t* name, const std::wstring& format) const {
    return text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).%s \\f \"%s\"", object.number(), name,
                        format);
  }

  // A unit with its precision; the drawing's own where the format doesn't say.
  std::wstring chooseUnits(const wchar_t* code, const wchar_t* unitName, const wchar_t* precisionName,
                           int first, int current) {
    // The drawing's own settings are always set, also when the format overrides them, so a field
    // that looks at the wrong ones is noticed.
    const auto drawingUnits = static_cast<short>(first + below(5));
    const auto drawingPrecision = static_cast<short>(below(9));
    host.variables.set(unitName, drawingUnits);
    host.variables.set(precisionName, drawingPrecision);
    units = first + below(6);
    std::wstring format = below(8) ? text::format(L"%s%d", code, units) : L"";
    // From here on the two members hold what really applies, for the test to pass on to
    // PlainNumbers.
    if (units == current || format.empty()) units = drawingUnits;
    precision = drawingPrecision;
    if (below(4)) format += text::format(L"%%pr%d", precision = below(9));
    return format;
  }

  // With which an angle is shown as it is with those of lengths.
  int fewestDecimals(double degrees) const {
    const bool hasMinutes = units == kMinutesAndSeconds || units == kSurveyor;
    const double full = units == kGrads ? 400 : units == kRadians ? 2 * M_PI : 360;
    const auto rounded = [&](int decimals) {
      // The same steps as in PlainNumbers::angle: whole degrees, then minutes, then seconds and
      // their decimals.
      const double minuteSteps = decimals == 0  ? 1
                                 : decimals < 3 ? 60
                                                : 3600 * std::pow(10, std::max(decimals - 4, 0));
      const double steps = hasMinutes ? minuteSteps : std::pow(10, decimals);
      const double number = std::round(asItReads(degrees / 360 * full) * steps) / steps;
      return number < full ? number : 0;
    };
    // The drawing's length precision is the upper limit. If it is 4, 22.5 degrees needs one
    // decimal, as that already gives the same value as four, and 45 needs none.
    const int most = host.variables.integer(L"LUPREC");
    int decimals = 0;
    while (decimals < most && rounded(decimals) != rounded(most)) ++decimals;
    return decimals;
  }

  std::wstring choosePlain(bool mayGroup) {
    plain = {below(2) ? below(16) : 0, below(3) ? L'.' : L',', L'\0'};
    // The mark always differs from the point: a comma beside a dot, an apostrophe beside a comma.
    if (mayGroup && below(2)) plain.thousands = plain.point == L'.' ? L',' : L'\'';
    // Characters are written as their numbers, so a dot with no zeros left out gives %ds46%zs0.
    std::wstring format = text::format(L"%%ds%d%%zs%d", int{plain.point}, plain.zeros);
    if (plain.thousands) format += text::format(L"%%th%d", int{plain.thousands});
    return format;
  }

  RandomNumbers random;
  KxDbObjectId texts[4], table;
  PlainNumbers plain{};
  // Set by chooseUnits and read by fewestDecimals, so the units must be chosen first.
  int units = 0, precision = 0;
};
