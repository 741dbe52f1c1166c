#include "clipboard/ole/font_scale.h"

#include <algorithm>
#include <cmath>

#include "clipboard/screen_units.h"
#include "win/metafile_records.h"
#include "win/picture_files.h"

double OleFontRecord::ownHeight() const {
  constexpr double kMillimetresPerPoint = 25.4 / 72;
  return pointSize * kMillimetresPerPoint;
}

int pointSizeOf(double pixels) {
  constexpr double kRoundsUpFrom = 0.9, kMost = 1e6;
  const HDC screen = GetDC(nullptr);
  const int perInch = GetDeviceCaps(screen, LOGPIXELSY);
  ReleaseDC(nullptr, screen);
  return static_cast<int>(std::floor(std::clamp(pixels * 72 / perInch, -kMost, kMost) + kRoundsUpFrom));
}

void COleFontScale::noteFont(HDC context, const ENHMETARECORD& head) {
  LOGFONTW font;
  if (!GetFontDescription(GetCurrentObject(context, OBJ_FONT), &font)) return;
  const auto bounds = readerOf(head).at<RECT>(8);
  const double height = double(bounds.bottom) - bounds.top;
  const OleFontRecord record{font.lfFaceName, static_cast<int>(std::clamp(height, 0.0, 1e6)),
                             pointSizeOf(height)};
  if (record.pointSize > 0 && known_.insert({font.lfFaceName, record.pointSize}).second)
    fonts_.push_back(record);
}

int COleFontScale::processRecord(HDC context, HANDLETABLE* objects, const ENHMETARECORD* record, int count,
                                 LPARAM self) {
  if (record->iType == EMR_EXTTEXTOUTA || record->iType == EMR_EXTTEXTOUTW)
    reinterpret_cast<COleFontScale*>(self)->noteFont(context, *record);
  return PlayEnhMetaFileRecord(context, objects, record, static_cast<UINT>(count));
}

std::vector<OleFontRecord> COleFontScale::collectFonts(COleClientItem& item, const SIZE& extent) {
  const double perPixel = hundredthsPerPixel();
  const RECT place{0, 0, static_cast<LONG>(std::lround(extent.cx / perPixel)),
                   static_cast<LONG>(std::lround(extent.cy / perPixel))};
  const HDC drawn = CreateEnhMetaFileW(nullptr, nullptr, nullptr, nullptr);
  try {
    item.Draw(CDC::FromHandle(drawn), place);
  } catch (const COleException&) {
    // An object that can't be drawn has no fonts.
  }
  const HENHMETAFILE picture = CloseEnhMetaFile(drawn);
  const HDC context = CreateCompatibleDC(nullptr);
  COleFontScale scale;
  EnumEnhMetaFile(context, picture, processRecord, reinterpret_cast<LPARAM>(&scale));
  DeleteDC(context);
  DeleteEnhMetaFile(picture);
  // Of equal sizes the last one comes first.
  std::vector<OleFontRecord>& fonts = scale.fonts_;
  std::reverse(fonts.begin(), fonts.end());
  std::stable_sort(fonts.begin(), fonts.end(),
                   [](const OleFontRecord& a, const OleFontRecord& b) { return a.pointSize < b.pointSize; });
  return fonts;
}
