/*
 * Turns the calls that a drawable makes into elements in world coordinates. draw() sets up fresh
 * traits and lets the drawable draw; its shapes come back through polyline(), polygon(), text()
 * and the like, which convert the points and hand them to add(). There the current colour is
 * attached and what lies behind the camera is cut off. Nested drawables share the traits and the
 * stack of transforms, so pushes and pops have to pair up.
 */
#include "host/kxgi/picture.h"

#include <utility>

#include "host/kxgi/shapes.h"
#include "host/kxgs/camera_plane.h"
#include "kxdb/database.h"
#include "kxdb/services.h"
#include "kxdb/view_records.h"

Picture::Picture(const KxGsView& view, KxInterrupt* interrupt)
    : interrupt_(interrupt),
      halfField_{view.fieldWidth() / 2, view.fieldHeight() / 2},
      eyeToWorld_(view.viewingMatrix().inverse()),
      worldToDevice_(view.worldToDeviceMatrix()) {
  view.getClientViewInfo(client_);
}

void Picture::draw(KxGiDrawable& drawable) {
  // A nested drawable starts from plain traits instead of inheriting; the outer one gets its own
  // back at the end.
  const KxGiSubEntityTraits before = std::exchange(traits_, {});
  drawable.setAttributes(&traits_);
  if (!drawable.worldDraw(this)) {
    // Only a drawable that isn't done after worldDraw() is drawn for this view. clear() doesn't
    // reset the flag.
    dependsOnView_ = true;
    drawable.viewportDraw(this);
  }
  traits_ = before;
}

void Picture::getViewportCorners(KxGePoint2d& lowerLeft, KxGePoint2d& upperRight) const {
  lowerLeft = {-halfField_.x, -halfField_.y};
  upperRight = halfField_;
}

KxDbObjectId Picture::viewportObjectId() const {
  return client_.viewportObjectId.isNull()
             ? kxdbGetCurVportTableRecordId(kxdbHostApplicationServices()->workingDatabase())
             : client_.viewportObjectId;
}

// Both units lie square to the line of sight.
KxGePoint2d Picture::pixelsInUnitSquare(const KxGePoint3d& point) const {
  // Measures how far the point moves on the screen for one unit along the eye's x and y axes. The
  // lengths hold in a twisted view too: at 3 pixels per unit both are 3.
  const KxGePoint3d at = modelToWorld_.back() * point;
  const KxGePoint3d origin = worldToDevice_ * at;
  const KxGePoint3d right = worldToDevice_ * (at + eyeToWorld_ * KxGeVector3d::kXAxis);
  const KxGePoint3d up = worldToDevice_ * (at + eyeToWorld_ * KxGeVector3d::kYAxis);
  return {std::hypot(right.x - origin.x, right.y - origin.y), std::hypot(up.x - origin.x, up.y - origin.y)};
}

void Picture::pushModelTransform(const KxGeMatrix3d& modelToWorld) {
  // The new transform applies first, then those around it.
  modelToWorld_.push_back(modelToWorld_.back() * modelToWorld);
}

std::vector<KxGePoint3d> Picture::fromModel(int count, const KxGePoint3d* points) const {
  std::vector<KxGePoint3d> world;
  for (int i = 0; i < count; ++i) world.push_back(modelToWorld_.back() * points[i]);
  return world;
}

void Picture::add(Element::Shape shape, std::vector<KxGePoint3d> points) {
  const KxCmEntityColor color = traits_.trueColor();
  if (areBeforeCamera(worldToDevice_, points)) {
    // An empty list counts as being before the camera, so it ends here and front() below has a
    // point to return.
    if (!points.empty()) elements_.push_back({color, shape, std::move(points)});
    return;
  }
  reachesBehind_ = true;
  const bool isArea = shape == Element::Area || shape == Element::Character;
  // Once cut, an outline is no longer closed, so its last side has to be a real one. If only C of
  // A, B, C, D is behind, A-B-C-D-A leaves two lines: from A past B to the cut, and from the cut
  // past D to A.
  if (shape == Element::Outline) points.push_back(points.front());
  for (std::vector<KxGePoint3d>& part : partsBeforeCamera(worldToDevice_, points, isArea))
    elements_.push_back({color, isArea ? shape : Element::Line, std::move(part)});
}

void Picture::polyline(int count, const KxGePoint3d* points) { add(Element::Line, fromModel(count, points)); }

void Picture::addPolygon(std::vector<KxGePoint3d> points) {
  add(traits_.fillType() == kKxGiFillAlways ? Element::Area : Element::Outline, std::move(points));
}

void Picture::polygon(int count, const KxGePoint3d* points) { addPolygon(fromModel(count, points)); }

void Picture::circle(const KxGePoint3d& center, double radius, const KxGeVector3d& normal) {
  const std::vector<KxGePoint3d> corners = cornersOfCircle(center, radius, normal);
  add(Element::Outline, fromModel(static_cast<int>(corners.size()), corners.data()));
}

// Each character is the box around its ink.
void Picture::text(const KxGePoint3d& position, const KxGeVector3d& normal, const KxGeVector3d& direction,
                   double height, double widthFactor, double oblique, const wchar_t* text) {
  const TextAxes axes(normal, direction, height, widthFactor, oblique);
  // The line kept in texts_ needs world coordinates here, while the boxes stay in the model's
  // until fromModel() converts them.
  const KxGeMatrix3d& toWorld = modelToWorld_.back();
  std::vector<CharacterBox> boxes = layOutLine(text).ink;
  const KxGePoint3d start = toWorld * position;
  const KxGeVector3d right = toWorld * axes.right, up = toWorld * axes.up;
  const double length = boxes.empty() ? 0 : boxes.back().right;
  // A text is kept whole or not at all: its start, top and end must be before the camera. Its
  // letters are still added below and cut one by one.
  if (areBeforeCamera(worldToDevice_, {start, start + up, start + right * length}))
    texts_.push_back({text, start, right, up, traits_.trueColor()});
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  if (drawing && drawing->qtextmode() && !boxes.empty())  // one for the whole line
    boxes = {{.left = boxes.front().left, .right = boxes.back().right, .ascent = 1}};
  for (const CharacterBox& box : boxes)
    add(Element::Character, fromModel(4, cornersOfInk(box, position, axes).data()));
}

std::vector<KxGePoint3d> Picture::fromEye(int count, const KxGePoint3d* points) const {
  std::vector<KxGePoint3d> world;
  // The points are relative to the eye, so the model transforms don't apply.
  for (int i = 0; i < count; ++i) world.push_back(eyeToWorld_ * points[i]);
  return world;
}

void Picture::polylineEye(int count, const KxGePoint3d* points) {
  add(Element::Line, fromEye(count, points));
}
void Picture::polygonEye(int count, const KxGePoint3d* points) { addPolygon(fromEye(count, points)); }

// The area that it takes.
void Picture::image(unsigned, const KxGePoint3d& corner, const KxGeVector3d& width,
                    const KxGeVector3d& height) {
  // In order around the edge, as an area needs them; the fill type doesn't matter here.
  const KxGePoint3d corners[] = {corner, corner + width, corner + width + height, corner + height};
  add(Element::Area, fromModel(4, corners));
}
