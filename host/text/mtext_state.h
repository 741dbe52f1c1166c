#pragma once

#include "kxdb/text_editor.h"

// What a text keeps beside its fields.
class MTextState {
 public:
  KxDbTextEditorServices* services = nullptr;
};
