#pragma once

#include "kxbase/geometry.h"
#include "kxdb/solid.h"

// Points in the hatch's plane, each with the bulge of the segment that starts there.
struct KxDbHatchLoop {
  int type = 0;  // 1 for an outer one, 2 for a polyline; both bits may be set
  KxArray<KxGePoint2d> vertices = KxArray<KxGePoint2d>();
  KxArray<double> bulges = KxArray<double>();

  friend bool operator==(const KxDbHatchLoop&, const KxDbHatchLoop&) = default;
};

// A gradient has one colour and its tint, or two colours.
#define KXDB_HATCH_MEMBERS(F, OWN)                                 \
  OWN(KxArray<KxDbHatchLoop>, loops, KxArray<KxDbHatchLoop>())     \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)         \
  F(double, elevation, setElevation, 0)                            \
  OWN(KxString, patternName, L"SOLID")                             \
  OWN(int, patternType, 1)                                         \
  F(double, patternScale, setPatternScale, 1)                      \
  F(double, patternAngle, setPatternAngle, 0)                      \
  F(KxString, gradientName, setGradientName, {})                   \
  F(double, gradientAngle, setGradientAngle, 0)                    \
  F(double, gradientShift, setGradientShift, 0)                    \
  F(bool, getGradientOneColorMode, setGradientOneColorMode, false) \
  F(double, getShadeTintValue, setShadeTintValue, 1)               \
  OWN(KxArray<KxCmColor>, gradientColors, KxArray<KxCmColor>())    \
  OWN(KxArray<KxDbSoftPointerId>, outlines, KxArray<KxDbSoftPointerId>())

// An area filled with a pattern. One without loops has the shape that a solid has.
class KxDbHatch : public KxDbSolid {
  KXRX_DECLARE(KxDbHatch)
  KXDB_MEMBERS(KXDB_HATCH_MEMBERS)

 public:
  static constexpr int kPreDefined = 1;               // a type of pattern
  static constexpr int kExternal = 1, kPolyline = 2;  // the bits of a loop's type

  int numLoops() const { return loops_.length(); }
  Kstx::ErrorStatus appendLoop(int type, const KxArray<KxGePoint2d>& vertices, const KxArray<double>& bulges);

  // Fills closed curves instead of what it filled before; none when one of them isn't closed. Those that have
  // it as a persistent reactor are followed when they change.
  Kstx::ErrorStatus fillOutlines(const KxArray<KxDbObjectId>& curves);
  KxArray<KxDbObjectId> followedOutlines() const;
  int lostOutlines() const;  // how many are erased
  // To be called after a change of one of them. While others are erased it stays as it is, and follows them
  // again when they come back. Fails when it can't follow any more.
  Kstx::ErrorStatus follow(KxDbObjectId changed);
  // It stays as it is, whatever becomes of them.
  Kstx::ErrorStatus leaveOutlines() { return change(outlines_, KxArray<KxDbSoftPointerId>()); }

  KxString patternName() const { return patternName_; }
  Kstx::ErrorStatus setPattern(int type, const KxString& name);

  bool isGradient() const { return !gradientName_.isEmpty(); }
  const KxArray<KxCmColor>& getGradientColors() const { return gradientColors_; }
  Kstx::ErrorStatus setGradientColors(const KxArray<KxCmColor>& colors) {
    return change(gradientColors_, colors);
  }

  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;

 private:
  // Fills one of its outlines as it is now.
  Kstx::ErrorStatus fillAgain(KxDbObjectId outline);
};
