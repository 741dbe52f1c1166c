#pragma once

#include <array>
#include <optional>
#include <vector>

#include "text/model/paragraph_format.h"

// A tab stop that was set, or one that is gone when it has no type.
struct TabStopChange {
  double position;
  std::optional<unsigned> type;
};

// What the user has set of the format of paragraphs that may differ in all the rest.
struct ParagraphChanges {
  static constexpr std::array<double TextEditorParagraphFormat::*, 5> kLengths = {
      &TextEditorParagraphFormat::firstIndent, &TextEditorParagraphFormat::leftIndent,
      &TextEditorParagraphFormat::rightIndent, &TextEditorParagraphFormat::spaceBefore,
      &TextEditorParagraphFormat::spaceAfter};

  void applyTo(TextEditorParagraphFormat& format) const;

  std::array<std::optional<double>, kLengths.size()> lengths;
  std::optional<int> alignment;
  std::optional<TextEditorLineSpacing> lineSpacing;
  std::vector<TabStopChange> tabStops;  // one after the other
};
