#pragma once

#include "afx/menu.h"
#include "view/orbit_tracker.h"
#include "view/view_filter.h"

// Turns the view with the left button. Shift makes a constrained orbit a free one while it is held.
class CGs3dorbitMsgFilter : public CGsCmdMsgFilter {
 public:
  CGs3dorbitMsgFilter(CVrInputCenter* drawingView, std::unique_ptr<CVr3dOrbitTracker> orbitTracker);

  bool onStart() override;
  bool onKeyDown(const MSG& message) override;
  bool onKeyUp(const MSG& message) override;
  bool onRButtonDown(const MSG& message) override;
  bool onMButtonDown(const MSG& message) override;
  bool onSize(const MSG& message) override;

 private:
  // A drag goes on from where the cursor is.
  void switchMode(OrbitMode mode);

  void addVisualStyles(CMenu& menu);
  bool choose(int item);
  void chooseMode(OrbitMode mode);
  void switchCompass();
  void setVisualStyle(KxDbObjectId style);
  // Has the host do what the orbit can't, and afterwards go on with the orbit.
  void runMenuMacro(const wchar_t* macro, bool reissue);

  CVr3dOrbitTracker& orbit_;  // the filter's tracker
  bool shiftSwitched_ = false;
  KxArray<KxDbObjectId> visualStyleIds_;  // as the last menu offered them
};
