#include "host/kxdb/cell_values.h"

#include "host/kxdb/typed_numbers.h"
#include "kxcore/extras.h"
#include "kxdb/mtext.h"
#include "kxdb/mtext_codes.h"

namespace {

bool isCode(const KxDbMTextPart& part) { return part.kind >= KxDbMTextPart::kFormat; }

const wchar_t* usualFormat(const KxValue& number) { return number.get<double>() ? kPlainNumber : L""; }

}  // namespace

// Codes between other things belong to these.
WholeLook::WholeLook(const KxString& contents) {
  bool isWhole = true;
  for (std::wstring_view rest = contents.view(); !rest.empty();) {
    const KxDbMTextPart part = kxdbLeadingMTextPart(rest);
    if (!isCode(part)) {
      isWhole = isWhole && after.empty();
      inside += part.source;
    } else if (inside.empty() && part.kind != KxDbMTextPart::kGroupEnd) {
      before += part.source;
    } else {
      after += part.source;
    }
    rest.remove_prefix(part.source.size());
  }
  if (isWhole && !inside.empty()) return;
  inside = contents.view();
  before.clear();
  after.clear();
}

KxString withoutCodes(const KxString& contents) {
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
  return !isTyped && shown.look().isEmpty() ? KxValue(contents) : shown;
}

KxValue numberWithLook(KxValue number, const KxString& contents) {
  const WholeLook look(contents);
  const bool showsItself = number.format(usualFormat(number)) == KxString(look.inside);
  const bool isPlain = showsItself && look.before.empty() && look.after.empty();
  kxdbSetLook(number, isPlain ? KxString() : showsItself ? look.around(kNumberInLook) : contents);
  return number;
}

KxString inLookOf(const KxValue& number, const KxString& text) {
  if (number.look().isEmpty()) return text;
  std::wstring contents(number.look().view());
  const std::size_t place = contents.find(kNumberInLook);
  if (place != contents.npos) contents.replace(place, kNumberInLook.size(), text.view());
  return contents;
}

KxValue asCellType(const KxValue& value, int dataType, int unitType) {
  const KxString* contents = value.get<KxString>();
  const bool becomesText = dataType == KxValue::kText && !value.look().isEmpty();
  const WholeLook look(contents ? *contents : value.look());
  KxValue taken = contents && dataType != KxValue::kText ? KxValue(KxString(look.inside)) : value;
  if (becomesText) taken = inLookOf(value, value.format(usualFormat(value)));
  taken.convertTo(dataType, unitType);
  if (taken.get<KxString>()) return contents ? value : taken;
  const bool hasCodes = !look.before.empty() || !look.after.empty();
  kxdbSetLook(taken, hasCodes ? look.around(kNumberInLook) : KxString());
  return taken;
}
