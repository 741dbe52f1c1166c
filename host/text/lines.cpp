/*
 * Breaks a paragraph into lines and gives its items their x and advance, in place. Breaker gets
 * from piecesOf the pieces that stay together, places them one by one and begins a line when the
 * ink of a piece passes the room; at the end it measures each line. The pieces come from the word
 * breaker service, or from the blanks when there is none. KnownBreaks carries them from one layout
 * to the next, provided endLayout is called in between.
 */
#include "host/text/lines.h"

#include <algorithm>
#include <cmath>

#include "host/text/metrics.h"
#include "kxbase/registry.h"
#include "kxdb/word_breaker.h"

namespace {

constexpr double kTolerance = 1e-9;
constexpr int kWordBreaker = 110;

// The no-break space isn't among them: it counts as ink at a line's end, and piecesAtBlanks
// doesn't break after it.
bool isBlank(wchar_t c) { return c == L' ' || c == L'\t' || c == 0x3000; }

// Breaks after blanks, for a host without a module that knows better.
KxArray<int> piecesAtBlanks(std::wstring_view text) {
  KxArray<int> pieces;
  int length = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    ++length;
    // A piece ends after the last of several blanks, or with the text: "ab cd" gives 3 and 2.
    if (i + 1 < text.size() && (!isBlank(text[i]) || isBlank(text[i + 1]))) continue;
    pieces.append(length);
    length = 0;
  }
  return pieces;
}

KxArray<int> breaksOf(const std::wstring& text) {
  auto* breaker = KxMTextWordBreaker::cast(kxrxGetService(kWordBreaker));
  return breaker ? breaker->getBreaks(text) : piecesAtBlanks(text);
}

std::vector<int> piecesOf(const std::vector<TextItem>& items, KnownBreaks* known) {
  std::wstring text;
  // Exactly one character for each item, so that the lengths of pieces count items as well.
  for (const TextItem& item : items) text += item.shown ? item.shown : L'\n';
  const KxArray<int> lengths = known ? known->ofNext(text) : breaksOf(text);
  std::vector<bool> isEnd(items.size());
  std::size_t end = 0;
  for (const int length : lengths) {
    // A length that isn't positive or reaches past the items ends the use of the list; the rest
    // then stays one piece, apart from breaks.
    if (length <= 0 || static_cast<std::size_t>(length) > items.size() - end) break;
    end += static_cast<std::size_t>(length);
    isEnd[end - 1] = true;
  }
  std::vector<int> ends;
  // A break closes its piece whatever the word breaker says, so run finds breaks only at the end
  // of a piece.
  for (std::size_t i = 0; i < items.size(); ++i)
    if (isEnd[i] || items[i].isBreak() || i + 1 == items.size()) ends.push_back(static_cast<int>(i) + 1);
  return ends;
}

class Breaker {
 public:
  Breaker(ReadText& text, int paragraph, const LineRoom& room)
      : text_(text),
        paragraph_(text.paragraphs[static_cast<std::size_t>(paragraph)]),
        items_(paragraph_.items),
        room_(room),
        number_(paragraph) {}

  std::vector<TextLine> run() {
    beginLine(0);
    if (fitsOnOneLine()) return oneLine();
    int begin = 0;
    for (const int end : piecesOf(items_, room_.breaks)) {
      if (begin > 0 && item(begin - 1).isBreak()) beginLine(begin);
      double next = place(begin, end);
      // A piece that already opens its line stays there however wide it is; otherwise an empty
      // line would come before it. A piece of blanks has no ink and never wraps.
      if (room_.wraps && begin > lines_.back().begin && inkEnd_ > available() + kTolerance) {
        beginLine(begin);
        // Placed anew, as tabs depend on the position and the new line may have another indent.
        // place leaves at_ alone, which makes this possible.
        next = place(begin, end);
      }
      at_ = next;
      begin = end;
    }
    lines_.back().end = begin;
    for (TextLine& line : lines_) measure(line);
    return std::move(lines_);
  }

 private:
  // Most texts do, and then nobody needs to know where they may break.
  bool fitsOnOneLine() {
    // With known breaks this way out is closed, so that ofNext gets every paragraph in its order.
    if (room_.breaks ||
        std::any_of(items_.begin(), items_.end(), [](const TextItem& item) { return item.isBreak(); }))
      return false;
    place(0, static_cast<int>(items_.size()));
    return !room_.wraps || inkEnd_ <= available() + kTolerance;
  }
  std::vector<TextLine> oneLine() {
    lines_.back().end = static_cast<int>(items_.size());
    measure(lines_.back());
    return std::move(lines_);
  }

  // Depends on the current line being in lines_ already, so beginLine must come before any
  // placing.
  double indent() const {
    return lines_.size() > 1 ? paragraph_.format.leftIndent : paragraph_.format.firstIndent;
  }
  double available() const { return room_.width - paragraph_.format.rightIndent - indent(); }

  void beginLine(int begin) {
    if (!lines_.empty()) lines_.back().end = begin;
    lines_.push_back({.paragraph = number_, .begin = begin});
    at_ = 0;
  }

  void measure(TextLine& line) {
    for (int i = line.begin; i < line.end; ++i) {
      const TextItem& measured = item(i);
      // Each item overwrites the width, so the last one decides; inkWidth stops at the last item
      // that is neither blank nor break.
      line.width = measured.x + measured.advance;
      if (!isBlank(measured.shown) && !measured.isBreak()) line.inkWidth = line.width;
      measureHeight(line, measured);
    }
    if (line.textHeight == 0) line.textHeight = room_.emptyHeight;
    line.rise = std::max(line.rise, line.textHeight);
  }

  // A break counts only on a line that holds nothing else.
  void measureHeight(TextLine& line, const TextItem& measured) {
    const CharacterFormat& format = formatOf(measured);
    if (measured.isBreak() && line.textHeight > 0) return;
    line.textHeight = std::max(line.textHeight, format.height);
    double ink = measured.isBreak() ? 0 : characterBox(measured.shown).ascent * format.height;
    if (measured.stack >= 0) {
      // A stack may rise above its text height, and then it pushes the line down from the one
      // before.
      ink = stackBox(text_.stacks[static_cast<std::size_t>(measured.stack)], format).top;
      line.rise = std::max(line.rise, ink);
    }
    line.ink = std::max(line.ink, ink);
  }

  TextItem& item(int i) { return items_[static_cast<std::size_t>(i)]; }
  const CharacterFormat& formatOf(const TextItem& item) const {
    return text_.formats[static_cast<std::size_t>(item.format)];
  }

  // Places items one after the other and answers where the next would stand.
  double place(int begin, int end) {
    double at = at_;
    inkEnd_ = 0;
    for (int i = begin; i < end; ++i) {
      TextItem& placed = item(i);
      placed.x = at;
      placed.advance = placed.shown == L'\t' ? tabAdvance(i, at) : advanceOf(placed);
      at += placed.advance;
      // Trailing blanks don't move the end of the ink, so they may hang over the edge.
      if (!isBlank(placed.shown) && !placed.isBreak()) inkEnd_ = at;
    }
    return at;
  }

  double advanceOf(const TextItem& measured) const {
    const CharacterFormat& format = formatOf(measured);
    if (measured.stack >= 0)
      return stackBox(text_.stacks[static_cast<std::size_t>(measured.stack)], format).width;
    if (measured.isBreak()) return 0;
    return characterBox(measured.shown).advance * format.height * format.widthFactor * format.tracking;
  }

  // The left indent is a stop too; behind the last stop they follow at even distances.
  TabStop stopAfter(double position) const {
    // Relies on the stops being sorted. A position that is already at a stop goes on to the next
    // one.
    for (const TabStop& stop : paragraph_.format.tabStops)
      if (stop.position > position + kTolerance) return stop;
    if (paragraph_.format.leftIndent > position + kTolerance) return {paragraph_.format.leftIndent};
    const double distance = room_.defaultTabDistance;
    // With a distance of 10, a tab at 7 leads to 10 and one at 10 leads to 20.
    return {(std::floor((position + kTolerance) / distance) + 1) * distance};
  }

  double tabAdvance(int tab, double at) {
    // Stops count from the column's edge, at from the line's start. With an indent of 1, at 2 and
    // a stop at 5, the tab takes 2; if 1.5 has to stand before a right stop, 0.5 is left. Text too
    // wide for its stop leaves 0.
    const TabStop stop = stopAfter(indent() + at);
    return std::max(stop.position - indent() - at - roomBefore(stop, tab + 1), 0.0);
  }

  // How much of what follows a tab stands to the left of its stop.
  double roomBefore(const TabStop& stop, int begin) {
    constexpr std::wstring_view kDecimals = L"   ., ";  // by type
    constexpr unsigned kCentre = 1, kRight = 2;
    // Types 3, 4 and 5 align at a point, a comma and a blank; type 0 and unknown ones need no room
    // before the stop.
    if (stop.type == 0 || stop.type >= kDecimals.size()) return 0;
    double width = 0;
    for (int i = begin; i < static_cast<int>(items_.size()) && item(i).shown != L'\t'; ++i) {
      if (stop.type > kRight && item(i).shown == kDecimals[stop.type]) break;
      // Uses advanceOf, because the items behind the tab haven't been placed yet. If the sign is
      // missing, the whole width counts, as at a right stop.
      width += advanceOf(item(i));
    }
    return stop.type == kCentre ? width / 2 : width;
  }

  ReadText& text_;
  TextParagraph& paragraph_;
  std::vector<TextItem>& items_;
  const LineRoom& room_;
  int number_;
  std::vector<TextLine> lines_;
  double at_ = 0;
  double inkEnd_ = 0;
};

}  // namespace

// The reference holds only until the next call, which may make now_ grow. When B in A, B, C has
// become X, X isn't found and next_ stays at B, so C is still found one further on. When B is
// gone, C is found the same way.
const KxArray<int>& KnownBreaks::ofNext(const std::wstring& text) {
  // One may have changed or gone.
  for (std::size_t i = next_; i < std::min(next_ + 2, before_.size()); ++i)
    if (before_[i].text == text) {
      // Steps past the entry, whose contents are moved away next.
      next_ = i + 1;
      return now_.emplace_back(std::move(before_[i])).pieces;
    }
  return now_.emplace_back(Paragraph{text, breaksOf(text)}).pieces;
}

StackBox stackBox(const StackTexts& stack, const CharacterFormat& format) {
  constexpr double kGap = 0.4, kSlash = 0.3;
  const double unit = stack.scale * format.height;
  const double upper = layOutLine(stack.upper).length, lower = layOutLine(stack.lower).length;
  StackBox box;
  // Side by side for #, else one above the other: 1 and 2 take 0.6 + 0.3 + 0.6 = 1.5 units, or
  // 0.6.
  box.width =
      (stack.separator == L'#' ? upper + kSlash + lower : std::max(upper, lower)) * unit * format.widthFactor;
  box.upper = stack.upper.empty() ? 0 : unit;
  box.lower = stack.lower.empty() ? 0 : unit;
  box.height = box.upper + box.lower + (box.upper > 0 && box.lower > 0 ? kGap * unit : 0);
  // By the alignment: at the bottom, the centre and the top.
  const double tops[] = {box.height, (box.height + format.height) / 2, format.height};
  // Two texts of height 2 at a scale of 1 are 4.8 high with their gap; beside characters of height
  // 2 the top lies at 4.8, 3.4 or 2.
  box.top = tops[std::clamp(format.verticalAlignment, 0, 2)];
  return box;
}

std::vector<TextLine> breakLines(ReadText& text, int paragraph, const LineRoom& room) {
  return Breaker(text, paragraph, room).run();
}
