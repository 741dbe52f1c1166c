#pragma once

#include "host/text/layout.h"
#include "kxdb/text_editor.h"

// Fills the model of a text under edit, whose layout has begun.
void deliver(const TextLayout& layout, KxDbTextEditorServices& services);
