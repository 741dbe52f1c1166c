#pragma once

#include <compare>
#include <string>
#include <string_view>
#include <vector>

class KxDbMText;
class KxDbTextEditorCharAttributes;

// How a character of multiline text looks.
struct CharacterFormat {
  std::wstring font;
  bool isShapeFont = false;
  std::wstring bigFont;
  int charset = 0;
  int pitchAndFamily = 0;
  double height = 0;
  bool bold = false;
  bool italic = false;
  bool strikethrough = false;
  bool underline = false;
  bool overline = false;
  unsigned color = 0;
  double oblique = 0;  // in degrees
  double tracking = 1;
  double widthFactor = 1;
  int verticalAlignment = 0;

  auto operator<=>(const CharacterFormat&) const = default;
};

CharacterFormat formatOf(const KxDbTextEditorCharAttributes& attributes);
CharacterFormat ownFormatOf(const KxDbMText& text);
// The attributes that have this format, among those that the services of a text under edit know.
KxDbTextEditorCharAttributes* newAttributes(const CharacterFormat& format,
                                            const KxDbTextEditorCharAttributes& like);

// Follows a code such as \H2x; what it doesn't understand changes nothing.
void applyCode(CharacterFormat& format, wchar_t letter, std::wstring_view argument);

struct TabStop {
  double position = 0;
  unsigned type = 0;  // as the paragraph of a text under edit has it
};

struct ParagraphFormat {
  int alignment = 0;
  double firstIndent = 0;
  double leftIndent = 0;
  double rightIndent = 0;
  int lineSpacingStyle = 0;
  double lineSpacingFactor = 1;
  double spaceBefore = 0;
  double spaceAfter = 0;
  std::vector<TabStop> tabStops;  // by position
};

// Follows the argument of \p. Its lengths are multiples of the text height.
void applyParagraphCode(ParagraphFormat& format, std::wstring_view argument, double textHeight,
                        double textFactor);
