#pragma once

#include <string>
#include <vector>

#include "text/model/location.h"

// A word of the edited text as it is checked, without apostrophes around it.
struct SpelledWord {
  std::wstring text;
  TextEditorLocation start;
  TextEditorLocation end;  // behind its last character
  bool hasLetters = false;

  // One letter is never wrong, nor is a number.
  bool isChecked() const { return text.size() > 1 && hasLetters; }
};

// Which characters make a word. Languages whose words don't end with the letters take nearly all.
struct WordRules {
  bool takesAnyCharacter = false;

  bool isWordCharacter(wchar_t character) const;
  bool isLetter(wchar_t character) const;
};

// All words of the text in their order. Fields, stacks and list labels stand between words.
std::vector<SpelledWord> spelledWords(const TextEditor& model, const WordRules& rules);
// The word at a place, or just before it; empty when there is none.
SpelledWord spelledWordAt(const TextEditorLocation& at, const WordRules& rules);
