#pragma once

#include "kxcore/system.h"
#include "win/gdi.h"

// Draws slides for previews; registered by name as "CVrSlide". Both answer false and draw nothing when there
// is no such slide.
class CVrSlide : public CVrUnknown {
 public:
  ~CVrSlide() override;
  virtual bool drawFromLibrary(const wchar_t* libraryPath, const wchar_t* slideName, HDC context,
                               const RECT& rectangle) = 0;
  virtual bool drawFile(const wchar_t* path, HDC context, const RECT& rectangle) = 0;
};
