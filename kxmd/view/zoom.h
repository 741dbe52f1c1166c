#pragma once

#include <memory>

#include "kxcore/drawing_view.h"
#include "kxcore/jig.h"
#include "view/camera.h"
#include "view/zoom_box.h"

// The ZOOM command: a machine of prompts, each of which gives the next state.
class CVrCmdZoom : public KxEdJig {
 public:
  explicit CVrCmdZoom(CVrInputCenter& drawingView) : view_(drawingView) {}

  void run();

 private:
  enum class State {
    Cancelled,
    Done,
    Main,
    OppositeCorner,
    Centre,
    Height,
    MoveBox,
    SizeBox,
    Scale,
    FirstCorner,
    Object,
    LowerLeft
  };

  State next();
  State askMain();
  State chooseOption(const KxString& answer);
  State askOppositeCorner();
  State askFirstCorner();
  State askPoint(std::uint32_t promptId, const wchar_t* prompt, KxGePoint3d& point);
  State askHeight();
  State applyHeight();
  State applyPaperScale(double scale);
  State askScale();
  State askObject();

  State showBox();
  State dragBox();
  DragStatus sampler() override;
  bool update() override { return true; }
  KxDbEntity* entity() const override { return viewBox_.get(); }

  State refuse(std::uint32_t messageId, const wchar_t* message) const;
  void zoomAll();
  void finish();

  IKstxDrawingSurface& surface() const { return *view_.viewDevice()->drawingSurface(); }
  KxGsView* gsView() const { return surface().gsView(); }
  // With the rules that the host adds when it is switched so.
  static int inputFlags(int flags);

  CVrInputCenter& view_;
  State state_ = State::Main;
  KxGePoint3d windowCorner1_;
  KxGePoint3d centre_;
  KxGePoint3d lowerLeft_;
  double viewSize_ = 297;
  bool leftMode_ = false;        // the lower left corner stays, not the centre
  bool propagateSwitch_ = true;  // whether the user can go back to the view before
  std::unique_ptr<CVrZoomDynEntity> viewBox_;
  ViewCamera beforeBox_;
};

void cmdZoom();
