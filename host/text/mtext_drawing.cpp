/*
 * Turns the laid-out lines of a multiline text into world geometry. Drawing puts the mask down
 * first, then the runs of characters, then the strokes; exploding hands the runs to a callback
 * instead. Both take the lines from state_->layoutOf() and pass their flat points through
 * textToWorld, as the corners of the mask do. Without an editor the layout is dropped once the
 * drawing is done, so nothing may use it after that.
 */
#include <algorithm>

#include "host/host.h"
#include "host/kxcore/system.h"
#include "host/text/mtext_state.h"
#include "host/text/runs.h"
#include "kxdb/mtext.h"
#include "kxdb/screen_color.h"
#include "kxgi/draw.h"

// A multiline text as it is seen in the world.

namespace {

constexpr double kRadians = 0.017453292519943295;

// Points of the layout include the x and y of the location, so these are taken off before the axes
// are turned and the origin goes to the location. With the location (10, 5, 2), the text running
// along the world's y and the normal along z, (11, 5) becomes (10, 6, 2).
KxGeMatrix3d textToWorld(const KxDbMText& text) {
  const KxGeVector3d x = text.direction().normal(), z = text.normal().normal();
  const KxGePoint3d at = text.location();
  return KxGeMatrix3d::alignment(at, x, z.crossProduct(x), z) * KxGeMatrix3d::translation({-at.x, -at.y, 0});
}

KxGePoint3d flat(const KxGePoint2d& point) { return {point.x, point.y, 0}; }

struct TextFrame {
  double left, right, bottom, top;
};

// Around the lines of each column.
std::vector<TextFrame> columnFrames(const TextLayout& layout) {
  std::vector<TextFrame> frames;
  for (const TextLine& line : layout.lines) {
    const TextFrame own{line.left, line.left + line.inkWidth, line.baseline, line.top};
    if (line.column == static_cast<int>(frames.size())) frames.push_back(own);
    TextFrame& frame = frames.back();
    // The top stays that of the column's first line, and the bottom moves to the latest one.
    frame = {std::min(frame.left, own.left), std::max(frame.right, own.right), own.bottom, frame.top};
  }
  return frames;
}

KxCmEntityColor maskColor(const KxDbMText& text) {
  if (!text.useBackgroundColorOn()) return text.getBackgroundFillColor();
  return colorFromScreen(Host::current().system.environmentColors.backgroundColor(0));
}

void drawMask(const KxDbMText& text, KxGiWorldDraw& draw) {
  constexpr int kCorners = 4, kPoints = 5;
  KxArray<KxGePoint3d> points;
  if (kxdbGetBackgroundFillPoints(&text, points, text.normal()) != Kstx::eOk) return;
  KxGiSubEntityTraits& traits = draw.subEntityTraits();
  // Put back at the end, because subWorldDraw reads the entity's own colour from the traits after
  // the mask.
  const KxGiSubEntityTraits before = traits;
  traits.setTrueColor(maskColor(text));
  traits.setFillType(kKxGiFillAlways);
  for (int i = 0; i < points.length(); i += kPoints) draw.geometry().polygon(kCorners, &points[i]);
  traits = before;
}

KxCmEntityColor colorOf(const CharacterFormat& format) {
  KxCmEntityColor color;
  color.setRGBM(format.color);
  return color;
}

}  // namespace

bool KxDbMText::subWorldDraw(KxGiWorldDraw* draw) {
  const TextLayout& layout = state_->layoutOf(*this);
  if (KxDbTextEditorServices* services = state_->services()) services->updateBackground(draw, nullptr);
  drawMask(*this, *draw);
  const KxGeMatrix3d toWorld = textToWorld(*this);
  const KxCmEntityColor own = draw->subEntityTraits().trueColor();
  // Sets the colour for the next piece as well, which is why strokes call it without using the
  // result. Formats coloured by layer or by block take the colour of the entity.
  const auto formatFor = [&](int number) -> const CharacterFormat& {
    const CharacterFormat& format = layout.text.formats[static_cast<std::size_t>(number)];
    const KxCmEntityColor color = colorOf(format);
    draw->subEntityTraits().setTrueColor(color.isByLayer() || color.isByBlock() ? own : color);
    return format;
  };
  // Who edits it sees blank lines and tabs, too.
  const TextInk ink(layout, state_->services() ? UnseenParts::Mark : UnseenParts::Leave);
  for (const TextRun& run : ink.runs) {
    const CharacterFormat& format = formatFor(run.format);
    draw->geometry().text(toWorld * flat(run.place), normal_, direction_, run.height, format.widthFactor,
                          format.oblique * kRadians, run.text.c_str());
  }
  for (const TextStroke& stroke : ink.strokes) {
    formatFor(stroke.format);
    const KxGePoint3d ends[] = {toWorld * flat(stroke.from), toWorld * flat(stroke.to)};
    draw->geometry().polyline(2, ends);
  }
  if (!state_->services()) state_->dropLayout();
  return true;
}

// Strokes are not handed out, and colours by layer or by block are passed on as they are. A
// callback that returns 0 ends the walk.
void KxDbMText::explodeFragments(FragmentCallback callback, void* data) const {
  state_->layOut(*this);
  const TextLayout& layout = state_->layoutOf(*this);
  const KxGeMatrix3d toWorld = textToWorld(*this);
  for (const TextRun& run : TextInk(layout).runs) {
    const CharacterFormat& format = layout.text.formats[static_cast<std::size_t>(run.format)];
    const KxDbMTextFragment fragment{
        toWorld * flat(run.place), run.text,       run.height, format.widthFactor,
        format.oblique * kRadians, colorOf(format)};
    if (callback(fragment, data) == 0) return;
  }
}

Kstx::ErrorStatus kxdbGetBackgroundFillPoints(const KxDbMText* text, KxArray<KxGePoint3d>& points,
                                              const KxGeVector3d&) {
  if (!text) return Kstx::eNullPtr;
  points.removeAll();
  if (!text->backgroundFillOn()) return Kstx::eInvalidInput;
  // With a scale factor of 1.5 and a text height of 2, the mask reaches 1 beyond the lines on each
  // side.
  const double around = (text->getBackgroundScaleFactor() - 1) * text->textHeight();
  const KxGeMatrix3d toWorld = textToWorld(*text);
  for (const TextFrame& frame : columnFrames(text->state_->layoutOf(*text))) {
    const double left = frame.left - around, right = frame.right + around;
    const double bottom = frame.bottom - around, top = frame.top + around;
    for (const KxGePoint3d& corner : {KxGePoint3d{left, bottom, 0},
                                      {right, bottom, 0},
                                      {right, top, 0},
                                      {left, top, 0},
                                      {left, bottom, 0}})
      points.append(toWorld * corner);
  }
  return Kstx::eOk;
}
