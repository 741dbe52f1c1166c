#pragma once

#include "kxdb/mtext.h"

// What is seen while the user places a new multiline text. All stand in the user's coordinate system, and
// none is ever part of a drawing.

// A word in the current style.
class CMtextEntity : public KxDbMText {
 public:
  CMtextEntity();
  void setStyle(const KxString& styleName, double drawnHeight);
};

// That word at the cursor.
class CMtextJigEntity : public KxDbEntity {
 public:
  CMtextEntity sample;

 protected:
  bool subWorldDraw(KxGiWorldDraw*) override { return false; }
  void subViewportDraw(KxGiViewportDraw* draw) override;
};

// The frame of the text, with arrows in the directions in which it will grow.
class CMtextFrameEntity : public KxDbEntity {
 public:
  CMtextFrameEntity();

  // In world coordinates.
  void setCorner(const KxGePoint3d& second);
  void setAttachment(int value);

  KxGePoint3d firstCorner;
  KxGePoint3d secondCorner;
  double rotation = 0;
  CMtextEntity sample;

 protected:
  bool subWorldDraw(KxGiWorldDraw*) override { return false; }
  void subViewportDraw(KxGiViewportDraw* draw) override;

 private:
  int attachment_ = 1;
  double sampleSize_;  // of 20 pixels
};
