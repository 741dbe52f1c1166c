#pragma once

#include "kxcore/slide_service.h"

class CSlide : public CVrSlide {
 public:
  bool drawFromLibrary(const wchar_t* libraryPath, const wchar_t* slideName, HDC context,
                       const RECT& rectangle) override;
  bool drawFile(const wchar_t* path, HDC context, const RECT& rectangle) override;
};

void installSlideService();  // registered by name, and withdrawn by it
