/*
 * Carries points between the text's layout, the world and the pixels of the view, and decides
 * where the edited text is shown. displayTransform_ lies between layout-to-world and
 * world-to-device, and updateDisplayTransform leaves it the identity while the text can be read in
 * place. Otherwise it is built from a magnified turn towards the user and a shift that brings the
 * caret into view. Picks and the caret are mapped through it, so it must be up to date before they
 * are converted.
 */
#include "text/editor/display.h"

#include <numbers>

#include "access/host_view.h"
#include "access/round.h"
#include "access/screen_area.h"
#include "access/variables.h"
#include "kxbase/error.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/text_lines.h"
#include "text/model/tolerance.h"

namespace {

constexpr double kSmallest = 12, kLargest = 500;  // readable letters, in pixels
constexpr double kSteepest = std::numbers::pi / 4;
constexpr int kFixedOnRequest = 2;  // of MTEXTFIXED: texts that can't be read are shown elsewhere

bool isFinite(const KxGePoint3d& p) { return std::isfinite(p.x) && std::isfinite(p.y) && std::isfinite(p.z); }

KxGeMatrix3d frameOf(const KxGeVector3d& x, const KxGeVector3d& z) {
  return KxGeMatrix3d::alignment({}, x, z.crossProduct(x).normal(), z);
}

std::optional<POINT> pixel(const KxGePoint3d& p) try {
  // No pixel comes back for a point that isn't finite or that roundToInt rejects with a KxError.
  return isFinite(p) ? std::optional(POINT{roundToInt(p.x), roundToInt(p.y)}) : std::nullopt;
} catch (const KxError&) {
  return std::nullopt;
}

}  // namespace

std::optional<KxGeMatrix3d> InplaceDisplay::textToPixels() const {
  const KxGsView* view = currentGraphicsView();
  if (!view) return std::nullopt;
  // The matrices act from right to left: layout to world, then the display transform, then world
  // to pixels.
  return view->worldToDeviceMatrix() * displayTransform_ * session_.model->layoutToWorld();
}

std::optional<KxGePoint3d> InplaceDisplay::pointUnder(int x, int y, const KxGeMatrix3d& toWorld, double z) {
  const KxGsView* view = currentGraphicsView();
  if (!view) return std::nullopt;
  const KxGeMatrix3d fromPixels = (view->worldToDeviceMatrix() * toWorld).inverse();
  const KxGePoint3d front = fromPixels * KxGePoint3d{static_cast<double>(x), static_cast<double>(y), 0};
  const KxGePoint3d back = fromPixels * KxGePoint3d{static_cast<double>(x), static_cast<double>(y), 1};
  // Depths 0 and 1 under the pixel give two points on the line of sight, and the hit is where that
  // line crosses the plane at z: from 10 to -10 with z = 5 the share is (5 - 10) / -20 = 0.25. A
  // line parallel to the plane divides by zero, which isFinite catches.
  const KxGePoint3d hit = front + (back - front) * ((z - front.z) / (back.z - front.z));
  return isFinite(hit) ? std::optional(hit) : std::nullopt;
}

KxGePoint3d InplaceDisplay::screenToText(int x, int y) const {
  const TextEditorColumn* column = session_.model->columns().column(0);
  if (!column) return {};
  const KxGeMatrix3d toWorld = displayTransform_ * session_.model->layoutToWorld();
  return pointUnder(x, y, toWorld, column->frame.origin.z).value_or(KxGePoint3d());
}

KxGePoint3d InplaceDisplay::screenToWorld(int x, int y) const {
  return displayTransform_ * (session_.model->layoutToWorld() * screenToText(x, y));
}

std::optional<POINT> InplaceDisplay::textToScreen(const KxGePoint3d& point) const {
  const auto toPixels = textToPixels();
  return toPixels ? pixel(*toPixels * point) : std::nullopt;
}

double InplaceDisplay::heightInPixels() const {
  const KxDbMText& text = *session_.model->mtext();
  const KxGeMatrix3d toPixels =
      currentGraphicsView()->worldToDeviceMatrix() * session_.model->layoutToWorld();
  const KxGePoint3d top = toPixels * text.location();
  const KxGePoint3d foot = toPixels * (text.location() - KxGeVector3d{0, text.textHeight(), 0});
  return std::hypot(top.x - foot.x, top.y - foot.y);
}

bool InplaceDisplay::isUpright() const {
  const KxGsView& view = *currentGraphicsView();
  const KxGeVector3d sight = view.position() - view.target();
  if (std::acos(std::clamp(sight.normal().z, -1.0, 1.0)) > kSteepest + kTolerance) return false;
  const KxDbMText& text = *session_.model->mtext();
  const KxGeMatrix3d toPixels = view.worldToDeviceMatrix() * session_.model->layoutToWorld();
  const KxGePoint3d from = toPixels * text.location();
  // A text without a width still needs a baseline to measure, so at least one text height is used.
  const KxGePoint3d to =
      toPixels * (text.location() + KxGeVector3d{std::max(text.width(), text.textHeight()), 0, 0});
  // Pixel rows grow downwards, hence from.y - to.y. A baseline 10 to the right and 10 up gives 45
  // degrees and is refused, while the same slope downwards is accepted.
  const double slope = std::atan2(from.y - to.y, to.x - from.x);
  return slope >= -kSteepest - kTolerance && slope < kSteepest - kTolerance;
}

bool InplaceDisplay::isReadableInPlace() const {
  // Answering true without a view keeps updateDisplayTransform out of the branch that dereferences
  // one.
  if (!currentGraphicsView() || integerVariable(L"MTEXTFIXED") != kFixedOnRequest) return true;
  if (!isUpright()) return false;
  const double height = heightInPixels();
  if (height < kSmallest - kTolerance || height > kLargest + kTolerance) return false;
  if (!session_.model->isSelectionEmpty()) return true;
  const auto caret = textToScreen(caretPoint());
  const auto view = drawingViewArea();
  return caret && view && contains(*view, *caret);
}

KxGePoint3d InplaceDisplay::turningPoint() const {
  return session_.lines ? session_.lines->current().position : session_.model->mtext()->location();
}

KxGeMatrix3d InplaceDisplay::turnedToUser() const {
  const KxDbMText& text = *session_.model->mtext();
  const KxGeMatrix3d eye = currentGraphicsView()->viewingMatrix().inverse();
  const KxGeMatrix3d shown = frameOf(eye * KxGeVector3d::kXAxis, eye * KxGeVector3d::kZAxis);
  const KxGeMatrix3d lying = frameOf(text.direction().normal(), text.normal());
  // From right to left: scale, take the text from its own frame to the world's axes, then into the
  // viewer's frame.
  return shown * lying.inverse() * KxGeMatrix3d::scaling(magnification_);
}

KxGeMatrix3d InplaceDisplay::displayTransformAbout(const KxGePoint3d& point) const {
  // Moving the point to the origin and back makes it the one that faceTransform_ leaves in place;
  // the shift that follows the caret comes last.
  const KxGeVector3d place = point.asVector();
  return followTransform_ * KxGeMatrix3d::translation(place) * faceTransform_ *
         KxGeMatrix3d::translation(-place);
}

void InplaceDisplay::switchText() { displayTransform_ = displayTransformAbout(turningPoint()); }

KxGeMatrix3d InplaceDisplay::bringingCaretIntoView(const KxGeMatrix3d& shown) const {
  const auto area = drawingViewArea();
  const KxGeMatrix3d toPixels = currentGraphicsView()->worldToDeviceMatrix();
  const KxGePoint3d caret = shown * (session_.model->layoutToWorld() * caretPoint());
  KxGePoint3d at = toPixels * caret;
  if (!area) return {};
  const bool isBeside = at.x < area->left - kTolerance || at.x > area->right + kTolerance;
  const bool isAbove = at.y < area->top - kTolerance || at.y > area->bottom + kTolerance;
  if (!isBeside && !isAbove) return {};
  // Only the axis that is out of view goes to the middle: in an area from 0 to 800, x = 900
  // becomes 400. The depth stays, so the text is shifted across the view and not towards it.
  if (isBeside) at.x = (area->left + area->right) / 2;
  if (isAbove) at.y = (area->top + area->bottom) / 2;
  return KxGeMatrix3d::translation(toPixels.inverse() * at - caret);
}

void InplaceDisplay::updateDisplayTransform() {
  // Cleared first, since isReadableInPlace maps the caret through displayTransform_ and would
  // otherwise judge the text where it was shown before.
  displayTransform_ = faceTransform_ = followTransform_ = {};
  magnification_ = 1;
  if (!isReadableInPlace()) {
    const double height = heightInPixels();
    // A height of 6 gives 12 / 6 = 2, one of 1000 gives 0.5, and one of 100 stays at 1. A height
    // near zero is not divided by.
    if (height > kTolerance)
      magnification_ = std::clamp(height, kSmallest - kTolerance, kLargest + kTolerance) == height
                           ? 1
                           : std::clamp(height, kSmallest, kLargest) / height;
    faceTransform_ = turnedToUser();
    // followTransform_ is still the identity here, so the caret is judged where facing the user
    // alone would put it; switchText then includes the shift.
    followTransform_ = bringingCaretIntoView(displayTransformAbout(turningPoint()));
    switchText();
  }
  session_.redraw(true);
}

KxGePoint3d InplaceDisplay::caretPoint() const {
  const TextEditorLocation& caret = session_.model->active();
  const TextEditorLine* line = caret.getLine();
  const TextEditorColumn* column = session_.model->columns().column(0);
  if (!line || !column || line->fragmentCount() == 0) return {};
  const TextEditorFragment* fragment = line->fragmentAt(caret.fragment);
  const TextEditorFragment& last = *line->fragments.last();
  return {fragment ? fragment->x() : last.x() + last.advance(), (line->textTop() + line->textBottom()) / 2,
          column->frame.origin.z};
}

// All of a line of text is selected when its edit begins; it needn't be seen to its end.
bool InplaceDisplay::isAllSelectedInView(const RECT& view) const {
  if (session_.kind != InplaceSession::SingleLine || !session_.isWholeTextSelected()) return false;
  const TextEditorColumnBox& box = session_.model->columns().column(0)->extents;
  const KxGePoint3d corners[] = {box.origin,
                                 {box.right(), box.origin.y, box.origin.z},
                                 {box.right(), box.bottom(), box.origin.z},
                                 {box.origin.x, box.bottom(), box.origin.z}};
  std::array<POINT, 4> pixels;
  for (std::size_t i = 0; i < pixels.size(); ++i) {
    const auto corner = textToScreen(corners[i]);
    // A corner that can't be mapped counts as not in view, and followCaret then goes by the caret.
    if (!corner) return false;
    pixels[i] = *corner;
  }
  return touches(view, pixels);
}

void InplaceDisplay::followCaret() {
  const auto view = drawingViewArea();
  if (!view || isAllSelectedInView(*view)) return;
  const auto caret = textToScreen(caretPoint());
  if (!caret) return;
  // The right and bottom edges count as outside. In a view from 0 to 800 a caret at 900 pans by
  // 400 - 900 = -500.
  const bool isBeside = caret->x < view->left || caret->x >= view->right;
  const bool isAbove = caret->y < view->top || caret->y >= view->bottom;
  if (isBeside || isAbove)
    followedView_.pan(isBeside ? (view->left + view->right) / 2 - caret->x : 0,
                      isAbove ? (view->top + view->bottom) / 2 - caret->y : 0);
}

void InplaceDisplay::placeInitialCaret(bool selectAll) {
  TextEditor& model = *session_.model;
  TextEditorLocation caret = model.startLocation();
  // An offset of 0, 0 counts as no pick, and the caret stays at the start, as it does for a pick
  // beside the columns.
  if (const POINT picked = session_.editor.screenOffset(); !selectAll && (picked.x != 0 || picked.y != 0)) {
    const KxGePoint3d point = screenToText(picked.x, picked.y);
    if (model.isPointInColumns(point)) caret = model.locationFromPoint(point.x, point.y).value_or(caret);
  }
  model.setSelectionRange(caret, selectAll ? model.lastParagraphEnd() : caret);
  // The active column and the insertion attributes depend on where the caret is, so they are
  // updated after the selection is set.
  model.columns().updateActiveColumn();
  model.cursor().syncInsertionAttributes();
}
