#include "slide/slide_commands.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "access/local_message.h"
#include "kxbase/rx_object_impl.h"
#include "kxcore/drawing_view.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "slide/slide_clip.h"
#include "slide/slide_drawable.h"
#include "slide/slide_name.h"
#include "slide/slide_player.h"
#include "slide/slide_stream.h"
#include "win/files.h"

namespace {

LONG toPixel(double value) {
  using Limits = std::numeric_limits<LONG>;
  return static_cast<LONG>(std::clamp(std::round(value), double(Limits::min()), double(Limits::max())));
}

// The part of the window that a view fills, y down.
struct PixelRect {
  LONG left;
  LONG top;
  LONG width;
  LONG height;
};

PixelRect viewPixelRect(const KxGsView& view) {
  KxGePoint2d low, high;
  view.getViewport(low, high);
  const KxGePoint3d lowerLeft = view.screenMatrix() * KxGePoint3d{low.x, low.y, 0};
  const KxGePoint3d upperRight = view.screenMatrix() * KxGePoint3d{high.x, high.y, 0};
  const LONG left = toPixel(lowerLeft.x), top = toPixel(upperRight.y);
  return {left, top, toPixel(double(toPixel(upperRight.x)) - left),
          toPixel(double(toPixel(lowerLeft.y)) - top)};
}

// A slide on its way into a file. Until all of it is written, it stands beside the file that it replaces.
class NewSlide {
 public:
  explicit NewSlide(const KxString& path) : path_(path) {
    KxString folder, name;
    kxutSplitPath(path, folder, name);
    if (GetTempFileNameW(folder.isEmpty() ? L"." : folder, L"sld", 0, beside_))
      stream_ = openSlideStream(beside_, L"w+b");
  }
  ~NewSlide() {
    stream_.reset();
    if (*beside_) DeleteFileW(beside_);
  }
  NewSlide(const NewSlide&) = delete;
  NewSlide& operator=(const NewSlide&) = delete;

  bool isOpen() const { return stream_ != nullptr; }
  bool write(const PixelRect& place, const SlideRecordList& records) {
    const bool written = writeSlideFile(stream_.get(), place.width, place.height, records);
    const bool closed = std::fclose(stream_.release()) == 0;
    return written && closed && MoveFileExW(beside_, path_, MOVEFILE_REPLACE_EXISTING);
  }

 private:
  const KxString path_;
  wchar_t beside_[MAX_PATH] = L"";
  SlideStream stream_{nullptr, std::fclose};
};

// The host keeps a slide for as long as it shows it.
struct Release {
  void operator()(CGrSlide* slide) const { slide->release(); }
};

}  // namespace

void cmdMslide() {
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  const KxGsView* view = surface ? surface->gsView() : nullptr;
  KxString name;
  if (!view || !getSlideFileName(true, name, false)) return;
  CSlidePlayer player;
  surface->replay(&player, 0);
  NewSlide slide(name);
  if (!slide.isOpen()) return showSlideOpenError(name);
  const PixelRect place = viewPixelRect(*view);
  fitSlideRecordsToView(player.records(), place.left, place.top, place.width, place.height);
  if (!slide.write(place, player.records()))
    kxutPrintf(messageText(31467, L"\nError writing slide file: %s"), name);
}

void cmdVslide() {
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  KxString name;
  if (!surface || !getSlideFileName(false, name, false)) return;
  const SlideStream file = openSlideStream(name, L"rb");
  if (!file) return showSlideOpenError(name);
  const std::unique_ptr<CGrSlide, Release> slide(new KxRxObjectImpl<CGrSlide>);
  const bool isWhole = slide->read(file.get());
  if (!isWhole) kxutPrintf(messageText(31466, L"\nError reading slide file. *Invalid*"));
  if (!isWhole && slide->isEmpty()) return;
  kxedUpdateDisplay();
  surface->addTransient(slide.get(), kSlideGroup, 1);
}

void cmdMsnapshot() { cmdMslide(); }
void cmdVsnapshot() { cmdVslide(); }
