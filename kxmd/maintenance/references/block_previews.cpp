/*
 * Draws blocks into bitmaps in memory and copies the current one to the control when it paints.
 * show takes a remembered picture or has draw make one; when the interrupt stops a drawing, the
 * default picture with the icon takes its place. Slow and stopped drawings are kept in known_, so
 * that choosing the block again doesn't cost the same time again. prepare must run before show,
 * since default_ is empty until then.
 */
#include "maintenance/references/block_previews.h"

#include "access/display_scale.h"
#include "access/picture_service.h"
#include "access/working_drawing.h"
#include "dialogs/icons.h"
#include "kxdb/block.h"
#include "maintenance/references/bedit_interrupt.h"
#include "maintenance/references/reference_contents.h"

BEGIN_MESSAGE_MAP(CBlockPreview, CStatic)
ON_WM_PAINT()
END_MESSAGE_MAP()

PreviewPicture::PreviewPicture(int width, int height)
    : size{width, height},
      bitmap_(CreateCompatibleBitmap(nullptr, width, height)),
      context_(CreateCompatibleDC(nullptr)) {
  SelectObject(context_, bitmap_);
  const RECT all{0, 0, width, height};
  FillRect(context_, &all, GetSysColorBrush(COLOR_WINDOW));
}

// The context goes first, because a bitmap can't be deleted while it is selected into one.
PreviewPicture::~PreviewPicture() {
  DeleteDC(context_);
  DeleteObject(bitmap_);
}

namespace {

void drawIcon(const PreviewPicture& picture) {
  constexpr int kIcon = 105;
  constexpr int kNarrow = 131;
  const int side = picture.size.cx < kNarrow ? 16 : 32;
  const HICON icon = moduleIcon(kIcon, side, side);
  if (!icon) return;
  DrawIconEx(picture.context(), (picture.size.cx - side) / 2, (picture.size.cy - side) / 2, icon, side, side);
  DestroyIcon(icon);
}

}  // namespace

SIZE CBlockPreview::pictureSize() const {
  RECT place;
  GetClientRect(&place);
  const int edge = 2 * scaleForDpi(2);
  // The edge is taken off on both sides: with a scaled edge of 2, a control 100 wide gets a
  // picture of 96. At least one pixel remains, so a tiny control still gets a bitmap.
  return {std::max<LONG>(place.right - place.left - edge, 1),
          std::max<LONG>(place.bottom - place.top - edge, 1)};
}

void CBlockPreview::prepare() {
  // Without this style a static control doesn't tell its parent about clicks.
  ModifyStyle(0, SS_NOTIFY);
  const SIZE size = pictureSize();
  const auto blank = std::make_shared<PreviewPicture>(size.cx, size.cy);
  drawIcon(*blank);
  default_ = blank;
}

bool CBlockPreview::isIncomplete(const KxDbBlockTableRecord& block) const {
  const auto found = known_.find(std::wstring(block.getName().view()));
  return found != known_.end() && !found->second.isComplete && shown_ == found->second.picture;
}

void CBlockPreview::show(const KxDbBlockTableRecord& block, bool interruptible) {
  const auto found = known_.find(std::wstring(block.getName().view()));
  // A stopped entry is good enough for an interruptible call. Any other call draws the block
  // again, and draw then replaces the entry.
  const bool isKnown = found != known_.end() && (interruptible || found->second.isComplete);
  shown_ = isKnown ? found->second.picture : draw(block, interruptible);
  Invalidate();
}

// What is drawn at once needs no place in the memory.
CBlockPreview::Picture CBlockPreview::draw(const KxDbBlockTableRecord& block, bool interruptible) {
  constexpr std::uint64_t kQuick = 200;
  const SIZE size = pictureSize();
  auto picture = std::make_shared<PreviewPicture>(size.cx, size.cy);
  KxGiPictureService* service = pictureService();
  KxDbDatabase* drawing = workingDrawing();
  if (!service || !drawing) return default_;
  // Without a service the interrupt still measures the time, but it can't stop the drawing.
  const KxBeditInterrupt interrupt(interruptible ? service : nullptr);
  service->drawBlock(*drawing, picture->context(), {0, 0, size.cx, size.cy}, contentsOf(block), {});
  if (interruptible && !interrupt.isStopped() && interrupt.elapsedMilliseconds() <= kQuick) return picture;
  // An interruptible drawing that took 150 ms has returned above. One of 900 ms is kept as
  // complete, and one stopped after 2000 ms is kept as the default picture and marked incomplete.
  // A drawing that can't be interrupted is kept however fast it was.
  const Entry entry{interrupt.isStopped() ? default_ : Picture(picture), !interrupt.isStopped()};
  known_[std::wstring(block.getName().view())] = entry;
  return entry.picture;
}

void CBlockPreview::OnPaint() {
  CPaintDC context(this);
  if (!shown_) return;
  const int edge = scaleForDpi(2);
  BitBlt(context.m_hDC, edge, edge, shown_->size.cx, shown_->size.cy, shown_->context(), 0, 0, SRCCOPY);
}
