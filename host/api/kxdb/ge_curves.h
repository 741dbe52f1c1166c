#pragma once

#include <memory>
#include <vector>

#include "kxdb/curves.h"

// Geometry on its own, without a drawing.

struct KxGeInterval {
  explicit KxGeInterval(double within = 1e-12) : tolerance(within) {}
  double length() const { return upperBound - lowerBound; }

  double lowerBound = 0;
  double upperBound = 0;
  double tolerance;
};

class KxGeEntity3d {
 public:
  enum Kind { kPosition, kLineSeg, kCircArc, kEllipArc, kComposite };

  virtual ~KxGeEntity3d();
  virtual Kind kind() const = 0;
  virtual std::unique_ptr<KxGeEntity3d> copy() const = 0;
  virtual void transformBy(const KxGeMatrix3d& transform) = 0;
  virtual bool isOn(const KxGePoint3d& point, const KxGeTol& tol = KxGeContext::gTol) const = 0;
};

class KxGePosition3d : public KxGeEntity3d {
 public:
  explicit KxGePosition3d(const KxGePoint3d& point) : point_(point) {}

  KxGePoint3d point3d() const { return point_; }

  Kind kind() const override { return kPosition; }
  std::unique_ptr<KxGeEntity3d> copy() const override { return std::make_unique<KxGePosition3d>(*this); }
  void transformBy(const KxGeMatrix3d& transform) override { point_ = transform * point_; }
  bool isOn(const KxGePoint3d& point, const KxGeTol& tol) const override {
    return point_.isEqualTo(point, tol);
  }

 private:
  KxGePoint3d point_;
};

class KxGeCurve3d : public KxGeEntity3d {
 public:
  virtual void getInterval(KxGeInterval& interval) const = 0;
  virtual KxGePoint3d evalPoint(double param) const = 0;
  // Of the point where the curve comes closest, always within its interval.
  virtual double paramOf(const KxGePoint3d& point) const = 0;
  virtual double length(double from, double to) const = 0;

  KxGePoint3d startPoint() const;
  KxGePoint3d endPoint() const;
  bool isClosed(const KxGeTol& tol = KxGeContext::gTol) const;
  bool isOn(const KxGePoint3d& point, const KxGeTol& tol = KxGeContext::gTol) const override;
};

// A line segment, whose parameter is the distance from its start, or an arc, whose parameter is an angle.
class KxGeSimpleCurve3d : public KxGeCurve3d {
 public:
  // One that bounds no shorter interval than it has goes on along the same line or circle.
  void setInterval(double lower, double upper);
  const KxDbCurvePiece& piece() const { return piece_; }

  void getInterval(KxGeInterval& interval) const override;
  KxGePoint3d evalPoint(double param) const override { return piece_.pointAt(param); }
  double paramOf(const KxGePoint3d& point) const override { return piece_.paramNear(point); }
  double length(double from, double to) const override { return piece_.lengthBetween(from, to); }
  void transformBy(const KxGeMatrix3d& transform) override;

 protected:
  explicit KxGeSimpleCurve3d(const KxDbCurvePiece& piece);

 private:
  KxDbCurvePiece piece_;
};

class KxGeLineSeg3d : public KxGeSimpleCurve3d {
 public:
  KxGeLineSeg3d(const KxGePoint3d& from, const KxGePoint3d& to);

  KxGeVector3d direction() const { return piece().u; }

  Kind kind() const override { return kLineSeg; }
  std::unique_ptr<KxGeEntity3d> copy() const override { return std::make_unique<KxGeLineSeg3d>(*this); }
};

class KxGeEllipArc3d : public KxGeSimpleCurve3d {
 public:
  // Of a piece that turns.
  explicit KxGeEllipArc3d(const KxDbCurvePiece& piece) : KxGeSimpleCurve3d(piece) {}

  KxGePoint3d center() const { return piece().origin; }
  KxGeVector3d normal() const { return piece().u.crossProduct(piece().v).normal(); }
  KxGeVector3d majorAxis() const { return piece().u; }
  double majorRadius() const { return piece().u.length(); }
  double minorRadius() const { return piece().v.length(); }

  Kind kind() const override { return kEllipArc; }
  std::unique_ptr<KxGeEntity3d> copy() const override { return std::make_unique<KxGeEllipArc3d>(*this); }
};

class KxGeCircArc3d : public KxGeEllipArc3d {
 public:
  using KxGeEllipArc3d::KxGeEllipArc3d;

  double radius() const { return majorRadius(); }

  Kind kind() const override { return kCircArc; }
  std::unique_ptr<KxGeEntity3d> copy() const override { return std::make_unique<KxGeCircArc3d>(*this); }
};

// Curves one behind the other. Its parameter begins at 0 and grows as much as theirs do.
class KxGeCompositeCurve3d : public KxGeCurve3d {
 public:
  using Curves = std::vector<std::unique_ptr<KxGeSimpleCurve3d>>;
  explicit KxGeCompositeCurve3d(Curves curves);

  const Curves& curves() const { return curves_; }
  double localToGlobalParam(double local, int index) const;
  double globalToLocalParam(double global, int& index) const;

  void getInterval(KxGeInterval& interval) const override;
  KxGePoint3d evalPoint(double param) const override;
  double paramOf(const KxGePoint3d& point) const override;
  double length(double from, double to) const override;
  void transformBy(const KxGeMatrix3d& transform) override;
  Kind kind() const override { return kComposite; }
  std::unique_ptr<KxGeEntity3d> copy() const override;

 private:
  void placeStarts();

  Curves curves_;
  std::vector<double> starts_;  // of each, and the end of the last
};

// Null for a curve of another kind, or one without an end.
std::unique_ptr<KxGeCurve3d> kxdbGeCurveOf(const KxDbCurve& curve);
