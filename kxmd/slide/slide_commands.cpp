#include "slide/slide_commands.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "access/complain.h"
#include "access/local_message.h"
#include "access/replaced_file.h"
#include "kxbase/rx_object_impl.h"
#include "kxcore/drawing_view.h"
#include "slide/slide_clip.h"
#include "slide/slide_drawable.h"
#include "slide/slide_name.h"
#include "slide/slide_player.h"
#include "slide/slide_stream.h"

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
  ReplacedFile file(name);
  if (!file.stream()) return showSlideOpenError(name);
  const PixelRect place = viewPixelRect(*view);
  fitSlideRecordsToView(player.records(), place.left, place.top, place.width, place.height);
  if (!writeSlideFile(file.stream(), place.width, place.height, player.records()) || !file.finish())
    complain(messageText(31467, L"\nError writing slide file: %s"), name);
}

void cmdVslide() {
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  KxString name;
  if (!surface || !getSlideFileName(false, name, false)) return;
  const SlideStream file = openSlideStream(name, L"rb");
  if (!file) return showSlideOpenError(name);
  const std::unique_ptr<CGrSlide, Release> slide(new KxRxObjectImpl<CGrSlide>);
  const bool isWhole = slide->read(file.get());
  if (!isWhole) complain(L"%s", messageText(31466, L"\nError reading slide file. *Invalid*"));
  if (!isWhole && slide->isEmpty()) return;
  kxedUpdateDisplay();
  surface->addTransient(slide.get(), kSlideGroup, 1);
}

void cmdMsnapshot() { cmdMslide(); }
void cmdVsnapshot() { cmdVslide(); }
