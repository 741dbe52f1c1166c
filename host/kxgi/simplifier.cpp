/*
 * Reduces all that a drawable draws to two kinds of output for a destination: polylines and shells
 * of one face. setAttributes() has to come before the drawing, as it sets the traits and the kind
 * of font on which polygon() and text() base their choice. Points are brought into world
 * coordinates by inWorld() before addOutline() or addArea() passes them on. Without a destination
 * nothing comes out.
 */
#include "kxgi/simplifier.h"

#include "host/host.h"
#include "host/kxcore/variables.h"
#include "host/kxgi/shapes.h"
#include "kxdb/entity.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "kxdb/text_style.h"
#include "kxgi/text_style.h"

KxGiGeometrySimplifier::~KxGiGeometrySimplifier() = default;
KxGiBaseVectorizer::~KxGiBaseVectorizer() = default;

bool KxGiGeometrySimplifier::fillMode() const {
  // The variable is looked up in the context's database, or without one if there is no context. It
  // must hold a short; if it isn't found, the mode counts as off.
  const auto mode = Host::current().variables.get(L"FILLMODE", context_ ? context_->database() : nullptr);
  return mode && std::get<short>(*mode) != 0;
}

void KxGiGeometrySimplifier::polylineOut(int, const KxGePoint3d*) {}
void KxGiGeometrySimplifier::shellProc(int, const KxGePoint3d*, int, const int*, const void*, const void*,
                                       const void*) {}

namespace {

bool hasShapeFont(KxDbObjectId textStyle) {
  KxGiTextStyle style;
  // The order matters: the font is asked for only once the style could be read and turned out not
  // to be TrueType. A style that can't be read counts as having no shape font.
  return giFromDbTextStyle(style, textStyle) == Kstx::eOk && !style.isTtfFont() &&
         style.getFont()->isShapeFile;
}

}  // namespace

void KxGiBaseVectorizer::setAttributes(KxGiDrawable* drawable) {
  // Reset first, so that nothing of the previous drawable remains, even when there is no new one.
  traits_ = {};
  hasShapeFont_ = false;
  if (!drawable) return;
  drawable->setAttributes(&traits_);
  // Comes after the drawable's own setAttributes(), so the entity's colour wins.
  if (const auto* entity = KxDbEntity::cast(drawable)) traits_.setTrueColor(entity->color());
  if (const auto* text = KxDbText::cast(drawable)) hasShapeFont_ = hasShapeFont(text->textStyle());
  if (const auto* text = KxDbMText::cast(drawable)) hasShapeFont_ = hasShapeFont(text->textStyle());
}

void KxGiBaseVectorizer::getViewportCorners(KxGePoint2d& lowerLeft, KxGePoint2d& upperRight) const {
  // There is no view here, so the viewport has no extent.
  lowerLeft = upperRight = {};
}

void KxGiBaseVectorizer::pushModelTransform(const KxGeMatrix3d& modelToWorld) {
  modelToWorld_.push_back(modelToWorld_.back() * modelToWorld);
}

std::vector<KxGePoint3d> KxGiBaseVectorizer::inWorld(int count, const KxGePoint3d* points) const {
  std::vector<KxGePoint3d> world;
  for (int i = 0; i < count; ++i) world.push_back(modelToWorld_.back() * points[i]);
  return world;
}

void KxGiBaseVectorizer::polyline(int count, const KxGePoint3d* points) {
  // The converted points live only until the call returns; a destination that needs them longer
  // must copy them.
  if (destination_) destination_->polylineOut(count, inWorld(count, points).data());
}

void KxGiBaseVectorizer::addOutline(std::vector<KxGePoint3d> corners) {
  if (corners.empty() || !destination_) return;
  // Closes the outline: four corners go out as five points.
  corners.push_back(corners.front());
  destination_->polylineOut(static_cast<int>(corners.size()), corners.data());
}

void KxGiBaseVectorizer::addArea(const std::vector<KxGePoint3d>& corners) {
  const int count = static_cast<int>(corners.size());
  // The face list starts with the number of corners, followed by their indices: three corners give
  // 3, 0, 1, 2, which is four entries.
  std::vector<int> face{count};
  for (int i = 0; i < count; ++i) face.push_back(i);
  if (destination_)
    destination_->shellProc(count, corners.data(), count + 1, face.data(), nullptr, nullptr, nullptr);
}

void KxGiBaseVectorizer::polygon(int count, const KxGePoint3d* points) {
  if (traits_.fillType() == kKxGiFillAlways)
    addArea(inWorld(count, points));
  else
    addOutline(inWorld(count, points));
}

void KxGiBaseVectorizer::circle(const KxGePoint3d& center, double radius, const KxGeVector3d& normal) {
  const std::vector<KxGePoint3d> corners = cornersOfCircle(center, radius, normal);
  // A circle stays an outline whatever the fill type, and goes out as 65 points.
  addOutline(inWorld(static_cast<int>(corners.size()), corners.data()));
}

// Each character is the box around its ink: an outline in fonts that draw lines, an area in others.
void KxGiBaseVectorizer::text(const KxGePoint3d& position, const KxGeVector3d& normal,
                              const KxGeVector3d& direction, double height, double widthFactor,
                              double oblique, const wchar_t* text) {
  const TextAxes axes(normal, direction, height, widthFactor, oblique);
  for (const CharacterBox& box : layOutLine(text).ink) {
    const std::vector<KxGePoint3d> corners = inWorld(4, cornersOfInk(box, position, axes).data());
    if (hasShapeFont_)
      addOutline(corners);
    else
      addArea(corners);
  }
}

void KxGiBaseVectorizer::draw(KxGiDrawable& part) {
  // setAttributes() overwrites both values, so both are saved; otherwise the rest of the outer
  // drawable would continue with the part's colour and font.
  const KxGiSubEntityTraits before = traits_;
  const bool shapeFontBefore = hasShapeFont_;
  setAttributes(&part);
  if (!part.worldDraw(this)) part.viewportDraw(this);
  traits_ = before;
  hasShapeFont_ = shapeFontBefore;
}

void KxGiBaseVectorizer::image(unsigned, const KxGePoint3d& corner, const KxGeVector3d& width,
                               const KxGeVector3d& height) {
  const KxGePoint3d corners[] = {corner, corner + width, corner + width + height, corner + height};
  // Filled whatever the fill type.
  addArea(inWorld(4, corners));
}
