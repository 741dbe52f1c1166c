#pragma once

#include "kxbase/geometry.h"

class KxDbObject;
class KxDbText;

// Where a single-line text is drawn: its alignment, in all modes, comes to a start of the base line and a
// size.
struct TextPlace {
  KxGePoint3d start;
  KxGeVector3d direction;
  double height = 0;
  double widthFactor = 1;
};

TextPlace placeOf(const KxDbText& text);
// Such a text gets its direction, and its size or width, from them.
bool isBetweenTwoPoints(const KxDbText& text);
// A justified text that was changed starts where its letters have it now, and one between two points has the
// size that they leave.
void placeChangedText(KxDbObject& object);
