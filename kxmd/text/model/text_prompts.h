#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/string.h"

enum class StyleAnswer { Cancelled = -1, Accepted = 0, AskAgain = 1 };

// A text command also checks the style's fonts and shows its banner, unless its current style is invalid.
struct StyleQuestion {
  bool isTextCommand = false;
  KxString justification = {};
  bool isCurrentInvalid = false;
};
// Enter alone keeps the name.
StyleAnswer promptTextStyleName(const StyleQuestion& question, KxString& name);

// Both keep the value on Enter and answer false when the user cancels. Base points are in world coordinates.
bool promptTextHeight(const KxString& styleName, const KxGePoint3d& base, double& height);
// The prompt has a "%s" for the present angle. The user counts from the drawing's zero direction, the angle
// from the x axis.
bool promptTextRotation(const wchar_t* prompt, const KxGePoint3d& base, double& angle);

// The options of a prompt such as "[Left(L)/Right(R)]", without their keys.
KxArray<KxString> splitBracketOptions(const KxString& prompt);
