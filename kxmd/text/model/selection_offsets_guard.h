#pragma once

class TextEditor;
struct TextEditorLocation;

// A place that stays at its character while list labels come and go. What stood in a label is behind it then.
// Counted from the paragraph's end, since labels stand at its start.
struct PlaceInParagraph {
  explicit PlaceInParagraph(const TextEditorLocation& location);
  TextEditorLocation in(const TextEditor& editor) const;

  int paragraph;
  int offset;
};

// Keeps the selection at its characters in this way.
class SelectionOffsetsGuard {
 public:
  explicit SelectionOffsetsGuard(TextEditor& editor);
  ~SelectionOffsetsGuard();
  SelectionOffsetsGuard(const SelectionOffsetsGuard&) = delete;
  SelectionOffsetsGuard& operator=(const SelectionOffsetsGuard&) = delete;

 private:
  TextEditor& editor_;
  const PlaceInParagraph anchor_;
  const PlaceInParagraph active_;
};
