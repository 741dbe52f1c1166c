#pragma once

#include <optional>

#include "text/view/shapes.h"
#include "text/view/transient_object.h"

class TextEditorColumn;

// Lies over the text, or under one that grows upward. Shows the text's width, the indents and the tab stops,
// and says what of it is under the mouse.
class InplaceRuler final : public TransientObject {
 public:
  enum class Part {
    Body = 3,
    TabStrip,
    TabTypeBox,
    FirstIndent,
    LeftIndent,
    RightIndent,
    ColumnWidth,
    Gutter,
    TextWidth
  };
  static constexpr int kTabTypes = 4;  // left, centre, right, decimal

  using TransientObject::TransientObject;

  std::optional<Part> hitTest(double x, double y) const;
  // The paragraph's tab stop at the point.
  std::optional<int> tabStopAt(double x, double y) const;
  // From the column's left edge, in whole text heights.
  double snapPosition(double x) const;
  bool isOnTabStrip(double x, double y) const;

  // Where tips about its parts go.
  KxGePoint3d columnTipPosition() const;
  KxGePoint3d gutterTipPosition() const;
  KxGePoint3d widthTipPosition() const;

  int tabType = 0;  // of the tab stops that a click adds

 protected:
  void draw(KxGiViewportDraw& view) override;

 private:
  friend class RulerDrawing;

  bool isHidden() const;
  void place();
  // Lengths given in pixels, and boxes from their lower left corner above the ruler's foot.
  double across(double pixels) const;
  double up(double pixels) const;
  ShapeBox boxAt(double left, double foot, double width, double height) const;

  bool hasOnlyWidthHandle() const;
  ShapeBox band(bool withTabTypes) const;
  double tabTypesLeft() const;
  ShapeBox tabTypeBox() const;
  ShapeBox strip(const TextEditorColumn& column) const;
  double farEnd() const;
  std::optional<double> indentAt(Part indent) const;
  std::optional<double> gutterHandle() const;
  bool hasWidthHandle() const;
  ShapeBox widthHandleBox() const;

  // As drawn last.
  double originX_ = 0;  // the end that stays when the text gets wider
  double baseY_ = 0;
  double z_ = 0;
  double textWidth_ = 0;
};
