#include "text/view/input_session.h"

#include "kxcore/frame_services.h"
#include "kxcore/main_window.h"
#include "kxcore/system.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"

namespace {

bool inplaceMessageHook(MSG* message) {
  InplaceSession* session = KxEdInplaceTextEditor::instance().session();
  if (!session || message->hwnd != session->drawingView) return false;
  switch (message->message) {
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
      return session->keyboard.onKeyDown(static_cast<int>(message->wParam));
    case WM_CHAR:
      if (message->wParam < L' ') return false;
      session->keyboard.insertText(std::wstring(1, static_cast<wchar_t>(message->wParam)));
      return true;
    case kEndInputMessage:
      session->endInputSession();
      return true;
    default:
      return false;
  }
}

}  // namespace

InplaceInputSession::InplaceInputSession(InplaceSession&) {
  CVrSystem::instance()->vrMessageFilters()->add(inplaceMessageHook);
}

InplaceInputSession::~InplaceInputSession() {
  CVrSystem::instance()->vrMessageFilters()->remove(inplaceMessageHook);
  CVrSystem::instance()->vrFrameServices()->endModalInput();
}
