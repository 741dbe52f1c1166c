#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxcore/system.h"

// Among the host's named objects.
constexpr const wchar_t* kSpellCheckerName = L"ZIrOzavu";

class CVrSpellChecker : public CVrUnknown {
 public:
  // Misspelt words with what could stand in their place.
  using Misspelt = std::map<std::wstring, KxArray<KxString>>;
  static constexpr int kTakesAnyCharacter = 8;  // a mode: words don't end with the letters

  // To be called before all words of a text are checked.
  virtual void beginFullCheck() = 0;
  // Adds each word to the good or the misspelt ones. Answers 0 when no word can be added to a dictionary.
  virtual std::int64_t checkWords(const KxArray<KxString>& words, KxArray<KxString>& good, Misspelt& misspelt,
                                  int withSuggestions) = 0;
  // Answers whether it was added.
  virtual bool addToDictionary(const KxString& word) = 0;
  virtual void ignoredWords(KxArray<KxString>& words) = 0;
  // What is checked, or else the dictionaries.
  virtual void showOptions(bool settings) = 0;
  virtual int mode() = 0;
};
