/*
 * Draws the two lines of text in a tile of the preview, and a second frame in the chosen one. The
 * setters only store names; subViewportDraw turns them into geometry whenever the view is drawn.
 * Sizes are meant in pixels and converted to drawing units by the view's scale, and the text is
 * then shortened or shrunk to fit the width of the view's field.
 */
#include "view/vports/preview_tips.h"

#include <algorithm>

#include "access/display_scale.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/working_drawing.h"
#include "kxcore/profile_values.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/text_style.h"
#include "kxdb/visual_style.h"
#include "kxgi/context.h"
#include "kxgi/draw.h"
#include "kxgi/text_style.h"
#include "kxgs/device.h"
#include "view/vports/view_kinds.h"
#include "view/vports/visual_style_names.h"

namespace {

// A scale up to this counts as none, and nothing is divided by it.
constexpr double kNoPixels = 1e-10;

// Whether the captions also say what they are the name of.
bool areDetailed() {
  const CVrProfileValues* profile = hostProfileValues();
  int detailed = 0;
  // A missing profile or value means no.
  return profile && profile->readInt(L"Editor Configuration", L"DetailedViewportCaptions", detailed) &&
         detailed != 0;
}

KxGiTextStyle captionStyle(const KxDbDatabase* database) {
  constexpr int kVariablePitch = 2;
  LOGFONTW font;
  GetFontDescription(GetStockObject(DEFAULT_GUI_FONT), &font);
  KxGiTextStyle style;
  // Has to come first: the calls below replace whatever in the drawing's text style would slant,
  // stretch or turn the captions.
  if (database) giFromDbTextStyle(style, database->textstyle());
  style.setTypeface(font.lfFaceName);
  style.setPitch(kVariablePitch);
  style.setBold(false);
  style.setItalic(false);
  style.setObliquingAngle(0);
  style.setXScale(1);
  style.setUpsideDown(false);
  style.setBackward(false);
  style.setVertical(false);
  return style;
}

struct Caption {
  KxString text;
  double width = 0;
};

// The width holds for the text size in the style, which must be set before.
Caption measured(const KxString& text, const KxGiTextStyle& style, KxDbDatabase* database) {
  KxGiContextForDbDatabase context;
  context.setDatabase(database);
  KxGePoint3d least, most;
  context.textExtentsBox(style, text, text.length(), 0, least, most);
  return {text, most.x - least.x};
}

// The tile that is chosen has a second frame inside its border.
void drawInnerFrame(KxGiViewportDraw& draw, double pixels) {
  constexpr double kInset = 4;
  KxGePoint2d low, high;
  draw.getViewportCorners(low, high);
  // At 200 pixels to the unit, 4 pixels are 0.02 units. The caller makes sure that the scale isn't
  // zero.
  const double inset = kInset / pixels;
  const KxGePoint3d frame[] = {{low.x + inset, low.y + inset, 0},
                               {high.x - inset, low.y + inset, 0},
                               {high.x - inset, high.y - inset, 0},
                               {low.x + inset, high.y - inset, 0},
                               {low.x + inset, low.y + inset, 0}};
  // The fifth point repeats the first and closes the frame.
  draw.geometry().polylineEye(5, frame);
}

}  // namespace

CVrPreviewTips::CVrPreviewTips(const KxGsDeviceView& view)
    : view_(view),
      database_(workingDrawing()),
      viewCaption_(presetViewName(kCurrentView)),
      visualStyleCaption_(messageText(30033, L"二维线框")) {}

void CVrPreviewTips::setVisualStyleCaption(KxDbObjectId id) {
  // A style is named by its key in the dictionary that owns it. When the style can't be opened,
  // neither is the dictionary, and the fallback applies.
  const KxDbObjectPointer<KxDbVisualStyle> style(id);
  const KxDbObjectPointer<KxDbDictionary> styles(style ? style->ownerId() : KxDbObjectId());
  KxString name;
  visualStyleCaption_ = styles && styles->nameAt(id, name) == Kstx::eOk ? visualStyleDisplayName(name)
                                                                        : presetViewName(kCurrentView);
}

void CVrPreviewTips::subViewportDraw(KxGiViewportDraw* draw) {
  const double pixels = draw->pixelsInUnitSquare({}).y;
  drawCaptions(*draw, pixels);
  COLORREF color = 0;
  int weight = 0;
  // The weight of the border tells whether the tile is chosen, so the highlight needs no state of
  // its own here.
  view_.getViewportBorderProperties(color, weight);
  if (weight > 1 && pixels > kNoPixels) drawInnerFrame(*draw, pixels);
}

void CVrPreviewTips::drawCaptions(KxGiViewportDraw& draw, double pixels) const {
  const bool detailed = areDetailed();
  double height = detailed ? 0.72 : 0.1;
  // A height of 10 pixels at 200 pixels to the unit gives 0.05. The fixed heights above serve only
  // when there is no scale.
  if (pixels > kNoPixels) height = scaleForDpi(detailed ? 10 : 8) / pixels;
  KxGiTextStyle style = captionStyle(database_);
  style.setTextSize(height);

  const double field = view_.fieldWidth();
  // Falls back to the bare name when the detailed form is wider than the field. The two lines
  // decide this separately.
  const auto caption = [&](const KxString& form, const KxString& name) {
    const Caption whole = measured(detailed ? KxString().format(form, name) : name, style, database_);
    return detailed && whole.width > field ? measured(name, style, database_) : whole;
  };
  Caption captions[] = {caption(messageText(30041, L"视图:%s"), viewCaption_),
                        caption(messageText(30042, L"视觉样式:%s"), visualStyleCaption_)};
  const double widest = std::max(captions[0].width, captions[1].width);
  const double shrink = widest > field ? 0.9 * field / widest : 1;
  height *= shrink;

  KxGePoint3d start = view_.target() + KxGeVector3d{0, 0.95 * height, 0};
  for (const Caption& line : captions) {
    // Moves the line left by half its width to centre it. The width was measured before shrinking,
    // hence the factor.
    draw.geometry().text(start - KxGeVector3d{line.width * shrink / 2, 0, 0}, KxGeVector3d::kZAxis,
                         KxGeVector3d::kXAxis, height, 1, 0, line.text);
    start = view_.target() - KxGeVector3d{0, 0.95 * height, 0};
  }
}
