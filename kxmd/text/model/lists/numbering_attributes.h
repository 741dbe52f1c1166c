#pragma once

#include <array>

#include "text/model/char_attributes.h"

// The attributes of a list label, each either its own or following those of the text behind the label.
class TextEditorNumberingAttributes : public TextEditorCharAttributes {
 public:
  enum Attribute {
    kFont,
    kBigFont,
    kHeight,
    kBold,
    kItalic,
    kColor,
    kOblique,
    kTracking,
    kWidthFactor,
    kCount
  };

  TextEditorNumberingAttributes() { follows.fill(true); }

  // Takes the label's attributes, and stops following where they differ from the text's.
  void initFromText(const TextEditorCharAttributes& label, const TextEditorCharAttributes& text);
  // Stops following where the label's attributes differ from the text's.
  void stopFollowing(const TextEditorCharAttributes& text);
  // The text's attributes, except for those that the label has of its own.
  TextEditorCharAttributes applyTo(const TextEditorCharAttributes& text) const;

  std::array<bool, kCount> follows;
};
