/*
 * Turns a laid-out text into what can be drawn: runs of characters and straight strokes. The
 * constructor goes through the lines in order; markStart may put down an empty run, then add takes
 * the line's items one by one and hands them to the methods for stacks, characters and strokes.
 * These append to the same TextInk, and characters join the run at its back, so a run has to be
 * complete before another is pushed.
 */
#include "host/text/runs.h"

namespace {

// Levels over the baseline, as parts of the text height. With height 2 and the baseline at 10 the
// strokes lie at 9.6, 11 and 12.4.
constexpr double kUnder = -0.2, kThrough = 0.5, kOver = 1.2;  // for text of height 1

class Inking {
 public:
  Inking(const TextLayout& layout, UnseenParts unseen, TextInk& ink)
      : layout_(layout), marksUnseen_(unseen == UnseenParts::Mark), ink_(ink) {}

  void markStart(const TextLine& line) {
    if (!marksUnseen_) return;
    const std::vector<TextItem>& items = layout_.itemsOf(line);
    // An empty line has no first item to take a format from and gets format 0.
    const int format = line.begin < line.end ? items[static_cast<std::size_t>(line.begin)].format : 0;
    ink_.runs.push_back({format, {}, {line.left, line.baseline}, line.textHeight});
  }

  void add(const TextLine& line) {
    bool goesOn = false;
    const std::vector<TextItem>& items = layout_.itemsOf(line);
    for (int i = line.begin; i < line.end; ++i) {
      const TextItem& item = items[static_cast<std::size_t>(i)];
      if (item.stack >= 0)
        addStack(line, item);
      else if (!item.isBreak())
        addCharacter(line, item, goesOn && item.shown != L'\t' && ink_.runs.back().format == item.format);
      // A stack, a break or a tab ends the run. As the flag starts out false, runs.back() isn't
      // asked for while there are no runs, and characters don't join the line's empty marker.
      goesOn = item.stack < 0 && !item.isBreak() && item.shown != L'\t';
      if (!item.isBreak()) addStrokes(line, item);
    }
  }

 private:
  const CharacterFormat& formatOf(const TextItem& item) const {
    return layout_.text.formats[static_cast<std::size_t>(item.format)];
  }

  void addCharacter(const TextLine& line, const TextItem& item, bool goesOn) {
    if (item.shown == L'\t' && !marksUnseen_) return;
    if (!goesOn) ink_.runs.push_back({item.format, {}, {item.x, line.baseline}, formatOf(item).height});
    ink_.runs.back().text += item.shown;
    ink_.runs.back().width += item.advance;
  }

  void addStack(const TextLine& line, const TextItem& item) {
    const StackTexts& stack = layout_.text.stacks[static_cast<std::size_t>(item.stack)];
    const StackBox box = stackBox(stack, formatOf(item));
    const double height = stack.scale * formatOf(item).height;
    const double top = line.baseline + box.top, bottom = top - box.height;
    const auto text = [&](const std::wstring& part, double x, double y) {
      if (!part.empty()) ink_.runs.push_back({item.format, part, {x, y}, height, box.width});
    };
    // Places are baselines, so the upper text starts its own height below the top of the box.
    text(stack.upper, item.x, top - height);
    // With "#" the lower text starts at half the box: for x 10 and width 4, at 12.
    text(stack.lower, stack.separator == L'#' ? item.x + box.width / 2 : item.x, bottom);
    const double middle = (top + bottom) / 2;
    if (stack.separator == L'/')
      ink_.strokes.push_back({item.format, {item.x, middle}, {item.x + item.advance, middle}});
    if (stack.separator == L'#')
      ink_.strokes.push_back({item.format, {item.x, bottom}, {item.x + item.advance, top}});
  }

  void addStrokes(const TextLine& line, const TextItem& item) {
    const CharacterFormat& format = formatOf(item);
    const auto stroke = [&](bool isDrawn, double level) {
      const double y = line.baseline + level * format.height;
      if (isDrawn) ink_.strokes.push_back({item.format, {item.x, y}, {item.x + item.advance, y}});
    };
    stroke(format.underline, kUnder);
    stroke(format.strikethrough, kThrough);
    stroke(format.overline, kOver);
  }

  const TextLayout& layout_;
  const bool marksUnseen_;
  TextInk& ink_;
};

}  // namespace

TextInk::TextInk(const TextLayout& layout, UnseenParts unseen) {
  Inking inking(layout, unseen, *this);
  for (const TextLine& line : layout.lines) {
    inking.markStart(line);
    inking.add(line);
  }
}
