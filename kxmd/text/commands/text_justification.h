#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/text.h"

// How a line of text stands at its point.
struct TextJustification {
  const wchar_t* keyword;
  int horizontal;
  int vertical;
  std::uint32_t promptId;  // of the question for the point
  const wchar_t* prompt;
};

bool spansTwoPoints(int horizontalMode);

// None for other keywords.
const TextJustification* findJustification(std::wstring_view keyword);
// As the user reads it, which is also how it is remembered.
KxString justificationLabel(const TextJustification& justification);
// The one for the next text.
const TextJustification& currentJustification();
void setCurrentJustification(const TextJustification& justification);

// The question for the start point of text that stands so.
KxString startPointPrompt(const TextJustification& justification);
// Asks for one in the way that the style allows; none when the user cancels.
const TextJustification* promptJustification(const KxString& styleName);
