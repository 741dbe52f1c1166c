/*
 * Answers questions about a multiline text from its lines, and moves its location to suit another
 * attachment. The answers come from state_->layoutOf(), which lays the text out first when its
 * lines are out of date. In plain text, paragraphs are joined by line feeds and a stack is written
 * in one row, such as 1/2.
 */
#include "host/text/mtext_state.h"
#include "kxdb/mtext.h"

// What a multiline text tells of its lines.

namespace {

std::wstring plainText(const TextLayout& layout, const TextItem& item) {
  if (item.stack < 0) return item.isBreak() ? std::wstring() : std::wstring(1, item.shown);
  const StackTexts& stack = layout.text.stacks[static_cast<std::size_t>(item.stack)];
  return stack.upper + stack.separator + stack.lower;
}

}  // namespace

Kstx::ErrorStatus KxDbMText::text(KxString& plain) const {
  const TextLayout& layout = state_->layoutOf(*this);
  std::wstring result;
  for (const TextParagraph& paragraph : layout.text.paragraphs) {
    if (&paragraph != &layout.text.paragraphs.front()) result += L'\n';
    for (const TextItem& item : paragraph.items) result += plainText(layout, item);
  }
  plain = result;
  return Kstx::eOk;
}

double KxDbMText::actualWidth() const { return state_->layoutOf(*this).width; }
double KxDbMText::actualHeight() const { return state_->layoutOf(*this).height; }

// Reads the heights as laid out, whereas getColumnHeight reads the stored ones; 0 when there is no
// such column.
double KxDbMText::getManualColumnHeight(int column) const {
  const std::vector<double>& heights = state_->layoutOf(*this).columnHeights;
  return column >= 0 && column < static_cast<int>(heights.size()) ? heights[static_cast<std::size_t>(column)]
                                                                  : 0;
}

Kstx::ErrorStatus KxDbMText::setAttachmentMovingLocation(int attachment) {
  const TextLayout& layout = state_->layoutOf(*this);
  const KxGeVector3d x = direction_.normal(), y = normal_.crossProduct(x).normal();
  // Both distances need the old attachment_, so they come before setAttachment. Going from a left
  // share of 0 to 0.5 in a frame 10 wide moves the location by 5, and the text stays in place.
  const double right = (shareLeftOf(attachment) - shareLeftOf(attachment_)) * layout.frameWidth;
  const double down = (shareAbove(attachment) - shareAbove(attachment_)) * layout.frameHeight;
  const KxGePoint3d location = location_ + x * right - y * down;
  const Kstx::ErrorStatus status = setAttachment(attachment);
  return status == Kstx::eOk ? setLocation(location) : status;
}
