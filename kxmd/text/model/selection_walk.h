/*
 * Lists the places of fragments in text order, without the end place itself, so that callers can
 * change the fragments after the walk is over. selectedPlaces() first puts anchor and active in
 * order, whichever way the selection was made.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "text/model/text_editor.h"

enum class ListLabels { Include, Skip };

// The places of all fragments from one place to another.
inline std::vector<TextEditorLocation> placesBetween(TextEditorLocation at, const TextEditorLocation& end,
                                                     ListLabels labels) {
  const TextEditor& editor = *at.owner;
  std::vector<TextEditorLocation> result;
  while (at < end) {
    // Jumps behind the label at once. When the range ends inside the label, the new place is past
    // the end and the loop stops.
    if (labels == ListLabels::Skip && editor.isInListLabel(at)) {
      at = editor.paragraphStartLocation(at.paragraph);
      continue;
    }
    if (at.getFragment()) result.push_back(at);
    const TextEditorLocation next = at.next(LineEnds::Stop);
    // Without this a place that next() can't move would keep the loop going forever.
    if (next == at) break;
    at = next;
  }
  return result;
}

// Those of all selected fragments.
inline std::vector<TextEditorLocation> selectedPlaces(const TextEditor& editor, ListLabels labels) {
  // minmax() answers references, which stay valid here because they lead to the editor's own
  // members.
  const auto [start, end] = std::minmax(editor.anchor(), editor.active());
  return placesBetween(start, end, labels);
}
