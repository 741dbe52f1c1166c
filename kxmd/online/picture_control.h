#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "afx/controls.h"
#include "win/memory.h"
#include "win/picture_files.h"

struct ReleaseLoadedPicture {
  void operator()(IPicture* picture) const { ReleasePicture(picture); }
};
using LoadedPicture = std::unique_ptr<IPicture, ReleaseLoadedPicture>;

// Shows a picture, which its owner draws on the control's canvas. Of an animated one it is the first frame.
class CPictureEx : public CStatic {
 public:
  CPictureEx() = default;
  ~CPictureEx() override { unload(); }

  struct Frame {
    LoadedPicture picture;
    SIZE size;
    POINT offset;
    int delay;
    int disposal;
  };

  bool loadFile(LPCWSTR path);
  bool loadMemory(HGLOBAL memory, std::size_t size);
  // Makes the control and its canvas as large as that.
  bool prepareCanvas(int width, int height);
  void unload();

  IPicture* picture() const {
    return picture_ ? picture_.get() : frames_.empty() ? nullptr : frames_[0].picture.get();
  }
  const std::vector<Frame>& frames() const { return frames_; }
  HDC canvas() const { return canvas_; }
  SIZE size() const { return size_; }
  COLORREF background() const { return background_; }
  // The part of the canvas that is shown; all of it while this is empty.
  void setDisplayRect(const RECT& rect) { displayRect_ = rect; }

 protected:
  void OnPaint();

  DECLARE_MESSAGE_MAP()

 private:
  bool load(std::string_view file);
  bool loadGif(std::string_view file);
  void releaseCanvas();

  LoadedPicture picture_;
  std::vector<Frame> frames_;
  SIZE size_;
  RECT displayRect_;
  COLORREF background_ = RGB(255, 255, 255);
  HDC canvas_ = nullptr;
  HBITMAP bitmap_ = nullptr;
};
