#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

double inDegrees(double angle);

// An angle in the drawing's units, always from east and against the clock.
bool parseAngleText(const wchar_t* text, double& angle);

// Whether the text stands for a point on the screen.
bool isPickedPoint(const KxString& text);

// How a drag was answered.
struct TypedReply {
  enum Kind { PickedPoint, TypedPoint, Value, Unreadable } kind;
  double value;
};
TypedReply readReply(const KxString& text, bool (*parse)(const wchar_t* text, double& value));
