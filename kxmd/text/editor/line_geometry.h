#pragma once

#include "kxdb/text.h"
#include "kxgi/text_style.h"

// How a single-line text lies, for the multiline text that stands in for it while it is edited.

// The drawing's size for new texts where the text has none.
double textHeightOrDefault(const KxDbText& text);
// Where it is aligned.
KxGePoint3d textLocation(const KxDbText& text);
// Whether it spans both of its points.
bool isAlignedOrFitted(const KxDbText& text);

// Such a text runs from its second point to the first where it is mirrored.
bool isTurnedRound(const KxDbText& text);

struct LineDirections {
  KxGeVector3d x;
  KxGeVector3d y;
};
LineDirections directionsOf(const KxDbText& text);

// As its lines are drawn, but never backwards.
KxGiTextStyle measuringStyle(const KxDbText& text);

struct LineExtents {
  double left = 0;    // of the ink; 0 where the text begins at its start all the same
  double right = 0;   // with the room behind the last character, where the font has any
  double end = 0;     // where a further character would stand
  double bottom = 0;  // of the ink
  double top = 0;
  bool isInkWhole = false;  // whether the ink counts down to its lower end

  double overhang() const { return std::min(left, 0.0); }
  double width() const { return right + overhang(); }
  // From the top of the text down to the middle of its ink.
  double toMiddle(double height) const { return height - (isInkWhole ? top + bottom : top - bottom) / 2; }
};
LineExtents measureLine(const KxGiTextStyle& style, const KxString& line);

// From where the text is aligned up to the top of its first line.
double heightAboveLocation(const KxDbText& text, const LineExtents& firstLine, double belowBaseline);
