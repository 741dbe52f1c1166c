#include "text/model/columns.h"

#include "text/model/text_editor.h"
#include "text/model/tolerance.h"

bool TextEditorColumnBox::contains(double x, double y) const {
  return x >= origin.x - kTolerance && x <= right() + kTolerance && y >= bottom() - kTolerance &&
         y <= origin.y + kTolerance;
}

TextEditorColumn::~TextEditorColumn() {
  for (TextEditorLine* line : lines_) line->column_ = nullptr;
}

void TextEditorColumn::addLine(KxDbTextEditorLine* line) {
  auto* added = static_cast<TextEditorLine*>(line);
  if (added->column_) added->column_->removeLine(added);
  added->column_ = this;
  lines_.push_back(added);
}

void TextEditorColumn::removeLine(const TextEditorLine* line) { std::erase(lines_, line); }

void TextEditorColumns::updateActiveColumn() {
  activeColumn_ = 0;
  const TextEditorLine* caretLine = owner_.anchor().getLine();
  if (count() < 2 || !caretLine) return;
  for (int i = 0; i < count(); ++i) {
    const std::vector<TextEditorLine*>& lines = column(i)->lines();
    if (std::find(lines.begin(), lines.end(), caretLine) != lines.end()) activeColumn_ = i;
  }
}
