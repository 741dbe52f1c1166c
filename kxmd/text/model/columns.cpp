/*
 * Keeps which lines lie in which column, and which column holds the caret. A line and its column
 * point at each other, and the line also knows its index in the column's vector, so it can be
 * taken out without a search; the vector is tidied when it is next read.
 */
#include "text/model/columns.h"

#include "text/model/text_editor.h"
#include "text/model/tolerance.h"

bool TextEditorColumnBox::contains(double x, double y) const {
  return x >= origin.x - kTolerance && x <= right() + kTolerance && y >= bottom() - kTolerance &&
         y <= origin.y + kTolerance;
}

TextEditorColumn::~TextEditorColumn() {
  // The lines outlive the column, so none may keep a pointer to it.
  for (TextEditorLine* line : lines()) line->column_ = nullptr;
}

void TextEditorColumn::addLine(KxDbTextEditorLine* line) {
  auto* added = static_cast<TextEditorLine*>(line);
  if (added->column_) added->column_->removeLine(added);
  added->column_ = this;
  added->placeInColumn_ = lines_.size();
  lines_.push_back(added);
}

void TextEditorColumn::removeLine(const TextEditorLine* line) {
  // Erasing here would shift the lines behind and make their places wrong. The line must be in
  // this column, which isn't checked.
  lines_[line->placeInColumn_] = nullptr;
  hasGaps_ = true;
}

const std::vector<TextEditorLine*>& TextEditorColumn::lines() const {
  if (std::exchange(hasGaps_, false)) {
    std::erase(lines_, nullptr);
    for (std::size_t i = 0; i < lines_.size(); ++i) lines_[i]->placeInColumn_ = i;
  }
  return lines_;
}

void TextEditorColumns::updateActiveColumn() {
  activeColumn_ = 0;
  const TextEditorLine* caretLine = owner_.anchor().getLine();
  if (count() < 2 || !caretLine) return;
  for (int i = 0; i < count(); ++i) {
    const std::vector<TextEditorLine*>& lines = column(i)->lines();
    if (std::find(lines.begin(), lines.end(), caretLine) != lines.end()) activeColumn_ = i;
  }
}
