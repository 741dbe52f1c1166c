#pragma once

#include <optional>

#include "text/model/fragment.h"
#include "text/model/owned_list.h"

class TextEditorColumn;

// A line as it was last laid out. Its band reaches from the top down by its height.
class TextEditorLine : public KxDbTextEditorLine {
 public:
  TextEditorLine() = default;
  ~TextEditorLine() override;

  int fragmentCount() const { return fragments.count(); }
  TextEditorFragment* fragmentAt(int index) const { return fragments.at(index); }
  TextEditorFragment* appendFragment() override { return insertFragment(-1); }
  // Makes a new fragment when none is given. -1 appends; nothing is inserted outside the line.
  TextEditorFragment* insertFragment(int index, std::unique_ptr<TextEditorFragment> fragment = nullptr);

  void setBounds(double left, double top, double width, double height) override;
  void setPoint1(double textTop, double textHeight) override;
  void setPoint2(double peakBase, double peakRise) override;
  double left() const { return left_; }
  double top() const override { return top_; }
  double width() const { return width_; }
  double height() const override { return height_; }
  double right() const { return left_ + width_; }
  double bottom() const { return top_ - height_; }
  double textTop() const { return textTop_; }
  double textBottom() const { return textTop_ - textHeight_; }
  double textHeight() const { return textHeight_; }
  double peakBase() const { return peakBase_; }
  double peakRise() const { return peakRise_; }
  double peak() const { return peakBase_ + peakRise_; }  // the highest point of the line

  // The index of the fragment before which a click puts the caret; none when it is above or below the line.
  std::optional<int> hitTest(double x, double y) const;

  OwnedList<TextEditorFragment> fragments;

 private:
  friend class TextEditorColumn;

  double left_ = 0;
  double top_ = 0;
  double width_ = 0;
  double height_ = 0;
  double textTop_ = 0;
  double textHeight_ = 0;
  double peakBase_ = 0;
  double peakRise_ = 0;
  TextEditorColumn* column_ = nullptr;
  std::size_t placeInColumn_ = 0;
};
