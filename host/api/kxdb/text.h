#pragma once

#include "kxbase/geometry.h"
#include "kxdb/annotation_members.h"
#include "kxdb/entity.h"

#define KXDB_TEXT_MEMBERS(F, OWN)                          \
  KXDB_ANNOTATION_MEMBERS(F)                               \
  F(KxGePoint3d, position, setPosition, {})                \
  F(KxString, textString, setTextString, {})               \
  F(KxDbHardPointerId, textStyle, setTextStyle, {})        \
  F(double, height, setHeight, 0)                          \
  F(double, rotation, setRotation, 0)                      \
  F(double, widthFactor, setWidthFactor, 1)                \
  F(double, oblique, setOblique, 0)                        \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis) \
  F(KxGePoint3d, alignmentPoint, setAlignmentPoint, {})    \
  F(int, horizontalMode, setHorizontalMode, 0)             \
  F(int, verticalMode, setVerticalMode, 0)                 \
  F(bool, isMirroredInX, setMirroredInX, false)            \
  F(bool, isMirroredInY, setMirroredInY, false)            \
  F(double, thickness, setThickness, 0)

// One line of text. It starts at its position, or stands at its alignment point as its modes say.
class KxDbText : public KxDbEntity {
  KXRX_DECLARE(KxDbText)
  KXDB_MEMBERS(KXDB_TEXT_MEMBERS)

 public:
  // Aligned and fitted text spans both points: with its height, or with the width of its characters.
  enum HorizontalMode { kLeft, kCentre, kRight, kAligned, kMiddle, kFit };
  enum VerticalMode { kBaseline, kBottom, kVerticalMiddle, kTop };

  // Moves the position to where the text starts as its modes, its alignment point and its font have it.
  Kstx::ErrorStatus adjustAlignment(const KxDbDatabase* database);
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
  virtual KxString shownText() const { return textString(); }
};
