/*
 * Turns the host over to a text edit for as long as the session object lives. The constructor
 * keeps the interaction mode, the keyboard layout and, where the view has input of its own, the
 * input document; then it sets the editing mode and adds the message hook and the accelerators.
 * The destructor undoes this.
 */
#include "text/view/input_session.h"

#include "access/host_access.h"
#include "access/host_view.h"
#include "kstx/palette_set.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxcore/frame_services.h"
#include "kxcore/main_window.h"
#include "kxcore/system.h"
#include "text/editor/session.h"
#include "text/view/message_hook.h"
#include "win/modules.h"

namespace {

constexpr int kTextEditingMode = 159;
constexpr UINT kAcceleratorTable = 60100;

CVrMessageFilters& hooks() { return *CVrSystem::instance()->vrMessageFilters(); }

}  // namespace

bool viewHasOwnInput() {
  const CVrInputCenter* view = currentDrawingView();
  return view && view->hasOwnInput();
}

// Without document services the host counts as busy.
bool isHostDocumentIdle() {
  const KxApDocManager* documents = vrDocumentServices();
  return documents && !documents->isBusy();
}

InplaceInputSession::InplaceInputSession(InplaceSession& session)
    : session_(session),
      frameMode_(hostFrameServices()->interactionMode()),
      accelerators_(LoadAcceleratorsW(GetModuleHandleW(L"kxmd"), kAcceleratorTable)),
      layout_(GetKeyboardLayout(0)) {
  // The old mode is already in frameMode_ here; read any later, it would be kTextEditingMode.
  CVrFrameServices& frame = *hostFrameServices();
  frame.setInteractionMode(kTextEditingMode);
  session.setActive(true);
  EnablePeleteSetMenuExcludeRibbon(FALSE);
  hooks().add(inplaceMessageHook);
  if (accelerators_) frame.setAccelerators(accelerators_, inplaceAcceleratorCommand);
  frame.setTypingStartsCommands(false);
  if (!viewHasOwnInput()) return;
  inputDocument_ = frame.inputDocument();
  frame.setInputDocument(inputDocument_);
}

InplaceInputSession::~InplaceInputSession() {
  CVrFrameServices& frame = *hostFrameServices();
  if (accelerators_) {
    // The frame lets go of the table before it is destroyed, and so isn't left with a dead handle.
    frame.releaseAccelerators(accelerators_);
    DestroyAcceleratorTable(accelerators_);
  }
  hooks().remove(inplaceMessageHook);
  frame.setInteractionMode(frameMode_);
  EnablePeleteSetMenuExcludeRibbon(TRUE);
  if (layout_) ActivateKeyboardLayout(layout_, 1);
  frame.setTypingStartsCommands(true);
  session_.setActive(false);
  // The view is asked anew. Its document is set back only if another one has taken its place
  // meanwhile.
  if (!viewHasOwnInput())
    frame.endModalInput();
  else if (inputDocument_ && frame.inputDocument() != inputDocument_)
    frame.setInputDocument(inputDocument_);
}
