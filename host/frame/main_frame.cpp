/*
 * Answers the main window and the current drawing's window, each as a handle and as a CWnd for
 * that handle; without a current document the drawing's handle is null.
 */
#include "kxcore/main_frame.h"

#include "host/frame/host_window.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/view/drawing_view.h"

CWnd* kxedGetKstxFrame() { return CWnd::FromHandle(kdsw_kstxMainWnd()); }

HWND kdsw_kstxMainWnd() { return Host::current().frame.handle(); }

CWnd* kxedGetKstxDwgView() { return CWnd::FromHandle(kdsw_kstxDocWnd()); }

HWND kdsw_kstxDocWnd() {
  Document* document = Host::current().documents.current();
  return document ? document->view.viewWindow() : nullptr;
}
