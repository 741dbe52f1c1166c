#pragma once

#include "access/runtime_class.h"
#include "kxgi/drawable.h"
#include "slide/slide.h"

extern RuntimeClass slideClass;

// A slide that is shown in front of a drawing.
class CGrSlide : public KxGiDrawable {
 public:
  KxRxClass* isA() const override;

  // Answers whether the slide was whole; what was read of a broken one is shown all the same.
  bool read(std::FILE* file) { return readSlideFile(file, highX_, highY_, records_); }
  bool isEmpty() const { return records_.isEmpty(); }

 protected:
  unsigned subSetAttributes(KxGiSubEntityTraits* traits) override;
  bool subWorldDraw(KxGiWorldDraw* draw) override;
  void subViewportDraw(KxGiViewportDraw* draw) override;

 private:
  SlideRecordList records_;
  double highX_ = 0;
  double highY_ = 0;
};
