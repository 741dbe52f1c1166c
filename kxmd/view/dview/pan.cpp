/*
 * Asks for a point and then moves the camera with each cursor move, so that this point stays under
 * the cursor.
 */
#include "access/host_view.h"
#include "access/local_message.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/prompts.h"
#include "view/dview/dview_jig.h"
#include "view/dview/options.h"
#include "view/dview/pak_entity.h"
#include "view/dview/view_change.h"

namespace {

// Keeps a point of the drawing under the cursor.
class PanJig : public CDviewJig {
 public:
  PanJig(KxGsView& view, const KxGePoint3d& held, const KxGdsName& previewSet)
      : CDviewJig(view, 0x81), preview_(std::make_unique<PakEntity>(previewSet)) {
    basePoint = currentPoint = held;
    setDispPrompt(messageText(34016, L"\nSpecify second point: "));
  }

 private:
  // The point that was held is now where the cursor is.
  bool update() override {
    // With the cursor 3 to the right of the point in the view, this is 3 to the left: the camera
    // goes left and the point arrives under the cursor.
    const KxGeVector3d by = graphicsView.viewingMatrix() * (basePoint - currentPoint);
    // After the move the cursor is over the base again, so a cursor at rest counts as no change.
    currentPoint = basePoint;
    graphicsView.dolly(by.x, by.y, by.z);
    refreshAfterViewChange();
    return true;
  }
  KxDbEntity* entity() const override { return preview_.get(); }

  const std::unique_ptr<PakEntity> preview_;
};

}  // namespace

void dviewPan(CDViewImpl& dview) {
  if (!currentGraphicsView()) return;
  KxGePoint3d held;
  kxedInitGet(RSG_NONULL, nullptr);
  if (kxedGetPoint(nullptr, messageText(34015, L"\nSpecify displacement base point: "), held) != RTNORM)
    return;
  changeView(dview, [&](KxGsView& view) {
    // The point was given in user coordinates, the jig needs world ones.
    return PanJig(view, kxdbUcs2Wcs(held), dview.previewSet.name).drag() != KxEdJig::kCancel;
  });
}
