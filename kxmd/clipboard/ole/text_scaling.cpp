/*
 * Works out how much larger than its own size an object is to be shown, and sets the corners of
 * its frame accordingly. The scale is the wanted text height divided by the height that the text
 * has in the object, taken from the dialog or from the font chosen last. A choice in the dialog is
 * kept in lastOleTextFont for objects to come and written into the frame's extended data, from
 * where the next dialog preselects it. Without fonts to go by, the frame is at most set upright in
 * the view.
 */
#include "clipboard/ole/text_scaling.h"

#include <algorithm>
#include <cmath>

#include "access/host_access.h"
#include "access/working_drawing.h"
#include "clipboard/ole/ole_frames.h"
#include "clipboard/ole/scale_dialog.h"
#include "kxcore/general_services.h"
#include "kxcore/ole_units.h"
#include "kxdb/database.h"
#include "kxdb/viewport_data.h"

namespace {

// Changes only when the user confirms a height, and lasts from one object to the next. Its
// textHeight divided by its ownHeight() is the scale that similar objects get without a question.
OleFontRecord lastOleTextFont;  // that was chosen last

constexpr const wchar_t* kApplication = L"ACAD";

OleFontRecord screenFont() {
  LOGFONTW font;
  GetFontDescription(GetStockObject(DEFAULT_GUI_FONT), &font);
  // Windows gives a negative height when it means the characters without their inner leading; the
  // size counts here, not the sign.
  const int height = std::abs(font.lfHeight);
  return {font.lfFaceName, height, pointSizeOf(height)};
}

// How much larger than the object the frame is now.
double currentScale(const KxDbOle2Frame& frame, const COleClientItem& item) {
  SIZE extent;
  const KxDbDatabase* drawing = workingDrawing();
  // An extent without height would be divided by below, so it counts as unscaled.
  if (!drawing || !item.GetCachedExtent(&extent) || extent.cy == 0) return 1;
  // With 0.01 units to a hundredth of a millimetre, an object 1000 high measures 10 units; a frame
  // whose left edge is 25 long then has the scale 2.5.
  const KxDbOle2Frame::Corners corners = frame.position();
  return std::abs(corners.upperLeft.distanceTo(corners.lowerLeft) /
                  (extent.cy * oleUnitsPerHundredth(*drawing)));
}

// The groups in which a frame remembers the font of its text: from its second text on, up to the height.
template <typename Items, typename Use>
void eachFontGroup(Items& items, Use use) {
  int texts = 0;
  for (auto& item : items) {
    // Of the groups text, integer, text, long integer, real, the first two are skipped and the
    // last three used; the real ends the walk.
    texts += item.code == KxDbXDataItem::kText;
    if (texts < 2) continue;
    use(item);
    if (item.code == KxDbXDataItem::kReal) return;
  }
}

int rememberedFont(const KxDbOle2Frame& frame, const std::vector<OleFontRecord>& fonts) {
  const KxArray<KxDbXDataItem>* items = frame.xData(kApplication);
  if (!items) return -1;
  KxString name;
  int height = 0;
  eachFontGroup(*items, [&](const KxDbXDataItem& item) {
    if (item.code == KxDbXDataItem::kText) name = item.text;
    if (item.code == KxDbXDataItem::kLongInteger) height = item.integer;
  });
  const auto found = std::find_if(fonts.begin(), fonts.end(), [&](const OleFontRecord& font) {
    return font.faceName == name && font.height == height;
  });
  // Both name and height must match a font that the object has now, as the answer is an index into
  // this list.
  return name.isEmpty() || found == fonts.end() ? -1 : static_cast<int>(found - fonts.begin());
}

void remember(KxDbOle2Frame& frame, const OleFontRecord& font) {
  const KxArray<KxDbXDataItem>* items = frame.xData(kApplication);
  // Only groups that exist are rewritten. A frame without such data gets none, and its font isn't
  // preselected next time.
  if (!items) return;
  KxArray<KxDbXDataItem> changed = *items;
  eachFontGroup(changed, [&](KxDbXDataItem& item) {
    if (item.code == KxDbXDataItem::kText) item.text = font.faceName;
    if (item.code == KxDbXDataItem::kLongInteger) item.integer = font.height;
    if (item.code == KxDbXDataItem::kReal) item.real = font.textHeight;
  });
  frame.setXData(kApplication, changed);
}

// From the axes of whoever looks at the drawing to the world's. Nothing is known of some views.
std::optional<KxGeMatrix3d> viewAxes() {
  const KxDbDatabase* drawing = workingDrawing();
  KxEdGeneralServices* services = hostGeneralServices();
  if (!drawing || !services) return std::nullopt;
  const KxDbObjectPointer<KxDbObject> viewport(services->currentViewport(drawing));
  const auto* data =
      viewport
          ? static_cast<const KxDbAbstractViewportData*>(viewport->queryX(KxDbAbstractViewportData::desc()))
          : nullptr;
  return data ? std::optional(data->viewToWorld(viewport.get())) : std::nullopt;
}

// Gives the frame the object's own size, so many times, as it stands upright in the view. Its lower left
// corner stays.
void applyOleScale(KxDbOle2Frame& frame, const COleClientItem& item, double scale, bool resize) {
  constexpr SIZE kUnknown{100, 100};
  const KxDbDatabase* drawing = workingDrawing();
  const std::optional<KxGeMatrix3d> axes = viewAxes();
  if (!drawing || !axes) return;
  // In plan view the axes of the view and the world agree, so a frame that needn't change its size
  // already stands right. In other views it is laid out anew even then.
  const bool isPlan = *axes * KxGeVector3d::kXAxis == KxGeVector3d::kXAxis &&
                      *axes * KxGeVector3d::kYAxis == KxGeVector3d::kYAxis;
  if (isPlan && !resize) return;
  SIZE extent;
  if (!item.GetCachedExtent(&extent)) extent = kUnknown;
  const double units = oleUnitsPerHundredth(*drawing) * scale;
  // An extent of 5000 by 2000 with 0.01 units to the hundredth and the scale 2 makes a frame 100
  // wide and 40 high, turned along the axes of the view.
  const KxGeVector3d across = *axes * KxGeVector3d{extent.cx * units, 0, 0},
                     up = *axes * KxGeVector3d{0, extent.cy * units, 0};
  const KxGePoint3d corner = frame.position().lowerLeft;
  frame.setPosition({corner + up, corner + up + across, corner, corner + across});
}

// Answers the scale that the user wants; none when he leaves all as it is.
std::optional<double> askForScale(KxDbOle2Frame& frame, std::vector<OleFontRecord> fonts, double scale) {
  constexpr double kMillimetresPerInch = 25.4, kNothing = 1e-10;
  // The dialog shows this as the present height. It must be set before the fonts are copied into
  // the dialog.
  for (OleFontRecord& font : fonts) font.textHeight = font.ownHeight() * scale;
  const bool isMetric = workingDrawing() && workingDrawing()->measurement();
  CScaleOleDlg dialog(fonts, rememberedFont(frame, fonts), isMetric ? 1 : kMillimetresPerInch);
  if (dialog.DoModal() != IDOK) return std::nullopt;
  // The index is valid: the dialog's OnOK cancels when no record is chosen.
  OleFontRecord chosen = fonts[static_cast<std::size_t>(dialog.font())];
  // The height is the divisor of the answer below.
  if (chosen.ownHeight() <= kNothing) return std::nullopt;
  chosen.textHeight = dialog.textHeight();
  lastOleTextFont = chosen;
  remember(frame, chosen);
  // Text that is 4 high in the object and is to be 10 gives the scale 2.5.
  return chosen.textHeight / chosen.ownHeight();
}

}  // namespace

void scaleOleText(KxDbOle2Frame& frame, COleClientItem& item, bool interactive, bool alwaysAsk) {
  SIZE extent;
  std::vector<OleFontRecord> fonts;
  if (item.GetCachedExtent(&extent)) fonts = COleFontScale::collectFonts(item, extent);
  // A user who asked for the dialog gets it even when no font was found, with the font of the
  // screen to go by.
  if (fonts.empty() && interactive) fonts.push_back(screenFont());
  if (fonts.empty()) return applyOleScale(frame, item, 1, false);

  std::optional<double> scale;
  if (interactive) {
    scale = askForScale(frame, fonts, currentScale(frame, item));
  } else {
    const bool isLikeLast = std::any_of(fonts.begin(), fonts.end(), [](const OleFontRecord& font) {
      return font.height == lastOleTextFont.height;
    });
    // One font as high as the last one is enough, whatever its face. The scale found here is used
    // at once, or is what the dialog starts from when alwaysAsk is set.
    scale = isLikeLast ? lastOleTextFont.textHeight / lastOleTextFont.ownHeight() : 1;
    if (!isLikeLast || alwaysAsk) scale = askForScale(frame, fonts, *scale);
  }
  if (scale) applyOleScale(frame, item, *scale, true);
}
