#pragma once

#include "kxgs/slide_player.h"
#include "slide/slide.h"

// Collects what a view shows as the records of a slide, still in the pixels of its window.
class CSlidePlayer : public KxGsSlidePlayer {
 public:
  void setColor(const KxCmEntityColor& color) override { colour_ = color.colorIndex(); }
  void addPolyline(int count, const POINT* points, bool closed) override;
  void addFilledPolygon(int count, const POINT* points, bool filled) override;

  SlideRecordList& records() { return records_; }

 private:
  std::uint16_t colour_ = 0;
  SlideRecordList records_;
};
