/*
 * Collects what a new multiline text needs, starting from the drawing's current settings, and
 * builds the text object from it. When a frame is given, applyCorner turns its two corners into
 * width, frameHeight and location, which createMText reads, so the corner has to be applied first.
 * createMText leaves the column layout to setColumns as its last step.
 */
#include "text/commands/mtext_record.h"

#include <algorithm>
#include <cmath>

#include "access/annotation.h"
#include "access/fuzzy_equal.h"
#include "access/last_text.h"
#include "access/variables.h"
#include "kxcore/coordinates.h"
#include "text/model/text_settings.h"
#include "text/model/text_styles.h"
#include "text/model/tolerance.h"

namespace {

constexpr int kGrowingColumns = 1, kManualColumns = 2;  // of MTEXTCOLUMN

struct Frame {
  KxGePoint3d topLeft;
  KxGePoint3d bottomRight;
};

// Swaps x and y separately, so (5,1) and (2,4) give topLeft (2,4) and bottomRight (5,1); each z
// stays where it was.
Frame frameBetween(const KxGePoint3d& first, const KxGePoint3d& second) {
  Frame frame{first, second};
  if (frame.topLeft.x - 1e-10 > frame.bottomRight.x) std::swap(frame.topLeft.x, frame.bottomRight.x);
  if (frame.bottomRight.y > frame.topLeft.y + 1e-10) std::swap(frame.topLeft.y, frame.bottomRight.y);
  return frame;
}

}  // namespace

// height is declared before styleName and so initialized first, which is why it asks for the style
// name itself. A fixed height of 0 makes the current text size step in.
CMtextCmd::CMtextCmd()
    : height(textStyleFixedHeight(currentTextStyleName())),
      styleName(currentTextStyleName()),
      lineSpacingFactor(realVariable(L"TSPACEFAC").value_or(1)),
      lineSpacingStyle(currentLineSpacingStyle()) {
  if (isZero(height)) height = currentTextSize();
  const int columns = integerVariable(L"MTEXTCOLUMN").value_or(0);
  if (columns == kGrowingColumns || columns == kManualColumns) columnType = KxDbMText::kDynamicColumns;
  columnAutoHeight = columns == kGrowingColumns;
}

CMtextCmd::~CMtextCmd() { rememberTextHeight(lastHeight > 1e-10 ? lastHeight : height); }

// With a scale of 0.5, an annotative height of 3 is drawn as 6 in model space.
double CMtextCmd::drawnHeight() const {
  const bool isScaled = isModelSpaceCurrent() && isTextStyleAnnotative(styleName);
  return isScaled ? height / currentAnnotationScale() : height;
}

void CMtextCmd::applyCorner(const KxGePoint3d& opposite) {
  const KxGePoint3d first = kxdbWcs2Ucs(location);
  const Frame frame = frameBetween(first, kxdbWcs2Ucs(opposite));
  width = std::abs(frame.bottomRight.x - frame.topLeft.x);
  frameHeight = std::abs(frame.topLeft.y - frame.bottomRight.y);
  // Attachments run from 1 to 9, row by row from the top left: 6 gives column 2 and row 1, the
  // right edge at half height.
  const int column = (attachment - 1) % 3, row = (attachment - 1) / 3;
  const KxGePoint3d upright = frame.topLeft + KxGeVector3d{column * width / 2, -row * frameHeight / 2, 0};
  // The frame is turned about the first corner. This overwrites that corner, so a second call
  // would measure from the insertion point.
  location = kxdbUcs2Wcs(KxGeMatrix3d::rotation(rotation, KxGeVector3d::kZAxis, first) * upright);
}

std::unique_ptr<KxDbMText> CMtextCmd::createMText(bool keepFrameHeight) const {
  if (!fuzzyEqual(lineSpacingFactor, realVariable(L"TSPACEFAC").value_or(1), 1e-10))
    setRealVariable(L"TSPACEFAC", lineSpacingFactor);
  if (lineSpacingStyle != currentLineSpacingStyle()) setIntegerVariable(L"TSPACETYPE", lineSpacingStyle);

  auto text = std::make_unique<KxDbMText>();
  text->setDatabaseDefaults();
  const OpenTextStyle style = openTextStyle(styleName);
  text->setTextHeight(drawnHeight());
  text->setTextStyle(style ? style->objectId() : KxDbObjectId());
  if (isTextStyleAnnotative(styleName)) setAnnotative(text.get(), true);
  text->setNormal(normal);
  text->setDirection(KxGeMatrix3d::rotation(rotation, normal) * kxdbUcs2Wcs(KxGeVector3d::kXAxis));
  text->setContents(contents);
  text->setLineSpacingFactor(lineSpacingFactor);
  text->setLineSpacingStyle(lineSpacingStyle);
  text->setAttachment(attachment);
  text->setLocation(location);
  setColumns(*text, keepFrameHeight);
  return text;
}

void CMtextCmd::setColumns(KxDbMText& text, bool keepFrameHeight) const {
  text.setColumnCount(1);
  text.setWidth(width);
  if (columnType == KxDbMText::kStaticColumns) {
    // A total of 100 with 3 columns and gutters of 5 leaves 30 for each column. Gutters wider than
    // the total are dropped and the total is shared out evenly. columnCount must not be 0, as it
    // divides.
    const double gutters = (columnCount - 1) * gutterWidth, single = (totalWidth - gutters) / columnCount;
    text.setWidth(totalWidth);
    text.setHeight(columnHeight);
    if (std::abs(single) <= 1e-10) return;
    text.setColumnType(KxDbMText::kStaticColumns);
    text.setColumnWidth(single > 0 ? single : totalWidth / columnCount);
    text.setColumnGutterWidth(single > 0 ? gutterWidth : 0);
    text.setColumnCount(columnCount);
    return;
  }
  // Only automatic height with a columnHeight uses the given column sizes; otherwise the frame's
  // width makes the column and the gutter is five text heights.
  const bool areGiven = columnAutoHeight && columnHeight != 0;
  const double columns = areGiven ? columnWidth : width;
  if (columnType != KxDbMText::kDynamicColumns || columns <= 1e-10) {
    if (keepFrameHeight) text.setHeight(frameHeight);
    return;
  }
  text.setColumnType(KxDbMText::kDynamicColumns);
  text.setColumnAutoHeight(columnAutoHeight);
  text.setWidth(columns);
  text.setColumnWidth(columns);
  text.setColumnGutterWidth(areGiven ? gutterWidth : 5 * drawnHeight());
  if (areGiven)
    text.setHeight(columnHeight);
  else if (columnAutoHeight || keepFrameHeight)
    text.setHeight(frameHeight);
}

void CMtextCmd::storeDefaults() const {
  if (!fuzzyEqual(height, currentTextSize(), 1e-10)) setCurrentTextSize(height);
  if (styleChanged) setCurrentTextStyleName(styleName);
}
