/*
 * Paints the ruler anew for one viewport draw. InplaceRuler::draw settles where the ruler lies and
 * hands itself to a short-lived RulerDrawing, which reads the geometry back through the ruler's
 * private methods. Painting goes from back to front, since later fills cover earlier ones: the
 * band, the column strips with their ticks, the indents and tab stops, then the handles.
 * Horizontal positions are in text units, while heights are pixels above the ruler's foot until
 * up() converts them.
 */
#include <array>

#include "text/editor/session.h"
#include "text/model/tolerance.h"
#include "text/view/ruler.h"
#include "text/view/ruler_place.h"

// What the ruler looks like.

namespace {
constexpr KxCmEntityColor kBlack = rgbColor(0), kWhite = rgbColor(0xFFFFFF), kBand = rgbColor(0xD0D0D0),
                          kHandle = rgbColor(0xB0B0B0), kUnusedTab = rgbColor(0xE0E0E0);
}

class RulerDrawing {
 public:
  RulerDrawing(const InplaceRuler& ruler, const InplaceSession& session, KxGiViewportDraw& view)
      : ruler_(ruler), session_(session), view_(view) {}

  void draw() {
    const bool hasTabTypes = !ruler_.hasOnlyWidthHandle() && session_.kind != InplaceSession::Dimension;
    outlined(ruler_.band(hasTabTypes), kBand);
    if (!ruler_.hasOnlyWidthHandle()) {
      if (hasTabTypes) tabTypes();
      columns();
      if (const auto at = ruler_.gutterHandle())
        handle<4>({{{*at - x(4), 15}, {*at, 19}, {*at + x(4), 15}, {*at, 11}}});
    }
    if (ruler_.hasWidthHandle()) widthHandle();
  }

 private:
  // The two axes differ in unit: x is already a text position, so callers wrap pixel offsets in
  // x(), while pixelsUp is converted in handle().
  struct Corner {
    double x;
    double pixelsUp;
  };

  double x(double pixels) const { return ruler_.across(pixels); }

  void fill(const ShapeBox& box, const KxCmEntityColor& color) {
    view_.subEntityTraits().setTrueColor(color);
    view_.subEntityTraits().setFillType(kKxGiFillAlways);
    fillBox(view_.geometry(), box);
  }
  void outline(const ShapeBox& box) {
    view_.subEntityTraits().setTrueColor(kBlack);
    view_.subEntityTraits().setFillType(kKxGiFillNever);
    drawBox(view_.geometry(), box);
  }
  void outlined(const ShapeBox& box, const KxCmEntityColor& color) {
    fill(box, color);
    outline(box);
  }

  template <std::size_t count>
  void handle(const std::array<Corner, count>& corners) {
    std::array<KxGePoint3d, count> points;
    for (std::size_t i = 0; i < count; ++i)
      points[i] = {corners[i].x, ruler_.baseY_ + ruler_.up(corners[i].pixelsUp), ruler_.z_};
    // Fill first, outline second, so that the grey doesn't cover the black edge.
    view_.subEntityTraits().setTrueColor(kHandle);
    view_.subEntityTraits().setFillType(kKxGiFillAlways);
    view_.geometry().polygon(count, points.data());
    view_.subEntityTraits().setTrueColor(kBlack);
    view_.subEntityTraits().setFillType(kKxGiFillNever);
    view_.geometry().polygon(count, points.data());
  }

  void tabTypes() {
    const ShapeBox box = ruler_.tabTypeBox();
    outlined(box, kWhite);
    tabGlyph(ruler_.tabType, box.corner.x + box.width / 2, 30, kBlack);
  }

  // The strips come first, because the white fill of the shown one would cover indents and tab
  // stops drawn before it. Other strips get no fill and let the band's grey show.
  void columns() {
    const TextEditorColumns& columns = session_.model->columns();
    const TextEditorColumn& shown = shownColumn(*session_.model);
    for (int i = 0; i < columns.count(); ++i) {
      const ShapeBox strip = ruler_.strip(*columns.column(i));
      if (columns.column(i) == &shown) fill(strip, kWhite);
      outline(strip);
      ticks(strip);
    }
    indents();
    tabStops(shown.frame);
  }

  // One for each text height, and a longer one for every fifth; none where they would run together, and none
  // outside the view.
  void ticks(const ShapeBox& strip) {
    constexpr double kClosest = 2;
    const double height = session_.model->mtext()->textHeight();
    const auto [from, to] = shownPart(strip);
    for (const auto& [spacing, length, foot] :
         {std::array{height, 5.0, 12.0}, std::array{5 * height, 10.0, 10.0}}) {
      // With a text height of 0.2 at 8 pixels per unit, single ticks would be 1.6 pixels apart and
      // are left out, while every fifth, 8 pixels apart, is drawn.
      if (!(spacing * ruler_.pixelsPerUnit.x > kClosest + kTolerance)) continue;
      const double last =
          std::min(std::floor(strip.width / spacing), std::floor((to - strip.corner.x) / spacing));
      // Counting starts at 1, so the left edge gets no tick. For a strip at 10, a spacing of 2 and
      // a view from 15, the first k is ceil(2.5) = 3, which puts the tick at 16.
      for (double k = std::max(1.0, std::ceil((from - strip.corner.x) / spacing)); k <= last; ++k) {
        const double at = strip.corner.x + k * spacing;
        drawLine(view_.geometry(), {at, ruler_.baseY_ + ruler_.up(foot), ruler_.z_},
                 {at, ruler_.baseY_ + ruler_.up(foot + length), ruler_.z_});
      }
    }
  }

  // As far as the view reaches, whichever way it is turned.
  std::array<double, 2> shownPart(const ShapeBox& strip) const {
    KxGePoint2d lower, upper;
    view_.getViewportCorners(lower, upper);
    const KxGeMatrix3d toText =
        (session_.display.displayTransform() * session_.model->layoutToWorld()).inverse() *
        view_.eyeToWorldTransform();
    // Half the view's diagonal around its middle covers it at whatever angle: half sizes of 3 and
    // 4 give 5 at unit scale, plus the strip's height as a margin. When the strip lies wholly to
    // one side, the start exceeds the end and ticks() draws none.
    const KxGePoint3d middle = toText * KxGePoint3d{(lower.x + upper.x) / 2, (lower.y + upper.y) / 2, 0};
    const double reach =
        (toText * KxGeVector3d{(upper.x - lower.x) / 2, (upper.y - lower.y) / 2, 0}).length() + strip.height;
    const double from = std::max(strip.corner.x, middle.x - reach);
    return {from, std::min(strip.corner.x + strip.width, middle.x + reach)};
  }

  void indents() {
    using Part = InplaceRuler::Part;
    if (const auto at = ruler_.indentAt(Part::FirstIndent))
      handle<3>({{{*at, 21}, {*at - x(4), 27}, {*at + x(4), 27}}});
    for (const Part indent : {Part::LeftIndent, Part::RightIndent})
      if (const auto at = ruler_.indentAt(indent)) handle<3>({{{*at, 9}, {*at - x(4), 3}, {*at + x(4), 3}}});
  }

  // Stops beyond the column's width are left out. Those at or before the first indent are pale:
  // with an indent of 2, a stop at 2 is grey and one at 5 black.
  void tabStops(const TextEditorColumnBox& frame) {
    const TextEditorParagraph* paragraph = measuredParagraph(*session_.model);
    if (!paragraph) return;
    for (const TextEditorTabStop& stop : paragraph->format.tabStops)
      if (stop.position <= frame.width + kTolerance)
        tabGlyph(static_cast<int>(stop.type), frame.origin.x + stop.position, 30,
                 stop.position > paragraph->format.firstIndent + kTolerance ? kBlack : kUnusedTab);
  }

  // Hangs from its anchor: a stem on a foot that points where the text goes.
  void tabGlyph(int type, double at, double top, const KxCmEntityColor& color) {
    constexpr int kLeft = 0, kRight = 2, kDecimal = 3;
    // Takes pixel offsets, sideways from the anchor and downward from top. With top at 30, a part
    // from 12 to 18 hangs from 18 pixels above the foot and ends at 12.
    const auto part = [&](double left, double right, double above, double below) {
      fill({{at + x(1) * left, ruler_.baseY_ + ruler_.up(top - above), ruler_.z_},
            x(1) * (right - left),
            ruler_.up(below - above)},
           color);
    };
    type == kRight ? part(0, 1, 12, 18) : part(-1, 0, 12, 18);
    if (type == kLeft)
      part(-1, 4, 17, 18);
    else if (type == kRight)
      part(-4, 1, 17, 18);
    else
      part(-5, 4, 17, 18);
    if (type >= kDecimal) part(3, 4, 12, 14);
  }

  // Two arrows pointing apart, their tips 8 and 28 pixels past the far end.
  void widthHandle() {
    const double end = ruler_.farEnd();
    handle<3>({{{end + x(8), 14}, {end + x(16), 11}, {end + x(16), 18}}});
    handle<3>({{{end + x(28), 14}, {end + x(20), 11}, {end + x(20), 18}}});
  }

  const InplaceRuler& ruler_;
  const InplaceSession& session_;
  KxGiViewportDraw& view_;
};

void InplaceRuler::draw(KxGiViewportDraw& view) {
  if (isHidden()) return;
  place();
  RulerDrawing(*this, session, view).draw();
}
