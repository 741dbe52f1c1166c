#pragma once

#include "text/model/text_editor.h"

// What the ruler measures: the column with the caret, and the first paragraph of the selection.

inline TextEditorColumn& shownColumn(const TextEditor& model) {
  const TextEditorColumns& columns = model.columns();
  return *columns.column(std::clamp(columns.activeColumn(), 0, columns.count() - 1));
}
inline TextEditorParagraph* measuredParagraph(const TextEditor& model) {
  return model.paragraphAt(std::min(model.anchor().paragraph, model.active().paragraph));
}
