/*
 * Gives columns their two boxes: the frame, as the MText defines it, and the extents, widened to
 * what the lines cover. With columns, layOutColumns adds missing ones and places them side by
 * side; without, layOutWithoutColumns joins the lines into a single column and adds the margins of
 * a cell. A box starts at its top left corner, y grows upwards and the height counts down from the
 * top.
 */
#include <algorithm>

#include "kxcore/system.h"
#include "kxcore/text_editor.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/text_editor.h"
#include "text/model/tolerance.h"

namespace {

// Where a text hangs on its insertion point: 1 top left, 2 top centre to 9 bottom right.
struct Attachment {
  // 5 leaves the rest 2, so centre, and lies in 4 to 6, so middle; 6 leaves 0 and hangs at the
  // right.
  explicit Attachment(int value)
      : left(value % 3 == 1), centre(value % 3 == 2), top(value <= 3), middle(value > 3 && value <= 6) {}
  bool bottom() const { return !top && !middle; }

  // How much of a width or height lies before the insertion point.
  double shareOfWidth() const { return left ? 0 : centre ? 0.5 : 1; }
  // Bottom attachment at y 10 with height 4 puts the top at 14.
  double shareOfHeight() const { return top ? 0 : middle ? 0.5 : 1; }

  bool left, centre, top, middle;
};

// What a table wants around the text of a cell.
struct CellMargins {
  double above = 0;
  double beside = 0;
  bool isCell = false;
};

CellMargins cellMargins() {
  CVrSystem* system = CVrSystem::instance();
  CVrTextEditor* editor = system ? system->textEditor() : nullptr;
  if (!editor) return {};
  KxDbObjectId table;
  editor->editedTable(table);
  return {editor->hostValue1(), editor->hostValue2(), table.isValid()};
}

// Grows a box so that it reaches down to the end of its last line.
void coverLastLine(TextEditorColumnBox& box, const TextEditorLine& last) {
  // A box from y 10 with a last line that ends at 3 gets a height of at least 7.
  box.height = std::max(box.height, box.origin.y - last.bottom());
}

double definedHeight(const KxDbMText& mtext, int column) {
  // Dynamic columns without automatic height have heights of their own; where that is zero, the
  // manual one counts.
  if (mtext.getColumnType() != KxDbMText::kDynamicColumns || mtext.getColumnAutoHeight())
    return mtext.height();
  const double height = mtext.getColumnHeight(column);
  return isZero(height) ? mtext.getManualColumnHeight(column) : height;
}

void layOutColumn(TextEditorColumn& column, int index, double firstLeft, const KxDbMText& mtext) {
  const double height = definedHeight(mtext, index);
  const KxGePoint3d location = mtext.location();
  const double left = firstLeft + (mtext.getColumnWidth() + mtext.getColumnGutterWidth()) * index;
  const double top = location.y + height * Attachment(mtext.attachment()).shareOfHeight();
  column.frame = {{left, top, location.z}, mtext.getColumnWidth(), height};
  column.extents = column.frame;
  if (column.lines().empty()) return;

  const TextEditorLine& first = *column.lines().front();
  const TextEditorLine& last = *column.lines().back();
  double right = column.frame.right();
  for (const TextEditorLine* line : column.lines()) {
    column.extents.origin.x = std::min(column.extents.origin.x, line->left());
    column.extents.width = std::max(column.extents.width, line->width());
    right = std::max(right, line->right());
  }
  // Lines may stick out at either side: a frame from 0 to 10 and a line from -2 to 9 give a width
  // of 12.
  column.extents.width = std::max(column.extents.width, right - column.extents.origin.x);
  column.extents.origin.y = std::max(top, first.top());
  // Comes after the origin is raised, since the height is measured from there.
  coverLastLine(column.extents, last);
}

void layOutColumns(TextEditorColumns& columns, const KxDbMText& mtext) {
  const int count = mtext.getColumnCount();
  while (columns.count() < count) columns.append();
  // Three columns 30 wide with gutters of 5 take 100, so a centred text starts 50 left of its
  // insertion point.
  const double total = (count - 1) * mtext.getColumnGutterWidth() + count * mtext.getColumnWidth();
  const double left = mtext.location().x - total * Attachment(mtext.attachment()).shareOfWidth();
  for (int i = 0; i < columns.count(); ++i) layOutColumn(*columns.column(i), i, left, mtext);
}

// The height of a text that defines none.
double textHeight(const Attachment& attachment, double insertion, const TextEditorLine& first,
                  const TextEditorLine& last) {
  // A top or bottom attachment that isn't centred takes that edge from the insertion point;
  // otherwise the edge comes from the lines.
  const double top = attachment.top && !attachment.centre ? insertion : first.textTop();
  const double bottom = attachment.bottom() && !attachment.centre ? insertion : last.textBottom();
  return top - bottom;
}

void joinColumns(TextEditorColumns& columns) {
  if (columns.count() == 0) columns.append();
  while (columns.count() > 1) {
    // A copy, so that the loop holds even if addLine takes lines out of their old column.
    const std::vector<TextEditorLine*> lines = columns.column(1)->lines();
    for (TextEditorLine* line : lines) columns.column(0)->addLine(line);
    columns.remove(1);
  }
}

void layOutWithoutColumns(TextEditor& editor) {
  const KxDbMText& mtext = *editor.mtext();
  const Attachment attachment(mtext.attachment());
  const KxGePoint3d location = mtext.location();
  const CellMargins margins = cellMargins();
  // The text needs at least one paragraph with a line by now.
  const TextEditorLine& first = *editor.paragraphAt(0)->lineAt(0);
  const TextEditorLine& last = *editor.paragraphs().last()->lastLine();
  const bool hasHeight = !isZero(mtext.height());
  const double width = mtext.width();
  const double height = hasHeight ? mtext.height() : textHeight(attachment, location.y, first, last);

  const double left = location.x - width * attachment.shareOfWidth() - margins.beside;
  double top = location.y + height * attachment.shareOfHeight();
  if (attachment.top) top += margins.above;
  if (attachment.middle && !hasHeight) top = first.top();
  if (attachment.bottom()) top -= margins.above;

  double textLeft = location.x;
  double textRight = location.x;
  for (const auto& paragraph : editor.paragraphs())
    for (const auto& line : paragraph->lines) {
      textLeft = std::min(textLeft, line->left());
      textRight = std::max(textRight, line->right());
    }

  TextEditorColumnBox extents;
  extents.origin = {std::min(left, textLeft), std::max(top, first.top()), location.z};
  // A cell has a fixed width, 22 for a text of 20 with 1 beside it, however far the lines reach.
  extents.width = margins.isCell ? 2 * margins.beside + width : std::max(width, textRight - extents.origin.x);
  extents.height = std::max(
      height, first.top() - (attachment.bottom() && !attachment.centre ? location.y : last.bottom()));
  const double abovePeak = first.peak() - extents.origin.y;
  if (editor.editorCallback && !editor.editorCallback->isMultilineKind() && abovePeak > kTolerance) {
    // Origin and height grow by the same amount, so the top moves up and the bottom stays.
    extents.origin.y += abovePeak;
    extents.height += abovePeak;
  }
  coverLastLine(extents, last);

  // Leaves exactly one column, even if there was none, so column 0 exists below.
  joinColumns(editor.columns());
  editor.columns().column(0)->extents = extents;
  editor.columns().column(0)->frame = {{left, top, location.z}, width, height};
}

}  // namespace

void TextEditorColumns::layoutFromMText() {
  // joinColumns may remove the column that was active, so the first one is taken before.
  activeColumn_ = 0;
  if (owner_.mtext()->getColumnType() == KxDbMText::kNoColumns)
    layOutWithoutColumns(owner_);
  else
    layOutColumns(*this, *owner_.mtext());
  updateActiveColumn();
}
