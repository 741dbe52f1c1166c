#include "kstx/load_image.h"

#include "win/modules.h"

HICON kstxLoadImage(const wchar_t* name, int width, int height) {
  return static_cast<HICON>(LoadImageW(GetModuleHandleW(L"kstxres"), name, IMAGE_ICON, width, height, 0));
}
