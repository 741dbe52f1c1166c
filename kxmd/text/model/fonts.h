#pragma once

#include "text/model/char_attributes.h"

class TextEditor;
class TextEditorFragment;

// Whether the font or its big font can show a character.
bool fontHasCharacter(const TextEditorCharAttributes& attributes, wchar_t character);
// Gives attributes for an ideograph that their fonts lack a font that has it.
void substituteMissingFont(TextEditorCharAttributes& attributes, wchar_t character);
// An own font's file as it is called in lists, with the big font behind it.
KxString fontDisplayName(const TextEditorCharAttributes& attributes);
// Makes a fragment that character, or the code for one, in a font that has it.
void setSign(TextEditor& editor, TextEditorFragment& fragment, const KxString& text);
