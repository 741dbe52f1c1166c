#include "win/metrics.h"

#include <cmath>

#include "afx/display.h"

namespace {

constexpr struct {
  int measure;
  int pixels;
} kScreenMeasures[] = {
    {SM_CXSCREEN, 1920}, {SM_CYSCREEN, 1080}, {SM_CXVSCROLL, 17}, {SM_CYHSCROLL, 17},  {SM_CYCAPTION, 23},
    {SM_CXBORDER, 1},    {SM_CYBORDER, 1},    {SM_CXICON, 32},    {SM_CYICON, 32},     {SM_CXSIZEFRAME, 4},
    {SM_CYSIZEFRAME, 4}, {SM_CXSMICON, 16},   {SM_CYSMICON, 16},  {SM_CXDOUBLECLK, 4}, {SM_CYDOUBLECLK, 4},
};

}  // namespace

int GetSystemMetrics(int measure) {
  for (const auto& known : kScreenMeasures)
    if (known.measure == measure) return known.pixels;
  return 0;
}

BOOL SystemParametersInfoW(UINT setting, UINT size, void* value, UINT) {
  if (setting != SPI_GETICONTITLELOGFONT || size != sizeof(LOGFONTW)) return FALSE;
  auto& font = *static_cast<LOGFONTW*>(value);
  font = {};
  font.lfHeight = std::lround(font.lfHeight * AfxGetDisplayData().scaleFactor);
  return TRUE;
}
