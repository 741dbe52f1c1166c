#pragma once

#include "kxdb/mtext.h"
#include "kxdb/text.h"

// A style that only lives as long as a text is edited.
class TemporaryTextStyle {
 public:
  TemporaryTextStyle() = default;
  ~TemporaryTextStyle();
  TemporaryTextStyle(const TemporaryTextStyle&) = delete;
  TemporaryTextStyle& operator=(const TemporaryTextStyle&) = delete;

  KxDbObjectId id;  // null when none was needed
};

struct TemporaryMText {
  std::unique_ptr<KxDbMText> text;
  double belowBaseline = 0;  // how deep the font reaches, where the text stands on its lower end
};

// A multiline text that looks like the single-line one.
TemporaryMText textToTemporaryMText(const KxDbText& text, TemporaryTextStyle& style);

// Lines under, over and through the text are switched by codes; fields have placeholders.
KxString singleLineToMTextContents(KxString text, int fieldCount);
