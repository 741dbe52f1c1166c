/*
 * Draws what the user sees while placing a new multiline text. CMtextEntity prepares the sample
 * word with the current style, height and cursor colour; the other two entities hold such a sample
 * and draw it for a viewport through the matrix of the user's coordinate system. The sample's
 * location is therefore in user coordinates, while the corners of the frame are kept in world
 * coordinates and converted on use.
 */
#include "text/commands/mtext_previews.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "access/annotation.h"
#include "access/variables.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/placing_texts.h"
#include "kxdb/screen_color.h"
#include "kxgi/draw.h"
#include "text/model/text_settings.h"
#include "text/model/text_styles.h"
#include "text/model/tolerance.h"

namespace {

constexpr int kSamplePixels = 20;

KxGeMatrix3d ucs() {
  KxGeMatrix3d matrix;
  kxdbUcsMatrix(matrix, nullptr);
  return matrix;
}

void drawSample(KxGiViewportDraw& draw, CMtextEntity& sample) {
  // The sample is drawn by a direct call, so its colour and other traits have to be handed to the
  // viewport first.
  sample.setAttributes(&draw.subEntityTraits());
  sample.worldDraw(&draw);
}

// From its tip; `up` is 1 or -1.
void drawArrow(KxGiGeometry& geometry, const KxGePoint3d& tip, double size, int up) {
  // A closed outline for size 1, with the tip at the origin and the tail 1 below it. At size 10
  // the arrow is 10 long and 10 wide; `up` = -1 mirrors it to point down.
  constexpr double kShape[][2] = {{0, 0},     {-0.5, -0.5}, {-0.25, -0.5}, {-0.25, -1},
                                  {0.25, -1}, {0.25, -0.5}, {0.5, -0.5},   {0, 0}};
  KxGePoint3d points[std::size(kShape)];
  for (std::size_t i = 0; i < std::size(kShape); ++i)
    points[i] = tip + KxGeVector3d{kShape[i][0] * size, kShape[i][1] * size * up, 0};
  geometry.polyline(std::size(kShape), points);
}

}  // namespace

CMtextEntity::CMtextEntity() {
  setContents(textVariable(L"MTJIGSTRING").value_or(L"abc"));
  const KxString name = currentTextStyleName();
  double height = textStyleFixedHeight(name);
  // A zero height in the style means that it isn't fixed, so the current text size applies.
  if (isZero(height)) height = currentTextSize();
  // An annotative text is drawn larger in model space by the inverse of the scale: 2.5 at a scale
  // of 0.5 becomes 5.
  if (isTextStyleAnnotative(name) && isModelSpaceCurrent()) height /= currentAnnotationScale();
  setStyle(name, height);
  KxColorSettings colors;
  if (kxedGetCurrentColors(colors) == RTNORM) setColor(colorFromScreen(colors.cursor));
}

void CMtextEntity::setStyle(const KxString& styleName, double drawnHeight) {
  const OpenTextStyle style = openTextStyle(styleName);
  // A style that can't be opened gives a null id.
  setTextStyle(style ? style->objectId() : KxDbObjectId());
  setTextHeight(drawnHeight);
}

void CMtextJigEntity::subViewportDraw(KxGiViewportDraw* draw) {
  const KxGiModelTransform placed(draw->geometry(), ucs());
  drawSample(*draw, sample);
}

CMtextFrameEntity::CMtextFrameEntity()
    : sampleSize_(vrtfPixel2Wcs(0, 0, nullptr, nullptr)
                      .distanceTo(vrtfPixel2Wcs(kSamplePixels, 0, nullptr, nullptr))) {}

void CMtextFrameEntity::setAttachment(int value) {
  attachment_ = value;
  // Keeps the column but moves the sample to the top row, so 5 (middle centre) becomes 2 (top
  // centre).
  sample.setAttachment((value - 1) % 3 + 1);
  // The sample's place depends on the column, so it is worked out again for the same corner.
  setCorner(KxGePoint3d(secondCorner));
}

void CMtextFrameEntity::setCorner(const KxGePoint3d& second) {
  secondCorner = second;
  const KxGePoint3d a = kxdbWcs2Ucs(firstCorner), b = kxdbWcs2Ucs(second);
  const int column = (attachment_ - 1) % 3;
  // Column 0, 1 or 2 puts the sample at the left edge, the middle or the right edge of the top
  // side. With x from 2 to 10, column 1 gives 2 + 8 / 2 = 6. Taking the smaller x and larger y
  // lets the user drag in any direction.
  sample.setLocation({std::min(a.x, b.x) + column * std::abs(a.x - b.x) / 2, std::max(a.y, b.y), a.z});
  sample.setWidth(std::abs(a.x - b.x));
}

void CMtextFrameEntity::subViewportDraw(KxGiViewportDraw* draw) {
  const KxGePoint3d a = kxdbWcs2Ucs(firstCorner), b = kxdbWcs2Ucs(secondCorner);
  // The corners are unrotated, so turning the drawing about the first one brings the second back
  // under the cursor.
  const KxGiModelTransform placed(draw->geometry(),
                                  ucs() * KxGeMatrix3d::rotation(rotation, KxGeVector3d::kZAxis, a));
  KxGiGeometry& geometry = draw->geometry();
  const KxGePoint3d corners[] = {a, {a.x, b.y, a.z}, {b.x, b.y, a.z}, {b.x, a.y, a.z}, a};
  geometry.polyline(std::size(corners), corners);
  const double size = sampleSize_, middle = (a.x + b.x) / 2;
  // Leaves the arrows out of a frame that is too small to hold them.
  if (std::abs(a.y - b.y) > 2 * size && std::abs(a.x - b.x) > size) {
    // Attachments 1 to 3 hang from the top and get the lower arrow, 7 to 9 stand on the bottom and
    // get the upper one, and 4 to 6 grow both ways and get both.
    if (attachment_ >= 4) drawArrow(geometry, {middle, std::max(a.y, b.y) - size / 2, a.z}, size, 1);
    if (attachment_ <= 6) drawArrow(geometry, {middle, std::min(a.y, b.y) + size / 2, a.z}, size, -1);
  }
  drawSample(*draw, sample);
}
