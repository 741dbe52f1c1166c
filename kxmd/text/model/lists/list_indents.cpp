/*
 * Sets the indents and tab stops that make room for a label. An item first tries to copy the
 * format of another with the same list format, so that equal levels line up, and measures are
 * worked out only when there is none. hang places the text behind the label, and moveByLevels
 * shifts both indents by whole levels.
 */
#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"
#include "text/model/tolerance.h"

// Room for list labels, in text heights.

namespace {

constexpr double kStep = 1;
constexpr double kLabelWidth = 3;

void hang(TextEditorParagraphFormat& format, double height) {
  const double room = format.firstIndent + kLabelWidth * height;
  // Only the first stop is tried. With a first indent of 12 and a height of 12, room is 48: a stop
  // at 60 becomes the left indent, while one at 30 is dropped for a new one at 48.
  if (format.tabStops.count() > 0 && format.tabStops[0].position + kTolerance >= room) {
    format.leftIndent = format.tabStops[0].position;
    return;
  }
  format.leftIndent = room;
  TextEditorTabStops behind;
  behind.add(room, 0);
  for (const TextEditorTabStop& stop : format.tabStops)
    if (stop.position > room + kTolerance) behind.add(stop.position, stop.type);
  format.tabStops = behind;
}

void moveByLevels(TextEditorParagraphFormat& format, double height, int levels) {
  // Each indent stops at 0 by itself: at a height of 12, one level up takes 12 and 36 to 0 and 0.
  format.firstIndent = std::max(format.firstIndent + levels * kStep * height, 0.0);
  format.leftIndent = std::max(format.leftIndent + levels * kLabelWidth * height, 0.0);
  format.tabStops.clear();
  format.tabStops.add(format.leftIndent, 0);
}

}  // namespace

void TextEditorNumbering::applyListIndents(int paragraph, ListIndents indents) {
  if (!isItem(paragraph)) return;
  TextEditorParagraph& item = *editor_.paragraphAt(paragraph);
  const TextEditorFragment* text = editor_.paragraphStartLocation(paragraph).getFragment();
  // An item whose text starts struck through copies from no other and goes straight to the
  // measures below.
  if (!text || !text->attributes() || !text->attributes()->isStrikethrough())
    for (const auto& other : editor_.paragraphs())
      if (other.get() != &item && item.listState.hasSameFormat(other->listState))
        return item.copyFormat(*other);

  const double height = editor_.look().textHeight();
  switch (indents) {
    case ListIndents::CopyOnly:
      break;
    case ListIndents::IndentAndHang:
      item.format.firstIndent += kStep * height;
      hang(item.format, height);
      break;
    case ListIndents::Hang:
      hang(item.format, height);
      break;
    case ListIndents::OneLevelDeeper:
      moveByLevels(item.format, height, 1);
      break;
    case ListIndents::OneLevelUp:
      moveByLevels(item.format, height, -1);
      break;
  }
}

void TextEditorNumbering::indentBelow(int item, int paragraph) {
  // Without an item before it in its list, the paragraph goes by the one directly above.
  const int above = item < 0 ? paragraph - 1 : item;
  if (above < 0 || !isItem(above)) return applyListIndents(paragraph, ListIndents::IndentAndHang);
  TextEditorParagraph& below = *editor_.paragraphAt(paragraph);
  const int levels = item < 0 ? 0 : stateAt(paragraph).depth - stateAt(item).depth;
  // On another level than the item before, an earlier item of the same format is the better model.
  for (int like = anyItemBefore(paragraph); levels != 0 && like >= 0; like = anyItemBefore(like))
    if (stateAt(like).hasSameFormat(below.listState)) return below.copyFormat(*editor_.paragraphAt(like));
  below.copyFormat(*editor_.paragraphAt(above));
  // One step only, even if the item is several levels deeper. One further out keeps the copied
  // format.
  if (levels > 0) moveByLevels(below.format, editor_.look().textHeight(), 1);
}
