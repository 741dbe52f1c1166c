#pragma once

#include "text/model/line.h"

class TextEditor;

// Hangs from its top left corner.
struct TextEditorColumnBox {
  KxGePoint3d origin;
  double width = 0;
  double height = 0;

  double right() const { return origin.x + width; }
  double bottom() const { return origin.y - height; }
  bool contains(double x, double y) const;
};

// The lines that were laid into one column. They belong to their paragraphs, and leave the column when they
// are deleted.
class TextEditorColumn : public TextEditorColumnInternal {
 public:
  TextEditorColumn() = default;
  TextEditorColumn(const TextEditorColumn&) = delete;
  TextEditorColumn& operator=(const TextEditorColumn&) = delete;
  ~TextEditorColumn() override;

  void addLine(KxDbTextEditorLine* line) override;
  void removeLine(const TextEditorLine* line);
  const std::vector<TextEditorLine*>& lines() const;

  KxGePoint3d* origin() override { return &extents.origin; }
  double width() const override { return extents.width; }
  double height() const override { return extents.height; }
  KxGePoint3d* frameOrigin() override { return &frame.origin; }
  double frameWidth() const override { return frame.width; }
  double frameHeight() const override { return frame.height; }

  TextEditorColumnBox extents;  // of the text, at least the frame
  TextEditorColumnBox frame;    // as the text's settings define it

 private:
  mutable std::vector<TextEditorLine*> lines_;
  mutable bool hasGaps_ = false;  // where lines were, until someone asks for the others
};

class TextEditorColumns {
 public:
  explicit TextEditorColumns(TextEditor& owner) : owner_(owner) {}

  int count() const { return columns_.count(); }
  TextEditorColumn* column(int index) const { return columns_.at(index); }
  TextEditorColumn* append() { return columns_.append(std::make_unique<TextEditorColumn>()); }
  void remove(int index) { columns_.remove(index); }
  void clear() { columns_.clear(); }

  // The one with the caret.
  int activeColumn() const { return activeColumn_; }
  void updateActiveColumn();

  // Gives every column its frame and extents after a layout.
  void layoutFromMText();

 private:
  TextEditor& owner_;
  OwnedList<TextEditorColumn> columns_;
  int activeColumn_ = 0;
};
