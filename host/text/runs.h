#pragma once

#include "host/text/layout.h"
#include "kxbase/geometry.h"

// Characters of one line that look alike.
struct TextRun {
  int format = 0;
  std::wstring text;
  KxGePoint2d place;  // where their baseline starts, in the text's own coordinates
  double height = 0;
  double width = 0;
};

// A line over, under or through characters, or between the texts of a stack.
struct TextStroke {
  int format = 0;
  KxGePoint2d from;
  KxGePoint2d to;
};

// What shows nothing but takes room: a line's start is marked by an empty run, a tab by one of its own.
enum class UnseenParts { Leave, Mark };

// What there is to see of a text.
struct TextInk {
  explicit TextInk(const TextLayout& layout, UnseenParts unseen = UnseenParts::Leave);

  std::vector<TextRun> runs;
  std::vector<TextStroke> strokes;
};
