#include "online/picture_control.h"

#include <utility>

#include "afx/file.h"
#include "online/gif_file.h"
#include "win/window_place.h"

BEGIN_MESSAGE_MAP(CPictureEx, CStatic)
ON_WM_PAINT()
END_MESSAGE_MAP()

namespace {

LoadedPicture loadPicture(std::string_view file) {
  IPicture* picture = nullptr;
  return LoadedPicture(OleLoadPicture(file.data(), file.size(), &picture) == 0 ? picture : nullptr);
}

int pixels(LONG length, int measure) {
  constexpr std::int64_t kPerInch = 2540;
  return static_cast<int>((length * std::int64_t{GetDeviceCaps(nullptr, measure)} + kPerInch / 2) / kPerInch);
}

}  // namespace

bool CPictureEx::loadFile(LPCWSTR path) {
  CFile file;
  if (!file.Open(path, CFile::modeRead)) return false;
  const std::size_t size = file.GetLength();
  const HGLOBAL memory = GlobalAlloc(GMEM_MOVEABLE, size);
  if (!memory) return false;
  bool isLoaded = false;
  try {
    const UINT read = file.Read(GlobalLock(memory), static_cast<UINT>(size));
    GlobalUnlock(memory);
    isLoaded = loadMemory(memory, read);
  } catch (const CFileException&) {
    GlobalUnlock(memory);
  }
  GlobalFree(memory);
  return isLoaded;
}

bool CPictureEx::loadMemory(HGLOBAL memory, std::size_t size) {
  const bool isLoaded = load({static_cast<const char*>(GlobalLock(memory)), size});
  GlobalUnlock(memory);
  return isLoaded;
}

bool CPictureEx::load(std::string_view file) {
  unload();
  if (file.starts_with("GIF")) return loadGif(file);
  picture_ = loadPicture(file);
  if (!picture_) return false;
  const SIZE size = PictureSize(picture_.get());
  size_ = {pixels(size.cx, LOGPIXELSX), pixels(size.cy, LOGPIXELSY)};
  return prepareCanvas(size_.cx, size_.cy);
}

bool CPictureEx::loadGif(std::string_view file) {
  GifFile gif;
  if (!readGif(file, gif)) return false;
  if (gif.frames.size() == 1) {
    picture_ = loadPicture(file);
    if (!picture_) return false;
  } else {
    for (const GifFrame& frame : gif.frames) {
      frames_.push_back(
          {loadPicture(gif.fileOf(frame)), frame.size, frame.offset, frame.delay, frame.disposal});
      if (!frames_.back().picture) return unload(), false;
    }
  }
  size_ = gif.size;
  background_ = gif.background;
  return prepareCanvas(size_.cx, size_.cy);
}

bool CPictureEx::prepareCanvas(int width, int height) {
  SetWindowPos(m_hWnd, nullptr, 0, 0, width, height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
  releaseCanvas();
  bitmap_ = CreateCompatibleBitmap(nullptr, width, height);
  if (!bitmap_) return false;
  canvas_ = CreateCompatibleDC(nullptr);
  SelectObject(canvas_, bitmap_);
  background_ = GetSysColor(COLOR_BTNFACE);
  const RECT all{0, 0, width, height};
  FillRect(canvas_, &all, GetSysColorBrush(COLOR_BTNFACE));
  return true;
}

void CPictureEx::releaseCanvas() {
  if (canvas_) DeleteDC(std::exchange(canvas_, nullptr));
  if (bitmap_) DeleteObject(std::exchange(bitmap_, nullptr));
}

void CPictureEx::unload() {
  picture_.reset();
  frames_.clear();
  releaseCanvas();
  size_ = {};
  displayRect_ = {};
  background_ = RGB(255, 255, 255);
}

void CPictureEx::OnPaint() {
  CPaintDC context(this);
  if (!canvas_) return;
  const RECT& part = displayRect_;
  if (part.right > part.left)
    BitBlt(context.m_hDC, 0, 0, part.right - part.left, part.bottom - part.top, canvas_, part.left, part.top,
           SRCCOPY);
  else
    BitBlt(context.m_hDC, 0, 0, size_.cx, size_.cy, canvas_, 0, 0, SRCCOPY);
}
