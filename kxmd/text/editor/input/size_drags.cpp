#include "text/editor/input/drag.h"
#include "text/editor/input/drag_tips.h"
#include "text/editor/session.h"
#include "text/view/attachment.h"
#include "win/cursor.h"

// Widths and heights of the text and its columns. A size changes by the way of the mouse since the press.

namespace {

class SizeDrag : public InplaceDrag {
 public:
  unsigned cursor() const override { return IDC_SIZEWE; }

 protected:
  SizeDrag(InplaceSession& owner, InplaceUndo action)
      : InplaceDrag(owner, action), text(*owner.model->mtext()) {}

  // To the side to which the text grows.
  double growth(double from, double to) const { return isRightAttached(text) ? from - to : to - from; }

  KxDbMText& text;
};

// Columns of one total width take what they gain from the gaps between them.
class ColumnWidthDrag final : public SizeDrag {
 public:
  ColumnWidthDrag(InplaceSession& owner, double x)
      : SizeDrag(owner, InplaceUndo::Columns), start_(x), startWidth_(text.getColumnWidth()) {
    const int count = text.getColumnCount();
    total_ = count * startWidth_ + (count - 1) * text.getColumnGutterWidth();
    showColumnWidthTip(session);
  }

  void move(const KxGePoint3d& at) override {
    double width = std::max(startWidth_ + growth(start_, at.x), text.textHeight());
    if (const int count = text.getColumnCount();
        text.getColumnType() == KxDbMText::kStaticColumns && count > 1) {
      width = std::min(width, total_ / count);
      text.setColumnGutterWidth((total_ - count * width) / (count - 1));
      text.setWidth(total_);
    } else {
      text.setWidth(width);
    }
    text.setColumnWidth(width);
    session.redraw(true);
    showColumnWidthTip(session);
  }

 private:
  const double start_;
  const double startWidth_;
  double total_;
};

class GutterDrag final : public SizeDrag {
 public:
  GutterDrag(InplaceSession& owner, double x)
      : SizeDrag(owner, InplaceUndo::Columns), start_(x), startGutter_(text.getColumnGutterWidth()) {
    showWidthTip(session);
  }

  void move(const KxGePoint3d& at) override {
    const int gaps = std::max(session.model->columns().count() - 1, 1);
    text.setColumnGutterWidth(std::max(startGutter_ + growth(start_, at.x) / gaps, 0.0));
    session.redraw(true);
    showWidthTip(session);
  }

 private:
  const double start_;
  const double startGutter_;
};

class TextWidthDrag final : public SizeDrag {
 public:
  TextWidthDrag(InplaceSession& owner, double x)
      : SizeDrag(owner, InplaceUndo::TextWidth), start_(x), startWidth_(text.width()) {
    showWidthTip(session);
  }

  void move(const KxGePoint3d& at) override {
    text.setWidth(std::max(startWidth_ + growth(start_, at.x), 0.0));
    session.redraw(true);
    showWidthTip(session);
  }

 private:
  const double start_;
  const double startWidth_;
};

class HeightDrag final : public SizeDrag {
 public:
  HeightDrag(InplaceSession& owner, int column, double y)
      : SizeDrag(owner, InplaceUndo::TextHeight),
        column_(column),
        start_(y),
        startHeight_(owner.model->hasManualColumnHeights()
                         ? owner.model->columns().column(column)->frame.height
                         : text.height()) {
    showHeightTip(session, column, startHeight_);
  }

  void move(const KxGePoint3d& at) override {
    const bool isManual = session.model->hasManualColumnHeights();
    const bool needsALine = text.getColumnType() != KxDbMText::kNoColumns && !isManual;
    const double height = std::max(startHeight_ + growthTo(at.y), needsALine ? text.textHeight() : 0);
    if (isManual)
      text.setColumnHeight(column_, height);
    else
      text.setHeight(height);
    session.redraw(true);
    showHeightTip(session, column_, height);
  }

  unsigned cursor() const override { return IDC_SIZENS; }

 private:
  double growthTo(double y) const {
    if (isBottomAttached(text)) return y - start_;
    return (start_ - y) * (isMiddleAttached(text) ? 2 : 1);
  }

  const int column_;
  const double start_;
  const double startHeight_;
};

}  // namespace

std::unique_ptr<InplaceDrag> beginColumnWidthDrag(InplaceSession& session, double x) {
  return std::make_unique<ColumnWidthDrag>(session, x);
}
std::unique_ptr<InplaceDrag> beginGutterDrag(InplaceSession& session, double x) {
  return std::make_unique<GutterDrag>(session, x);
}
std::unique_ptr<InplaceDrag> beginTextWidthDrag(InplaceSession& session, double x) {
  return std::make_unique<TextWidthDrag>(session, x);
}
std::unique_ptr<InplaceDrag> beginHeightDrag(InplaceSession& session, int column, double y) {
  return std::make_unique<HeightDrag>(session, column, y);
}
