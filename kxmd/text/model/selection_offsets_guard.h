#pragma once

class TextEditor;
struct TextEditorLocation;

// Keeps the selection at its characters while list labels come and go. What stood in a label ends behind it.
class SelectionOffsetsGuard {
 public:
  explicit SelectionOffsetsGuard(TextEditor& editor);
  ~SelectionOffsetsGuard();
  SelectionOffsetsGuard(const SelectionOffsetsGuard&) = delete;
  SelectionOffsetsGuard& operator=(const SelectionOffsetsGuard&) = delete;

 private:
  // Counted from the paragraph's end, since labels stand at its start.
  struct Place {
    int paragraph;
    int offset;
  };

  static Place placeOf(const TextEditorLocation& location);
  TextEditorLocation locationOf(const Place& place) const;

  TextEditor& editor_;
  Place anchor_;
  Place active_;
};
