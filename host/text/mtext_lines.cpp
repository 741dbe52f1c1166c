#include "host/text/mtext_state.h"
#include "kxdb/mtext.h"

// What a multiline text tells of its lines.

namespace {

std::wstring plainText(const TextLayout& layout, const TextItem& item) {
  if (item.stack < 0) return item.isBreak() ? std::wstring() : std::wstring(1, item.shown);
  const StackTexts& stack = layout.text.stacks[static_cast<std::size_t>(item.stack)];
  return stack.upper + stack.separator + stack.lower;
}

KxDbMTextFragment fragmentOf(const TextLayout& layout, const TextItem& first, KxGePoint3d location) {
  constexpr double kRadians = 0.017453292519943295;
  const CharacterFormat& format = layout.text.formats[static_cast<std::size_t>(first.format)];
  KxCmEntityColor color;
  color.setRGBM(format.color);
  return {location, {}, format.height, format.widthFactor, format.oblique * kRadians, color};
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

void KxDbMText::explodeFragments(FragmentCallback callback, void* data) const {
  state_->layOut(*this);
  const TextLayout& layout = state_->layoutOf(*this);
  const KxGeVector3d x = direction_.normal(), z = normal_.normal();
  const KxGeMatrix3d toWorld = KxGeMatrix3d::alignment(location_, x, z.crossProduct(x), z);
  for (const TextLine& line : layout.lines) {
    const std::vector<TextItem>& items = layout.itemsOf(line);
    for (int i = line.begin; i < line.end;) {
      const TextItem& first = items[static_cast<std::size_t>(i)];
      const KxGePoint3d place{first.x - location_.x, line.baseline - location_.y, 0};
      KxDbMTextFragment fragment = fragmentOf(layout, first, toWorld * place);
      std::wstring text;
      for (; i < line.end && items[static_cast<std::size_t>(i)].format == first.format; ++i)
        text += plainText(layout, items[static_cast<std::size_t>(i)]);
      fragment.text = text;
      if (!text.empty() && callback(fragment, data) == 0) return;
    }
  }
}

double KxDbMText::actualWidth() const { return state_->layoutOf(*this).width; }
double KxDbMText::actualHeight() const { return state_->layoutOf(*this).height; }

double KxDbMText::getManualColumnHeight(int column) const {
  const std::vector<double>& heights = state_->layoutOf(*this).columnHeights;
  return column >= 0 && column < static_cast<int>(heights.size()) ? heights[static_cast<std::size_t>(column)]
                                                                  : 0;
}

Kstx::ErrorStatus KxDbMText::setAttachmentMovingLocation(int attachment) {
  const TextLayout& layout = state_->layoutOf(*this);
  const KxGeVector3d x = direction_.normal(), y = normal_.crossProduct(x).normal();
  const double right = (shareLeftOf(attachment) - shareLeftOf(attachment_)) * layout.frameWidth;
  const double down = (shareAbove(attachment) - shareAbove(attachment_)) * layout.frameHeight;
  const KxGePoint3d location = location_ + x * right - y * down;
  const Kstx::ErrorStatus status = setAttachment(attachment);
  return status == Kstx::eOk ? setLocation(location) : status;
}
