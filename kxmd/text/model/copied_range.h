#pragma once

#include <vector>

#include "text/model/location.h"

class TextEditor;

// What is copied of a selected text. A paragraph's format and its list label go along with its end mark, the
// label only when the paragraph is selected from its start as well.
struct CopiedRange {
  explicit CopiedRange(const TextEditor& editor);

  TextEditorLocation start;
  const TextEditorLocation end;
  const bool isEndFull;
  const bool isStartFull;
  std::vector<TextEditorLocation> places;  // of all fragments
};
