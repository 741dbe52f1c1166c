#pragma once

#include <set>

#include "kxcore/spell_checker.h"
#include "strings/composed.h"

// Knows the words of a file, one on each line, in any case.
class SpellChecker final : public CVrSpellChecker {
 public:
  // Without such a file the host has no checker.
  static void start(const wchar_t* file);

  void beginFullCheck() override {}
  std::int64_t checkWords(const KxArray<KxString>& words, KxArray<KxString>& good, Misspelt& misspelt,
                          int withSuggestions) override;
  // Also to the file.
  bool addToDictionary(const KxString& word) override;
  void ignoredWords(KxArray<KxString>& words) override { words = ignored; }
  void showOptions(bool settings) override;
  int mode() override { return currentMode; }

  bool knows(const KxString& word) const {
    const std::wstring composed = text::composed(word.view());
    return words_.contains(composed) || capitals_.contains(composed);
  }

  KxArray<KxString> ignored;
  int currentMode = 0;

 private:
  KxArray<KxString> suggestionsFor(const KxString& word) const;
  void learn(std::wstring_view word);

  std::wstring file_;
  std::set<std::wstring, text::LessNoCase> words_;
  std::set<std::wstring, std::less<>> capitals_;  // of those that take more letters then
};
