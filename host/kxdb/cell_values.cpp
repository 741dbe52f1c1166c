/*
 * Reads the contents of table cells as values and changes the type of values, while the format
 * codes around a number are kept. WholeLook parts contents into the codes before, what is inside
 * and the codes after. The number goes into the value, and its look is stored along with it, with
 * kNumberInLook in the number's place; inLookOf puts a text back there. typedValue starts from
 * contents, asCellType from a value that is to get another type.
 */
#include "host/kxdb/cell_values.h"

#include "host/kxdb/number_signs.h"
#include "host/kxdb/typed_numbers.h"
#include "host/kxdb/value_format.h"
#include "kxcore/extras.h"
#include "kxdb/mtext.h"
#include "kxdb/mtext_codes.h"

namespace {

// Relies on the order of the kinds: kFormat and all that follow it are codes.
bool isCode(const KxDbMTextPart& part) { return part.kind >= KxDbMTextPart::kFormat; }

const wchar_t* usualFormat(const KxValue& number) { return number.get<double>() ? kPlainNumber : L""; }

}  // namespace

// Codes between other things belong to these.
WholeLook::WholeLook(const KxString& contents) {
  bool isWhole = true;
  for (std::wstring_view rest = contents.view(); !rest.empty();) {
    const KxDbMTextPart part = kxdbLeadingMTextPart(rest);
    if (!isCode(part)) {
      // Text after closing codes means that these apply to a part of the contents only.
      isWhole = isWhole && after.empty();
      inside += part.source;
    } else if (inside.empty() && part.kind != KxDbMTextPart::kGroupEnd) {
      before += part.source;
    } else {
      // The end of a group comes here even when nothing is inside yet, since it can't open a look.
      // Text that follows then undoes the split.
      after += part.source;
    }
    rest.remove_prefix(part.source.size());
  }
  // From {\C1;12} this leaves {\C1; before, 12 inside and } after. With {\C1;1}2, or with codes
  // alone, everything counts as inside and nothing as around it.
  if (isWhole && !inside.empty()) return;
  inside = contents.view();
  before.clear();
  after.clear();
}

KxString withoutCodes(const KxString& contents) {
  // Without any of these characters there is no code to take out, which spares the MText.
  if (contents.view().find_first_of(L"\\{}%") == std::wstring_view::npos) return contents;
  KxDbMText text;
  text.setContents(contents);
  KxString plain;
  text.text(plain);
  return plain;
}

KxValue cellValue(const KxString& contents, bool isTyped, const text::NumberSigns& signs) {
  const KxValue number = shownAsNumber(withoutCodes(contents), signs);
  if (number.get<KxString>()) return contents;
  const KxValue shown = numberWithLook(number, contents);
  // A bare number becomes one only if it was typed; otherwise it stays text, as nothing in its
  // look would be lost by that.
  return !isTyped && shown.look().isEmpty() ? KxValue(contents) : shown;
}

KxValue numberWithLook(KxValue number, const KxString& contents) {
  const WholeLook look(contents);
  const bool showsItself = number.format(usualFormat(number)) == KxString(look.inside);
  const bool isPlain = showsItself && look.before.empty() && look.after.empty();
  // A number that its usual format shows exactly as inside needs no look, or just the codes around
  // the placeholder if there are some. If the format shows it differently, the contents are kept
  // as they stand.
  kxdbSetLook(number, isPlain ? KxString() : showsItself ? look.around(kNumberInLook) : contents);
  return number;
}

KxString inLookOf(const KxValue& number, const KxString& text) {
  if (number.look().isEmpty()) return text;
  std::wstring contents(number.look().view());
  const std::size_t place = contents.find(kNumberInLook);
  // A look without the placeholder is the full contents of old and comes back unchanged, without
  // the text.
  if (place != contents.npos) contents.replace(place, kNumberInLook.size(), text.view());
  return contents;
}

namespace {

// With the format codes around it.
KxValue converted(const KxValue& value, int dataType, int unitType) {
  const KxString* contents = value.get<KxString>();
  const WholeLook look(contents ? *contents : value.look());
  // Codes would be in the way of reading, so that text loses them before it becomes another type.
  // They return as the look further down.
  KxValue taken = contents && dataType != KxValue::kText ? KxValue(KxString(look.inside)) : value;
  taken.convertTo(dataType, unitType);
  // Text that can't be converted, or needn't be, comes back as it was, with its codes.
  if (taken.get<KxString>()) return contents ? value : taken;
  const bool hasCodes = !look.before.empty() || !look.after.empty();
  kxdbSetLook(taken, hasCodes ? look.around(kNumberInLook) : KxString());
  return taken;
}

// As angles are shown.
double radiansIn(double number) {
  KxValue radian(1.0);
  radian.setUnitType(KxValue::kAngle);
  // Divides by what one radian is shown as. Where angles are shown in degrees that is about 57.3,
  // and 90 becomes about 1.571. If it shows no number, the division is by 1.
  return number / shownNumber(radian).value_or(1);
}

// A number becomes an angle, or an angle a number, and still counts as the same.
KxValue countingAsBefore(const KxValue& value, bool isAngle) {
  const bool wasAngle = value.unitType() & KxValue::kAngle;
  // With angles in degrees, the number 90 becomes an angle that shows 90, not one of 90 radians. A
  // value that stays of its kind, or shows no number, is returned as it is.
  const auto number = wasAngle == isAngle ? std::nullopt : shownNumber(value);
  if (!number) return value;
  KxValue other(isAngle ? radiansIn(*number) : *number);
  // The new value has only the number, so that format and look must be carried over.
  other.setFormat(value.getFormat());
  kxdbSetLook(other, value.look());
  return other;
}

// Angles are none.
bool areNumbers(int dataType, int unitType) {
  return (dataType == KxValue::kReal || dataType == KxValue::kInteger) && !(unitType & KxValue::kAngle);
}

}  // namespace

KxValue typedValue(const KxString& contents, int dataType, int unitType, const text::NumberSigns& own) {
  // Found first, as the reading below depends on them and the result is marked with them.
  const text::NumberSigns signs = signsReading(withoutCodes(contents), own);
  const bool isGeneral = dataType == KxValue::kGeneral;
  // For other types, angles among them, the contents stay text here, and converted does the
  // reading.
  const KxValue read =
      isGeneral || areNumbers(dataType, unitType) ? cellValue(contents, true, signs) : KxValue(contents);
  return withSigns(isGeneral ? read : converted(read, dataType, unitType), signs);
}

KxValue asCellType(const KxValue& value, const KxString& shown, int dataType, int unitType) {
  const KxString* contents = value.get<KxString>();
  if (value.isEmpty() || (contents && dataType == KxValue::kText)) return value;
  if (contents) return typedValue(*contents, dataType, unitType, signsOfText(value));
  if (dataType != KxValue::kText)
    return converted(countingAsBefore(value, unitType & KxValue::kAngle), dataType, unitType);
  // As text the cell keeps what it showed, together with the signs by which that reads as the
  // number. A later change of type gets them from signsOfText.
  const auto number = shownNumber(value);
  return textWithSigns(shown, number ? signsShowing(withoutCodes(shown), *number) : std::nullopt);
}
