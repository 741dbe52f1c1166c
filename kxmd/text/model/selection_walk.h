#pragma once

#include <algorithm>
#include <vector>

#include "text/model/text_editor.h"

enum class ListLabels { Include, Skip };

// The places of all selected fragments.
inline std::vector<TextEditorLocation> selectedPlaces(const TextEditor& editor, ListLabels labels) {
  std::vector<TextEditorLocation> result;
  TextEditorLocation at = std::min(editor.anchor(), editor.active());
  const TextEditorLocation end = std::max(editor.anchor(), editor.active());
  while (at < end) {
    if (labels == ListLabels::Skip && editor.isInListLabel(at)) {
      at = editor.paragraphStartLocation(at.paragraph);
      continue;
    }
    if (at.getFragment()) result.push_back(at);
    const TextEditorLocation next = at.next(LineEnds::Stop);
    if (next == at) break;
    at = next;
  }
  return result;
}
