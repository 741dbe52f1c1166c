#pragma once

#include "kxbase/geometry.h"
#include "kxbase/string.h"

// Rules and keywords for the next prompt only. Keywords are separated by blanks, the global ones behind "_".
constexpr int RSG_NONULL = 1;
constexpr int RSG_NOZERO = 2;
constexpr int RSG_NONEG = 4;
constexpr int RSG_DASH = 32;    // a dashed line from the base to the cursor
constexpr int RSG_OTHER = 128;  // any other text is an answer too
int kxedInitGet(int flags, const wchar_t* keywords);

// All answer 5100 with a value, 5000 for Enter alone and -5002 when the user cancels. A keyword at a prompt
// for something else gives -5005, and kxedGetInput then gives its global name.
int kxedGetKword(const wchar_t* prompt, KxString& result);
// Enter alone is an empty text, and 5100.
int kxedGetString(int allowSpaces, const wchar_t* prompt, KxString& result);
int kxedGetInput(KxString& result);
int kxedGetShort(const wchar_t* prompt, short& result);
int kxedGetIntInRange(const wchar_t* prompt, int least, int most, int& result);
int kxedGetReal(const wchar_t* prompt, double& result);
int kxedGetDist(const KxGePoint3d* base, const wchar_t* prompt, double& result);
// In radians, counted from the drawing's zero direction; also that of a point from the base.
int kxedGetAngle(const KxGePoint3d* base, const wchar_t* prompt, double& result);
// The same counted from the x axis.
int kxedGetOrient(const KxGePoint3d* base, const wchar_t* prompt, double& result);
int kxedGetPoint(const KxGePoint3d* base, const wchar_t* prompt, KxGePoint3d& result);
// Spans a rectangle from the given corner.
int kxedGetCorner(const KxGePoint3d& corner, const wchar_t* prompt, KxGePoint3d& result);

// Drops what was typed ahead on the line that gave the last answer.
int kxedEatCommandThroat();
// Whether the user has pressed Esc since the last look.
int kxedUsrBrk();

// Looks for a file where it says, beside the current drawing and along the support path.
int kxedFindFile(const wchar_t* name, KxString& result);
