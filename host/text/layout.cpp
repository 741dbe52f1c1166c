/*
 * Turns the contents of a multiline text into lines that have their places in the text's own
 * coordinates. layOut reads the contents or the field code into paragraphs, has breakLines break
 * each of them, and hands all lines to Placing. That class changes the layout in place, first
 * downwards with the columns, then across. Its steps build on each other: columns, column heights,
 * column width, then the left edges. y grows upwards, so baselines fall from line to line.
 */
#include "host/text/layout.h"

#include <algorithm>
#include <limits>

#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/text_field.h"
#include "host/text/metrics.h"
#include "kxdb/mtext.h"

namespace {

// Widths and heights up to this count as not given.
constexpr double kTolerance = 1e-9;
constexpr double kUnlimited = std::numeric_limits<double>::infinity();
constexpr double kLineStep = 5.0 / 3;  // from baseline to baseline, for a height and a factor of 1

double definedWidth(const KxDbMText& mtext) {
  return mtext.getColumnType() == KxDbMText::kNoColumns ? mtext.width() : mtext.getColumnWidth();
}

class Placing {
 public:
  Placing(const KxDbMText& mtext, TextLayout& layout) : mtext_(mtext), layout_(layout) {}

  // closeBands needs the columns that placeDown assigned. The column width has to be known before
  // placeAcross, since the left edge and the spare room of each line depend on it, and it must be
  // taken from lines that haven't been spread yet.
  void run() {
    placeDown();
    closeBands();
    shiftColumns();
    columnWidth_ = columnWidth();
    for (TextLine& line : layout_.lines) placeAcross(line);
    measure();
  }

 private:
  bool hasColumns() const { return mtext_.getColumnType() != KxDbMText::kNoColumns; }
  const ParagraphFormat& formatOf(const TextLine& line) const {
    return layout_.text.paragraphs[static_cast<std::size_t>(line.paragraph)].format;
  }

  // Only dynamic columns without automatic height have heights of their own; the others share the
  // text's height.
  double definedHeight(int column) const {
    const bool ownHeights =
        mtext_.getColumnType() == KxDbMText::kDynamicColumns && !mtext_.getColumnAutoHeight();
    return ownHeights ? mtext_.getColumnHeight(column) : mtext_.height();
  }

  // How far down the lines of a column may reach.
  double roomIn(int column) const {
    const bool isLast =
        mtext_.getColumnType() == KxDbMText::kStaticColumns && column + 1 >= mtext_.getColumnCount();
    const double height = definedHeight(column);
    // Infinity lets goesOn accept any baseline: without columns, in the last static column, which
    // takes all that is left, and where the height is 0.
    return !hasColumns() || isLast || height <= kTolerance ? kUnlimited : height;
  }

  // How far this baseline lies below the one before. With a text height of 3, a factor of 1 and a
  // rise of 6 it is 5 when exact and 10 for the other two styles; a rise of 1.5 gives 5 for at
  // least and 2.5 for multiple.
  double stepTo(const TextLine& line) const {
    enum { kAsText, kExactly, kAtLeast, kMultiple };
    const ParagraphFormat& format = formatOf(line);
    const int own = mtext_.lineSpacingStyle() == 2 ? kExactly : kAtLeast;
    const int style = format.lineSpacingStyle == kAsText ? own : format.lineSpacingStyle;
    const double textHeight = mtext_.textHeight();
    const double height = style == kExactly    ? textHeight
                          : style == kMultiple ? line.rise
                                               : std::max(line.rise, textHeight);
    return kLineStep * format.lineSpacingFactor * height;
  }

  // Columns begin at 0 here.
  void placeDown() {
    int column = 0;
    const TextLine* before = nullptr;
    for (TextLine& line : layout_.lines) {
      const bool opensParagraph = line.begin == 0;
      const double space = opensParagraph ? formatOf(line).spaceBefore : 0;
      // The place at the top of a column, for the first line and for one that moves to a new
      // column. There the spaceAfter of the paragraph before no longer counts, but spaceBefore
      // does.
      double baseline = -space - line.rise;
      if (before) {
        const double below = opensParagraph ? formatOf(*before).spaceAfter : 0;
        const double next = before->baseline - below - space - stepTo(line);
        if (goesOn(*before, line, next))
          baseline = next;
        else
          ++column;
      }
      line.column = column;
      line.baseline = baseline;
      line.top = baseline + line.rise;
      before = &line;
    }
    layout_.columnCount = column + 1;
  }

  bool goesOn(const TextLine& before, const TextLine& line, double baseline) const {
    const bool isSent = line.paragraph != before.paragraph && hasColumns() &&
                        layout_.text.paragraphs[static_cast<std::size_t>(before.paragraph)].endsColumn;
    // Only the baseline has to fit, so tails may reach below the column.
    return !isSent && -baseline <= roomIn(before.column) + kTolerance;
  }

  // Each band reaches to the next, so that no place in a column belongs to none.
  void closeBands() {
    constexpr double kBelow = 0.25;
    std::vector<TextLine>& lines = layout_.lines;
    for (std::size_t i = 0; i < lines.size(); ++i) {
      TextLine& line = lines[i];
      line.height = line.rise + kBelow * line.textHeight;
      if (i + 1 == lines.size() || lines[i + 1].column != line.column) continue;
      // With a rise and a text height of 3 and a step of 5, the band grows from 3.75 to 5. The
      // last line of a column keeps its 3.75.
      const double distance = line.top - lines[i + 1].top;
      if (distance > kTolerance) line.height = distance;
    }
  }

  void shiftColumns() {
    layout_.columnHeights.assign(static_cast<std::size_t>(layout_.columnCount), 0);
    // Lines come from top to bottom, so the last one of each column leaves its depth here. This
    // must precede the shift, while columns still begin at 0, because frameHeight reads these
    // values.
    for (const TextLine& line : layout_.lines)
      layout_.columnHeights[static_cast<std::size_t>(line.column)] = -line.baseline;
    const double above = shareAbove(mtext_.attachment());
    for (TextLine& line : layout_.lines) {
      const double shift = mtext_.location().y + above * frameHeight(line.column);
      line.baseline += shift;
      line.top += shift;
    }
  }

  // Without columns the frame ends at the last baseline, so an attachment at the bottom puts that
  // baseline on the text's own place.
  double frameHeight(int column) const {
    const double defined = hasColumns() ? definedHeight(column) : 0;
    return defined > kTolerance ? defined : layout_.columnHeights[static_cast<std::size_t>(column)];
  }

  // Counts the columns that the text defines, filled or not: three of 10 with gutters of 2 take
  // 34.
  double frameWidth() const {
    const int count = hasColumns() ? mtext_.getColumnCount() : 1;
    return (count - 1) * mtext_.getColumnGutterWidth() + count * columnWidth_;
  }

  // The room of all lines when nothing else gives it.
  double columnWidth() const {
    const double defined = definedWidth(mtext_);
    if (defined > kTolerance) return defined;
    double widest = 0;
    for (const TextLine& line : layout_.lines)
      widest = std::max(widest, indentOf(line) + line.width + formatOf(line).rightIndent);
    return widest;
  }

  double columnLeft(int column) const {
    return mtext_.location().x - shareLeftOf(mtext_.attachment()) * frameWidth() +
           column * (columnWidth_ + mtext_.getColumnGutterWidth());
  }

  double indentOf(const TextLine& line) const {
    return line.begin == 0 ? formatOf(line).firstIndent : formatOf(line).leftIndent;
  }

  void placeAcross(TextLine& line) {
    enum { kAsText, kLeft, kCentre, kRight, kJustified, kDistributed };
    const ParagraphFormat& format = formatOf(line);
    // Without an alignment of its own, a paragraph follows the attachment: 1, 4 and 7 give left,
    // 2, 5 and 8 centre, 3, 6 and 9 right.
    const int alignment =
        format.alignment == kAsText ? 1 + (mtext_.attachment() % 3 + 2) % 3 : format.alignment;
    const bool isLast = line.end == static_cast<int>(layout_.itemsOf(line).size());
    // Blanks at the end of a broken line hang over.
    const double spare =
        columnWidth_ - indentOf(line) - format.rightIndent - (isLast ? line.width : line.inkWidth);
    line.left = columnLeft(line.column) + indentOf(line);
    if (alignment == kCentre) line.left += spare / 2;
    if (alignment == kRight) line.left += spare;
    // The last line of a justified paragraph isn't spread, that of a distributed one is. Spreading
    // comes before line.left is added, since it compares items with an ink width counted from the
    // line's start.
    if (spare > 0 && (alignment == kDistributed || (alignment == kJustified && !isLast)))
      spread(line, spare, alignment == kJustified);
    for (int i = line.begin; i < line.end; ++i) item(line, i).x += line.left;
  }

  TextItem& item(const TextLine& line, int i) {
    return layout_.text.paragraphs[static_cast<std::size_t>(line.paragraph)]
        .items[static_cast<std::size_t>(i)];
  }

  // Widens the blanks between words, or the room between all characters.
  void spread(TextLine& line, double spare, bool atBlanks) {
    // The last inked character and the blanks after it get nothing, so the ink ends exactly at the
    // edge. Both loops get the same answers because an item is asked before it moves and
    // line.inkWidth changes only at the end.
    const auto takes = [&](int i) {
      const TextItem& candidate = item(line, i);
      return candidate.x + candidate.advance < line.inkWidth - kTolerance &&
             (!atBlanks || candidate.shown == L' ');
    };
    int places = 0;
    for (int i = line.begin; i < line.end; ++i) places += takes(i);
    if (places == 0) return;
    double shift = 0;
    const double inkWidth = line.inkWidth;
    for (int i = line.begin; i < line.end; ++i) {
      const bool isWider = takes(i);
      item(line, i).x += shift;
      if (!isWider) continue;
      // With 3 to spare and two blanks, each blank grows by 1.5; what follows the first moves by
      // 1.5, what follows the second by 3.
      item(line, i).advance += spare / places;
      shift += spare / places;
    }
    line.width += shift;
    line.inkWidth = inkWidth + shift;
  }

  void measure() {
    double left = kUnlimited, right = -kUnlimited;
    for (const TextLine& line : layout_.lines) {
      left = std::min(left, line.left);
      right = std::max(right, line.left + line.inkWidth);
    }
    layout_.width = right - left;
    layout_.frameWidth = frameWidth();
    layout_.frameHeight = frameHeight(0);
    // There is at least one column, even without lines, so the maximum exists.
    layout_.height = *std::max_element(layout_.columnHeights.begin(), layout_.columnHeights.end());
  }

  const KxDbMText& mtext_;
  TextLayout& layout_;
  double columnWidth_ = 0;
};

// For single-line text, whose alignment counts from its ink.
void beginWithInk(ReadText& text, TextLine& line) {
  std::vector<TextItem>& items = text.paragraphs[static_cast<std::size_t>(line.paragraph)].items;
  if (line.begin == line.end) return;
  const TextItem& first = items[static_cast<std::size_t>(line.begin)];
  const CharacterFormat& format = text.formats[static_cast<std::size_t>(first.format)];
  if (first.stack >= 0 || first.isBreak() || format.oblique != 0) return;
  // An A has its ink at 0.05, so at a height of 10 and a width factor of 1 the line moves left by
  // 0.5.
  const double ink = characterBox(first.shown).left * format.height * format.widthFactor;
  for (int i = line.begin; i < line.end; ++i) items[static_cast<std::size_t>(i)].x -= ink;
  line.width -= ink;
  line.inkWidth -= ink;
}

}  // namespace

// Gives 0, 0.5 and 1 for left, centre and right; for attachment 2 it is (2 + 2) % 3 * 0.5 = 0.5.
double shareLeftOf(int attachment) { return (attachment + 2) % 3 * 0.5; }
double shareAbove(int attachment) { return attachment >= 7 ? 1 : attachment >= 4 ? 0.5 : 0; }

TextLayout layOut(const KxDbMText& mtext, const CharacterFormat& characters, bool wraps,
                  const wchar_t* emptyField) {
  constexpr double kTabDistance = 4;  // in text heights
  const double textHeight = mtext.textHeight();
  TextLayout layout;
  const KxDbField* field = textFieldOf(mtext);
  const KxString contents = field ? field->getFieldCode() : mtext.contents();
  std::vector<std::wstring> values = fieldValuesOf(mtext);
  // Has to happen before readContents takes the values over.
  for (std::wstring& value : values)
    if (value.empty()) value = emptyField;
  layout.text =
      readContents(contents.view(), {characters, textHeight, mtext.lineSpacingFactor(), std::move(values)});
  const double width = definedWidth(mtext);
  // Without a width there is nothing to wrap at. The tab distance must stay above 0, because
  // stopAfter divides by it.
  const LineRoom room{.width = width,
                      .wraps = wraps && width > kTolerance,
                      .defaultTabDistance = textHeight > 0 ? kTabDistance * textHeight : 1,
                      .emptyHeight = characters.height};
  for (int i = 0; i < static_cast<int>(layout.text.paragraphs.size()); ++i) {
    std::vector<TextLine> lines = breakLines(layout.text, i, room);
    // This asks for wraps, not room.wraps, so a wrapping text without a width keeps the gap before
    // its ink. There is a front line even for an empty paragraph, as breakLines begins one before
    // it looks at the items.
    if (!wraps) beginWithInk(layout.text, lines.front());
    layout.lines.insert(layout.lines.end(), lines.begin(), lines.end());
  }
  // Has to wait for all paragraphs, since columns and the widest line depend on every line.
  Placing(mtext, layout).run();
  return layout;
}
