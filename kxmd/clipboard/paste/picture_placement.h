#pragma once

#include <vector>

#include "kxbase/geometry.h"
#include "win/metafile_records.h"

// Leads from the units of a picture's records to those of the drawing, as the records have it so far.
class PicturePlacement {
 public:
  // The pixels into which the picture would be fitted, and the drawing units that half of one takes.
  PicturePlacement(const SIZE& view, double unitsPerPixel) : view_(view), unitsPerPixel_(unitsPerPixel) {}

  // Takes records that place what comes after them; false for others.
  bool take(const ENHMETARECORD& record);

  KxGePoint3d point(const POINT& at) const;
  double textHeight(double height) const;
  // Since then texts stand on their place instead of hanging from it.
  bool hasTransform() const { return hasTransform_; }

 private:
  struct State {
    XFORM transform;
    double scale = 1;
    int right = 1, down = -1;  // the directions of the axes in the drawing
  };

  void setExtent(const RecordReader& record);
  void modify(const ENHMETARECORD& record);
  void restore(LONG saved);

  const SIZE view_;
  const double unitsPerPixel_;
  State now_;
  std::vector<State> saved_;
  bool hasTransform_ = false;
};
