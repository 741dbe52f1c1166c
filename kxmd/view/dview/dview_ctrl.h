#pragma once

#include "kxdb/entity.h"
#include "kxgs/view.h"

// The ruler along the upper edge of every viewport: a marker follows the cursor in the view where the user
// works, and stands for a factor from 0 to 16. It is never part of a drawing.
class CKxDviewCtrl : public KxDbEntity {
 public:
  // With the marker at 1x.
  explicit CKxDviewCtrl(const KxGsView& view) : view_(view) {}

  void setPoint(const KxGePoint3d& point);
  double factor() const;

 protected:
  unsigned subSetAttributes(KxGiSubEntityTraits* traits) override;
  bool subWorldDraw(KxGiWorldDraw* draw) override;
  void subViewportDraw(KxGiViewportDraw* draw) override;

 private:
  const KxGsView& view_;
  double value_ = 0;  // from -0.5 at the left end of the ruler to 1.5 at the right one
};
