#pragma once

#include <memory>
#include <vector>

#include "kxdb/dimension.h"

// The sizes with which a dimension is drawn, in the units of the drawing.
struct DimensionSizes {
  explicit DimensionSizes(const KxDbDimension& dimension);

  double text;
  double arrow;
  double offset;     // of an extension line from what is measured
  double extension;  // of an extension line beyond the dimension line
};

// What a dimension shows: lines, filled arrows, and where its text stands unless the user moved it.
class DimensionParts {
 public:
  explicit DimensionParts(const KxDbDimension& dimension) : sizes(dimension), normal(dimension.normal()) {}

  void addLine(const KxGePoint3d& from, const KxGePoint3d& to);
  // Against the clock about a centre.
  void addArc(const KxGePoint3d& center, const KxGeVector3d& from, double angle);
  void addArrow(const KxGePoint3d& tip, const KxGeVector3d& pointing);
  // From what is measured beyond the dimension line.
  void addExtensionLine(const KxGePoint3d& measured, const KxGePoint3d& onLine);
  void setText(const KxGePoint3d& position, const KxGeVector3d& direction);

  const DimensionSizes sizes;
  const KxGeVector3d normal;
  std::vector<std::unique_ptr<KxDbEntity>> entities;
  KxGePoint3d textPosition;
  KxGeVector3d textDirection = KxGeVector3d::kXAxis;
};
