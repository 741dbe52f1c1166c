/*
 * Finds words in the edited text by stepping from character to character through
 * TextEditorLocation. spelledWords() reads each paragraph forward, and spelledWordAt() first backs
 * up to where a word starts; both then leave the reading to readWord(), so they share its handling
 * of apostrophes.
 */
#include "text/view/spelled_words.h"

#include "text/model/text_editor.h"

namespace {

constexpr wchar_t kNoCharacter = 0xFFFF;  // what fields and stacks read as

// Empty text gives a null character, which neither set of rules takes as part of a word.
wchar_t characterAt(const TextEditorLocation& at) {
  const KxString text = fragmentPlainText(at.getFragment(), true);
  return text.isEmpty() ? L'\0' : text.view().front();
}

// Reading 'don't' with its quotes gives don't: leading apostrophes are skipped, trailing ones are
// removed and the end moves back with them. Apostrophes alone leave the text empty.
SpelledWord readWord(TextEditorLocation at, const WordRules& rules) {
  while (characterAt(at) == L'\'') at = at.next(LineEnds::Skip);
  SpelledWord word;
  word.start = at;
  for (wchar_t c = characterAt(at); rules.isWordCharacter(c); c = characterAt(at)) {
    word.text += c;
    word.hasLetters = word.hasLetters || rules.isLetter(c);
    at = at.next(LineEnds::Skip);
  }
  for (; !word.text.empty() && word.text.back() == L'\''; word.text.pop_back())
    at = at.previous(LineEnds::Skip);
  word.end = at;
  return word;
}

}  // namespace

bool WordRules::isWordCharacter(wchar_t c) const {
  if (takesAnyCharacter)
    return c != L'\0' && c != L'\n' && c != L'\r' && c != L' ' && c != L'(' && c != L')' && c != kNoCharacter;
  return c == L'\'' || (c >= L'0' && c <= L'9') || isLetter(c);
}

bool WordRules::isLetter(wchar_t c) const {
  if (takesAnyCharacter) return c < L'0' || c > L'9';
  // The multiplication and division signs, which sit among the accented letters.
  constexpr wchar_t kTimes = 215, kDivide = 247;
  const bool isAscii = (c >= L'A' && c <= L'Z') || (c >= L'a' && c <= L'z');
  return isAscii || (c >= 128 && c <= 591 && c != kTimes && c != kDivide) || (c >= 7680 && c <= 7935);
}

std::vector<SpelledWord> spelledWords(const TextEditor& model, const WordRules& rules) {
  std::vector<SpelledWord> words;
  for (int paragraph = 0; paragraph < model.paragraphCount(); ++paragraph) {
    TextEditorLocation at = model.paragraphStartLocation(paragraph);
    while (at.paragraph == paragraph) {
      if (rules.isWordCharacter(characterAt(at))) {
        SpelledWord word = readWord(at, rules);
        at = word.end;
        if (!word.text.empty()) words.push_back(std::move(word));
      }
      const TextEditorLocation next = at.next(LineEnds::Skip);
      // An unchanged location means there is nothing further; without this test the loop would not
      // end.
      if (next == at) break;
      at = next;
    }
  }
  return words;
}

SpelledWord spelledWordAt(const TextEditorLocation& at, const WordRules& rules) {
  if (!at.isInsideText()) return {};
  const TextEditorLocation textStart = at.owner->paragraphStartLocation(at.paragraph);
  TextEditorLocation start = at;
  // Looking at the character before lets a place right behind a word find it.
  while (textStart < start) {
    const TextEditorLocation before = start.previous(LineEnds::Skip);
    if (!rules.isWordCharacter(characterAt(before))) break;
    start = before;
  }
  start = start.atFragment();
  return start < textStart ? SpelledWord() : readWord(start, rules);
}
