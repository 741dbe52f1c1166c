#include "fields/formula_decimals.h"

#include "strings/formula_numbers.h"
#include "win/locale.h"

static wchar_t ownSign(DWORD type) {
  wchar_t sign[4] = L"";
  return GetLocaleInfoW(LOCALE_USER_DEFAULT, type, sign, 4) > 0 ? sign[0] : L'\0';
}

static text::FormulaSigns ownSigns() { return {ownSign(LOCALE_SDECIMAL), ownSign(LOCALE_STHOUSAND)}; }

KxString formulaToStore(const KxString& typed) {
  return text::FormulaToStore(typed.view(), ownSigns()).stored;
}
KxString formulaToShow(const KxString& stored) { return text::formulaToShow(stored.view(), ownSigns()); }
