#pragma once

#include <cmath>

struct KxGeTol {
  double equalPoint = 1e-10;
  double equalVector = 1e-10;
};

struct KxGeContext {
  static const KxGeTol gTol;
};

struct KxGePoint2d {
  double x = 0;
  double y = 0;

  friend bool operator==(const KxGePoint2d&, const KxGePoint2d&) = default;
};

struct KxGeVector3d {
  double x = 0;
  double y = 0;
  double z = 0;

  static const KxGeVector3d kXAxis;
  static const KxGeVector3d kYAxis;
  static const KxGeVector3d kZAxis;

  double length() const { return std::sqrt(dotProduct(*this)); }
  double dotProduct(const KxGeVector3d& v) const { return x * v.x + y * v.y + z * v.z; }
  KxGeVector3d crossProduct(const KxGeVector3d& v) const {
    return {y * v.z - z * v.y, z * v.x - x * v.z, x * v.y - y * v.x};
  }
  bool isZeroLength(const KxGeTol& tol = KxGeContext::gTol) const { return length() <= tol.equalVector; }
  // The vector itself when it has no length.
  KxGeVector3d normal() const {
    const double l = length();
    return l > 0 ? KxGeVector3d{x / l, y / l, z / l} : *this;
  }

  // At a right angle to it: for the normal of a plane the x axis that the plane has by itself.
  KxGeVector3d perpVector() const {
    constexpr double kNearZ = 1.0 / 64;
    const KxGeVector3d n = normal();
    const bool isNearZ = std::abs(n.x) < kNearZ && std::abs(n.y) < kNearZ;
    return (isNearZ ? KxGeVector3d{0, 1, 0} : KxGeVector3d{0, 0, 1}).crossProduct(n).normal();
  }

  // From 0 to pi; about a reference vector from 0 to 2 pi. 0 where one of them has no length.
  double angleTo(const KxGeVector3d& v) const;
  double angleTo(const KxGeVector3d& v, const KxGeVector3d& about) const;
  KxGeVector3d rotateBy(double angle, const KxGeVector3d& axis) const;

  friend KxGeVector3d operator+(const KxGeVector3d& a, const KxGeVector3d& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
  }
  friend KxGeVector3d operator-(const KxGeVector3d& a, const KxGeVector3d& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
  }
  friend KxGeVector3d operator-(const KxGeVector3d& a) { return {-a.x, -a.y, -a.z}; }
  friend KxGeVector3d operator*(const KxGeVector3d& v, double f) { return {v.x * f, v.y * f, v.z * f}; }
  friend bool operator==(const KxGeVector3d&, const KxGeVector3d&) = default;
};

struct KxGePlane;

struct KxGePoint3d {
  double x = 0;
  double y = 0;
  double z = 0;

  static const KxGePoint3d kOrigin;

  KxGeVector3d asVector() const { return {x, y, z}; }
  double distanceTo(const KxGePoint3d& p) const { return (*this - p).length(); }
  bool isEqualTo(const KxGePoint3d& p, const KxGeTol& tol = KxGeContext::gTol) const {
    return distanceTo(p) <= tol.equalPoint;
  }
  // Onto a plane along a vector; the point itself when that never gets there.
  KxGePoint3d project(const KxGePlane& plane, const KxGeVector3d& along) const;

  friend KxGeVector3d operator-(const KxGePoint3d& a, const KxGePoint3d& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
  }
  friend KxGePoint3d operator+(const KxGePoint3d& p, const KxGeVector3d& v) {
    return {p.x + v.x, p.y + v.y, p.z + v.z};
  }
  friend KxGePoint3d operator-(const KxGePoint3d& p, const KxGeVector3d& v) { return p + -v; }
  friend bool operator==(const KxGePoint3d&, const KxGePoint3d&) = default;
};

// Rows of coefficients; points are columns with a fourth coordinate of 1.
struct KxGeMatrix3d {
  double entry[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

  static const KxGeMatrix3d kIdentity;
  static KxGeMatrix3d translation(const KxGeVector3d& by);
  static KxGeMatrix3d scaling(double factor, const KxGePoint3d& centre = {});
  static KxGeMatrix3d rotation(double angle, const KxGeVector3d& axis, const KxGePoint3d& centre = {});
  // From the plane through the origin with this normal, whose x axis follows from the normal alone.
  static KxGeMatrix3d planeToWorld(const KxGeVector3d& normal);
  static KxGeMatrix3d alignment(const KxGePoint3d& origin, const KxGeVector3d& x, const KxGeVector3d& y,
                                const KxGeVector3d& z);

  // The matrix itself when it has no inverse.
  KxGeMatrix3d inverse() const;
  double det() const;
  // Whether it keeps all angles, and the factor by which it then changes all lengths.
  bool isUniScaledOrtho(const KxGeTol& tol = KxGeContext::gTol) const;
  double scale() const;

  friend KxGeMatrix3d operator*(const KxGeMatrix3d& a, const KxGeMatrix3d& b);
  friend KxGePoint3d operator*(const KxGeMatrix3d& m, const KxGePoint3d& p);
  friend KxGeVector3d operator*(const KxGeMatrix3d& m, const KxGeVector3d& v);
  friend bool operator==(const KxGeMatrix3d&, const KxGeMatrix3d&) = default;
};
