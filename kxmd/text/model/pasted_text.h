#pragma once

#include "text/model/lists/list_origins.h"
#include "text/model/paragraph.h"
#include "win/types.h"

class TextEditor;
class TextStreamReader;

enum class PasteMode : unsigned {
  Everything = 0,
  WithoutCharacterFormat = 1,
  WithoutParagraphFormat = 2,
  WithoutFormat = 3,
  SingleLine = 4,
  SingleLineEntry = 5  // further lines become texts of their own
};

// Copied text that is no part of a text yet. Each paragraph has one line, which ends with its end mark; what
// follows the last of them is loose. List labels are left out.
struct PastedText {
  bool isEmpty() const { return paragraphs.isEmpty() && loose.isEmpty(); }

  OwnedList<TextEditorCharAttributes> attributes;
  OwnedList<TextEditorParagraph> paragraphs;
  OwnedList<TextEditorFragment> loose;
  bool beginsInParagraph = false;  // the first paragraph is only the end of one
  ListOrigins origins;             // none from another process
};

// False when no text was ever written like that. One that was cut off is read as far as it goes.
bool readPastedText(TextStreamReader& stream, TextEditor& target, PasteMode mode, bool isDimensionText,
                    PastedText& text);

// What another text under edit has put on the clipboard, for the place of the target's selection. None when
// there is nothing that can be used.
std::optional<PastedText> readCopiedText(TextEditor& target, HWND owner, PasteMode mode,
                                         bool isDimensionText);
