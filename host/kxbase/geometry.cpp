/*
 * Matrix algebra in which points are columns: in a * b the right factor acts first, and the fourth
 * column holds a translation, which points take on and vectors leave out. A default matrix is the
 * identity, so the factories set just the entries that differ. Scaling and rotation are built
 * about the origin and then passed through about() to hold another centre.
 */
#include "kxbase/geometry.h"

#include <utility>

const KxGeTol KxGeContext::gTol;
const KxGeVector3d KxGeVector3d::kXAxis{1, 0, 0};
const KxGeVector3d KxGeVector3d::kYAxis{0, 1, 0};
const KxGeVector3d KxGeVector3d::kZAxis{0, 0, 1};
const KxGePoint3d KxGePoint3d::kOrigin;
const KxGeMatrix3d KxGeMatrix3d::kIdentity;

namespace {

// Keeps the centre where it is.
KxGeMatrix3d about(const KxGePoint3d& centre, const KxGeMatrix3d& change) {
  // Read from the right: the centre goes to the origin, the change acts there, and the centre goes
  // back. Scaling by 2 about x = 3 takes 5 to 2, 4 and then 7, while 3 stays 3.
  return KxGeMatrix3d::translation(centre.asVector()) * change *
         KxGeMatrix3d::translation(-centre.asVector());
}

}  // namespace

KxGeMatrix3d KxGeMatrix3d::translation(const KxGeVector3d& by) {
  KxGeMatrix3d m;
  m.entry[0][3] = by.x;
  m.entry[1][3] = by.y;
  m.entry[2][3] = by.z;
  return m;
}

KxGeMatrix3d KxGeMatrix3d::scaling(double factor, const KxGePoint3d& centre) {
  KxGeMatrix3d m;
  for (int i = 0; i < 3; ++i) m.entry[i][i] = factor;
  return about(centre, m);
}

KxGeMatrix3d KxGeMatrix3d::rotation(double angle, const KxGeVector3d& axis, const KxGePoint3d& centre) {
  const KxGeVector3d a = axis.normal();
  // Without a direction to turn about the result is the identity, whatever the angle.
  if (a == KxGeVector3d()) return {};
  const double c = std::cos(angle), s = std::sin(angle), t = 1 - c;
  // The formula holds only for an axis of length 1, hence the normal() above. For the z axis the
  // first two rows become c, -s and s, c, so a positive angle turns x towards y.
  const KxGeMatrix3d m{{{t * a.x * a.x + c, t * a.x * a.y - s * a.z, t * a.x * a.z + s * a.y, 0},
                        {t * a.x * a.y + s * a.z, t * a.y * a.y + c, t * a.y * a.z - s * a.x, 0},
                        {t * a.x * a.z - s * a.y, t * a.y * a.z + s * a.x, t * a.z * a.z + c, 0},
                        {0, 0, 0, 1}}};
  return about(centre, m);
}

// The z axis goes to the normal. Taking y as z cross x, in this order, makes the frame
// right-handed, so nothing is mirrored.
KxGeMatrix3d KxGeMatrix3d::planeToWorld(const KxGeVector3d& normal) {
  const KxGeVector3d z = normal.normal(), x = z.perpVector();
  return alignment({}, x, z.crossProduct(x), z);
}

// The three axes become the columns, so (1, 0, 0) as a vector goes to x and the zero point to the
// origin. The axes are taken as they are, neither brought to length 1 nor checked for right
// angles.
KxGeMatrix3d KxGeMatrix3d::alignment(const KxGePoint3d& origin, const KxGeVector3d& x, const KxGeVector3d& y,
                                     const KxGeVector3d& z) {
  return {{{x.x, y.x, z.x, origin.x}, {x.y, y.y, z.y, origin.y}, {x.z, y.z, z.z, origin.z}, {0, 0, 0, 1}}};
}

// Of the upper left 3 by 3 part, so a translation has no effect on it. It is negative when the
// matrix mirrors and 0 when it flattens space.
double KxGeMatrix3d::det() const {
  const auto& e = entry;
  return e[0][0] * (e[1][1] * e[2][2] - e[1][2] * e[2][1]) -
         e[0][1] * (e[1][0] * e[2][2] - e[1][2] * e[2][0]) +
         e[0][2] * (e[1][0] * e[2][1] - e[1][1] * e[2][0]);
}

// Row steps turn the left half into the identity, and the same steps turn the identity on the
// right into the inverse. A matrix without an inverse comes back unchanged.
KxGeMatrix3d KxGeMatrix3d::inverse() const {
  double left[4][4], right[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j) left[i][j] = entry[i][j];
  for (int column = 0; column < 4; ++column) {
    int pivot = column;
    // The largest entry left in the column becomes the pivot: dividing by a small one would
    // magnify rounding, and a 0 on the diagonal alone doesn't mean that there is no inverse.
    for (int row = column + 1; row < 4; ++row)
      if (std::abs(left[row][column]) > std::abs(left[pivot][column])) pivot = row;
    if (left[pivot][column] == 0) return *this;
    std::swap(left[pivot], left[column]);
    std::swap(right[pivot], right[column]);
    // Copied first, because the loop changes this very entry to 1 on its way; the factor below is
    // copied for the same reason.
    const double scale = left[column][column];
    for (int j = 0; j < 4; ++j) {
      left[column][j] /= scale;
      right[column][j] /= scale;
    }
    for (int row = 0; row < 4; ++row) {
      if (row == column) continue;
      const double factor = left[row][column];
      for (int j = 0; j < 4; ++j) {
        left[row][j] -= factor * left[column][j];
        right[row][j] -= factor * right[column][j];
      }
    }
  }
  KxGeMatrix3d result;
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j) result.entry[i][j] = right[i][j];
  return result;
}

KxGeMatrix3d operator*(const KxGeMatrix3d& a, const KxGeMatrix3d& b) {
  KxGeMatrix3d m;
  for (int i = 0; i < 4; ++i)
    for (int j = 0; j < 4; ++j) {
      // The new matrix starts as the identity, so its ones must go before the sum.
      m.entry[i][j] = 0;
      for (int k = 0; k < 4; ++k) m.entry[i][j] += a.entry[i][k] * b.entry[k][j];
    }
  return m;
}

KxGePoint3d operator*(const KxGeMatrix3d& m, const KxGePoint3d& p) {
  const auto row = [&](int i) {
    return m.entry[i][0] * p.x + m.entry[i][1] * p.y + m.entry[i][2] * p.z + m.entry[i][3];
  };
  const double w = row(3);
  // A perspective matrix gives a w other than 1, by which the point is divided. A w of 0 has no
  // finite point, and the coordinates stay undivided.
  return w == 0 || w == 1 ? KxGePoint3d{row(0), row(1), row(2)}
                          : KxGePoint3d{row(0) / w, row(1) / w, row(2) / w};
}

// The fourth column is left out, since moving space doesn't change a direction, and there is no
// division by w.
KxGeVector3d operator*(const KxGeMatrix3d& m, const KxGeVector3d& v) {
  const auto row = [&](int i) { return m.entry[i][0] * v.x + m.entry[i][1] * v.y + m.entry[i][2] * v.z; };
  return {row(0), row(1), row(2)};
}

// Measured along x alone, so it speaks for the other directions only where isUniScaledOrtho()
// holds.
double KxGeMatrix3d::scale() const { return (*this * KxGeVector3d::kXAxis).length(); }

bool KxGeMatrix3d::isUniScaledOrtho(const KxGeTol& tol) const {
  const KxGeVector3d x = *this * KxGeVector3d::kXAxis, y = *this * KxGeVector3d::kYAxis,
                     z = *this * KxGeVector3d::kZAxis;
  // Squares and products of the axes grow with the square of the scale, and so does what is
  // allowed: at scale 10 it is 100 times equalVector. Below scale 1 it stays at equalVector. A
  // mirroring matrix passes too, as the turning sense isn't looked at.
  const double square = x.dotProduct(x), allowed = tol.equalVector * std::max(square, 1.0);
  const auto isZero = [&](double value) { return std::abs(value) <= allowed; };
  return square > 0 && isZero(y.dotProduct(y) - square) && isZero(z.dotProduct(z) - square) &&
         isZero(x.dotProduct(y)) && isZero(y.dotProduct(z)) && isZero(z.dotProduct(x));
}
