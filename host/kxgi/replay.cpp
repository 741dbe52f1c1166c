/*
 * Fills a picture with the entities of a space, and plays a finished picture to a slide player.
 * Between the two steps the elements stay in world coordinates; playPicture() turns them into
 * pixels and keeps their order, so later ones still come on top.
 */
#include "host/kxgi/replay.h"

#include "host/kxdb/references/external_drawings.h"
#include "host/kxgs/pixel.h"
#include "kxcore/environment_colors.h"
#include "kxcore/system.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/screen_color.h"

KxGsSlidePlayer::~KxGsSlidePlayer() = default;

namespace {

// Slides have no colour of their own for the background; there it is number 0.
KxCmEntityColor slideColor(const KxCmEntityColor& color) {
  const CVrEnvironmentColors* colors = CVrSystem::instance()->vrEnvironmentColors();
  const COLORREF background = colors->backgroundColor(colors->currentContext());
  // Only a true colour is compared with the screen; an indexed one keeps its number even if it
  // looks like the background.
  const bool isBackground = color.isByColor() && colorOnScreen(color) == background;
  return isBackground ? KxCmEntityColor(KxCmEntityColor::kByACI, 0) : color;
}

}  // namespace

void drawSpace(Picture& picture, KxDbObjectId space) {
  for (const KxDbObjectId id : shownEntities(*KxDbObjectPointer<KxDbBlockTableRecord>(space))) {
    // Asked before each entity is opened; what was drawn so far stays in the picture.
    if (picture.regenAbort()) return;
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (entity) picture.draw(*entity);
  }
}

void drawSpace(Picture& picture, const KxDbDatabase& database) {
  drawSpace(picture, database.currentSpaceId());
}

void playPicture(const Picture& picture, const KxGsView& view, KxGsSlidePlayer& player) {
  const KxGeMatrix3d toDevice = view.worldToDeviceMatrix();
  for (const Picture::Element& element : picture.elements()) {
    std::vector<POINT> pixels;
    for (const KxGePoint3d& point : element.points) pixels.push_back(toPixel(toDevice * point));
    const int count = static_cast<int>(pixels.size());
    player.setColor(slideColor(element.color));
    // Only areas are filled. Outlines and characters don't repeat their first point, so the flag
    // is true for them and false for lines.
    if (element.shape == Picture::Element::Area)
      player.addFilledPolygon(count, pixels.data(), true);
    else
      player.addPolyline(count, pixels.data(), element.shape != Picture::Element::Line);
  }
}
