/*
 * Gives the host's frame window as a CWnd made from its handle.
 */
#include "kxcore/main_frame.h"

#include "host/host.h"

CWnd* kxedGetKstxFrame() { return CWnd::FromHandle(Host::current().frame.handle()); }
