/*
 * Finds the width that the lines of the first column take as they are laid out, and can set the
 * text to it. Measuring needs justified paragraphs laid out to the left, which changes the model
 * for a moment, so it goes through an object that puts the alignments back. Fitting then stores
 * the width, zeroes the height and lays the text out again.
 */
#include "text/editor/content_width.h"

#include "text/editor/session.h"
#include "text/editor/undo_scope.h"
#include "text/model/tolerance.h"

namespace {

constexpr int kJustified = 4, kDistributed = 5;

// Justified lines fill their column, so they are laid out to the left while this lives.
class JustificationSuspender {
 public:
  explicit JustificationSuspender(TextEditor& model) : model_(model) {
    for (int i = 0; i < model.paragraphCount(); ++i) {
      int& alignment = model.paragraphAt(i)->format.alignment;
      if (alignment != kJustified && alignment != kDistributed) continue;
      suspended_.push_back({i, std::exchange(alignment, 0)});
    }
    if (!suspended_.empty()) model.commitContents();
  }
  // Puts the alignments back without a new layout, so the fragments keep their left positions
  // until commitContents runs; fitTextWidth calls that last.
  ~JustificationSuspender() {
    for (const auto& [paragraph, alignment] : suspended_)
      if (TextEditorParagraph* changed = model_.paragraphAt(paragraph)) changed->format.alignment = alignment;
  }
  JustificationSuspender(const JustificationSuspender&) = delete;
  JustificationSuspender& operator=(const JustificationSuspender&) = delete;

 private:
  TextEditor& model_;
  std::vector<std::pair<int, int>> suspended_;
};

}  // namespace

double measureContentWidth(InplaceSession& session) {
  TextEditor& model = *session.model;
  const JustificationSuspender left(model);
  const TextEditorColumn* column = model.columns().column(0);
  if (!column) return 0;
  const double x = model.mtext()->location().x;
  // Attachments run in rows of three from 1, so 5 gives 4 % 3 = 1, the centre.
  const int side = (model.mtext()->attachment() - 1) % 3;  // left, centre, right
  double width = 0;
  for (const TextEditorLine* line : column->lines()) {
    if (line->fragmentCount() == 0) continue;
    const TextEditorFragment& first = *line->fragmentAt(0);
    const TextEditorFragment& last = *line->fragments.last();
    const double toLeft = x - first.x(), end = last.x() + last.advance();
    // A centred text grows to both sides of x, so the longer side is kept and doubled at the end:
    // with x = 10 and a line from 7 to 12 the sides are 3 and 2, and the width is 6.
    const double needed = side == 0   ? end - std::min(x, first.x())
                          : side == 1 ? std::max(toLeft, end - x)
                                      : toLeft;
    if (needed > width + kTolerance) width = needed;
  }
  return side == 1 ? 2 * width : width;
}

void fitTextWidth(InplaceSession& session) {
  TextEditor& model = *session.model;
  KxDbMText& text = *model.mtext();
  const bool hasColumns = text.getColumnType() != KxDbMText::kNoColumns;
  if (hasColumns && !(model.hasManualColumnHeights() && model.columns().count() == 1)) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::TextWidth);
  const InplaceUndoScope scope(session, InplaceUndoScope::FromStart, true);
  text.setWidth(measureContentWidth(session));
  if (hasColumns)
    text.setColumnHeight(0, 0);
  else
    text.setHeight(0);
  model.commitContents();
}
