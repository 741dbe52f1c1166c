#include "view/vports/vports_settings.h"

#include <cmath>
#include <cwchar>

#include "kxbase/status.h"
#include "kxcore/units.h"

VportsDialogSettings vportsDialogSettings;

std::optional<double> spacingFromText(const KxString& text) {
  constexpr int kCurrentUnits = -1;
  double spacing = 0;
  if (kxdbDisToF(text, kCurrentUnits, &spacing) != RTNORM) {
    wchar_t* end = nullptr;
    spacing = std::wcstod(text, &end);
    if (end == text.kszPtr()) return std::nullopt;
  }
  return std::isfinite(spacing) && spacing >= 0 ? std::optional(spacing) : std::nullopt;
}

KxString validSpacing(const KxString& text) { return spacingFromText(text) ? text : L"0.00"; }
