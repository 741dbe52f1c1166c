/*
 * Derives a following line of text from an existing one, and applies a style's shape to a text.
 */
#include "text/commands/next_line.h"

#include "kxdb/open.h"
#include "text/model/text_styles.h"

namespace {

std::unique_ptr<KxDbText> below(const KxDbText& last) {
  std::unique_ptr<KxDbText> next(KxDbText::cast(last.clone()));
  next->setTextString(L"");
  next->setDatabaseDefaults(last.database());
  const KxGeVector3d normal = last.normal();
  const KxGeVector3d x = KxGeMatrix3d::rotation(last.rotation(), normal) * normal.perpVector();
  const double step = last.height() * 5 / 3;
  // The normal crossed with the text's own x axis points up the text, so a negative step goes
  // down; mirroring in y turns that round. A height of 3 gives a step of 5.
  const KxGeVector3d down = normal.crossProduct(x) * (last.isMirroredInY() ? step : -step);
  next->setPosition(last.position() + down);
  if (last.horizontalMode() != KxDbText::kLeft || last.verticalMode() != KxDbText::kBaseline)
    next->setAlignmentPoint(last.alignmentPoint() + down);
  return next;
}

}  // namespace

// An unknown style leaves the text as it was; the height isn't taken over in any case.
void takeStyleShape(KxDbText& text, const KxString& styleName) {
  const OpenTextStyle style = openTextStyle(styleName);
  if (!style) return;
  text.setTextStyle(style->objectId());
  text.setOblique(style->obliquingAngle());
  text.setWidthFactor(style->xScale());
}

std::unique_ptr<KxDbText> makeNextLineText(KxDbObjectId last) {
  const KxDbObjectPointer<KxDbText> text(last);
  return text ? below(*text) : nullptr;
}
