#pragma once

#include <optional>

#include "text/model/pasted_text.h"

class TextEditor;

// Text that comes from outside the editor, as it reads: no character in it is a code for the host's text
// engine, but for the signs %%c, %%d and %%p.
struct ForeignText {
  enum class Script { None, Upper, Lower };
  struct Run {
    std::size_t end;
    const TextEditorCharAttributes* look;
    Script script;
  };

  // The attributes that runs have need an owner that lives as long as the text.
  void append(std::wstring_view more, const TextEditorCharAttributes* look, Script script = Script::None);

  std::wstring characters;
  std::vector<Run> runs;
  OwnedList<TextEditorCharAttributes> attributes;
};

struct ForeignTextUse {
  PasteMode mode = PasteMode::Everything;
  bool readsFields = false;     // from codes such as %<\AcVar Date>%
  bool mayNameObjects = false;  // in these codes
};

// For the place of the caret. Paragraphs get the format of the one that is there.
PastedText toPastedText(TextEditor& target, ForeignText text, const ForeignTextUse& use);

// The place behind the field code that begins with each "%<"; none where it has no end.
std::vector<std::size_t> findFieldCodes(std::wstring_view text);
