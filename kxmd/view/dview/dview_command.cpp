/*
 * Runs DVIEW: it refuses a locked viewport, has the user select the preview objects, and then
 * takes options or points until he accepts the view or gives up. Keywords go through a table to
 * the functions that change the view, and a point goes straight to the rotation. The CDViewImpl
 * object holds everything that must be put back, so each way out relies on its destructor.
 */
#include "view/dview/dview_command.h"

#include "access/complain.h"
#include "access/local_message.h"
#include "kxbase/error.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"
#include "kxdb/viewport.h"
#include "view/dview/dview_impl.h"
#include "view/dview/options.h"
#include "view/dview/preview_set.h"

namespace {

// Each keyword must also stand in the list given to kxedInitGet, in the same spelling, or it won't
// be found here. Exit and X are handled before this table is searched.
constexpr struct {
  const wchar_t* keyword;
  void (*run)(CDViewImpl& dview);
} kOptions[] = {
    {L"CAmera", dviewCamera},
    {L"TArget", dviewTarget},
    {L"Distance", dviewDistance},
    {L"POints", dviewPoints},
    {L"PAn", dviewPan},
    {L"Zoom", dviewZoom},
    {L"TWist", dviewTwist},
    {L"Hide", [](CDViewImpl& dview) { dview.hide(); }},
    {L"Off", [](CDViewImpl&) { setIntegerVariable(L"PERSPECTIVE", 0); }},
    {L"Undo", [](CDViewImpl& dview) { dview.popView(); }},
};

bool isExit(const KxString& typed) {
  return typed.compareNoCase(L"Exit") == 0 || typed.compareNoCase(L"X") == 0;
}

void runOption(CDViewImpl& dview, const KxString& typed) {
  for (const auto& option : kOptions)
    if (typed.compareNoCase(option.keyword) == 0) return option.run(dview);
  // RSG_OTHER lets any text through as if it were a keyword, so what matches no entry ends here
  // and the prompt comes again.
  complain(messageText(34010, L"\nRequires direction and magnitude angles separated by a comma."));
  kxedEatCommandThroat();
}

// Until the user has the view that he wants; answers false when he gives up.
bool changeViewStepByStep(CDViewImpl& dview) {
  constexpr int kNoLimits = 8;
  const KxString keywords =
      keywordText(35120,
                  L"CAmera Distance Exit Hide TArget TWist Off PAn POints Undo X Zoom "
                  L"_CAmera Distance Exit Hide TArget TWist Off PAn POints Undo X Zoom");
  const KxString prompt =
      messageText(34008, L"\nEnter option\n[CAmera/TArget/Distance/POints/PAn/Zoom/TWist/Hide/Off/Undo]: ");
  for (;;) {
    KxGePoint3d point;
    KxString typed;
    kxedInitGet(RSG_OTHER | kNoLimits, keywords);
    switch (kxedGetPoint(nullptr, prompt, point)) {
      case RTNORM:
        dviewRotation(dview, point);
        break;
      // Enter accepts the view as it is, just like Exit.
      case RTNONE:
        return true;
      case RTKWORD:
        kxedGetInput(typed);
        if (isExit(typed)) return true;
        runOption(dview, typed);
        break;
      // A cancel, or any other failure of the prompt, gives the view up.
      default:
        return false;
    }
  }
}

bool isViewLocked() {
  const KxDbObjectPointer<KxDbViewport> viewport(currentViewportId());
  return viewport && viewport->isLocked();
}

}  // namespace

void cmdDview() {
  if (isViewLocked()) {
    complain(messageText(34007, L"\nunavailable in view-locked viewport."));
    return;
  }
  try {
    // Its destructor puts things back on every way out of this block, an exception included.
    CDViewImpl dview;
    // DVIEW hasn't been entered yet, so there is no view to bring back when the selection fails.
    if (!selectPreviewObjects(dview)) return;
    dview.enterDview();
    // Without finish() the destructor takes the run for cancelled and restores the view from the
    // start.
    if (changeViewStepByStep(dview)) dview.finish();
  } catch (const KxError&) {
    // Everything has been put back, as after a cancel.
  }
}
