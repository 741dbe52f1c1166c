#include "host/view/edit_look.h"

#include <limits>
#include <tuple>

#include "host/text/character_codes.h"
#include "host/text/metrics.h"

namespace {

struct Spot {
  double x;
  double y;
};

struct Letter {
  wchar_t character;  // 0 where a line starts
  Spot middle;
  int column;
};

// What both parts of a stack take beside each other, with a slash between them, for letters of width 1.
double diagonalWidth(const Picture::Text& upper, const Picture::Text& lower) {
  constexpr double kSlash = 0.3;
  return layOutLine(upper.text).length + kSlash + layOutLine(lower.text).length;
}

// Two texts of one size above each other, no further apart than those of a stack, with the sign that is typed
// between them; 0 for any others.
wchar_t stackSign(const Picture::Text& upper, const Picture::Text& lower,
                  const std::vector<Picture::Element>& strokes) {
  constexpr double kApart = 1.4, kReach = 0.02;  // for text of height 1
  const double height = upper.up.length(), letter = upper.right.length();
  const KxGeVector3d right = upper.right.normal(), up = upper.up.normal(),
                     between = lower.start - upper.start;
  const auto isNear = [&](double a, double b) { return std::abs(a - b) < kReach * height; };
  if (!isNear(height, lower.up.length()) || !isNear(-between.dotProduct(up), kApart * height)) return 0;
  const double aside = between.dotProduct(right);
  if (isNear(aside, diagonalWidth(upper, lower) * letter / 2)) return L'#';
  if (!isNear(aside, 0)) return 0;
  const auto divides = [&](const Picture::Element& stroke) {
    if (stroke.shape != Picture::Element::Line || stroke.points.size() != 2) return false;
    const KxGeVector3d from = stroke.points[0] - upper.start;
    return isNear(from.dotProduct(right), 0) && isNear(from.dotProduct(up), (1 - kApart) / 2 * height);
  };
  return std::any_of(strokes.begin(), strokes.end(), divides) ? L'/' : L'^';
}

// The directions of the text, so that it reads as its user sees it, however it lies in the world.
class Page {
 public:
  explicit Page(const Picture::Text& first)
      : origin_(first.start),
        right_(first.right.normal()),
        up_(first.up.normal()),
        lineHeight_(first.up.length()) {}

  Spot spot(const KxGePoint3d& point) const {
    const KxGeVector3d from = point - origin_;
    return {from.dotProduct(right_), from.dotProduct(up_)};
  }

  void add(const Picture::Text& text) {
    if (text.text.empty()) return beginLine(text);
    goOnTo(spot(text.start).y);
    if (text.text == L"\t") return addTab(text);
    double x = 0;
    for (std::wstring_view rest = text.text; !rest.empty();) {
      const LeadingCharacter next = leadingCharacter(rest);
      const double advance = characterBox(next.character).advance;
      const Spot middle = spot(text.start + text.right * (x + advance / 2) + text.up * kLetterMiddle);
      lineOf(middle.y).push_back({next.character, middle, column_});
      x += advance;
      rest.remove_prefix(next.length);
    }
  }

  // Its letters share the room that it takes.
  void addStack(const Picture::Text& upper, wchar_t sign, const Picture::Text& lower) {
    goOnTo(spot(lower.start).y);
    last_ = spot(upper.start).y;  // the line goes on there when the stack hangs from it
    const std::wstring text = upper.text + sign + lower.text;
    const auto end = [&](const Picture::Text& part) {
      return spot(part.start + part.right * layOutLine(part.text).length).x;
    };
    const Spot from = spot(upper.start);
    const double diagonal =
        sign == L'#' ? spot(upper.start + upper.right * diagonalWidth(upper, lower)).x : from.x;
    const double width =
        (std::max({end(upper), end(lower), diagonal}) - from.x) / static_cast<double>(text.size());
    Stack stack{spot(lower.start).y, from.y + upper.up.length(), {}};
    for (std::size_t i = 0; i < text.size(); ++i)
      stack.letters.push_back(
          {text[i], {from.x + (static_cast<double>(i) + 0.5) * width, stack.middle()}, column_});
    stacks_.push_back(std::move(stack));
  }

  void addUnderline(const KxGePoint3d& from, const KxGePoint3d& to) {
    constexpr double kAbove = 0.7;  // the middle of the letters, in their heights
    const Spot start = spot(from);
    underlines_[&lineOf(start.y + kAbove * lineHeight_)].push_back({start.x, spot(to).x});
  }

  // Selected characters are kept by their places.
  std::wstring read(const std::vector<Picture::Element>& marks) {
    for (auto& [line, underlines] : underlines_) std::sort(underlines.begin(), underlines.end());
    const auto caret = findCaret(marks);
    if (caret) lineOf(caret->y);
    for (const Stack& stack : stacks_) place(stack);
    std::wstring page;
    for (auto line = lines_.rbegin(); line != lines_.rend(); ++line) {
      std::sort(line->second.begin(), line->second.end(), [](const Letter& a, const Letter& b) {
        return std::tie(a.column, a.middle.x) < std::tie(b.column, b.middle.x);
      });
      separateColumns(line->second);
      page += L"  " + readLine(line->second,
                               caret && &lineOf(caret->y) == &line->second ? caret : std::nullopt, marks);
    }
    return page;
  }

 private:
  using Line = std::vector<Letter>;
  using Underlines = std::vector<std::pair<double, double>>;  // from where to where

  static constexpr double kLetterMiddle = 0.4;  // of its height

  struct Stack {
    double middle() const { return (bottom + top) / 2; }

    double bottom;
    double top;
    Line letters;
  };

  // A stack may be much higher than its line, and stand on it, hang from it or have it in its middle. It may
  // reach into the next one, too.
  void place(const Stack& stack) {
    const auto distance = [&](const auto& line) { return std::abs(line.first - stack.middle()); };
    const auto beside =
        std::min_element(lines_.lower_bound(stack.bottom), lines_.upper_bound(stack.top),
                         [&](const auto& one, const auto& other) { return distance(one) < distance(other); });
    const bool isAlone = beside == lines_.end() || beside->first > stack.top;
    Line& line = isAlone ? lines_[stack.middle()] : beside->second;
    line.insert(line.end(), stack.letters.begin(), stack.letters.end());
  }

  // A text that goes on higher up does so in the next column.
  void goOnTo(double y) {
    if (y > last_ + 1.2 * lineHeight_) ++column_;
    last_ = y;
  }

  // A line beside the one before it as well.
  void beginLine(const Picture::Text& start) {
    const Spot at = spot(start.start);
    if (at.y > lastStart_ - 0.1 * lineHeight_) ++column_;
    last_ = lastStart_ = at.y;
    const Spot middle = spot(start.start + start.up * kLetterMiddle);
    lineOf(middle.y).push_back({0, middle, column_});
  }

  // However wide it is, the caret may stand on both sides of it.
  void addTab(const Picture::Text& tab) {
    constexpr double kBehindItsStart = 0.05;
    const Spot middle = spot(tab.start + tab.right * kBehindItsStart + tab.up * kLetterMiddle);
    lineOf(middle.y).push_back({L'\t', middle, column_});
  }

  // The starts of lines have done their part.
  static void separateColumns(Line& line) {
    Line separated;
    int column = 0;
    double before = line.empty() ? 0 : line.front().middle.x;
    for (const Letter& letter : line) {
      const Spot between{(before + letter.middle.x) / 2, letter.middle.y};
      if (letter.column != column)
        for (const wchar_t c : {L' ', L'\u00A6', L' '}) separated.push_back({c, between, letter.column});
      if (letter.character) separated.push_back(letter);
      column = letter.column;
      before = letter.middle.x;
    }
    line = std::move(separated);
  }

  Line& lineOf(double y) {
    const double reach = lineHeight_ * 0.7;
    const auto near = lines_.upper_bound(y - reach);
    return near != lines_.end() && near->first < y + reach ? near->second : lines_[y];
  }

  // The first stroke that goes up.
  std::optional<Spot> findCaret(const std::vector<Picture::Element>& marks) const {
    for (const Picture::Element& mark : marks) {
      if (mark.shape != Picture::Element::Line || mark.points.size() != 2) continue;
      const Spot a = spot(mark.points[0]), b = spot(mark.points[1]);
      if (std::abs(b.y - a.y) > std::abs(b.x - a.x)) return Spot{a.x, a.y + (b.y - a.y) * 0.4};
    }
    return std::nullopt;
  }

  bool isSelected(const Letter& letter, const std::vector<Picture::Element>& marks) const {
    return std::any_of(marks.begin(), marks.end(), [&](const Picture::Element& mark) {
      if (mark.shape != Picture::Element::Area || mark.points.size() != 4) return false;
      const Spot a = spot(mark.points[0]), b = spot(mark.points[2]);
      const auto isBetween = [](double v, double from, double to) {
        return v >= std::min(from, to) && v <= std::max(from, to);
      };
      return isBetween(letter.middle.x, a.x, b.x) && isBetween(letter.middle.y, a.y, b.y);
    });
  }

  std::wstring readLine(const Line& line, std::optional<Spot> caret,
                        const std::vector<Picture::Element>& marks) const {
    std::wstring text;
    bool isOpen = false, isUnderlined = false;
    const auto found = underlines_.find(&line);
    const Underlines none, &underlines = found == underlines_.end() ? none : found->second;
    auto underline = underlines.begin();
    for (const Letter& letter : line) {
      while (underline != underlines.end() && underline->second < letter.middle.x) ++underline;
      const bool isWrong = underline != underlines.end() && underline->first < letter.middle.x;
      if (std::exchange(isUnderlined, isWrong) != isWrong) text += L'~';
      if (caret && letter.middle.x > caret->x) {
        text += L'|';
        caret.reset();
      }
      if (const bool selected = isSelected(letter, marks); selected != isOpen) {
        text += selected ? L'[' : L']';
        isOpen = selected;
      }
      text += letter.character;
    }
    if (isOpen) text += L']';
    if (isUnderlined) text += L'~';
    if (caret) text += L'|';
    return text + L'\n';
  }

  const KxGePoint3d origin_;
  const KxGeVector3d right_;
  const KxGeVector3d up_;
  const double lineHeight_;
  double last_ = std::numeric_limits<double>::max();       // the height of the text that was added last
  double lastStart_ = std::numeric_limits<double>::max();  // the same of a line
  int column_ = 0;
  std::map<double, Line> lines_;  // by their height on the page
  std::vector<Stack> stacks_;     // which find their lines when all others are there
  std::map<const Line*, Underlines> underlines_;
};

}  // namespace

std::wstring lookOfEdit(const Picture& text, const std::vector<Picture::Element>& marks,
                        const std::vector<Picture::Element>& lines) {
  const std::vector<Picture::Text>& texts = text.texts();
  const bool isBlank =
      std::all_of(texts.begin(), texts.end(), [](const Picture::Text& part) { return part.text.empty(); });
  if (isBlank && marks.empty()) return L"";
  if (texts.empty()) return L"  |\n";
  Page page(texts.front());
  for (std::size_t i = 0; i < texts.size(); ++i) {
    const bool isPair = i + 1 < texts.size() && !texts[i].text.empty() && !texts[i + 1].text.empty();
    const wchar_t sign = isPair ? stackSign(texts[i], texts[i + 1], text.elements()) : 0;
    if (sign)
      page.addStack(texts[i], sign, texts[i + 1]), ++i;
    else
      page.add(texts[i]);
  }
  constexpr KxCmEntityColor kRed(KxCmEntityColor::kByColor, 0xFF0000);
  for (const Picture::Element& line : lines)
    if (line.color == kRed && line.points.size() == 2) page.addUnderline(line.points[0], line.points[1]);
  return page.read(marks);
}
