#include "kxdb/ole_frame.h"

KXRX_DEFINE(KxDbOle2Frame, KxDbEntity, L"OLE2FRAME")
