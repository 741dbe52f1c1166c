#include "access/working_drawing.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/jig.h"
#include "kxcore/prompts.h"
#include "kxcore/variables.h"
#include "utility/setvar/setvar.h"

namespace {

class PointJig : public KxEdJig {
 public:
  explicit PointJig(const KxString& prompt) {
    constexpr int kPlanePoint = 18;
    setDispPrompt(prompt);
    setUserInputControls(kPlanePoint);
  }

  KxGePoint3d point;

 protected:
  DragStatus sampler() override { return acquirePoint(point); }
};

// Asking for a point makes it the last one, which nobody asked for here.
class LastPointKept {
 public:
  LastPointKept() {
    if (drawing_) kxedGetVar(L"LASTPOINT", &before_);
  }
  ~LastPointKept() {
    if (drawing_) kxDbSetLASTPOINT(drawing_, before_.point);
  }
  LastPointKept(const LastPointKept&) = delete;
  LastPointKept& operator=(const LastPointKept&) = delete;

 private:
  KxDbDatabase* const drawing_ = workingDrawing();
  KxResBuf before_;
};

int askPoint(const KxString& prompt, KxGePoint3d& point) {
  const LastPointKept last;
  constexpr int kNoRules = 8;
  kxedInitGet(kNoRules, nullptr);
  return kxedGetPoint(nullptr, prompt, point);
}

}  // namespace

CVrCmdSetvar::State CVrCmdSetvar::askPlanePoint() {
  PointJig jig(usualPrompt());
  if (jig.drag() != KxEdJig::kNormal) return State::Done;
  value_.point = kxdbWcs2Ucs(jig.point);
  return setOrRefuse();
}

CVrCmdSetvar::State CVrCmdSetvar::askSpacePoint() {
  return askPoint(usualPrompt(), value_.point) == RTNORM ? setOrRefuse() : State::Done;
}
