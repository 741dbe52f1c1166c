/*
 * Applies a matrix to the stored values of each kind of entity. Entities that keep only points
 * accept any matrix, while those with a radius, a text height or scale factors refuse one that is
 * not uniformly scaled and orthogonal, before anything is changed. Directions kept as an angle are
 * turned into vectors, transformed, and read back as an angle in the plane of the new normal.
 * Block references do the same with their whole matrix.
 */
#include <cmath>

#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/mtext.h"
#include "kxdb/point.h"
#include "kxdb/solid.h"
#include "kxdb/text.h"

namespace {

// A direction in the plane of a normal, as entities keep it: by its angle.
struct Facing {
  KxGeVector3d normal;
  double rotation;
};

KxGeVector3d direction(const Facing& facing) {
  return KxGeMatrix3d::planeToWorld(facing.normal) *
         KxGeVector3d{std::cos(facing.rotation), std::sin(facing.rotation), 0};
}

// The opposite of direction: goes back into the plane of the normal and reads the angle there,
// between -pi and pi. The length of the vector does not matter, so a scaled one needs no
// normalizing.
double angleOf(const KxGeVector3d& along, const KxGeVector3d& normal) {
  const KxGeVector3d flat = KxGeMatrix3d::planeToWorld(normal).inverse() * along;
  return std::atan2(flat.y, flat.x);
}

// The normal is brought back to length one, since the matrix may scale it. The angle must be
// measured against the new normal, because the zero direction depends on it.
Facing transformed(const KxGeMatrix3d& transform, const Facing& facing) {
  const KxGeVector3d normal = (transform * facing.normal).normal();
  return {normal, angleOf(transform * direction(facing), normal)};
}

}  // namespace

// For entities without a transform of their own. Drawing a block leaves out entities that answer
// this.
Kstx::ErrorStatus KxDbEntity::transformBy(const KxGeMatrix3d&) { return Kstx::eNotApplicable; }

Kstx::ErrorStatus KxDbLine::transformBy(const KxGeMatrix3d& transform) {
  setEndPoint(transform * endPoint());
  return setStartPoint(transform * startPoint());
}

Kstx::ErrorStatus KxDbCircle::transformBy(const KxGeMatrix3d& transform) {
  // Unequal factors would make an ellipse, which a centre, a radius and a normal cannot describe.
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  setRadius(radius() * transform.scale());
  setNormal((transform * normal()).normal());
  return setCenter(transform * center());
}

Kstx::ErrorStatus KxDbPoint::transformBy(const KxGeMatrix3d& transform) {
  setNormal((transform * normal()).normal());
  return setPosition(transform * position());
}

Kstx::ErrorStatus KxDbSolid::transformBy(const KxGeMatrix3d& transform) {
  KxArray<KxGePoint3d> corners = points();
  for (KxGePoint3d& corner : corners) corner = transform * corner;
  return setPoints(corners);
}

Kstx::ErrorStatus KxDbText::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  const Facing facing = transformed(transform, {normal(), rotation()});
  setNormal(facing.normal);
  setRotation(facing.rotation);
  setHeight(height() * transform.scale());
  return setPosition(transform * position());
}

Kstx::ErrorStatus KxDbMText::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  setNormal((transform * normal()).normal());
  // Only the direction is kept, so scaling is taken out here and goes into the sizes below
  // instead.
  setDirection((transform * direction()).normal());
  const double scale = transform.scale();
  setTextHeight(textHeight() * scale);
  setWidth(width() * scale);
  setHeight(height() * scale);
  setColumnWidth(getColumnWidth() * scale);
  setColumnGutterWidth(getColumnGutterWidth() * scale);
  // Only columns with a height of their own are scaled; zero stays as it is.
  for (int i = 0; i < getColumnCount(); ++i)
    if (const double own = getColumnHeight(i); own > 0) setColumnHeight(i, own * scale);
  return setLocation(transform * location());
}

KxGeMatrix3d KxDbBlockReference::blockTransform() const {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(blockTableRecord());
  const KxGeVector3d base = block ? block->origin().asVector() : KxGeVector3d();
  const KxGeVector3d scale = scaleFactors();
  // Read from right to left: the base point goes to the origin, then come scaling, rotation about
  // z, the plane of the normal and the move to the position. With base (1, 0, 0), factors 2, a
  // quarter turn, normal z and position (10, 0, 0), the point (3, 0, 0) goes through (2, 0, 0),
  // (4, 0, 0) and (0, 4, 0) to (10, 4, 0). The base point itself always lands on the position.
  return KxGeMatrix3d::translation(position().asVector()) * KxGeMatrix3d::planeToWorld(normal()) *
         KxGeMatrix3d::rotation(rotation(), KxGeVector3d::kZAxis) *
         KxGeMatrix3d::alignment({}, {scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}) *
         KxGeMatrix3d::translation(-base);
}

// A mirrored block lies on its back, and is turned over by a negative factor.
Kstx::ErrorStatus KxDbBlockReference::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  // Taken before any setter, since blockTransform reads the values that are replaced below.
  const KxGeMatrix3d whole = transform * blockTransform();
  const KxGeVector3d x = whole * KxGeVector3d::kXAxis, y = whole * KxGeVector3d::kYAxis,
                     z = whole * KxGeVector3d::kZAxis;
  const KxGeVector3d up = x.crossProduct(y).normal();
  setNormal(up);
  setRotation(angleOf(x, up));
  // Lengths are positive, so x and y lose any sign and z carries the mirroring. Mirroring x of a
  // plain block gives x = (-1, 0, 0) and y = (0, 1, 0), so up is (0, 0, -1). As z still points up,
  // its factor becomes -1.
  setScaleFactors({x.length(), y.length(), std::copysign(z.length(), z.dotProduct(up))});
  // The position is the image of the base point, so it is transformed directly and not read from
  // the matrix.
  return setPosition(transform * position());
}
