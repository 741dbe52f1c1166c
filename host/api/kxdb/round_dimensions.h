/*
 * Declares three dimensions for round shapes, which differ in the points they store. Each lists
 * its points in one macro and joins them with the two shared extension angles in a second, so the
 * points can also be expanded without the angles. Each class then overrides the measured value,
 * its text and the parts it adds.
 */
#pragma once

#include "kxdb/linear_dimensions.h"

// Between these angles the arc is drawn on to where the dimension touches it.
#define KXDB_ARC_EXTENSION(F)                         \
  F(double, extArcStartAngle, setExtArcStartAngle, 0) \
  F(double, extArcEndAngle, setExtArcEndAngle, 0)

#define KXDB_RADIAL_DIMENSION_POINTS(F) \
  F(KxGePoint3d, center, setCenter, {}) \
  F(KxGePoint3d, chordPoint, setChordPoint, {})
// Both lists take only F, so each of these members comes with a setter.
#define KXDB_RADIAL_DIMENSION_MEMBERS(F, OWN) KXDB_RADIAL_DIMENSION_POINTS(F) KXDB_ARC_EXTENSION(F)

class KxDbRadialDimension : public KxDbDimension {
  KXRX_DECLARE(KxDbRadialDimension)
  KXDB_MEMBERS(KXDB_RADIAL_DIMENSION_MEMBERS)
  KXDB_POINT_VISITING

 public:
  double measurement() const override;
  KxString measurementText() const override;

 private:
  void addParts(DimensionParts& parts) const override;
};

// Has two chord points and no centre, unlike the other two lists, so code for all three classes
// can't rely on center().
#define KXDB_DIAMETRIC_DIMENSION_POINTS(F)      \
  F(KxGePoint3d, chordPoint, setChordPoint, {}) \
  F(KxGePoint3d, farChordPoint, setFarChordPoint, {})
#define KXDB_DIAMETRIC_DIMENSION_MEMBERS(F, OWN) KXDB_DIAMETRIC_DIMENSION_POINTS(F) KXDB_ARC_EXTENSION(F)

class KxDbDiametricDimension : public KxDbDimension {
  KXRX_DECLARE(KxDbDiametricDimension)
  KXDB_MEMBERS(KXDB_DIAMETRIC_DIMENSION_MEMBERS)
  KXDB_POINT_VISITING

 public:
  double measurement() const override;
  KxString measurementText() const override;

 private:
  void addParts(DimensionParts& parts) const override;
};

// The arc's own centre is kept beside overrideCenter, where the line starts; moving one leaves the
// other where it was.
#define KXDB_RADIAL_LARGE_DIMENSION_POINTS(F)           \
  F(KxGePoint3d, center, setCenter, {})                 \
  F(KxGePoint3d, chordPoint, setChordPoint, {})         \
  F(KxGePoint3d, overrideCenter, setOverrideCenter, {}) \
  F(KxGePoint3d, jogPoint, setJogPoint, {})
#define KXDB_RADIAL_LARGE_DIMENSION_MEMBERS(F, OWN) \
  KXDB_RADIAL_LARGE_DIMENSION_POINTS(F) KXDB_ARC_EXTENSION(F)

// Its line starts at a centre of its own and has a jog, for arcs whose centre is far away.
class KxDbRadialDimensionLarge : public KxDbDimension {
  KXRX_DECLARE(KxDbRadialDimensionLarge)
  KXDB_MEMBERS(KXDB_RADIAL_LARGE_DIMENSION_MEMBERS)
  KXDB_POINT_VISITING

 public:
  double measurement() const override;
  KxString measurementText() const override;

 private:
  void addParts(DimensionParts& parts) const override;
};
