#pragma once

#include <optional>

#include "text/model/text_editor.h"

// The caret before a character, in the text's own coordinates: from its lower end up.
struct CaretLine {
  KxGePoint3d bottom;
  double height = 0;
  const TextEditorFragment* fragment = nullptr;  // whose attributes it shows
};

// None where the text has no such place any more.
std::optional<CaretLine> caretLineAt(const TextEditorLocation& location);
