#include "view/vports/vports_settings.h"

#include <cmath>
#include <cwchar>

#include "dialogs/length_field.h"

VportsDialogSettings vportsDialogSettings;

std::optional<double> spacingFromText(const KxString& text) {
  double spacing = 0;
  if (!readLength(text, spacing)) {
    wchar_t* end = nullptr;
    spacing = std::wcstod(text, &end);
    if (end == text.kszPtr()) return std::nullopt;
  }
  return std::isfinite(spacing) && spacing >= 0 ? std::optional(spacing) : std::nullopt;
}

KxString validSpacing(const KxString& text) { return spacingFromText(text) ? text : L"0.00"; }
