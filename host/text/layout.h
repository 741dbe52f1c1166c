#pragma once

#include "host/text/lines.h"

class KxDbMText;

// A multiline text with its lines in their places, in the text's own coordinates.
struct TextLayout {
  ReadText text;
  std::vector<TextLine> lines;
  int columnCount = 1;
  std::vector<double> columnHeights;  // that the lines take
  double frameWidth = 0;              // of all columns
  double frameHeight = 0;             // of the first column
  double width = 0;                   // of all lines
  double height = 0;                  // from the top of the first line to the baseline of the last

  const std::vector<TextItem>& itemsOf(const TextLine& line) const {
    return text.paragraphs[static_cast<std::size_t>(line.paragraph)].items;
  }
};

// How much of the frame lies left of and above the text's own place.
double shareLeftOf(int attachment);
double shareAbove(int attachment);

// What an empty field shows can be given, and what is known of the text from earlier layouts.
TextLayout layOut(const KxDbMText& text, const CharacterFormat& characters, bool wraps,
                  const wchar_t* emptyField = L"", KnownBreaks* breaks = nullptr);
