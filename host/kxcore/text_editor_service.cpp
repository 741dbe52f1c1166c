/*
 * Defines the runtime class of the abstract text editor service.
 */
#include "kxcore/text_editor_service.h"

KXRX_DEFINE_ABSTRACT(IKxTextEditorService, KxRxObject)
