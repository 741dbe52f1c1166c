#pragma once

#include <string>
#include <vector>

#include "host/text/reader.h"
#include "kxbase/array.h"

// Where paragraphs may break, for a text that is laid out again and again while it is edited: most of them
// stay as they are, and in their order.
class KnownBreaks {
 public:
  // The lengths of the pieces between breaks, of one paragraph after the other.
  const KxArray<int>& ofNext(const std::wstring& text);
  void endLayout() {
    before_ = std::move(now_);
    now_.clear();
    next_ = 0;
  }

 private:
  struct Paragraph {
    std::wstring text;
    KxArray<int> pieces;
  };

  std::vector<Paragraph> before_, now_;
  std::size_t next_ = 0;  // of those before
};

// What the lines of a text have to fit.
struct LineRoom {
  double width = 0;  // with the indents
  bool wraps = false;
  double defaultTabDistance = 1;
  double emptyHeight = 0;  // of a line without any character
  KnownBreaks* breaks = nullptr;
};

// The stacked texts with their separator, on a line with a baseline at 0.
struct StackBox {
  double width = 0;
  double upper = 0;  // heights of the two texts
  double lower = 0;
  double height = 0;
  double top = 0;
};
StackBox stackBox(const StackTexts& stack, const CharacterFormat& format);

// A line of a paragraph: its items, and how far it reaches.
struct TextLine {
  int paragraph = 0;
  int begin = 0;
  int end = 0;
  double width = 0;
  double inkWidth = 0;  // without the blanks at its end
  double textHeight = 0;
  double rise = 0;  // of what is highest, from the baseline
  double ink = 0;   // the same without the room of characters

  double left = 0;  // from here on where it lies; y grows upwards
  double baseline = 0;
  double top = 0;
  double height = 0;
  int column = 0;
};

// Breaks a paragraph and gives its items their places on their lines, from the line's own start.
std::vector<TextLine> breakLines(ReadText& text, int paragraph, const LineRoom& room);
